#pragma once
#include <array>

#include "core/navigation/screen_state.h"
#include "features/profile/models/care_stage.h"

// The two record pages of a stage, one of them on show. Other screens open one through recordsSubTabProvider.
class RecordsHubScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool parenting READ parenting CONSTANT)
  Q_PROPERTY(int tab READ tab NOTIFY changed)

 public:
  explicit RecordsHubScreenState(CareStage stage) : stage(stage) {}

  bool parenting() const { return stage == CareStage::parenting; }
  int tab();
  Q_INVOKABLE void selectTab(int index);
  Q_INVOKABLE ScreenState* page(int index);

 private:
  std::unique_ptr<ScreenState> makePage(int index) const;

  const CareStage stage;
  std::array<std::unique_ptr<ScreenState, QScopedPointerDeleteLater>, 2> pages;  // their views go first
};
