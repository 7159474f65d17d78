#include "ui/fields/beside_text.h"

#include <QtGui/private/qevent_p.h>
#include <QtGui/private/qeventpoint_p.h>
#include <QPointingDevice>

BesideText::BesideText() {
  setAcceptedMouseButtons(Qt::LeftButton);
  setCursor(Qt::IBeamCursor);
}

bool BesideText::event(QEvent* event) {
  if (event->type() < QEvent::MouseButtonPress || event->type() > QEvent::MouseMove || !input)
    return QQuickItem::event(event);
  const auto& mouse = *static_cast<QSinglePointEvent*>(event);
  setKeepMouseGrab(mouse.pointingDevice()->type() != QInputDevice::DeviceType::TouchScreen);  // which scrolls
  QPointF place = mapToItem(seen, mouse.position());
  // Above and below the lines that are seen means the next one of these, unless it is pulled on.
  if (contains(mouse.position())) place.setY(std::clamp(place.y(), 4., std::max(4., seen->height() - 4)));
  QMutableSinglePointEvent inside(mouse);
  QMutableEventPoint::setPosition(inside.point(0), seen->mapToItem(input, place));
  QCoreApplication::sendEvent(input, &inside);
  return true;
}
