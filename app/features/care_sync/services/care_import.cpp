/*
 * Decides whether a record of the cloud is written into the record tables, changes nothing, or is
 * left to the user. take() settles what is equal or known as deleted, looks for an old link where
 * there is no replica, and then goes on to update() or insert(). The replica holds the version and
 * hash last agreed on, which show which side has changed since. The times of the sleeps are kept
 * between records for the overlap checks.
 */
#include "features/care_sync/services/care_import.h"

#include "core/cloud/cloud_failure.h"
#include "features/care_sync/services/care_changes.h"

static CareImport::Result review(CareStep& step, const CloudCareRecord& record, const char* reason) {
  step.conflict(record, reason);
  return CareImport::needsReview;
}

CareImport::Result CareImport::take(CareStep& step, const CloudCareRecord& record) {
  try {
    auto replica = step.replica(record.id);
    if (replica && step.agreeIfEqual(*replica, record)) return unchanged;
    if (record.deletedAt) step.rememberDeleted(record.id);
    // After a restore of the service it lives again. What is kept here since its deletion stays by itself;
    // only where it has been deleted here too, the user decides once more.
    const bool stays = !record.deletedAt && step.knownAsDeleted(record.id) && !(replica && replica->deleted);
    if (stays) return step.hasConflict(record.id) ? needsReview : unchanged;
    if (!replica) replica = linked(step, record);
    return replica ? update(step, *replica, record) : insert(step, record);
  } catch (const CloudFailure& failure) {
    if (failure.code != "invalid_care_record") throw;
    return needsReview;  // it has no place here; the others have
  }
}

// Earlier versions of the program kept links to the cloud.
std::optional<CareReplica> CareImport::linked(CareStep& step, const CloudCareRecord& record) {
  Statement link(step.database, "SELECT * FROM cloud_care_link WHERE cloud_id = ?", record.id);
  if (!link.next()) return {};
  CareReplica replica{.cloudId = record.id,
                      .table = link.get<QString>("source_table").toUtf8(),
                      .row = link.get<qint64>("source_id"),
                      .version = link.get<qint64>("cloud_version"),
                      .hash = link.get<QString>("payload_hash"),
                      .snapshot = writeJson(record.toMap())};
  if (record.kind != CareMapping::kindOf(replica.table)) throw CloudFailure("invalid_response");
  // No replica could note a deletion before now, so a row that is gone is taken as deleted here.
  replica.deleted = !step.rowOf(replica);
  step.add(replica);
  if (!step.replica(record.id)) throw CloudFailure("invalid_care_record");  // the row belongs to another one
  return replica;
}

CareImport::Result CareImport::insert(CareStep& step, const CloudCareRecord& record) {
  if (record.deletedAt) {
    step.dropConflict(record.id);  // a sleep that overlapped with one here
    return unchanged;
  }
  const QByteArray table = CareMapping::tableOf(record.kind);
  const ColumnMap columns = step.mapping.columnsOf(record);
  const bool isSleep = record.kind == "sleep";
  // Checked before anything is written, so a sleep that is held back leaves neither a row nor a
  // replica.
  if (isSleep && sleeps(step).overlaps(columns)) return review(step, record, "sleep_overlap");
  const qint64 row = step.database.insert(table, columns);
  step.add({.cloudId = record.id,
            .table = table,
            .row = row,
            .version = record.version,
            .hash = CareContent(record).hash(),
            .snapshot = writeJson(record.toMap())});
  step.isCompared(table, row);
  if (isSleep) {
    // The kept times are loaded anew only when `edits` has moved. Without this the next sleep
    // could be checked without the one just added.
    sleeps(step).set(row, columns);
    step.dropConflict(record.id);  // the sleep that was in its way has gone
  }
  return saved;
}

CareImport::Result CareImport::update(CareStep& step, const CareReplica& replica,
                                      const CloudCareRecord& record) {
  const bool wasDeleted = replica.blocked == "cloud_record_deleted";
  if (record.deletedAt && wasDeleted && !step.hasConflict(record.id)) return unchanged;  // the user knows
  const bool livesAgain = !record.deletedAt && replica.hash == CareReplica::deletedHash;
  // The cloud no longer continues what was agreed on, so a comparison of versions proves nothing.
  // With the replica at version 5 and the record at 3, the user decides.
  const bool cloudWentBack = record.version < replica.version || wasDeleted || livesAgain ||
                             replica.blocked == "cloud_history_changed" ||
                             replica.blocked == "cloud_record_missing";
  if (cloudWentBack)
    return review(step, record, record.deletedAt ? "cloud_record_deleted" : "cloud_history_changed");
  if (replica.deleted && !replica.blocked) {  // the next upload tells the cloud
    // From a copied folder: only now it is known that the cloud has it, too.
    if (replica.version == 0 && !record.deletedAt) {
      // At version 1 the deletion made here may stand, and the mark below has the row looked at
      // again although nothing was written to it. From version 2 on the cloud's record has
      // changed, and the user decides.
      if (record.version > 1) return review(step, record, "version_conflict");
      step.agree(replica, record, "");
      CareChanges::in(step.database).mark(replica.table, replica.row);
    }
    return unchanged;
  }
  if (record.deletedAt) return review(step, record, "cloud_record_deleted");

  const QString hash = CareContent(record).hash();
  const bool waiting = step.hasWrite(record.id);
  const bool cloudIsAsBefore = replica.hash == hash && replica.version == record.version;
  // A write that waits and is blocked goes on even so: the block rules out a clean change below,
  // and it ends with the user.
  if (cloudIsAsBefore && !(waiting && replica.blocked)) return unchanged;
  const auto row = step.rowOf(replica);
  const bool isAsBefore = step.isAsCopied(replica) ||
                          (row && !waiting && replica.contentOf(*row, step.mapping).hash() == replica.hash);
  // With version 4 agreed on and the row unchanged, version 5 may be applied. If the row was
  // edited meanwhile, its hash differs and both versions are kept for review.
  const bool onlyCloudChanged = row && isAsBefore && !replica.blocked && !step.hasConflict(record.id) &&
                                CareMapping::tableOf(record.kind) == replica.table &&
                                replica.version < record.version;
  if (!appliesCleanChanges || !onlyCloudChanged) return review(step, record, "version_conflict");

  const ColumnMap columns = step.mapping.columnsOf(record);
  const bool isSleep = record.kind == "sleep";
  // Its own row is left out, or the old times of this sleep could stand in the way of the new
  // ones. The reason is not "sleep_overlap", which offerOf() reads as a sleep that was never here.
  if (isSleep && sleeps(step).overlaps(columns, replica.row)) return review(step, record, "version_conflict");
  step.database.update(replica.table, replica.row, columns);
  step.agree(replica, record, hash);
  step.isCompared(replica.table, replica.row);
  if (isSleep) sleeps(step).set(replica.row, columns);
  return saved;
}

SleepTimes& CareImport::sleeps(CareStep& step) {
  const int now = CareChanges::in(step.database).edits;
  // The exchange comes first so that `edits` is brought up to date at the first loading too;
  // otherwise the next call could load everything again.
  if (std::exchange(edits, now) != now || !knownSleeps) knownSleeps.emplace(step.database);
  return *knownSleeps;
}
