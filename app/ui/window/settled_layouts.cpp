/*
 * Filters the events of the whole application. Before an item's deferred deletion it polishes what
 * waits in the window, so that layouts let go of the item first. An update request with items
 * still to polish restarts a timer, and arrangeAgain() runs once 50 ms pass without another.
 */
#include "ui/window/settled_layouts.h"

#include <QtQuick/private/qquickwindow_p.h>

SettledLayouts::SettledLayouts(QQuickItem* parent) : QQuickItem(parent) {
  qApp->installEventFilter(this);
  rest.setSingleShot(true);
  rest.setInterval(50);
  connect(&rest, &QTimer::timeout, this, &SettledLayouts::arrangeAgain);
}

bool SettledLayouts::eventFilter(QObject* object, QEvent* event) {
  auto* const here = window() ? QQuickWindowPrivate::get(window()) : nullptr;
  if (!here) return false;
  if (event->type() == QEvent::DeferredDelete && qobject_cast<QQuickItem*>(object)) here->polishItems();
  if (event->type() == QEvent::UpdateRequest && object == window() && !here->itemsToPolish.isEmpty())
    rest.start();
  return false;
}

// But for the outermost, which count their rounds and complain.
static void findLayouts(QQuickItem* item, QList<QPointer<QQuickItem>>& layouts) {
  if (!item->isVisible()) return;
  if (item->inherits("QQuickLayout") && item->parentItem()->inherits("QQuickLayout")) layouts += item;
  for (auto* child : item->childItems()) findLayouts(child, layouts);
}

void SettledLayouts::arrangeAgain() {
  if (!window()) return;
  // Arranging one layout can delete another, so the list holds weak pointers, checked before use.
  QList<QPointer<QQuickItem>> layouts;
  findLayouts(window()->contentItem(), layouts);
  for (const auto& layout : layouts)
    if (layout) layout->ensurePolished();
}
