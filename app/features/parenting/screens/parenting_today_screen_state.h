#pragma once
#include "features/parenting/screens/parenting_screen_state.h"

class ParentingTodayScreenState : public ParentingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};
