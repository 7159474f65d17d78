/*
 * For a wheel event without a scroll phase, walks the window's items and sends an empty scroll,
 * begin and end, to each resting Flickable under the pointer.
 */
#include "ui/window/steady_wheel.h"

// What begins and ends like the movement of a touchpad forgets the speed.
static void forgetSpeed(QQuickItem* item, const QWheelEvent& wheel) {
  const QPointF place = item->mapFromScene(wheel.scenePosition());
  // Children may reach beyond an item that does not clip, so just a clipping one ends the search
  // when the pointer is outside.
  if (!item->isVisible() || (item->clip() && !item->contains(place))) return;
  if (item->inherits("QQuickFlickable") && item->contains(place) && !item->property("moving").toBool())
    for (const auto phase : {Qt::ScrollBegin, Qt::ScrollEnd}) {
      // Both deltas are empty, so this moves nothing by itself.
      QWheelEvent event(place, wheel.globalPosition(), {}, {}, wheel.buttons(), wheel.modifiers(), phase,
                        wheel.inverted(), wheel.source(), wheel.pointingDevice());
      event.setTimestamp(wheel.timestamp());
      QCoreApplication::sendEvent(item, &event);
    }
  for (auto* child : item->childItems()) forgetSpeed(child, wheel);
}

bool SteadyWheel::hear(QEvent* event) {
  if (event->type() == QEvent::Wheel) {
    const auto& wheel = *static_cast<QWheelEvent*>(event);
    if (wheel.phase() == Qt::NoScrollPhase) forgetSpeed(window()->contentItem(), wheel);
  }
  return false;
}
