#pragma once
#include "core/navigation/screen_state.h"

// The signs after a birth that call for help.
class PostpartumSafetyScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
};
