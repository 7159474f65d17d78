/*
 * Feeds dark mode, contrast and text size from the portal into SystemLooks. The constructor
 * subscribes to changes and then asks for the present values; both ways end in settingChanged(),
 * which unwraps the value and picks the setter by group and key.
 */
#include "core/runtime/desktop_portal.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>
#include <QGuiApplication>

#include "core/runtime/system_looks.h"

static constexpr auto service = "org.freedesktop.portal.Desktop";
static constexpr auto path = "/org/freedesktop/portal/desktop";
static constexpr auto interface = "org.freedesktop.portal.Settings";
static constexpr auto appearance = "org.freedesktop.appearance";
static constexpr auto gnome = "org.gnome.desktop.interface";

DesktopPortal::DesktopPortal() {
  // Subscribed before asking, so a change between the two is not lost.
  QDBusConnection::sessionBus().connect(service, path, interface, "SettingChanged", this,
                                        SLOT(settingChanged(QString, QString, QDBusVariant)));
  ask(appearance, "color-scheme");
  ask(appearance, "contrast");
  // Under X11 the size of texts is already part of the scale that Qt applies to everything.
  if (QGuiApplication::platformName().startsWith("wayland")) ask(gnome, "text-scaling-factor");
}

// Does not wait: the answer arrives through the event loop, and an error leaves SystemLooks as it
// is.
void DesktopPortal::ask(const QString& group, const QString& key) {
  auto call = QDBusMessage::createMethodCall(service, path, interface, "Read");
  call << group << key;
  auto* watcher = new QDBusPendingCallWatcher(QDBusConnection::sessionBus().asyncCall(call), this);
  connect(watcher, &QDBusPendingCallWatcher::finished, this, [=, this] {
    watcher->deleteLater();
    const QDBusPendingReply<QDBusVariant> reply = *watcher;
    if (reply.isValid()) settingChanged(group, key, reply.value());
  });
}

void DesktopPortal::settingChanged(const QString& group, const QString& key, const QDBusVariant& setting) {
  QVariant value = setting.variant();
  if (value.canConvert<QDBusVariant>()) value = value.value<QDBusVariant>().variant();  // "Read" wraps twice
  auto& looks = SystemLooks::instance();
  // Only 1 means dark; 0 and 2, no preference and light, both give false.
  if (group == appearance && key == "color-scheme") looks.setDark(value.toUInt() == 1);
  if (group == appearance && key == "contrast") looks.setHighContrast(value.toUInt() == 1);
  // Changes are told whether asked for or not, so the platform is tested here again. The factor
  // stays within 0.8 and 3: 5 becomes 3, and a value that is no number reads as 0 and becomes 0.8.
  if (group == gnome && key == "text-scaling-factor" && QGuiApplication::platformName().startsWith("wayland"))
    looks.setTextFactor(qBound(0.8, value.toDouble(), 3.0));
}
