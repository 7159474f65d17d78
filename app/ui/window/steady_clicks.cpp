#include "ui/window/steady_clicks.h"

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

// Qt takes a click on a page that the wheel still moves only for the wish to stop it, and one that has
// bounced at its end has something else under the mouse. Photos beside the mouse go on, or they would stop
// between two.
static void bringToRest(QQuickItem* item, QPointF place) {
  if (!item->isVisible()) return;
  if (item->inherits("QQuickScrollView")) QMetaObject::invokeMethod(item, "rest");
  if (item->inherits("QQuickFlickable") && item->property("moving").toBool() &&
      item->contains(item->mapFromScene(place))) {
    const auto number = [item](const char* name) { return item->property(name).toReal(); };
    const QPointF inside(number("contentX") - number("horizontalOvershoot"),
                         number("contentY") - number("verticalOvershoot"));
    QMetaObject::invokeMethod(item, "cancelFlick");
    item->setProperty("contentX", inside.x());
    item->setProperty("contentY", inside.y());
  }
  for (auto* child : item->childItems()) bringToRest(child, place);
}

bool SteadyClicks::hear(QEvent* event) {
  if (event->type() == QEvent::Wheel) wheeled = true;
  if (event->type() == QEvent::MouseButtonPress && std::exchange(wheeled, false))
    bringToRest(window()->contentItem(), static_cast<QMouseEvent*>(event)->scenePosition());
  if (event->type() == QEvent::MouseMove) hold();
  if (event->type() == QEvent::MouseButtonRelease && held) {
    held->setKeepMouseGrab(false);  // it would keep fingers, too
    held.clear();
  }
  return false;
}
