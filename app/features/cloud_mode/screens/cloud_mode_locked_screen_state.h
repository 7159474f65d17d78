#pragma once
#include "features/account/screens/cloud_account_screen_state.h"

// In the place of the memories while their cloud space is not that of the account signed in.
class CloudModeLockedScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT

 public:
  Q_INVOKABLE void openAccount() { CloudAccountScreenState::open(); }
};
