#pragma once
#include "core/async/turns.h"
#include "core/state/provider.h"
#include "features/cloud_workspace/services/cloud_sync_engine.h"

struct CloudSyncUiState {
  std::optional<QString> scope;      // of the workspace that this is about
  std::function<QString()> message;  // how the last run failed, in the language of the moment; may be empty
  bool busy = false;
};

// Brings the journal of the account in step with the cloud, one run after another. They end at once when the
// account signs out.
class CloudSyncNotifier : public Holder<CloudSyncUiState> {
 public:
  CloudSyncNotifier();
  // Somebody has asked for it. It never fails; while it runs already, it looks again at its end.
  Job<> run();

  // For who syncs without being asked: no page shows it. It fails with a CloudFailure; false: the time was up
  // before all was done.
  Job<bool> runUnseen(std::shared_ptr<CloudSignIn> cloud, QDeadlineTimer until);

  // What the features above this one do at the end of each run that went well.
  using FollowUp = std::function<Job<>(std::shared_ptr<CloudSignIn> cloud)>;
  void addFollowUp(FollowUp work) { followUps.push_back(std::move(work)); }

 private:
  Job<bool> bringInStep(std::shared_ptr<CloudSignIn> cloud, QDeadlineTimer until);
  Job<std::function<QString()>> follow(std::shared_ptr<CloudSignIn> cloud);
  void endUnwanted();

  std::shared_ptr<CloudSignIn> asked;       // for the run that is shown
  bool again = false;                       // asked for once more meanwhile
  std::unique_ptr<CloudSyncEngine> engine;  // while it runs
  Turns turns;
  std::vector<FollowUp> followUps;
};
extern const Provider<CloudSyncNotifier> cloudSyncProvider;
