#include "features/shell/screens/stage_onboarding_screen_state.h"

#include <QLocale>

#include "core/time/instant.h"
#include "ui/dialogs/date_picker_state.h"

StageOnboardingScreenState::StageOnboardingScreenState() { load(); }

void StageOnboardingScreenState::load() {
  draft = CareStageSetupController::load();
  name = draft.snapshot.name();
  dates[0] = draft.snapshot.dueDate();
  dates[1] = draft.snapshot.birthDate();
}

QString StageOnboardingScreenState::dateText() const {
  const auto& shown = dates[parenting()];
  return shown ? QLocale().toString(*shown, tr("yyyy年MM月dd日")) : QString();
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
  const QDate today = Instant::now().date();
  const auto picked = co_await showTandriDatePicker(
      parenting()
          ? DateQuestion{QDate(2000, 1, 1), date().value_or(today), today, [] { return tr("宝宝出生日期"); }}
          : DateQuestion{today.addDays(-30), date().value_or(today.addDays(90)), today.addDays(300),
                         [] { return tr("选择预产期"); }});
  if (!picked) co_return;
  date() = picked;
  error.clear();
  emit changed();
}

void StageOnboardingScreenState::finish(bool skipDetails) {
  if (!stage) return;
  error.clear();
  try {
    CareStageSetupController::completeOnboarding(draft, *stage, date(), name, skipDetails);
  } catch (const std::exception& failure) {
    error = messageOf(failure, tr("设置未能保存，请重试"));
  }
  emit changed();
}

void StageOnboardingScreenState::restart() {
  stage.reset();
  error.clear();
  load();
  emit changed();
}
