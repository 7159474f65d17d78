#include "features/shell/screens/app_mode_choice_screen_state.h"

#include "features/account_sync/providers/cloud_providers.h"
#include "features/account_sync/widgets/cloud_error.h"
#include "features/shell/providers/app_mode_provider.h"
#include "features/shell/screens/open_cloud_mode_setup.h"

bool AppModeChoiceScreenState::cloudAvailable() { return watch(cloudEndpointProvider).has_value(); }
bool AppModeChoiceScreenState::syncs() { return setupStartsSync && cloudAvailable(); }

void AppModeChoiceScreenState::useLocally() {
  try {
    holderOf(appModeProvider).save(AppMode{});
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}

Job<> AppModeChoiceScreenState::signIn() {
  if (std::exchange(busy, true)) co_return;
  emit changed();
  try {
    auto setup = openCloudModeSetup();
    co_await std::move(setup);
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
  busy = false;
  emit changed();
}
