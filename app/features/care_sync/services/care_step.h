#pragma once
#include <QPointer>

#include "core/db/sqlite_database.h"
#include "features/care_sync/services/care_mapping.h"

// Whose care records are kept in step, and where they lie here.
struct CareSpace {
  std::function<SqliteDatabase&()> open;
  QString scope, babyId;
  std::function<void()> guard;  // fails when the user may no longer do this
};

// The right to keep the records in step, which one pass at a time has: until its object goes, or for two
// minutes after its last step.
class CareLease {
 public:
  CareLease(CareSpace space, bool allowBind);  // "care_sync_busy"
  ~CareLease();
  CareLease(const CareLease&) = delete;
  void renew() const;  // without a step: before something that may take long

  const CareSpace space;
  const QString owner;

 private:
  QPointer<SqliteDatabase> database;
};

// What this machine knows of a record in the cloud.
struct CareReplica {
  QString cloudId;
  QByteArray table;  // where the record lies here
  qint64 row;
  qint64 version = 0;  // that both had last; 0: the cloud has never had it
  QString hash = "";   // of what the cloud had then
  std::optional<QString> snapshot;
  bool deleted = false;            // here
  std::optional<QString> blocked;  // why it is held back

  static CareReplica fromMap(const Columns& row);
  static constexpr auto deletedHash = "__deleted__";  // instead of one: the cloud has deleted it too

  // The service, or the rules for its records, refuse what is here. That lasts until it has changed.
  static QString refused(const QString& hash) { return "refused:" + hash; }
  bool isRefused() const { return blocked && blocked->startsWith(refused("")); }

  // Whether nothing is to be done about a record that says this here.
  bool needsNothing(const QString& localHash) const {
    return blocked ? !isRefused() || blocked == refused(localHash) : hash == localHash;
  }

  // What the record says here, with what only the cloud knows.
  CareContent contentOf(const Columns& row, const CareMapping& mapping) const;
};

// One transaction of a pass: all that it reads and writes belongs together. It fails when the lease is lost.
class CareStep {
 public:
  explicit CareStep(const CareLease& lease);
  void commit();

  std::optional<CareReplica> replica(const QString& cloudId);
  std::optional<CareReplica> replica(const QByteArray& table, qint64 row);
  std::optional<ColumnMap> rowOf(const CareReplica& replica);  // none: it has been deleted
  std::optional<QString> localHash(const CareReplica& replica);

  // The same in each copy of a folder, also one of an earlier version of the program: a column that is added
  // to the records must stay out of it.
  QString idInCopies(const QByteArray& table, qint64 row);
  // Whether it is what all copies had: then one that differs in the cloud was changed there since.
  bool isAsCopied(const CareReplica& replica);

  void add(const CareReplica& replica);  // unless its row is gone, or has one already
  void block(const QString& cloudId, const std::optional<QString>& reason);
  bool hasWrite(const QString& cloudId);
  void dropWrite(const QString& cloudId);

  // From now on both have this version, and nothing waits any longer.
  void agree(const CareReplica& replica, const CloudCareRecord& record, const QString& hash);
  void agreeOnDeletion(const CareReplica& replica);
  bool agreeIfEqual(const CareReplica& replica, const CloudCareRecord& record);  // if both say the same
  void sendAnew(const CareReplica& replica);  // the cloud has lost it: it gets it once more, under its id

  // Leaves it to the user. Without a record the cloud has none to show.
  void conflict(const CloudCareRecord& record, const char* reason);
  void conflict(const CareReplica& replica, const char* reason);
  // The cloud does not take what is here until it has changed.
  void refuse(const CareReplica& replica, const QString& localHash, Instant recordTime);
  bool hasConflict(const QString& cloudId);
  void dropConflict(const QString& cloudId);

  bool knownAsDeleted(const QString& cloudId);
  void rememberDeleted(const QString& cloudId);

  // A row that was written here as the cloud has it need not be compared again.
  void isCompared(const QByteArray& table, qint64 row) { compared[table] += row; }

  SqliteDatabase& database;
  const QString scope, babyId;
  const CareMapping mapping;

 private:
  void clearWaiting(const QString& cloudId);
  void storeConflict(const QString& cloudId, const char* reason, const Json& snapshot,
                     const std::optional<QString>& localHash);

  Transaction transaction;
  ChangedRows compared;
};
