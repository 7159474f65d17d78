/*
 * Holds the answers of the setup in memory until finish() hands them over with the draft they
 * started from. Loading fills the name and both dates from what is stored, and the chosen stage
 * decides which date is shown and picked. finish() does nothing without both a stage and a draft.
 */
#include "features/shell/screens/stage_onboarding_screen_state.h"

#include <QLocale>

#include "features/knowledge/providers/knowledge_providers.h"
#include "features/profile/widgets/family_dates.h"

StageOnboardingScreenState::StageOnboardingScreenState() {
  load();
  holderOf(stageGuidesProvider(AppText::languageTag()));  // asks for them: the home is to show one at once
}

void StageOnboardingScreenState::load() {
  draft = CareStageSetupController::load();
  if (draft) {
    name = draft->snapshot.name();
    dates[0] = draft->snapshot.dueDate();
    dates[1] = draft->snapshot.birthDate();
  }
  emit changed();
}

QString StageOnboardingScreenState::dateText() const {
  // The bool serves as the index: false gives 0, the due date, and true gives 1, the birth date.
  const auto& shown = dates[parenting()];
  return shown ? QLocale().toString(*shown, tr("yyyy年MM月dd日")) : QString();
}

bool StageOnboardingScreenState::begun() const {
  // Names are compared trimmed, so an added space alone does not count as begun.
  return draft && (name.trimmed() != draft->snapshot.name().trimmed() ||
                   dates[0] != draft->snapshot.dueDate() || dates[1] != draft->snapshot.birthDate());
}

void StageOnboardingScreenState::choose(bool parenting) {
  stage = parenting ? CareStage::parenting : CareStage::pregnancy;
  error.clear();
  emit changed();
}

void StageOnboardingScreenState::back() {
  stage.reset();
  emit changed();
}

Job<> StageOnboardingScreenState::pickDate() {
  const auto picked = co_await (parenting() ? pickBirthDate(date()) : pickDueDate(date()));
  // Without a picked date the earlier one stays, and so does the error on show.
  if (!picked) co_return;
  date() = picked;
  error.clear();
  emit changed();
}

void StageOnboardingScreenState::finish(bool skipDetails) {
  if (!stage || !draft) return;
  error.clear();
  try {
    CareStageSetupController::completeOnboarding(*draft, *stage, date(), name, skipDetails);
  } catch (const std::exception& failure) {
    // Stage, draft and typed values are left as they are, so finish() can be called again.
    error = messageOf(failure, tr("设置未能保存，请重试"));
  }
  emit changed();
}

void StageOnboardingScreenState::restart() {
  stage.reset();
  error.clear();
  load();
}
