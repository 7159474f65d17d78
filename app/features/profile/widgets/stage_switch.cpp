/*
 * Shows the current care stage and lets the user change it. The sheet answers with a bool for the
 * stage: pregnancy is saved at once, while parenting only pushes the transition page, after a
 * check for unsaved input.
 */
#include "features/profile/widgets/stage_switch.h"

#include "core/navigation/navigator.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/screens/parenting_transition_screen_state.h"
#include "ui/dialogs/unsaved_changes_guard.h"

QString StageSwitch::label() {
  const auto stage = watch(careStageProvider).valueOr({});
  return stage ? careStageLabel(*stage) : QString();
}

bool StageSwitch::parenting() { return watch(careStageProvider).valueOr({}) == CareStage::parenting; }

Job<> StageSwitch::showCareStageSheet() {
  // An unknown stage counts as pregnancy, so choosing pregnancy then ends without a save.
  const CareStage before = parenting() ? CareStage::parenting : CareStage::pregnancy;
  const QVariant answer =
      co_await Navigator::instance().showSheet(std::make_unique<CareStageSheetState>(before));
  // An invalid QVariant means no choice. It must be caught before toBool(), which would turn it
  // into false and so into pregnancy.
  if (!answer.isValid()) co_return;
  const CareStage chosen = answer.toBool() ? CareStage::parenting : CareStage::pregnancy;
  if (chosen == before) co_return;
  if (chosen == CareStage::parenting) {
    openParentingTransition();
    co_return;
  }
  try {
    holderOf(careStageProvider).save(chosen);
  } catch (const std::exception&) {
    snackBars()->show(tr("设置未能保存，请重试"));
  }
}

// The tabs of the pregnancy go with it, and what was typed there.
// In cloud mode the page closes with the other cloud pages when the account stops being usable.
static Job<> openTransition(Navigator& navigator) {
  // The question comes up only when something is unsaved; a refusal leaves the page unopened.
  if (UnsavedChangesGuard::anyDirty() && !co_await confirmDiscard()) co_return;
  const auto mode = read(appModeProvider).valueOr({});
  navigator.push(std::make_unique<ParentingTransitionScreenState>(),
                 {.name = mode && mode->cloud() ? "/cloud/stage-transition" : "/care/stage-transition"});
}
void StageSwitch::openParentingTransition() { openTransition(Navigator::instance()); }
