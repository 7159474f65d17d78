#include "ui/pages/page_wheel.h"

void PageWheel::setView(QQuickItem* item) {
  scrollView = item;
  if (item) item->installEventFilter(this);
}

void PageWheel::setPage(QQuickItem* item) {
  if (flickable) flickable->removeEventFilter(this);
  flickable = item;
  if (item) item->installEventFilter(this);
}

// Its last half pixel moves nothing, and so atYBeginning and atYEnd do not hear of it.
bool PageWheel::canMove(bool down) const {
  const auto number = [this](const char* name) { return flickable->property(name).toReal(); };
  const qreal above = number("contentY") - number("originY") + number("topMargin");
  const qreal all = number("topMargin") + number("contentHeight") + number("bottomMargin");
  return (down ? all - flickable->height() - above : above) > 0.5;
}

// What a touchpad begins is left where it is: in Qt 6.4 the page around would not hear that it ends.
bool PageWheel::eventFilter(QObject* item, QEvent* event) {
  if (event->type() != QEvent::Wheel) return false;
  const auto& wheel = *static_cast<QWheelEvent*>(event);
  if (wheel.phase() != Qt::NoScrollPhase) return false;
  const double notches = -wheel.angleDelta().y() / 120.;
  const bool moves = item == flickable && notches != 0 && flickable->property("interactive").toBool() &&
                     canMove(notches > 0);
  event->setAccepted(moves);
  if (moves) emit turned(notches);
  return moves || item == scrollView;
}
