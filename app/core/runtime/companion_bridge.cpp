#include "core/runtime/companion_bridge.h"

#include <QDBusConnection>

TandriCompanionBridge::TandriCompanionBridge() {
  auto bus = QDBusConnection::sessionBus();
  bus.registerObject("/tandri/companion", this, QDBusConnection::ExportScriptableSlots);
  bus.registerService("tandri.companion");
}

void TandriCompanionBridge::performAction(const QString& id) {
  if (id.isEmpty()) return;
  QMetaObject::invokeMethod(this, [this, id] { emit actionAsked(id); }, Qt::QueuedConnection);
}
