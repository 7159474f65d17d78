#include <QGuiApplication>
#include <QStringDecoder>
#include <cstdlib>
#include <cstring>
#include <memory>
#include <string>

#include "platform/platform.h"

static int argumentCount;
static char** arguments;
static std::wstring commandLine;

// --- The command line: each word ends with a blank; a backslash takes a blank or a backslash into the word.

static constexpr wchar_t notText = 0xDC00;  // half a character

static std::wstring wideFromUtf8(const char* text) {
  QStringDecoder decoder(QStringDecoder::Utf8);
  const QString decoded = decoder(text);
  return decoder.hasError() ? std::wstring(1, notText) : decoded.toStdWString();
}

int main(int argc, char** argv) {
  argumentCount = argc;
  arguments = argv;
  for (int i = 0; i < argc; ++i) {
    for (const wchar_t character : wideFromUtf8(argv[i])) {
      if (character == L' ' || character == L'\\') commandLine += L'\\';
      commandLine += character;
    }
    commandLine += L' ';
  }
  const int code = wWinMain(nullptr, nullptr, nullptr, 0);
  CoUninitialize();  // the host leaves it out when it could not start
  return code;
}

LPCWSTR GetCommandLineW() { return commandLine.c_str(); }

LPWSTR* CommandLineToArgvW(LPCWSTR line, int* count) {
  // One piece of memory for the pointers and, behind them, the words: there are fewer words than characters.
  const size_t length = std::wcslen(line);
  auto* words = static_cast<LPWSTR*>(std::malloc(length * (sizeof(LPWSTR) + sizeof(wchar_t))));
  auto* end = reinterpret_cast<LPWSTR>(words + length);
  for (*count = 0; *line; ++line) {
    words[(*count)++] = end;
    for (; *line != L' '; ++line) *end++ = *line == L'\\' ? *++line : *line;
    *end++ = 0;
  }
  return words;
}

void LocalFree(void* memory) { std::free(memory); }

int WideCharToMultiByte(UINT, DWORD, LPCWSTR text, int length, char* buffer, int size, const char*, BOOL*) {
  const std::wstring wide(text, length < 0 ? std::wcslen(text) + 1 : length);
  if (wide.find(notText) != wide.npos) return 0;
  const std::string utf8 = QString::fromStdWString(wide).toStdString();
  if (buffer) std::memcpy(buffer, utf8.data(), std::min<size_t>(size, utf8.size()));
  return int(utf8.size());
}

// --- The connection to the desktop

// Where there is no desktop, Qt would end the process as if it had crashed.
static QtMessageHandler print;
static void endWhenFatal(QtMsgType type, const QMessageLogContext& context, const QString& text) {
  if (type != QtFatalMsg) return print(type, context, text);
  std::fputs("tandri: there is no desktop to open a window on\n", stderr);
  std::_Exit(1);
}

static std::unique_ptr<QGuiApplication> desktop;

void CoInitializeEx(void*, DWORD) {
  QCoreApplication::setOrganizationName("Tandri Care");
  QCoreApplication::setApplicationName("Tandri");
  QCoreApplication::setApplicationVersion(TANDRI_VERSION);
  QGuiApplication::setDesktopFileName("tandri");
  QGuiApplication::setQuitOnLastWindowClosed(false);  // the host decides
  print = qInstallMessageHandler(endWhenFatal);
  desktop = std::make_unique<QGuiApplication>(argumentCount, arguments);
  qInstallMessageHandler(print);
}

void CoUninitialize() { desktop.reset(); }
