#include "features/shell/screens/stage_onboarding_screen_state.h"

#include "features/shell/providers/app_navigation_provider.h"

void StageOnboardingScreenState::choose(CareStage stage) {
  try {
    holderOf(careStageProvider).save(stage);
  } catch (const std::exception&) {
    snackBars()->show(tr("设置未能保存，请重试"));
  }
}
