#pragma once
#include "core/navigation/screen_state.h"
#include "features/shell/models/care_stage.h"

class StageOnboardingScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")

 public:
  Q_INVOKABLE void choosePregnancy() { choose(CareStage::pregnancy); }
  Q_INVOKABLE void chooseParenting() { choose(CareStage::parenting); }

 private:
  void choose(CareStage stage);
};
