#pragma once
#include "core/navigation/screen_state.h"
#include "features/parenting/models/parenting_record.h"

void openSupplementPlanEditor(std::optional<BabySupplementPlan> plan = {});  // none for a new one

class SupplementPlanEditorState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};
