#include "ui/window/steady_clicks.h"

#include <QQuickWindow>

void SteadyClicks::itemChange(ItemChange change, const ItemChangeData& data) {
  if (change == ItemSceneChange && data.window) data.window->installEventFilter(this);
  QQuickItem::itemChange(change, data);
}

static bool movesSideways(const QQuickItem* item) {
  for (; item; item = item->parentItem())
    if (item->inherits("QQuickFlickable") && item->property("contentWidth").toReal() > item->width() + 1)
      return true;
  return false;
}

void SteadyClicks::hold() {
  auto* const item = window()->mouseGrabberItem();
  if (!item || item == held || !item->inherits("QQuickAbstractButton") || movesSideways(item)) return;
  held = item;
  item->setKeepMouseGrab(true);
}

bool SteadyClicks::eventFilter(QObject* eventWindow, QEvent* event) {
  if (eventWindow != window()) return false;
  if (event->type() == QEvent::MouseMove) hold();
  if (event->type() == QEvent::MouseButtonRelease && held) {
    held->setKeepMouseGrab(false);  // it would keep fingers, too
    held.clear();
  }
  return false;
}
