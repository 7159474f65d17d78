#include "ui/pages/spare_wheel.h"

void SpareWheel::setView(QQuickItem* item) {
  scrollView = item;
  item->installEventFilter(this);
}

bool SpareWheel::eventFilter(QObject*, QEvent* event) {
  const bool wheel = event->type() == QEvent::Wheel;
  if (wheel) event->ignore();
  return wheel;
}
