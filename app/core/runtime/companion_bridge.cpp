/*
 * Publishes the shortcuts as a property on the session bus and turns calls from there into
 * actionAsked().
 */
#include "core/runtime/companion_bridge.h"

#include <QDBusConnection>

TandriCompanionBridge::TandriCompanionBridge() {
  auto bus = QDBusConnection::sessionBus();
  // The object comes before the name, so whoever sees the name finds it ready.
  bus.registerObject("/tandri/companion", this,
                     QDBusConnection::ExportScriptableSlots | QDBusConnection::ExportScriptableProperties);
  bus.registerService("tandri.companion");
}

void TandriCompanionBridge::syncShortcuts(const std::vector<TandriShortcutItem>& items) {
  shortcuts.clear();
  for (const auto& [id, title, subtitle, icon] : items)
    shortcuts += QVariantMap{{"id", id}, {"title", title}, {"subtitle", subtitle}, {"icon", icon}};
}

void TandriCompanionBridge::performAction(const QString& id) {
  if (id.isEmpty()) return;
  // Queued, so the D-Bus call returns before the action's work starts.
  QMetaObject::invokeMethod(this, [this, id] { emit actionAsked(id); }, Qt::QueuedConnection);
}
