#pragma once
#include "core/runtime/window_listener.h"

// In the window: a click of the mouse that slips is still a click, and so is one right after the wheel. What
// could be pulled around a button leaves it the mouse, but for a row that moves sideways, which the wheel
// does not move. A finger pulls as ever.
class SteadyClicks : public WindowListener {
  Q_OBJECT
  QML_ELEMENT

 protected:
  bool hear(QEvent* event) override;

 private:
  void hold();

  QPointer<QQuickItem> held;
  bool wheeled = false;  // since the last click
};
