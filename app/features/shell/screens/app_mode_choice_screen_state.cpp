/*
 * Offers local use or signing in, and passes a failure of either to cloudError(). Local use stores
 * a default AppMode; signing in is left to the cloud setup.
 */
#include "features/shell/screens/app_mode_choice_screen_state.h"

#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_providers.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_mode/screens/open_cloud_mode_setup.h"
#include "features/profile/providers/app_mode_provider.h"

bool AppModeChoiceScreenState::cloudAvailable() { return watch(cloudEndpointProvider).has_value(); }

void AppModeChoiceScreenState::useLocally() {
  // Reload and refresh must precede the check, or it would judge by what this window had loaded
  // earlier.
  Preferences::instance().reload();
  holderOf(appModeProvider).refresh();
  if (read(appModeProvider).valueOr({})) return;  // it was chosen in another window meanwhile
  try {
    holderOf(appModeProvider).save(AppMode{});
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}

Job<> AppModeChoiceScreenState::signIn() {
  // A second call while one is in progress ends here.
  if (working()) co_return;
  const auto work = startWork();
  try {
    co_await openCloudModeSetup(*this);
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}
