#include "features/parenting/screens/supplement_plan_editor_state.h"

#include "core/navigation/navigator.h"

void openSupplementPlanEditor(std::optional<BabySupplementPlan>) {
  Navigator::instance().push(std::make_unique<SupplementPlanEditorState>());
}
