#pragma once
#include "core/navigation/screen_state.h"
#include "features/account/providers/cloud_account_provider.h"

// Hides what is in the cloud while the user is with another program, asks after the session on the return,
// and closes the cloud's pages when it has ended.
class CloudLifecycleGuard : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool covered READ covered NOTIFY changed)

 public:
  CloudLifecycleGuard();

  bool covered();

 private:
  void comeBack();
  void follow(const AsyncValue<CloudAccountState>& before, const AsyncValue<CloudAccountState>& now);
  void closePages();

  bool closing = false;  // the pages are about to go, and no longer seen
};
