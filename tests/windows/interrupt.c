// Presses Ctrl+Break in the console of another program.
#include <stdlib.h>
#include <windows.h>

int main(int count, char **given) {
  FreeConsole();
  if (count != 2 || !AttachConsole(atoi(given[1]))) return 1;
  // Wine lacks this key. As Windows does when it is pressed, this begins a thread in each program there.
  LPTHREAD_START_ROUTINE hear = (void *)GetProcAddress(GetModuleHandleA("kernelbase"), "CtrlRoutine");
  DWORD programs[99], found = GetConsoleProcessList(programs, 99);
  while (found--) {
    if (programs[found] == GetCurrentProcessId()) continue;
    HANDLE program = OpenProcess(PROCESS_ALL_ACCESS, FALSE, programs[found]);
    CreateRemoteThread(program, NULL, 0, hear, (void *)CTRL_BREAK_EVENT, 0, NULL);
  }
  return 0;
}
