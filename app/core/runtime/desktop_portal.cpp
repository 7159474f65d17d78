#include "core/runtime/desktop_portal.h"

#include <QGuiApplication>

#include "core/runtime/portal_setting.h"
#include "core/runtime/system_looks.h"

DesktopPortal::DesktopPortal() {
  static constexpr auto appearance = "org.freedesktop.appearance";
  auto& looks = SystemLooks::instance();
  new PortalSetting(
      appearance, "color-scheme", [&looks](const QVariant& value) { looks.setDark(value.toUInt() == 1); },
      this);
  new PortalSetting(
      appearance, "contrast", [&looks](const QVariant& value) { looks.setHighContrast(value.toUInt() == 1); },
      this);
  // Under X11 the size of texts is already part of the scale that Qt applies to everything.
  if (!QGuiApplication::platformName().startsWith("wayland")) return;
  new PortalSetting(
      "org.gnome.desktop.interface", "text-scaling-factor",
      [&looks](const QVariant& value) { looks.setTextFactor(qBound(0.8, value.toDouble(), 3.0)); }, this);
}
