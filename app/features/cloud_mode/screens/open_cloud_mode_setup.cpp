#include "features/cloud_mode/screens/open_cloud_mode_setup.h"

#include "features/account/screens/cloud_account_screen_state.h"
#include "features/cloud_mode/screens/cloud_mode_setup_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"

Job<> openCloudModeSetup(ViewState&) {
  const QVariant signedIn = co_await CloudAccountScreenState::open(true);
  const auto mode = read(appModeProvider).valueOr({});
  if (!signedIn.toBool() || (mode && mode->cloud())) co_return;  // who is in the cloud need not move there
  co_await CloudModeSetupScreenState::open();
}
