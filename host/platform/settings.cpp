#include <QDirIterator>
#include <QFileSystemWatcher>
#include <QLocale>
#include <QStandardPaths>
#include <QTimer>

#include "platform/native_window.h"

std::uint16_t GetUserDefaultUILanguage() {
  return QLocale::system().uiLanguages().value(0).startsWith("zh") ? 0x04 : 0x09;
}

LONG RegGetValueW(HKEY, LPCWSTR, LPCWSTR, DWORD, DWORD*, void*, DWORD*) { return ERROR_FILE_NOT_FOUND; }
void DwmSetWindowAttribute(HWND, DWORD, const void*, DWORD) {}

static QStringList fontFolders() {
  QStringList folders;
  for (const QString& top : QStandardPaths::standardLocations(QStandardPaths::FontsLocation)) {
    folders += QDir(top).exists() ? top : QFileInfo(top).path();  // it may come with its first font
    QDirIterator inner(top, QDir::Dirs | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
    while (inner.hasNext()) folders += inner.next();
  }
  return folders;
}

void NativeWindow::followFonts() {
  auto* folders = new QFileSystemWatcher(fontFolders(), this);
  auto* settled = new QTimer(this);  // fonts come many at a time
  settled->setSingleShot(true);
  settled->setInterval(1000);
  connect(folders, &QFileSystemWatcher::directoryChanged, settled, qOverload<>(&QTimer::start));
  settled->callOnTimeout([=, this] {
    folders->addPaths(fontFolders());
    send(WM_FONTCHANGE);
  });
}
