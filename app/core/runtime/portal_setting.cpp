/*
 * Reads one portal setting and then follows it. The first answer and later signals both go through
 * tell(), which strips the D-Bus wrapping before the listener gets the value.
 */
#include "core/runtime/portal_setting.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusVariant>

static constexpr auto service = "org.freedesktop.portal.Desktop";
static constexpr auto path = "/org/freedesktop/portal/desktop";
static constexpr auto interface = "org.freedesktop.portal.Settings";

PortalSetting::PortalSetting(const QString& group, const QString& key, Listener listener, QObject* parent)
    : QObject(parent), group(group), key(key), listener(std::move(listener)) {
  auto bus = QDBusConnection::sessionBus();
  // The signal comes for other settings too; settingChanged() picks out this one.
  bus.connect(service, path, interface, "SettingChanged", this, SLOT(settingChanged(QDBusMessage)));
  auto question = QDBusMessage::createMethodCall(service, path, interface, "Read");
  question << group << key;
  auto* answer = new QDBusPendingCallWatcher(bus.asyncCall(question), this);
  connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
    answer->deleteLater();
    // An answer without arguments gives an invalid value here, which tell() drops.
    if (!answer->isError()) tell(answer->reply().arguments().value(0));
  });
}

void PortalSetting::settingChanged(const QDBusMessage& change) {
  const auto words = change.arguments();
  if (words.value(0) == group && words.value(1) == key) tell(words.value(2));
}

// Calls itself until no wrapper is left: a 1 wrapped twice takes three calls, and the third hands
// 1 to the listener.
void PortalSetting::tell(const QVariant& value) {
  if (value.canConvert<QDBusVariant>())
    return tell(value.value<QDBusVariant>().variant());  // wrapped, or twice
  if (value.isValid()) listener(value);
}
