#pragma once
#include "core/state/provider.h"
#include "features/cloud_workspace/services/cloud_sync_engine.h"

struct CloudSyncUiState {
  std::optional<QString> scope;      // of the workspace that this is about
  std::function<QString()> message;  // how the last run failed, in the language of the moment; may be empty
  bool busy = false;
};

// Brings the journal of the account in step with the cloud when somebody asks for it. It ends at once when
// the account signs out.
class CloudSyncNotifier : public Holder<CloudSyncUiState> {
 public:
  CloudSyncNotifier();
  Job<> run();  // never fails; while it runs already, nothing more is done

  // What the features above this one do at the end of each run that went well.
  using FollowUp = std::function<Job<>(std::shared_ptr<CloudSignIn> cloud)>;
  void addFollowUp(FollowUp work) { followUps.push_back(std::move(work)); }

 private:
  Job<std::function<QString()>> follow(std::shared_ptr<CloudSignIn> cloud);
  void endUnwanted();

  std::unique_ptr<CloudSyncEngine> engine;  // while it runs
  std::vector<FollowUp> followUps;
};
extern const Provider<CloudSyncNotifier> cloudSyncProvider;
