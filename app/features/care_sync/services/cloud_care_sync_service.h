#pragma once
#include <QDeadlineTimer>
#include <QPointer>

#include "core/cloud/cloud_sign_in.h"
#include "core/db/database.h"
#include "features/care_sync/services/care_changes.h"
#include "features/care_sync/services/care_step.h"

struct CloudCareUploadSummary {
  int checked = 0;          // all records that this machine keeps in step
  int uploaded = 0;         // new or changed
  int deleted = 0;          // in the cloud, as before here
  int unchanged = 0;        // needed nothing
  int needsReview = 0;      // are held back until the user has looked at them
  bool unfinished = false;  // the time was up: more is to be sent
};

struct CloudCareImportSummary {
  int saved = 0;        // new here, or replaced by what the cloud has
  int unchanged = 0;    // needed nothing
  int needsReview = 0;  // wait for the user
};

// A record that is not the same here and in the cloud. It waits for the user.
struct CloudCareConflict {
  QString cloudId, kind;
  QString reason;  // "version_conflict", "cloud_record_deleted", "cloud_history_changed",
                   // "cloud_record_missing", "sleep_overlap" or "refused"
  std::optional<CloudCareRecord> remote;  // none: the cloud has none, or it has not been read again
  std::optional<QString> localHash;       // none: the record was deleted here
  std::optional<Instant> recordTime;      // here, of one that the cloud refuses; a plan has none

  bool operator==(const CloudCareConflict&) const = default;
};

// Keeps the care records of this machine and those of one baby in the cloud in step: made for one pass, or
// for one screen. What cannot be done fails with a CloudFailure, and can simply be done again.
//
// Its parts: CareChanges marks what is to be compared, CareMapping translates between rows and records,
// CareImport takes records in. Each transaction of a pass is a CareStep.
//
//   const CloudCareUploadSummary summary = co_await service.uploadAll();
class CloudCareSyncService : public QObject {
  Q_OBJECT

 public:
  using OpenDatabase = std::function<SqliteDatabase&()>;
  CloudCareSyncService(std::shared_ptr<CloudSignIn> cloud, QString babyId,
                       OpenDatabase open = AppDatabase::instance);

  // The first one that may bind decides to which account and baby the records of this machine belong.
  Job<CloudCareUploadSummary> uploadAll(bool allowBind = true);

  // For who is not with it: after the cloud has come back from a backup it gets again what it has lost, and
  // only what differs there waits for the user. False: the time was up before all was sent.
  Job<bool> uploadUnseen(QDeadlineTimer until = QDeadlineTimer::Forever);

  Job<Records<CloudCareRecord>> records();  // all that the cloud has of this baby, deleted ones too

  Job<CloudCareImportSummary> downloadChanges();
  // Without `applyCleanRemoteChanges` records that exist here wait for the user even when only the cloud has
  // changed them.
  Job<CloudCareImportSummary> importRecords(Records<CloudCareRecord> records,
                                            bool applyCleanRemoteChanges = false);

  int conflictCount();
  bool needsRecovery();  // some are held back since the cloud came back from a backup, and nobody has looked
  std::vector<CloudCareConflict> conflicts(int most = -1);  // newest first; -1: all
  // What the user decides is about what he saw: if that has changed, both fail with "version_conflict".
  void keepLocal(const CloudCareConflict& seen);  // and hold the record back from the cloud
  Job<> acceptRemote(CloudCareConflict seen);     // take what the cloud has
  // Looks again at what is held back since the cloud came back from a backup; gives how many that were.
  Job<int> reconcileRecovery();

 signals:
  void progressed(int done, int all);  // of the records that an upload has to look at

 private:
  using Lease = std::shared_ptr<const CareLease>;
  using Slice = QDeadlineTimer;
  struct Source {  // a row of a record table
    QByteArray table;
    qint64 row;
  };
  struct CareWrite;  // what is on its way to the cloud
  struct Outbox;

  bool isOurs(const CloudCareRecord& record) const {
    return record.accountId == cloud->session.accountId && record.babyId == babyId;
  }
  Lease lease(bool allowBind) { return std::make_shared<CareLease>(space, allowBind); }

  // Long work on the database, with a turn of the event loop after every few milliseconds.
  static constexpr std::chrono::milliseconds sliceTime{8};
  static QCoro::Task<> turn();
  Job<> inSlices(std::function<bool(const Slice& slice)> work);  // which says whether there is more
  Job<> inSteps(Lease lease, size_t count, std::function<void(CareStep& step, size_t index)> work);

  std::optional<qint64> knownGeneration();
  Job<> compareGeneration(Lease lease, bool failOnChange);
  Job<> holdBackAll(Lease lease);

  // Upload
  Job<CloudCareUploadSummary> upload(bool allowBind, QDeadlineTimer until);  // without what is only counted
  Job<std::vector<Source>> findChanges(Lease lease);
  Job<> markAll();
  std::vector<Source> marked();
  bool hasBeenInStep();  // with the cloud: some of these records, at some time
  Job<> registerRows(Lease lease, std::vector<Source> sources);
  Job<> registerLinked(Lease lease, Source source);
  Job<> registerTombstones(Lease lease);
  Job<std::optional<CloudCareRecord>> fetch(QString cloudId);
  std::optional<CareWrite> prepare(CareStep& step, const Source& source);
  void prepareNext(Lease lease, Outbox& outbox);
  Job<> sendAll(Lease lease, std::shared_ptr<Outbox> outbox);
  Job<> sendNext(Lease lease, std::shared_ptr<Outbox> outbox);
  Job<> send(Lease lease, CareWrite write, std::shared_ptr<Outbox> outbox);
  Job<> refused(Lease lease, CareWrite write, CloudFailure failure);

  // Import
  struct Listed {
    Records<CloudCareRecord> records;
    int agreeing = 0;  // further ones
    QHash<QString, CareChanges::Page> pages;
  };
  enum Listing { differing, everything };
  Job<Listed> list(Lease lease, std::optional<QSet<QString>> ids, Listing listing = differing);

  // Conflicts
  struct Found {  // what a record that is held back has become in the cloud
    QString cloudId;
    std::shared_ptr<const CloudCareRecord> record;
    const char* missing = nullptr;  // else the reason why there is none
  };
  void settle(const CloudCareRecord& refused);
  Job<Found> find(Lease lease, QString cloudId);
  void reconcile(CareStep& step, const Found& found, const char* reason);

  const std::shared_ptr<CloudSignIn> cloud;
  const QString babyId;
  const CareSpace space;
  bool generationCompared = false;
};
