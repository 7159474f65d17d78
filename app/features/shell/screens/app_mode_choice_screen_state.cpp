#include "features/shell/screens/app_mode_choice_screen_state.h"

#include "features/account_sync/providers/cloud_providers.h"
#include "features/shell/providers/app_mode_provider.h"

bool AppModeChoiceScreenState::cloudAvailable() { return watch(cloudEndpointProvider).has_value(); }

void AppModeChoiceScreenState::useLocally() {
  try {
    holderOf(appModeProvider).save(AppMode{});
  } catch (const std::exception&) {
    snackBars()->show(tr("操作未完成，原记录仍保留，请重试。"));
  }
}
