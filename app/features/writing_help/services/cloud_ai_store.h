#pragma once
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/writing_help/models/cloud_ai_task.h"

// The tasks of the writing help in a workspace, of which one at a time is under way. Nothing is sent before
// it is kept here. A draft changes only by adoptAI() and restoreAIOriginal(), if it still is what the task
// began with: the user's own text is in it until then, and with the task from then on.
class CloudAIStore {
 public:
  explicit CloudAIStore(CloudSyncStore& store) : store(store) {}

  // Of an entry, newest first.
  std::vector<CloudAITask> aiTasks(const QString& entryId);
  CloudAITask aiTask(const QString& id);  // "not_found"

  struct Consent {
    bool toSend = false;    // this text to the provider of this model
    bool ofRights = false;  // the user may submit it, with the guardian's permission
  };
  CloudAITask prepareAI(const CloudDraft& draft, const CloudAIModel& model, const QString& style,
                        Consent consent);
  void acceptAI(const QString& id, const CloudAIJob& job);  // late news change nothing

  using IsCurrent = std::function<bool()>;  // whether the user still wants it
  CloudDraft adoptAI(const QString& id, const CloudDraft& draft, const IsCurrent& isCurrent);
  CloudDraft restoreAIOriginal(const QString& id, const CloudDraft& draft, const IsCurrent& isCurrent);

  void cancelAI(const QString& id);
  void finishAICancel(const QString& id);  // the service has confirmed it

  // All tasks that were given up and not confirmed: by the user, with their entry, or because they are of no
  // use any more. One of them is enough to refuse new ones.
  QStringList unconfirmedCancellations();

 private:
  CloudDraft current(const CloudDraft& draft);
  void requireSource(const CloudAITask& task, const CloudDraft& draft);
  bool isHeld(const std::optional<CloudReplica>& replica);
  void giveUp(const std::string& condition, const SqlValue& value);

  CloudSyncStore& store;
};
