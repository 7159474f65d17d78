#include "features/care_sync/services/care_changes.h"
#include "features/care_sync/services/cloud_care_api.h"
#include "features/care_sync/services/cloud_care_sync_service.h"
#include "features/care_sync/services/sleep_times.h"

// What the user decides, because here and in the cloud it is not the same.

int CloudCareSyncService::conflictCount() {
  cloud->guard();
  return space.open().read<int>("SELECT COUNT(*) FROM cloud_care_conflict_v2 WHERE scope = ?", space.scope);
}

bool CloudCareSyncService::needsRecovery() {
  cloud->guard();
  return space.open().read<bool>(
      "SELECT EXISTS (SELECT 1 FROM cloud_care_conflict_v2 WHERE scope = ? AND reason = "
      "'cloud_history_changed' AND json_extract(remote_snapshot, '$.pending_review') IS NOT NULL)",
      space.scope);
}

static CloudCareConflict conflictIn(const Columns& row) {
  const Json snapshot = parseJson(row.get<QString>("remote_snapshot"));
  CloudCareConflict conflict{.cloudId = row.get<QString>("cloud_id"),
                             .kind = snapshot.at("kind").get<QString>(),
                             .reason = row.get<QString>("reason"),
                             .localHash = row.get<std::optional<QString>>("local_hash")};
  if (!snapshot.contains("pending_review"))
    conflict.remote = CloudCareRecord::fromMap(snapshot);
  else if (snapshot.contains("record_time"))
    conflict.recordTime = Instant::parse(snapshot["record_time"].get<QString>());
  return conflict;
}

std::vector<CloudCareConflict> CloudCareSyncService::conflicts(int most) {
  cloud->guard();
  std::vector<CloudCareConflict> conflicts;
  // The plus keeps SQLite from the index of the scope, by which reading all takes five times as long.
  Statement rows(space.open(),
                 "SELECT * FROM cloud_care_conflict_v2 WHERE +scope = ? ORDER BY detected_at DESC LIMIT ?",
                 space.scope, most);
  while (rows.next()) conflicts.push_back(conflictIn(rows));
  return conflicts;
}

void CloudCareSyncService::keepLocal(const CloudCareConflict& seen) {
  cloud->guard();
  Transaction transaction(space.open());
  {
    Statement row(space.open(), "SELECT * FROM cloud_care_conflict_v2 WHERE scope = ? AND cloud_id = ?",
                  space.scope, seen.cloudId);
    require(row.next() && conflictIn(row) == seen, "version_conflict");
  }
  space.open().run("DELETE FROM cloud_care_conflict_v2 WHERE scope = ? AND cloud_id = ?", space.scope,
                   seen.cloudId);
  if (seen.remote && !seen.remote->deletedAt) settle(*seen.remote);
  transaction.commit();
}

// The user has seen it and wants none of it here. He is asked again only when the cloud has a newer version.
void CloudCareSyncService::settle(const CloudCareRecord& refused) {
  auto& database = space.open();
  const int known = database.run(
      "UPDATE cloud_care_replica SET cloud_version = ?, payload_hash = ?, blocked = 'version_conflict' "
      "WHERE scope = ? AND cloud_id = ?",
      refused.version, CareContent(refused).hash(), space.scope, refused.id);
  if (known)
    database.run("DELETE FROM cloud_care_write WHERE scope = ? AND cloud_id = ?", space.scope, refused.id);
  else  // it never came here, and never will
    database.run("INSERT OR IGNORE INTO cloud_care_remote_guard (scope, cloud_id) VALUES (?, ?)", space.scope,
                 refused.id);
}

static bool isSame(const CloudCareRecord& a, const CloudCareRecord& b) {
  return a.version == b.version && a.deletedAt == b.deletedAt &&
         CareContent(a).hash() == CareContent(b).hash();
}

static void replaceRow(CareStep& step, const CareReplica& replica, const CloudCareRecord& record) {
  ColumnMap columns = step.mapping.columnsOf(record);
  if (record.kind == "sleep")
    require(!SleepTimes(step.database).overlaps(columns, replica.row), "care_sleep_overlap");
  if (record.kind == "supplement_plan") columns.set("reminder", false);
  step.database.update(replica.table, replica.row, columns);
}

Job<> CloudCareSyncService::acceptRemote(CloudCareConflict seen) {
  const QString& cloudId = seen.cloudId;
  const auto& localHash = seen.localHash;
  const Lease held = lease(false);
  co_await compareGeneration(held, true);
  const CloudCareRecord fresh = co_await careRecord(*cloud, cloudId);
  require(fresh.babyId == babyId, "invalid_response");

  CareStep step(*held);
  require(step.hasConflict(cloudId), "version_conflict");
  const auto replica = step.replica(cloudId);
  require(replica.has_value(), "care_import_conflict");
  if (!seen.remote || !isSame(fresh, *seen.remote) || step.localHash(*replica) != localHash) {
    // Whoever looks again sees what there is now.
    step.conflict(fresh, fresh.deletedAt ? "cloud_record_deleted" : seen.reason.toUtf8().constData());
    step.commit();
    throw CloudFailure("version_conflict");
  }
  if (fresh.deletedAt) {
    step.dropWrite(cloudId);
    step.dropConflict(cloudId);
    step.block(cloudId, "cloud_record_deleted");  // what is here stays, and is never sent again
    if (!localHash) step.agreeOnDeletion(*replica);
  } else {
    require(!localHash || !step.knownAsDeleted(cloudId), "care_record_deleted");
    require(CareMapping::tableOf(fresh.kind) == replica->table, "invalid_response");
    if (localHash) replaceRow(step, *replica, fresh);
    // Without a row here the next upload deletes the record in the cloud too.
    step.agree(*replica, fresh, localHash ? CareContent(fresh).hash() : "");
  }
  step.commit();
  if (!localHash) CareChanges::in(step.database).mark(replica->table, replica->row);
}

static constexpr auto historyChanged = "cloud_history_changed";

Job<int> CloudCareSyncService::reconcileRecovery() {
  const Lease held = lease(false);
  co_await compareGeneration(held, false);

  QSet<QString> ids;
  qint64 last = 0;
  co_await inSlices([&](const Slice& slice) {
    // The plus keeps SQLite from the index of the scope: it would sort all records each time.
    Statement rows(space.open(),
                   "SELECT rowid, cloud_id FROM cloud_care_replica WHERE rowid > ? AND +scope = ? AND "
                   "blocked IN ('cloud_history_changed', 'cloud_record_missing') ORDER BY rowid",
                   last, space.scope);
    while (!slice.hasExpired()) {
      if (!rows.next()) return false;
      rows.value(0).read(last);
      ids += rows.get<QString>("cloud_id");
    }
    return true;
  });
  const int count = int(ids.size());
  if (count == 0) co_return 0;
  auto listed = co_await list(held, ids);
  co_await inSteps(held, size_t(listed.records.size()), [&](CareStep& step, size_t index) {
    // To let go of all at the end would stop the window.
    const auto record = std::exchange(listed.records[qsizetype(index)], nullptr);
    ids.remove(record->id);
    reconcile(step, {record->id, record}, historyChanged);
  });
  // Each is asked for by itself, which may take long: what has answered need not be asked for again.
  for (const QString& id : std::as_const(ids)) {
    const Found found = co_await find(held, id);
    const QuickCommits quick(space.open());
    CareStep step(*held);
    reconcile(step, found, historyChanged);
    step.commit();
  }
  co_return count;
}

Job<bool> CloudCareSyncService::uploadUnseen(QDeadlineTimer until) {
  if (!needsRecovery()) {
    try {
      co_return !(co_await upload(false, until)).unfinished;
    } catch (const CloudFailure& failure) {
      if (failure.code != "restore_generation_changed") throw;
    }
  }
  co_await reconcileRecovery();
  co_return !(co_await upload(false, until)).unfinished;
}

Job<CloudCareSyncService::Found> CloudCareSyncService::find(Lease lease, QString cloudId) {
  lease->renew();  // reading many may take long
  try {
    const CloudCareRecord record = co_await careRecord(*cloud, cloudId);
    require(record.babyId == babyId, "invalid_response");
    co_return Found{cloudId, std::make_shared<const CloudCareRecord>(record)};
  } catch (const CloudFailure& failure) {
    if (failure.code == "care_record_deleted") co_return Found{cloudId, {}, "cloud_record_deleted"};
    if (failure.status == 404) co_return Found{cloudId, {}, "cloud_record_missing"};
    throw;
  }
}

// Leaves it to the user, for this reason, unless both say the same, the cloud has it as before, or has lost
// it.
void CloudCareSyncService::reconcile(CareStep& step, const Found& found, const char* reason) {
  const CareReplica replica = step.replica(found.cloudId).value();
  if (!found.record) {
    const bool deleted = found.missing == QByteArrayView("cloud_record_deleted");
    if (deleted) step.rememberDeleted(found.cloudId);
    if (!step.rowOf(replica)) return step.agreeOnDeletion(replica);
    // One that was sent as a new one, and is still not there, would go round in circles: unless the cloud has
    // come back from a backup since.
    const bool mayBeLost = replica.version > 0 || reason == QByteArrayView(historyChanged);
    if (!step.knownAsDeleted(found.cloudId) && mayBeLost) return step.sendAnew(replica);
    return step.conflict(replica, found.missing);
  }
  require(CareMapping::tableOf(found.record->kind) == replica.table, "invalid_response");
  if (step.agreeIfEqual(replica, *found.record)) return;
  if (step.knownAsDeleted(found.cloudId) && step.rowOf(replica))
    return step.conflict(replica, "cloud_record_deleted");
  if (!found.record->deletedAt && found.record->version == replica.version &&
      CareContent(*found.record).hash() == replica.hash) {
    CareChanges::in(step.database).mark(replica.table, replica.row);  // only this machine has changed it
    return step.agree(replica, *found.record, replica.hash);
  }
  const bool livesAgain = replica.deleted && replica.hash == CareReplica::deletedHash &&
                          !found.record->deletedAt && found.record->version < replica.version;
  if (livesAgain) {  // only in the cloud, which has come back from before its deletion
    CareChanges::in(step.database).mark(replica.table, replica.row);
    return step.agree(replica, *found.record, CareContent(*found.record).hash());
  }
  step.conflict(*found.record, found.record->deletedAt ? "cloud_record_deleted" : reason);
}
