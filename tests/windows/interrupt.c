// Interrupts all programs in the console of another one.
#include <stdlib.h>
#include <windows.h>

int main(int count, char **given) {
  FreeConsole();
  if (count < 2 || !AttachConsole(atoi(given[1]))) return 1;
  SetConsoleCtrlHandler(NULL, TRUE);
  // On Windows, 0 stands for them all; under Wine, only for those that were started together with this one.
  DWORD programs[99], found = GetConsoleProcessList(programs, 99);
  while (found--) GenerateConsoleCtrlEvent(CTRL_C_EVENT, programs[found]);
  return 0;
}
