// Takes the place of R's programs for Windows: has handOn.mjs do what they were asked.
#include <stdio.h>
#include <windows.h>

// That one hears of a Stop by itself.
static BOOL WINAPI stay(DWORD event) { return event == CTRL_BREAK_EVENT; }

int main() {
  wchar_t folder[MAX_PATH], command[32767];
  GetModuleFileNameW(NULL, folder, MAX_PATH);
  *wcsrchr(folder, L'\\') = 0;
  _snwprintf(command, 32767, L"node \"%ls\\handOn.mjs\" %ls", folder, GetCommandLineW());
  // What was started apart from a terminal hears no Ctrl+C, and under Wine no Ctrl+Break either.
  SetConsoleCtrlHandler(NULL, FALSE);
  SetConsoleCtrlHandler(stay, TRUE);
  STARTUPINFOW start;
  PROCESS_INFORMATION node;
  GetStartupInfoW(&start);
  if (!CreateProcessW(NULL, command, NULL, NULL, TRUE, 0, NULL, NULL, &start, &node)) return 1;
  WaitForSingleObject(node.hProcess, INFINITE);
  DWORD code;
  GetExitCodeProcess(node.hProcess, &code);
  return code;
}
