#pragma once
#include "core/db/local_records_notifier.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"

// The workspace of the account that is signed in; empty while its account cannot be used. It stays the same
// object until another account signs in, or none is left.
class CloudWorkspaceHolder : public Holder<std::shared_ptr<CloudSyncStore>> {
 private:
  void make() override;

  std::shared_ptr<CloudSyncStore> last;
};
extern const Provider<CloudWorkspaceHolder> cloudWorkspaceProvider;

// What screens show of it. It is read again when something is written, whoever has done it.
struct CloudWorkspaceData {
  CloudSyncStatus status;
  std::vector<CloudBabyRecord> babies;
  Records<CloudReplica> entries;  // the latest first
  Records<CloudDraft> drafts;     // the last edited first

  std::optional<CloudBabyRecord> baby(const QString& id) const;

  int pending() const;    // entries that only wait to be sent
  int conflicts() const;  // between which the user has to choose
  int blocked() const;    // that the service does not take
};
class CloudWorkspaceDataNotifier : public DatabaseNotifier<std::optional<CloudWorkspaceData>> {
 public:
  CloudWorkspaceDataNotifier();

 private:
  std::optional<CloudWorkspaceData> readDatabase() override;
  bool readAhead() override;
  bool concerns(const ChangedRows& rows) override;
};
extern const Provider<CloudWorkspaceDataNotifier> cloudWorkspaceDataProvider;

// How it stands with the cloud, for who need not know the entries: they are counted, not read.
struct CloudWorkspaceCounts {
  CloudSyncStatus status;
  int unsent = 0;    // entries that are still to go to the cloud
  int toReview = 0;  // that wait for the user, and babies that the service has refused

  bool operator==(const CloudWorkspaceCounts&) const = default;
};
class CloudWorkspaceCountsNotifier : public DatabaseNotifier<std::optional<CloudWorkspaceCounts>> {
 public:
  CloudWorkspaceCountsNotifier();

 private:
  std::optional<CloudWorkspaceCounts> readDatabase() override;
  bool concerns(const ChangedRows& rows) override;
};
extern const Provider<CloudWorkspaceCountsNotifier> cloudWorkspaceCountsProvider;

// The entries of a workspace, named by its `scope`, that were erased for good: nobody may go on showing them.
class CloudErasedIdsNotifier : public DatabaseNotifier<QSet<QString>> {
 public:
  explicit CloudErasedIdsNotifier(QString scope);

 private:
  QSet<QString> readDatabase() override;

  const QString scope;
};
extern const ProviderFamily<CloudErasedIdsNotifier, QString> cloudErasedIdsProvider;

// How an entry stands with the cloud, for lists.
QString cloudRecordStatus(const CloudReplica& replica, const CloudSyncStatus& status);
