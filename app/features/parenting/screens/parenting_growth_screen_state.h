#pragma once
#include "features/parenting/screens/parenting_screen_state.h"

class ParentingGrowthScreenState : public ParentingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};
