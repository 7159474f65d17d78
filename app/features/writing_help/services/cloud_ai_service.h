#pragma once
#include "features/writing_help/services/cloud_ai_api.h"
#include "features/writing_help/services/cloud_ai_store.h"

// Brings the tasks of the writing help to the service and its answers into the workspace. Made for one
// action. An answer is kept also when the page that asked has gone meanwhile: only what is about to leave
// this machine stays here then.
class CloudAIService : public QObject {
  Q_OBJECT

 public:
  CloudAIService(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<CloudSignIn> cloud)
      : cloud(std::move(cloud)), store(std::move(store)) {}

  // Sends the text of a task that the service may not have yet, if `isWanted` still says so and the model is
  // offered as the user has agreed to it.
  Job<> submit(QString id, CloudAIStore::IsCurrent isWanted);
  Job<> refresh(QString id);
  Job<> cancel(QString id);
  Job<> endCancelled();  // all that were given up, wherever they were begun

  CloudAIStore tasks() const { return CloudAIStore(*store); }

  const std::shared_ptr<CloudSignIn> cloud;

 private:
  Job<> settle(QString id);

  const std::shared_ptr<CloudSyncStore> store;
};
