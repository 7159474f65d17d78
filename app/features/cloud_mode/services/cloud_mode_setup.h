#pragma once
#include "core/async/progress.h"
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"

// Turns an installation that was used locally into one that works with a workspace. Each step can be done
// again: what was cut off at any point goes on from there the next time, and nothing goes twice.
class CloudModeSetup : public QObject {
 public:
  CloudModeSetup(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<CloudSignIn> cloud)
      : store(std::move(store)), cloud(std::move(cloud)) {}

  // The records of this machine belong to one workspace and one baby for good: "care_binding_conflict".
  void checkBinding(const QString& babyId);
  Job<> confirmBaby(QString babyId);  // the service has it: "baby_setup_pending"
  Job<> copyHistory(QString babyId, Progress progress);
  void bind(const QString& babyId);

 private:
  const std::shared_ptr<CloudSyncStore> store;
  const std::shared_ptr<CloudSignIn> cloud;
};
