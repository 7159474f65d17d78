/*
 * Keeps the local books of the sync: who may run a pass, what both sides last agreed on for a
 * record, and what waits for the user. A CareLease claims the scope in cloud_care_state; each
 * CareStep then opens one transaction, extends that lease inside it, and offers the reads and
 * writes on replicas, conflicts, waiting writes and remembered deletions. Callers finish a step
 * with commit(), which also updates the list of changed rows. Whether two sides agree is told by
 * content hashes.
 */
#include "features/care_sync/services/care_step.h"

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"
#include "core/db/json_columns.h"
#include "features/care_sync/services/care_changes.h"

using namespace std::chrono;

static qint64 millis() { return floor<milliseconds>(Instant::now().sinceEpoch()).count(); }
// Also the furthest end that a valid lease can have. One taken at 1,000,000 runs to 1,120,000; if
// the clock is then set back to 900,000, that end lies beyond 1,020,000 and the lease may be taken
// over.
static constexpr qint64 leaseMillis = 120'000;

// All care records of this machine belong to one account and one baby, from the first time on.
static void bind(SqliteDatabase& database, const CareSpace& space, bool allowed) {
  Statement binding(database, "SELECT scope, baby_id FROM cloud_care_binding");
  if (binding.next()) {
    if (binding.get<QString>("scope") != space.scope || binding.get<QString>("baby_id") != space.babyId)
      throw CloudFailure("care_binding_conflict");
  } else if (allowed) {
    database.insert("cloud_care_binding", {{"id", 1}, {"scope", space.scope}, {"baby_id", space.babyId}});
  } else {
    throw CloudFailure("care_consent_required");
  }
}

// If this throws, the destructor does not run: a pass that found the lease taken has nothing to
// give back.
CareLease::CareLease(CareSpace given, bool allowBind) : space(std::move(given)), owner(newCloudID()) {
  space.guard();
  database = &space.open();
  const QuickCommits quick(*database);  // it need not outlast a power cut
  Transaction transaction(*database);
  bind(*database, space, allowBind);
  // The UPDATE below needs a row to change. Without one, a first pass would look as if another
  // held the lease.
  database->run("INSERT OR IGNORE INTO cloud_care_state (scope) VALUES (?)", space.scope);
  const qint64 now = millis();
  // One that would end later than any was given before the clock was set back.
  if (!database->run("UPDATE cloud_care_state SET lease_owner = ?, lease_until = ? WHERE scope = ? "
                     "AND (lease_owner IS NULL OR lease_until NOT BETWEEN ? AND ?)",
                     owner, now + leaseMillis, space.scope, now, now + leaseMillis))
    throw CloudFailure("care_sync_busy");
  transaction.commit();
}

CareLease::~CareLease() {
  if (!database) return;
  try {
    const QuickCommits quick(*database);
    // The owner is part of the condition because the lease may have run out and gone to another
    // pass, whose claim must stay.
    database->run(
        "UPDATE cloud_care_state SET lease_owner = NULL, lease_until = NULL WHERE scope = ? AND lease_owner "
        "= ?",
        space.scope, owner);
  } catch (const DatabaseError&) {
    // It ends by itself.
  }
}

// Opening the step extends the lease, and the commit makes that last.
void CareLease::renew() const { CareStep(*this).commit(); }

CareReplica CareReplica::fromMap(const Columns& row) {
  return {.cloudId = row.get<QString>("cloud_id"),
          .table = row.get<QString>("source_table").toUtf8(),
          .row = row.get<qint64>("source_id"),
          .version = row.get<qint64>("cloud_version"),
          .hash = row.get<QString>("payload_hash"),
          .snapshot = row.get<std::optional<QString>>("remote_snapshot"),
          .deleted = row.get<bool>("deleted"),
          .blocked = row.get<std::optional<QString>>("blocked")};
}

CareContent CareReplica::contentOf(const Columns& row, const CareMapping& mapping) const {
  // A row that hashes to what was agreed needs no closer look. Otherwise the difference may be
  // only a default that the row had to fill in, which a second reading against the snapshot
  // settles.
  CareContent plain = mapping.contentOf(table, row);
  if (!snapshot || plain.hash() == hash) return plain;  // reading the snapshot takes longer
  try {
    const auto taken = CloudCareRecord::fromMap(parseJson(*snapshot));
    return mapping.contentOf(table, row, &taken);
  } catch (const CloudFailure&) {
    return plain;  // an earlier version of the program kept what is no record any more
  }
}

// The transaction is already open when the body runs, so the lease check and all that follows
// share it. A lease that has run out is not revived, even when nobody else has claimed it.
CareStep::CareStep(const CareLease& lease)
    : database(lease.space.open()),
      scope(lease.space.scope),
      babyId(lease.space.babyId),
      mapping(database, scope),
      transaction(database) {
  lease.space.guard();
  const qint64 now = millis();
  if (!database.run("UPDATE cloud_care_state SET lease_until = ? WHERE scope = ? AND lease_owner = ? AND "
                    "lease_until >= ?",
                    now + leaseMillis, scope, lease.owner, now))
    throw CloudFailure("care_sync_busy");
}

// The count of edits is put back to what it was before the commit, so that the step's own commit
// does not add to it. Compared rows leave the list only after the commit has succeeded; if it
// throws, they stay there to be looked at.
void CareStep::commit() {
  auto& changes = CareChanges::in(database);
  const int edits = changes.edits;
  transaction.commit();
  changes.edits = edits;
  for (const auto& [table, rows] : std::as_const(compared).asKeyValueRange()) changes.rows[table] -= rows;
}

static std::optional<CareReplica> replicaIn(Statement row) {
  return row.next() ? std::optional(CareReplica::fromMap(row)) : std::nullopt;
}

std::optional<CareReplica> CareStep::replica(const QString& cloudId) {
  return replicaIn(
      {database, "SELECT * FROM cloud_care_replica WHERE scope = ? AND cloud_id = ?", scope, cloudId});
}

std::optional<CareReplica> CareStep::replica(const QByteArray& table, qint64 row) {
  return replicaIn({database,
                    "SELECT * FROM cloud_care_replica WHERE scope = ? AND source_table = ? AND source_id = ?",
                    scope, QString(table), row});
}

std::optional<ColumnMap> CareStep::rowOf(const CareReplica& replica) {
  if (replica.deleted) return {};
  Statement row(database, "SELECT * FROM " + replica.table.toStdString() + " WHERE id = ?", replica.row);
  return row.next() ? std::optional(row.columns()) : std::nullopt;
}

std::optional<QString> CareStep::localHash(const CareReplica& replica) {
  const auto row = rowOf(replica);
  return row ? std::optional(replica.contentOf(*row, mapping).hash()) : std::nullopt;
}

static constexpr auto plans = "baby_supplement_plan";

// Other records name a plan: it stays the same one when its time has changed.
QString CareStep::idInCopies(const QByteArray& table, qint64 row) {
  auto columns = rowOf({.table = table, .row = row});
  if (!columns) return newCloudID();
  if (table == plans) columns = {{"id", row}, {"name", columns->value("name")}};
  // The id is derived from scope, baby, table and columns, so isAsCopied() can repeat it: a row
  // edited since then gives another one. For a plan only its row id and name count.
  return cloudIDOf({scope, babyId, table, writeJson(toJson(*columns))});
}

// Plans are left out because their id says nothing about the other columns: one with a changed
// dose would still match.
bool CareStep::isAsCopied(const CareReplica& replica) {
  return !replica.snapshot && replica.table != plans &&
         idInCopies(replica.table, replica.row) == replica.cloudId;
}

// IS NOT also compares nulls, so an empty reason lifts a block, and a replica that already says
// the same is not written again.
void CareStep::block(const QString& cloudId, const std::optional<QString>& reason) {
  database.run(
      "UPDATE cloud_care_replica SET blocked = ?1 WHERE scope = ?2 AND cloud_id = ?3 AND blocked IS NOT ?1",
      reason, scope, cloudId);
}

void CareStep::add(const CareReplica& replica) {
  if (!replica.deleted && !rowOf(replica)) return;
  database.run(
      "INSERT OR IGNORE INTO cloud_care_replica (scope, cloud_id, baby_id, source_table, source_id, kind, "
      "cloud_version, payload_hash, remote_snapshot, deleted, blocked) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, "
      "?)",
      scope, replica.cloudId, babyId, QString(replica.table), replica.row, CareMapping::kindOf(replica.table),
      replica.version, replica.hash, replica.snapshot, replica.deleted, replica.blocked);
}

void CareStep::dropWrite(const QString& cloudId) {
  database.run("DELETE FROM cloud_care_write WHERE scope = ? AND cloud_id = ?", scope, cloudId);
}

void CareStep::dropConflict(const QString& cloudId) {
  database.run("DELETE FROM cloud_care_conflict_v2 WHERE scope = ? AND cloud_id = ?", scope, cloudId);
}

void CareStep::clearWaiting(const QString& cloudId) {
  block(cloudId, {});
  dropWrite(cloudId);
  dropConflict(cloudId);
}

// `hash` is what later comparisons go by, and it need not be that of `record`: acceptRemote()
// passes another one when the row is gone here, which leaves the deletion to be uploaded.
void CareStep::agree(const CareReplica& replica, const CloudCareRecord& record, const QString& hash) {
  database.run(
      "UPDATE cloud_care_replica SET cloud_version = ?, payload_hash = ?, remote_snapshot = ? "
      "WHERE scope = ? AND cloud_id = ?",
      record.version, hash, writeJson(record.toMap()), scope, replica.cloudId);
  clearWaiting(replica.cloudId);
}

// The version stays as it was. reconcile() compares it later, to notice a record that lives again
// in the cloud with a lower version.
void CareStep::agreeOnDeletion(const CareReplica& replica) {
  database.run("UPDATE cloud_care_replica SET payload_hash = ? WHERE scope = ? AND cloud_id = ?",
               CareReplica::deletedHash, scope, replica.cloudId);
  clearWaiting(replica.cloudId);
}

bool CareStep::agreeIfEqual(const CareReplica& replica, const CloudCareRecord& record) {
  const auto row = rowOf(replica);
  // Both sides must be alive or both deleted. A row here with a deletion in the cloud makes the
  // two tests equal, as does a missing row with a live record, and either ends it.
  if (row.has_value() == record.deletedAt.has_value()) return false;
  const QString hash = row ? CareContent(record).hash() : CareReplica::deletedHash;
  if (row && mapping.contentOf(replica.table, *row, &record).hash() != hash) return false;
  // A write on this version may still arrive, and would undo what has been taken back here since.
  if (!replica.blocked && replica.version == record.version && hasWrite(record.id)) return false;
  agree(replica, record, hash);
  if (row)  // it is back
    database.run("DELETE FROM cloud_care_remote_guard WHERE scope = ? AND cloud_id = ?", scope, record.id);
  return true;
}

// The block has to go as well: needsNothing() is true for a blocked replica that is not refused,
// so the row would be passed over.
void CareStep::sendAnew(const CareReplica& replica) {
  database.run(
      "UPDATE cloud_care_replica SET cloud_version = 0, payload_hash = '' WHERE scope = ? AND cloud_id = ?",
      scope, replica.cloudId);
  clearWaiting(replica.cloudId);
  CareChanges::in(database).mark(replica.table, replica.row);
}

bool CareStep::hasWrite(const QString& cloudId) {
  return database.read<bool>(
      "SELECT EXISTS (SELECT 1 FROM cloud_care_write WHERE scope = ? AND cloud_id = ?)", scope, cloudId);
}

bool CareStep::hasConflict(const QString& cloudId) {
  return database.read<bool>(
      "SELECT EXISTS (SELECT 1 FROM cloud_care_conflict_v2 WHERE scope = ? AND cloud_id = ?)", scope,
      cloudId);
}

// A conflict that is found again unchanged is left alone. Its detected_at, by which conflicts()
// sorts, then does not move it to the top.
void CareStep::storeConflict(const QString& cloudId, const char* reason, const Json& snapshot,
                             const std::optional<QString>& localHash) {
  database.run(
      "INSERT INTO cloud_care_conflict_v2 "
      "(scope, cloud_id, reason, remote_snapshot, local_hash, detected_at) VALUES (?, ?, ?, ?, ?, ?) "
      "ON CONFLICT DO UPDATE SET reason = excluded.reason, remote_snapshot = excluded.remote_snapshot, "
      "local_hash = excluded.local_hash, detected_at = excluded.detected_at "
      "WHERE (reason, remote_snapshot) IS NOT (excluded.reason, excluded.remote_snapshot) "
      "OR local_hash IS NOT excluded.local_hash",
      scope, cloudId, reason, writeJson(snapshot), localHash, Instant::now().toUtc());
  block(cloudId, reason);
}

void CareStep::conflict(const CloudCareRecord& record, const char* reason) {
  if (record.deletedAt) rememberDeleted(record.id);
  const auto known = replica(record.id);
  storeConflict(record.id, reason, record.toMap(), known ? localHash(*known) : std::nullopt);
}

void CareStep::conflict(const CareReplica& replica, const char* reason) {
  // pending_review tells conflictIn() that this is no cloud record, so `remote` stays empty.
  const Json snapshot{{"kind", CareMapping::kindOf(replica.table)}, {"pending_review", true}};
  storeConflict(replica.cloudId, reason, snapshot, localHash(replica));
}

void CareStep::refuse(const CareReplica& replica, const QString& localHash, Instant recordTime) {
  Json snapshot{{"kind", CareMapping::kindOf(replica.table)}, {"pending_review", true}};
  if (recordTime != Instant()) snapshot["record_time"] = recordTime.toUtc().toString();
  if (rowOf(replica)) storeConflict(replica.cloudId, "refused", snapshot, localHash);
  // This must come after storeConflict(), which blocks with the plain reason "refused". For the
  // hash ab12 the block becomes "refused:ab12": needsNothing() is then true for ab12, and false
  // once the row hashes to cd34.
  block(replica.cloudId, CareReplica::refused(localHash));
}

// Also true for a record that the user turned away before it ever came here, as settle() puts its
// id into the same table. agreeIfEqual() takes an id out again when the record is back on both
// sides.
bool CareStep::knownAsDeleted(const QString& cloudId) {
  return database.read<bool>(
      "SELECT EXISTS (SELECT 1 FROM cloud_care_remote_guard WHERE scope = ? AND cloud_id = ?)", scope,
      cloudId);
}

void CareStep::rememberDeleted(const QString& cloudId) {
  database.run("INSERT OR IGNORE INTO cloud_care_remote_guard (scope, cloud_id) VALUES (?, ?)", scope,
               cloudId);
}
