// Starts the program: the application library in its window.
#include <cstdio>
#include <cwchar>
#include <iostream>

#include "engine_view_window.h"

// Diagnostics go to the console that the program was started from, or under a debugger to one of its own.
static void attachOrOpenConsole() {
  if (AttachConsole(ATTACH_PARENT_PROCESS) || !IsDebuggerPresent() || !AllocConsole()) return;
  if (!std::freopen("CONOUT$", "w", stdout)) dup2(fileno(stdout), 1);
  if (!std::freopen("CONOUT$", "w", stderr)) dup2(fileno(stdout), 2);
  std::ios::sync_with_stdio();
  resynchroniseOutputStreams();
}

// A text that is not valid becomes an empty one.
static std::string utf8FromWide(LPCWSTR wide) {
  if (!wide) return {};
  const int size = WideCharToMultiByte(CP_UTF8, WC_ERR_INVALID_CHARS, wide, -1, nullptr, 0, nullptr, nullptr);
  if (size <= 1) return {};  // the end counts
  std::string utf8(size - 1, '\0');
  const int length = int(std::wcslen(wide));
  if (!WideCharToMultiByte(CP_UTF8, WC_ERR_INVALID_CHARS, wide, length, utf8.data(), size - 1, nullptr,
                           nullptr))
    return {};
  return utf8;
}

static std::vector<std::string> commandLineArguments() {
  int count = 0;
  LPWSTR* const words = CommandLineToArgvW(GetCommandLineW(), &count);
  if (!words) return {};
  std::vector<std::string> arguments;
  for (int i = 1; i < count; ++i) arguments.push_back(utf8FromWide(words[i]));  // the first is the program
  LocalFree(words);
  return arguments;
}

static std::wstring title() {
  constexpr int languageBits = 0x3ff, chinese = 0x04;
  return (GetUserDefaultUILanguage() & languageBits) == chinese ? L"岚栖" : L"Tandri";
}

int wWinMain(HINSTANCE, HINSTANCE, LPWSTR, int) {
  attachOrOpenConsole();
  CoInitializeEx(nullptr, COINIT_APARTMENTTHREADED);

  EngineProject project("data");
  project.arguments = commandLineArguments();
  EngineViewWindow window(project);
  if (!window.create(title(), {10, 10}, {1100, 780})) return 1;
  window.setExitOnClose(true);

  MSG message;
  while (GetMessageW(&message, nullptr, 0, 0)) {
    TranslateMessage(&message);
    DispatchMessageW(&message);
  }
  CoUninitialize();
  return 0;
}
