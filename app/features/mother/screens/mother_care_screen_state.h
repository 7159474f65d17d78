#pragma once
#include "core/navigation/screen_state.h"
#include "features/mother/models/mother_care_record.h"

class MotherCareScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")

 public:
  MotherCareScreenState(MotherCareStage shownStage, bool locked) : stage(shownStage), lockStage(locked) {}
  const MotherCareStage stage;
  const bool lockStage;  // the user cannot choose another one
};
