#pragma once
#include "core/cloud/cloud_scope.h"
#include "core/db/records.h"
#include "features/cloud_workspace/models/cloud_draft.h"
#include "features/cloud_workspace/models/cloud_replica.h"
#include "features/cloud_workspace/models/cloud_sync_page.h"

struct CloudSyncStatus {
  bool enabled = false;        // sync is switched on
  bool motherConsent = false;  // the mother's diary may leave this machine
  bool recovering = false;     // all entries are being compared with the service's
  std::optional<QString> cursor, lastError;

  bool operator==(const CloudSyncStatus&) const = default;
};

// The right to keep a workspace in step, which one pass at a time has. It ends 90 seconds after it was last
// renewed, and when the settings change.
struct CloudSyncLease {
  QString owner;
  qint64 epoch;
};

// The workspace of one account in the local database: its settings, the replicas of its journal, and what is
// still to be sent. Every operation is one transaction. What cannot be done fails with a CloudFailure, or
// with a DatabaseError, and leaves all as it was.
//
// Other parts of the workspace are small classes over this one, made where they are used:
//
//   CloudErasureStore(*store).applyErasure(lease, id);
class CloudSyncStore {
 public:
  using OpenDatabase = std::function<SqliteDatabase&()>;
  CloudSyncStore(OpenDatabase open, CloudScope scope);

  const CloudScope scope;

  // --- Settings and lease
  CloudSyncStatus status();
  void configure(bool enabled, bool motherConsent);  // ends any lease

  std::optional<CloudSyncLease> acquire();  // none: sync is switched off; "busy": another pass has it
  void renew(const CloudSyncLease& lease);
  // Says how the pass ended. A lease that was lost changes nothing.
  void release(const CloudSyncLease& lease, bool complete = false, const std::optional<QString>& error = {});

  std::optional<qint64> restoreGeneration();  // as the service last named it
  void observeRestoreGeneration(qint64 generation);

  // --- The journal, for screens. Each edit names the local revision that the user saw.
  Records<CloudReplica> entries();  // the latest first
  Records<CloudDraft> drafts();     // the last edited first; CloudDraftStore changes them
  bool readAhead();                 // a part of both; false: all are read
  std::optional<CloudReplica> get(const QString& id);
  CloudReplica setDeleted(const QString& id, bool deleted, qint64 expectedRevision);

  struct Resolution {
    CloudConflictChoice choice;
    qint64 remoteVersion;               // that the user saw
    std::optional<QString> mergedBody;  // instead of the one chosen
    bool restoreConfirmed = false;      // the service has it in the trash
  };
  CloudReplica resolve(const QString& id, const Resolution& resolution, qint64 expectedRevision);

  // --- The journal, for a pass
  std::optional<CloudPendingWrite> next(const CloudSyncLease& lease);  // to be sent
  // To be asked about instead: after it may have been sent, the user has withdrawn the consent for it, or the
  // entry from those who would read it.
  std::optional<CloudPendingWrite> nextSettlement(const CloudSyncLease& lease);
  void acknowledge(const CloudSyncLease& lease, const CloudPendingWrite& write, const CloudJournal& returned);
  void acknowledgeCancellation(const CloudSyncLease& lease, const CloudPendingWrite& write);  // never done
  void rejectWrite(const CloudSyncLease& lease, const CloudPendingWrite& write, const QString& code);
  void rejectConflict(const CloudSyncLease& lease, const CloudPendingWrite& write,
                      const CloudJournal& current, const QString& code);
  void applyPage(const CloudSyncLease& lease, const CloudSyncPage& page, const std::optional<QString>& sent);

  // --- What the operations of all stores are made of. Whoever changes something with them holds a
  // Transaction on the database and commits it.
  SqliteDatabase& database();  // opened, and with the settings of this workspace

  void checkLease(const CloudSyncLease& lease);  // "sync_paused" when it was lost
  bool recovering();                             // a recovery is under way
  void requireNoRecovery();                      // "recovery_in_progress"

  std::optional<CloudReplica> replica(const QString& id);
  // Stores it under its revision, and that in its history too.
  void persist(const CloudReplica& replica, const QString& reason);
  // Whether the user may edit it: fails when another version, or another one's entry, is stored.
  void requireEditable(const std::optional<CloudReplica>& current, const QString& id,
                       qint64 expectedRevision);
  CloudReplica save(const CloudJournal& entry, qint64 expectedRevision);  // an edit; 0 for a new entry
  void forget(const QString& id);                                         // with its history
  bool hasUnsent(const QString& id);                                      // also where it cannot be read

  // By the ids of their entries. One that can no longer be read goes: its entry is sent anew, and the service
  // knows by the version whether it had come to that.
  std::vector<CloudPendingWrite> pendingWrites();
  bool isPending(const QString& entryId);
  CloudReplica checkPending(const CloudSyncLease& lease, const CloudPendingWrite& write);
  void dropWrite(const QString& entryId);

  static Instant now();  // as the tables keep times: in UTC, to the millisecond

 private:
  friend class CloudLeaseGuard;

  bool touchesMother(const CloudPendingWrite& write);
  bool wasWithdrawn(const CloudPendingWrite& write);
  std::optional<CloudPendingWrite> queueNext(bool motherConsent);
  CloudPendingWrite queue(CloudReplica replica);
  bool wasRefused(const QString& id);  // as its text is now
  bool isOnlyCopied(const CloudReplica& replica);
  std::shared_ptr<const CloudJournal> before(const CloudReplica& now);
  void takeIn(CloudReplica& replica, const CloudJournal& incoming, const QString& conflict);
  template<class Change>
  void endWrite(const CloudSyncLease& lease, const CloudPendingWrite& write, const char* reason,
                Change change);

  void apply(const CloudChange& change);
  void upsert(std::optional<CloudReplica> current, const CloudJournal& incoming);
  void remove(std::optional<CloudReplica> current, const QString& id);

  const OpenDatabase open;
  QPointer<SqliteDatabase> prepared;
  TableRecords<CloudReplica> replicas;
  TableRecords<CloudDraft> draftRecords;
};

// Ends a lease with the pass that holds it, also with one that is dropped while it waits: then nothing else
// that the pass knew need still be there.
class CloudLeaseGuard {
 public:
  CloudLeaseGuard(const CloudSyncStore& store, CloudSyncLease lease);
  CloudLeaseGuard(const CloudLeaseGuard&) = delete;
  ~CloudLeaseGuard();

 private:
  const CloudSyncStore::OpenDatabase open;
  const QString scope;
  const CloudSyncLease lease;
};
