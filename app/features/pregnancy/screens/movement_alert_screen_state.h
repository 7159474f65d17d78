#pragma once
#include "core/navigation/screen_state.h"

// What to do when the baby moves less than usual.
class MovementAlertScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
};
