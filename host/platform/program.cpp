#include <fcntl.h>
#include <unistd.h>

#include <QGuiApplication>
#include <QRegularExpression>
#include <QSocketNotifier>
#include <QStringDecoder>
#include <QStyleHints>
#include <QThread>
#include <atomic>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <cstring>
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
  // The same time zone as without TZ, but the C library would read it only once.
  if (qgetenv("TZ") == ":/etc/localtime") qunsetenv("TZ");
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

// No exit handler may end it: Qt calls exit() from inside its own work.
static std::atomic<QGuiApplication*> desktop;
static QtMessageHandler print;

// Qt ends the process by itself where there is no desktop, as if it had crashed, and when the desktop is
// lost.
static void endWithTheDesktop(QtMsgType type, const QMessageLogContext& context, const QString& text) {
  if (type == QtFatalMsg && !desktop) {
    std::fputs("tandri: there is no desktop to open a window on\n", stderr);
    std::_Exit(1);
  }
  print(type, context, text);
  static const QRegularExpression lost("connection (broke|experienced a fatal error)");
  if (!desktop || !text.contains(lost)) return;
  // What is being recorded is kept by the thread that records it. Under Wayland another one may notice the
  // loss first: it waits for that, or until the application has ended by itself.
  QMetaObject::invokeMethod(desktop.load(), [] {
    QMetaObject::invokeMethod(desktop, "aboutToQuit");
    std::_Exit(1);
  });
  for (int tenths = 0; tenths < 50 && desktop; ++tenths) QThread::msleep(100);
  std::_Exit(1);
}

static int wakeUp[2];  // a pipe from the signal handler to the event loop

// The end of the session, or of the terminal, ends the application as the closing of its window does, but
// nobody is asked: there is no time for an answer.
static void endWithTheSession() {
  if (pipe2(wakeUp, O_CLOEXEC | O_NONBLOCK) != 0) return;
  auto* ending = new QSocketNotifier(wakeUp[0], QSocketNotifier::Read, desktop);
  QObject::connect(ending, &QSocketNotifier::activated, ending, [ending] {
    ending->setEnabled(false);
    QCoreApplication::exit();
  });
  for (const int signal : {SIGTERM, SIGHUP, SIGINT}) {
    const auto before = std::signal(signal, [](int) {
      const int error = errno;
      [[maybe_unused]] const auto written = write(wakeUp[1], "", 1);
      errno = error;
    });
    if (before == SIG_IGN) std::signal(signal, SIG_IGN);  // started to outlive its terminal
  }
}

void CoInitializeEx(void*, DWORD) {
  QCoreApplication::setOrganizationName("Tandri Care");
  QCoreApplication::setApplicationName("Tandri");
  QCoreApplication::setApplicationVersion(TANDRI_VERSION);
  QGuiApplication::setDesktopFileName("tandri");
  QGuiApplication::setQuitOnLastWindowClosed(false);  // the host decides
  print = qInstallMessageHandler(endWithTheDesktop);
  desktop = new QGuiApplication(argumentCount, arguments);
  auto* const hints = QGuiApplication::styleHints();  // a tired hand takes longer than Qt's 400 ms
  hints->setMouseDoubleClickInterval(std::max(500, hints->mouseDoubleClickInterval()));
  endWithTheSession();
}

void CoUninitialize() {
  if (!desktop) return;
  qInstallMessageHandler(print);
  delete desktop.exchange(nullptr);
}
