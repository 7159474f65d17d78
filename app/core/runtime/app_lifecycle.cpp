/*
 * Turns changes of the focused window into left() and resumed(). Gaining the focus counts at once;
 * losing it is looked at again after 300 ms, and not while a desktop dialog is open.
 */
#include "core/runtime/app_lifecycle.h"

#include <QGuiApplication>
#include <QWindow>

AppLifecycle& AppLifecycle::instance() {
  static AppLifecycle lifecycle;
  return lifecycle;
}

AppLifecycle::AppLifecycle() {
  look.setSingleShot(true);
  look.setInterval(300);
  look.callOnTimeout([this] {
    if (dialogs == 0) setForeground(QGuiApplication::focusWindow());
  });
  if (!qGuiApp) return;
  connect(qGuiApp, &QGuiApplication::focusWindowChanged, this, [this](QWindow* window) {
    if (window)
      setForeground(true);
    else
      look.start();
  });
  connect(qGuiApp, &QGuiApplication::aboutToQuit, this, [this] { setForeground(false); });
}

void AppLifecycle::setForeground(bool on) {
  // Only a real change is told, so quitting in the background sends no second left().
  if (std::exchange(isForeground, on) == on) return;
  if (on)
    emit resumed();
  else
    emit left();
}
