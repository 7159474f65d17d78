#pragma once
#include <QQuickItem>

#include "core/time/clock.h"

// In the window: a press of the mouse on a text counts wherever the mouse goes from there, and however long
// it lasts. Qt's texts keep it back until the mouse has gone sideways, and forget it after a while.
class TextPresses : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  TextPresses();

 protected:
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  bool eventFilter(QObject* window, QEvent* event) override;

 private:
  void handOver();

  Timer forgotten;  // runs while a press may be kept back
  QPointF pressed;  // in the window
};
