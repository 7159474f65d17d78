#pragma once
#include "core/runtime/window_listener.h"
#include "core/time/clock.h"

// In the window: a press of the mouse on a text counts wherever the mouse goes from there, and however long
// it lasts. Qt's texts keep it back until the mouse has gone sideways, and forget it after a while. And what
// is pressed where a word was once double clicked is no third click, which selects the line.
class TextPresses : public WindowListener {
  Q_OBJECT
  QML_ELEMENT

 public:
  TextPresses();

 protected:
  bool hear(QEvent* event) override;

 private:
  void handOver();
  bool isThirdClick() const;
  bool isAtDoubleClick() const;

  Timer forgotten;  // runs while a press may be kept back
  QPointF pressed;  // in the window
  quint64 pressedAt = 0, doubleClickedAt = 0;
  QPointer<QQuickItem> doubleClicked;
  QPointF doubleClickPlace;  // in that text
  int doubleClickLetter = 0;
};
