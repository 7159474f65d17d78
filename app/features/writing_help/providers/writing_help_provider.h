#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "core/db/local_records_notifier.h"
#include "features/writing_help/models/cloud_ai_task.h"

// Whether this build has the writing help. Without it nothing but the mark on entries tells of it.
extern const StateProvider<bool> cloudAIEnabledProvider;

// The tasks of one entry in the workspace at work, newest first. Each page has its own.
class CloudAITasks : public DatabaseNotifier<std::vector<CloudAITask>> {
 public:
  explicit CloudAITasks(QString entryId) : DatabaseNotifier({"cloud_ai_task"}), entryId(std::move(entryId)) {}

 private:
  std::vector<CloudAITask> readDatabase() override;

  const QString entryId;
};

// Ends with the service, after each sync, all tasks that were given up: as long as one of them is not
// confirmed, the help takes no new ones, and its own page may be out of reach. Also where the help is
// switched off: another build may have left them.
class CloudAICancellations : public Holder<bool> {
 public:
  CloudAICancellations();

 private:
  Job<> end(std::shared_ptr<CloudSignIn> cloud);
};
extern const Provider<CloudAICancellations> cloudAICancellationsProvider;
