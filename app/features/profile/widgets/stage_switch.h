#pragma once
#include "core/navigation/screen_state.h"
#include "features/profile/models/care_stage.h"

// Lets the user change the stage: back to pregnancy at once, to parenting through its own page.
class StageSwitch : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString label READ label NOTIFY changed)  // empty while no stage is known
  Q_PROPERTY(bool parenting READ parenting NOTIFY changed)

 public:
  QString label();
  bool parenting();

  Q_INVOKABLE Job<> showCareStageSheet();
  static void openParentingTransition();
};

// The sheet's two options; it closes with the chosen stage.
class CareStageSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool parenting MEMBER parenting CONSTANT)

 public:
  explicit CareStageSheetState(CareStage current) : parenting(current == CareStage::parenting) {}
  Q_INVOKABLE void choose(bool parenting) { close(parenting); }

 private:
  const bool parenting;
};
