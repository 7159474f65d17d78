/*
 * Sends a wheel event from beside `content` through the window again, placed one pixel inside the
 * nearer edge at the same height.
 */
#include "ui/window/side_wheel.h"

#include <QQuickWindow>

void SideWheel::wheelEvent(QWheelEvent* event) {
  QPointF place = content->mapFromScene(event->scenePosition());
  // A moved event that nobody takes can come back here; being inside now, it is not sent again.
  if (content->contains(place)) return event->ignore();  // nobody there had a use for it
  place.setX(place.x() < 0 ? 1 : content->width() - 1);
  const QPointF inside = content->mapToScene(place);
  QWheelEvent moved(inside, event->globalPosition() + inside - event->scenePosition(), event->pixelDelta(),
                    event->angleDelta(), event->buttons(), event->modifiers(), event->phase(),
                    event->inverted(), event->source(), event->pointingDevice());
  moved.setTimestamp(event->timestamp());
  QCoreApplication::sendEvent(window(), &moved);
  event->setAccepted(moved.isAccepted());
}
