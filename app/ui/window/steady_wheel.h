#pragma once
#include "core/runtime/window_listener.h"

// In the window: one notch of the wheel moves a page that rests by the same distance each time. Qt 6.4 goes
// on with the speed of the notches before it, however long ago they were, and leaps by two screens.
class SteadyWheel : public WindowListener {
  Q_OBJECT
  QML_ELEMENT

 protected:
  bool hear(QEvent* event) override;
};
