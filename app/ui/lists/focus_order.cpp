/*
 * Stacks the children of an item by their y, because Tab follows the order of siblings. New or
 * removed children queue a single sort for the next turn of the event loop, however many there
 * are.
 */
#include "ui/lists/focus_order.h"

#include <algorithm>

void FocusOrder::setRows(QQuickItem* item) {
  if (item == parent) return;
  if (parent) parent->disconnect(this);
  parent = item;
  if (parent)
    connect(parent, &QQuickItem::childrenChanged, this, [this] {
      if (!std::exchange(waiting, true))  // a new row has no place yet
        QMetaObject::invokeMethod(this, &FocusOrder::sort, Qt::QueuedConnection);
    });
  emit changed();
}

void FocusOrder::sort() {
  waiting = false;
  if (!parent) return;
  auto items = parent->childItems();
  std::ranges::sort(items, {}, [](const QQuickItem* item) { return item->y(); });
  for (qsizetype i = 1; i < items.size(); ++i) items[i]->stackAfter(items[i - 1]);
}
