/*
 * Answers the host's questions about language, theme and fonts from what the desktop tells.
 * Watchers made for a NativeWindow send it a message on a change of theme or fonts. The theme
 * itself is kept in one variable for the process, which RegGetValueW reads.
 */
#include <xcb/xcb.h>
#include <QDirIterator>
#include <QFileSystemWatcher>
#include <QGuiApplication>
#include <QLocale>
#include <QStandardPaths>
#include <QTimer>
#include <optional>

#include "core/runtime/portal_setting.h"
#include "platform/native_window.h"

std::uint16_t GetUserDefaultUILanguage() {
  // Only the first language counts; with none at all the answer is 0x09.
  return QLocale::system().uiLanguages().value(0).startsWith("zh") ? 0x04 : 0x09;
}

// --- Light or dark, as the desktop's portal tells it

static std::optional<DWORD> light;

void NativeWindow::followTheme() {
  const auto told = [this](const QVariant& scheme) {
    constexpr uint dark = 1;
    // Stored before the message goes out, so that whoever asks on hearing it gets the new value: 0
    // for dark, 1 for any other scheme.
    light = scheme.toUInt() != dark;
    send(WM_DWMCOLORIZATIONCOLORCHANGED);
  };
  new PortalSetting("org.freedesktop.appearance", "color-scheme", told, this);
}

LONG RegGetValueW(HKEY, LPCWSTR, LPCWSTR, DWORD, DWORD*, void* value, DWORD*) {
  // The key and the name are not looked at. Until the portal has answered, the value counts as
  // missing.
  if (!light) return ERROR_FILE_NOT_FOUND;
  *static_cast<DWORD*>(value) = *light;
  return ERROR_SUCCESS;
}

// Window managers under X11 that can draw dark title bars look for this mark; the others have a way of their
// own.
void DwmSetWindowAttribute(HWND window, DWORD, const void* dark, DWORD) {
  const auto* x11 = qGuiApp->nativeInterface<QNativeInterface::QX11Application>();
  // Under Wayland there is no X11 connection, and nothing to mark.
  if (!x11) return;
  const auto atom = [&](const char* name) {
    auto* reply = xcb_intern_atom_reply(
        x11->connection(), xcb_intern_atom(x11->connection(), false, strlen(name), name), nullptr);
    // The reply belongs to the caller; a failed request gives atom 0.
    const xcb_atom_t atom = reply ? reply->atom : 0;
    free(reply);
    return atom;
  };
  const QByteArray variant = *static_cast<const BOOL*>(dark) ? "dark" : "light";
  xcb_change_property(x11->connection(), XCB_PROP_MODE_REPLACE, window->window->winId(),
                      atom("_GTK_THEME_VARIANT"), atom("UTF8_STRING"), 8, variant.size(), variant.data());
  // xcb collects its requests, so without this the mark could wait for a later one.
  xcb_flush(x11->connection());
}

// --- Fonts

static QStringList fontFolders() {
  QStringList folders;
  for (const QString& top : QStandardPaths::standardLocations(QStandardPaths::FontsLocation)) {
    // A folder that does not exist cannot be watched, so its parent stands in for it.
    folders += QDir(top).exists() ? top : QFileInfo(top).path();  // it may come with its first font
    // The watcher does not look into inner folders by itself.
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
  // Each change starts the second anew: ten fonts copied in quick succession give one message.
  connect(folders, &QFileSystemWatcher::directoryChanged, settled, qOverload<>(&QTimer::start));
  settled->callOnTimeout([=, this] {
    // Folders that have come since are watched from now on; those already watched are passed over.
    folders->addPaths(fontFolders());
    send(WM_FONTCHANGE);
  });
}
