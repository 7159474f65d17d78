#include "core/runtime/announcer.h"

#include <QAccessible>

// Waits until the item is in place and has its name. Qt sends alerts on to some platforms only; on Linux,
// readers listen for notifications that appear.
void Announcer::say(QQuickItem* item) {
  const auto tell = [item] {
    if (!item->isVisible()) return;
    for (const auto type : {QAccessible::Alert, QAccessible::ObjectShow}) {
      QAccessibleEvent event(item, type);
      QAccessible::updateAccessibility(&event);
    }
  };
  if (QAccessible::isActive()) QMetaObject::invokeMethod(item, tell, Qt::QueuedConnection);
}
