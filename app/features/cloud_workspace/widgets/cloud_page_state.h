#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "core/navigation/loading_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

// A page on one workspace, shown in a CloudPage. It is locked while that is not the workspace of the account
// signed in. While the account is read or checked, all stays as it was.
class CloudPageState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString scope MEMBER scope CONSTANT)
  Q_PROPERTY(bool locked READ locked NOTIFY changed)
  Q_PROPERTY(bool erased READ erased NOTIFY changed)    // the entry that it shows was erased for good
  Q_PROPERTY(bool syncing READ syncing NOTIFY changed)  // a pass runs

 public:
  bool locked() { return !store() && !accountPending(); }
  bool loading() override;
  bool failed() override;
  virtual bool erased() { return false; }
  virtual bool syncing();

 protected:
  explicit CloudPageState(const QString& scope);

  // The workspace of the account signed in; while that is read, the one with which the program is used.
  static QString currentScope();

  std::shared_ptr<CloudSyncStore> store();  // none while the page is locked, or nobody knows
  const CloudWorkspaceData data();          // then it is empty; constant, or a loop would copy its lists

  // Changes the workspace. A failure is told on this page, and changes nothing.
  bool perform(const std::function<void(CloudSyncStore& store)>& action);

  CloudSignIn& cloud();  // to ask the service; it goes with the page, and while that is locked this fails

  const QString scope;

 private:
  bool accountPending();
  const std::optional<CloudWorkspaceData>& known();

  std::shared_ptr<CloudSyncStore> knownStore;
  std::optional<CloudWorkspaceData> knownData;
  std::shared_ptr<CloudSignIn> signIn;
};

// A page on one of its journal entries.
class CloudEntryPageState : public CloudPageState {
  Q_OBJECT

 public:
  CloudEntryPageState(const QString& scope, const QString& entryId)
      : CloudPageState(scope), entryId(entryId) {}

  bool erased() override;

 protected:
  std::shared_ptr<const CloudReplica> entry();  // none: the workspace does not have it

  // The revision to change after a question about it: the cloud may have confirmed the same meanwhile.
  qint64 revisionOf(const CloudReplica& seen);

  const QString entryId;

 private:
  Records<CloudReplica> searched;  // a page asks for its entry with each key that is pressed
  std::shared_ptr<const CloudReplica> found;
};
