#pragma once
#include "core/navigation/screen_state.h"

class CommunityScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};
