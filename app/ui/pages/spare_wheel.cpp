#include "ui/pages/spare_wheel.h"

void SpareWheel::setView(QQuickItem* item) {
  scrollView = item;
  item->installEventFilter(this);
}

// What a touchpad begins is left where it is: in Qt 6.4 the page around would not hear that it ends.
bool SpareWheel::eventFilter(QObject*, QEvent* event) {
  const bool spare =
      event->type() == QEvent::Wheel && static_cast<QWheelEvent*>(event)->phase() == Qt::NoScrollPhase;
  if (spare) event->ignore();
  return spare;
}
