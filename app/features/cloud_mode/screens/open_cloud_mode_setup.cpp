#include "features/cloud_mode/screens/open_cloud_mode_setup.h"

#include "features/account/screens/cloud_account_screen_state.h"
#include "features/cloud_mode/screens/cloud_mode_setup_screen_state.h"

Job<> openCloudModeSetup(ViewState&) {
  const QVariant signedIn = co_await CloudAccountScreenState::open(true);
  if (!signedIn.toBool()) co_return;
  co_await CloudModeSetupScreenState::open();
}
