/*
 * A recovery rebuilds the local journal from a snapshot of the service's. A request is stored, its
 * manifest accepted, the pages staged by offset, and the changes since then staged by cursor until
 * `ready`. Then the entries that the service lacks are checked for erasure one by one, and
 * finishRecovery() merges everything in one transaction. Progress lies in cloud_recovery and the
 * collected entries in cloud_recovery_item, so the work can go on from the database. Each step
 * compares its input with that progress and refuses what does not follow on it.
 */
#include "features/cloud_workspace/services/cloud_recovery_store.h"

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"

// --- Where it stands

std::optional<CloudRecovery> CloudRecoveryStore::recovery() {
  Statement row(store.database(), "SELECT * FROM cloud_recovery WHERE scope = ?", store.scope.scope);
  if (!row.next()) return {};
  // Body and key come from the row, so asking again repeats the same request under the same key.
  CloudRecovery recovery{.request = {.method = "POST",
                                     .path = "/v1/sync/snapshots",
                                     .body = row.get<QString>("request_body"),
                                     .key = row.get<QString>("request_key")},
                         .nextOffset = row.get<qint64>("next_offset"),
                         .catchupCursor = row.get<std::optional<QString>>("catchup_cursor"),
                         .ready = row.get<bool>("ready"),
                         .restored = row.get<bool>("restored")};
  // There is no manifest before acceptSnapshot(). A stored one is checked again against this
  // account and the snapshot id of the request.
  if (const auto manifest = row.get<std::optional<QString>>("manifest"))
    recovery.snapshot =
        CloudSnapshot::fromMap(parseJson(*manifest), store.scope.accountId, recovery.snapshotId());
  return recovery;
}

void CloudRecoveryStore::beginRecovery(const CloudSyncLease& lease) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  // A recovery that is under way keeps its progress.
  if (store.recovering()) return;
  guardKnown();
  requestSnapshot();
  transaction.commit();
}

void CloudRecoveryStore::beginAfterRestore(const CloudSyncLease& lease) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  // Other than beginRecovery(), this starts anew even during a recovery: what that one had
  // collected is dropped.
  guardKnown();
  requestSnapshot(true);
  transaction.commit();
}

// What the service has had: if it lacks that now, the user has to know.
void CloudRecoveryStore::guardKnown() {
  // An entry with a write on its way counts too, since the service may have got it.
  // requestSnapshot() leaves the guards alone, so they outlast a restart and go only in
  // finishRecovery().
  store.database().run(
      "INSERT OR IGNORE INTO cloud_recovery_guard (scope, id) "
      "SELECT scope, id FROM cloud_journal WHERE scope = ?1 AND remote IS NOT NULL "
      "UNION SELECT scope, entry_id FROM cloud_journal_write WHERE scope = ?1",
      store.scope.scope);
}

void CloudRecoveryStore::restartRecovery(const CloudSyncLease& lease) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  require(store.recovering(), "sync_paused");
  requestSnapshot();
  transaction.commit();
}

void CloudRecoveryStore::requestSnapshot(bool restored) {
  auto& database = store.database();
  const auto& scope = store.scope.scope;
  database.run("DELETE FROM cloud_recovery_erasure_check WHERE scope = ?", scope);
  database.run("DELETE FROM cloud_recovery_item WHERE scope = ?", scope);
  // REPLACE makes a new row, so offset, cursor, manifest and `ready` fall back to their defaults.
  // `restored` is carried over: a restart with false stays true if the recovery before it was
  // true, because the subquery still sees the old row.
  database.run(
      "INSERT OR REPLACE INTO cloud_recovery (scope, request_body, request_key, restored) "
      "VALUES (?1, ?2, ?3, ?4 OR EXISTS (SELECT 1 FROM cloud_recovery WHERE scope = ?1 AND restored))",
      scope, writeJson({{"snapshot_id", newCloudID()}}), newCloudID(), restored);
  database.run("UPDATE cloud_sync_scope SET last_error = 'recovery_in_progress' WHERE scope = ?", scope);
}

std::optional<CloudPendingWrite> CloudRecoveryStore::recoveryPending(const CloudSyncLease& lease) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  require(store.recovering(), "sync_paused");
  const auto writes = store.pendingWrites();
  transaction.commit();
  // One write at a time, the first of them. finishRecovery() refuses to merge while there is any.
  return writes.empty() ? std::nullopt : std::optional(writes.front());
}

// --- Collecting

void CloudRecoveryStore::acceptSnapshot(const CloudSyncLease& lease, const CloudWrite& request,
                                        const CloudSnapshot& snapshot) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  const auto current = recovery();
  // A restart changes the key, so a late reply to the request before it is turned away here, as is
  // a second manifest for the same request.
  require(current && current->request.key == request.key && !current->snapshot, "sync_paused");
  CloudSnapshot::fromMap(snapshot.toMap(), store.scope.accountId, current->snapshotId());
  // Catching up begins at the cursor of the snapshot, so that the changes made while its pages
  // were fetched are not missed.
  store.database().run("UPDATE cloud_recovery SET manifest = ?, catchup_cursor = ? WHERE scope = ?",
                       writeJson(snapshot.toMap()), snapshot.cursor, store.scope.scope);
  transaction.commit();
}

void CloudRecoveryStore::stageSnapshot(const CloudSyncLease& lease, const CloudSnapshotPage& page) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  const auto current = recovery();
  // Pages have to join without gap or overlap. With next_offset at 200 only a page after 200 is
  // taken; the one after 100, delivered again, is refused.
  require(
      current && current->snapshot == page.snapshot && current->nextOffset == page.after && !current->ready,
      "local_version_conflict");
  for (const auto& change : page.changes) {
    // This sees earlier pages and also this one, as stage() has already stored the entries before
    // it. A row with an empty snapshot counts as well.
    const bool twice =
        store.database().read<bool>("SELECT count(*) FROM cloud_recovery_item WHERE scope = ? AND id = ?",
                                    store.scope.scope, change.entryId);
    require(!twice, "invalid_response");
    stage(change, false);
  }
  store.database().run("UPDATE cloud_recovery SET next_offset = ? WHERE scope = ?", page.nextAfter,
                       store.scope.scope);
  transaction.commit();
}

void CloudRecoveryStore::stageRecoveryChanges(const CloudSyncLease& lease, const CloudSyncPage& page,
                                              const QString& sent) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  const auto current = recovery();
  // Changes are taken only after the last page of the snapshot, and only if the page was asked for
  // with the cursor that is stored. A page that arrives twice fails, once the cursor has moved on.
  require(current && current->snapshot && current->nextOffset == current->snapshot->total &&
              current->catchupCursor == sent,
          "local_version_conflict");
  CloudSyncPage::sequence(page.cursor, store.scope.accountId);
  for (const auto& change : page.changes) stage(change, true);
  // `ready` comes with the page that has nothing after it and opens the way to the erasure checks.
  store.database().run("UPDATE cloud_recovery SET catchup_cursor = ?, ready = ? WHERE scope = ?", page.cursor,
                       !page.hasMore, store.scope.scope);
  transaction.commit();
}

// None can mean two things: the id was never staged, or it was staged as absent. Where that
// matters, as in knownToService(), the table itself has to be asked.
std::optional<CloudJournal> CloudRecoveryStore::staged(const QString& id) {
  const auto text = store.database().read<std::optional<QString>>(
      "SELECT snapshot FROM cloud_recovery_item WHERE scope = ? AND id = ?", store.scope.scope, id);
  return text ? std::optional(journalIn(*text)) : std::nullopt;
}

// `follows` says that the change comes after the snapshot and may meet an entry that is already
// staged. A purge is carried out at once, and an erased id is staged as absent even if the change
// brings an entry.
void CloudRecoveryStore::stage(const CloudChange& change, bool follows) {
  CloudErasureStore erasures(store);
  if (change.purge) erasures.purge(change.entryId);
  const auto entry = erasures.isErased(change.entryId) ? std::nullopt : change.entry;
  if (const auto before = follows && entry ? staged(change.entryId) : std::nullopt) {
    require(before->authorId == entry->authorId && before->babyId == entry->babyId, "invalid_response");
    // The changes may repeat what the snapshot already had. With version 5 staged, a 4 is skipped,
    // another 5 must say the same, and a 6 replaces it.
    if (entry->version < before->version) return;
    require(entry->version > before->version || entry->sameIntent(*before), "invalid_response");
  }
  // An absent entry is stored as a row without snapshot, whatever version was staged before it.
  store.database().run("INSERT OR REPLACE INTO cloud_recovery_item (scope, id, snapshot) VALUES (?, ?, ?)",
                       store.scope.scope, change.entryId, entry ? SqlValue(journalText(*entry)) : SqlValue());
}

// --- What was erased

std::optional<QString> CloudRecoveryStore::erasureCandidate() {
  // An entry of this account that the service has known but that is not staged may have been
  // erased or lost, and only asking tells which. The order by id gives the same candidate until
  // its answer is recorded.
  return store.database().read<std::optional<QString>>(
      "SELECT id FROM cloud_journal j WHERE scope = ? AND author_id = ? "
      "AND (remote IS NOT NULL OR EXISTS (SELECT 1 FROM cloud_recovery_guard g WHERE g.scope = j.scope AND "
      "g.id = j.id)) "
      "AND NOT EXISTS (SELECT 1 FROM cloud_recovery_item i WHERE i.scope = j.scope AND i.id = j.id AND "
      "i.snapshot IS NOT NULL) "
      "AND NOT EXISTS (SELECT 1 FROM cloud_recovery_erasure_check c WHERE c.scope = j.scope AND c.id = j.id) "
      "ORDER BY id LIMIT 1",
      store.scope.scope, store.scope.accountId);
}

std::optional<QString> CloudRecoveryStore::nextRecoveryErasureCheck(const CloudSyncLease& lease) {
  store.checkLease(lease);
  const auto current = recovery();
  require(current && current->ready, "recovery_in_progress");
  // None means that all have been asked about.
  return erasureCandidate();
}

void CloudRecoveryStore::acceptRecoveryErasureCheck(const CloudSyncLease& lease, const QString& id,
                                                    bool erased) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  const auto current = recovery();
  // The answer must be for the entry whose turn it is. A second answer for the same id fails,
  // because the first has taken it off the list.
  require(current && current->ready && erasureCandidate() == id, "local_version_conflict");
  if (erased) CloudErasureStore(store).purge(id);
  // Needed above all when the entry was not erased: it stays in the journal and would otherwise be
  // the candidate again and again.
  store.database().run("INSERT OR IGNORE INTO cloud_recovery_erasure_check (scope, id) VALUES (?, ?)",
                       store.scope.scope, id);
  transaction.commit();
}

// --- Merging

void CloudRecoveryStore::finishRecovery(const CloudSyncLease& lease) {
  auto& database = store.database();
  const auto& scope = store.scope.scope;
  Transaction transaction(database);
  store.checkLease(lease);
  const auto current = recovery();
  require(current && current->ready && current->catchupCursor, "recovery_in_progress");
  require(!erasureCandidate(), "erasure_check_required");
  // While a write is open, `dirty` and `remote` may be out of date, and merge() decides by both.
  require(store.pendingWrites().empty(), "pending_receipt");

  QStringList ids;  // without the many entries that are on both sides the same
  {
    // The texts are compared as they are stored. An entry that differs only in how it is written
    // goes through merge(), which compares the meaning. The block ends the statement before
    // merge() writes to the table that it reads.
    Statement row(
        database,
        "SELECT id FROM cloud_journal j WHERE scope = ?1 AND NOT EXISTS (SELECT 1 FROM "
        "cloud_recovery_item i WHERE i.scope = j.scope AND i.id = j.id AND i.snapshot = j.desired AND "
        "i.snapshot = j.remote AND dirty = 0 AND conflict IS NULL AND blocked IS NULL)",
        scope);
    while (row.next()) ids += row.get<QString>("id");
  }
  const auto restoredTo = current->restored ? std::optional(backupReaches()) : std::nullopt;
  takeNew();
  // A failure in any one entry leaves the whole merge uncommitted and the staged entries in place.
  for (const auto& id : std::as_const(ids)) merge(id, restoredTo);
  // The current revision stays: of an entry at revision 7, those below 7 go.
  database.run(  // how others' entries were before is no longer this account's to see
      "DELETE FROM cloud_journal_revision AS r WHERE scope = ?1 AND id IN (SELECT id FROM cloud_journal "
      "WHERE scope = ?1 AND author_id <> ?2) AND revision < (SELECT local_revision FROM cloud_journal j "
      "WHERE j.scope = r.scope AND j.id = r.id)",
      scope, store.scope.accountId);

  // The ordinary sync goes on from where catching up ended, so nothing in between is skipped or
  // fetched again.
  database.run("UPDATE cloud_sync_scope SET cursor = ?, last_error = NULL WHERE scope = ?",
               current->catchupCursor, scope);
  for (const std::string table :
       {"cloud_recovery_item", "cloud_recovery_guard", "cloud_recovery_erasure_check", "cloud_recovery"})
    database.run("DELETE FROM " + table + " WHERE scope = ?", scope);
  transaction.commit();
}

// Until when the backup surely has everything: the service still has something of that time just as it was
// known here when the last whole pass ended. None ends so once the service has come back.
Instant CloudRecoveryStore::backupReaches() {
  // Only revisions from before the last success count, and only where the service's text then
  // equals the staged one. Of those the latest update is taken. If there is none, the result is a
  // default Instant.
  const auto latest = store.database().read<std::optional<Instant>>(
      "SELECT max(json_extract(snapshot, '$.updated_at')) FROM cloud_recovery_item i WHERE scope = ?1 "
      "AND EXISTS (SELECT 1 FROM cloud_journal_revision r WHERE r.scope = ?1 AND r.id = i.id "
      "AND r.remote = i.snapshot "
      "AND r.created_at < (SELECT last_success FROM cloud_sync_scope WHERE scope = ?1))",
      store.scope.scope);
  return latest.value_or(Instant());
}

// Entries that are not here yet: as persist() would store them, but thousands in no time.
void CloudRecoveryStore::takeNew() {
  const std::string missing =
      "FROM cloud_recovery_item i WHERE scope = ?1 AND snapshot IS NOT NULL AND NOT EXISTS (SELECT 1 FROM "
      "cloud_journal j WHERE j.scope = i.scope AND j.id = i.id)";
  auto& database = store.database();
  // The revisions have to be written first. Both statements choose the entries that cloud_journal
  // lacks, and after the second one there would be none left to choose.
  database.run(
      "INSERT INTO cloud_journal_revision (scope, id, revision, snapshot, remote, reason, created_at) "
      "SELECT scope, id, 1, snapshot, snapshot, 'recovered', ?2 " +
          missing,
      store.scope.scope, CloudSyncStore::now());
  // Desired and remote are the same text and nothing is dirty, so there is nothing to send for
  // these entries.
  database.run(
      "INSERT INTO cloud_journal (scope, id, author_id, desired, remote, local_revision, dirty) "
      "SELECT scope, id, json_extract(snapshot, '$.author_id'), snapshot, snapshot, 1, 0 " +
          missing,
      store.scope.scope);
}

// Whether the user has to compare the two, and the code that says why. `restoredTo`: the service has come
// back from a backup, which surely has everything until then.
static std::optional<QString> conflictOf(const CloudReplica& here, const CloudJournal& there,
                                         std::optional<Instant> restoredTo) {
  // The order matters, as the first reason found is the one the user gets. Equal content ends the
  // question even if the versions differ. Readers come next, because an entry that more people can
  // see than intended must not pass as a mere difference of versions.
  if (here.desired.sameIntent(there)) return {};  // perhaps another machine has sent it again
  const bool asksForReaders = restoredTo ? here.serviceWentBack() : here.asksForReaders();
  if (asksForReaders && there.hasReadersBeyond(here.desired)) return "cloud_readers_changed";
  const auto& remote = here.remote;
  const bool sameRemote = remote && remote->sameIntent(there);
  // An unsent edit is no conflict by itself. If the service still says what it said when last
  // seen, the edit can simply be sent; if it says something else, both sides have changed.
  const bool edited = here.conflict || (here.dirty && !sameRemote);
  // The backup may share again what was taken back since, and another machine may have gone on from that.
  if (restoredTo && remote && !edited && there.hasReadersBeyond(*remote)) return "cloud_readers_changed";
  // With version 5 last seen from the service, a 4 now, or a 5 that says something else, cannot
  // come from normal progress. A 6 can.
  if (remote && (there.version < remote->version || (there.version == remote->version && !sameRemote)))
    return "cloud_history_changed";
  // Another machine, which never saw what the backup lacks, may have counted on beyond it.
  if (restoredTo && remote && !sameRemote && remote->updatedAt >= *restoredTo) return "cloud_history_changed";
  // Without an edit here, a newer version from the service is simply taken.
  return edited ? std::optional("version_conflict") : std::nullopt;
}

void CloudRecoveryStore::merge(const QString& id, std::optional<Instant> restoredTo) {
  const auto there = staged(id);
  std::optional<CloudReplica> found;
  try {
    found = store.replica(id);
  } catch (const UnreadableRow& failure) {
    qWarning("an entry of the cloud journal cannot be read: %s", failure.what());
    // Unsent work is not given up for a row that cannot be read, nor is the row dropped when the
    // service has nothing to put in its place.
    if (!there || store.hasUnsent(id)) return;  // it stays as it is
    store.forget(id);
  }
  // `there` is set at this point: the ids come from rows of the journal, so only an unreadable one
  // that was just forgotten gets here, and without `there` that has returned above.
  if (!found)
    return store.persist({.desired = *there, .remote = there, .localRevision = 1, .dirty = false},
                         "recovered");
  CloudReplica here = *found;
  const bool own = here.desired.authorId == store.scope.accountId;
  // An entry of somebody else that the service no longer shows is dropped. One of this account's
  // is kept and marked, so that its text is not lost.
  if (!there) return own ? markMissing(here) : store.forget(id);

  // Author and baby of an entry do not change. If they differ, the reply is wrong and the whole
  // merge fails.
  require(there->authorId == here.desired.authorId && there->babyId == here.desired.babyId,
          "invalid_response");
  // An entry that was out of reach has no `remote`: what is here is what the service had.
  if (own && restoredTo && !here.remote && !here.dirty) here.remote = here.desired;
  // What a backup has forgotten is still known here.
  if (own && restoredTo) here.desired = here.withheldAsThere(here.desired);
  // Entries of others never conflict; the service's version replaces them.
  const auto conflict = own ? conflictOf(here, *there, restoredTo) : std::nullopt;
  const bool keepLocal = conflict || (own && here.dirty && !here.desired.sameIntent(*there));
  if (keepLocal) {
    // The local text is kept but takes over the service's version, so it counts as an edit of what
    // is there now. With 3 here and 5 there it goes on from 5.
    here.desired.version = there->version;
    here.desired.createdAt = there->createdAt;
  } else {
    here.desired = *there;
  }
  // The revision rises even if the content stays, so whoever still holds the old number can tell
  // that the entry has been merged. `blocked` is not given and falls back to its default: the
  // service has the entry, so it is no longer missing.
  store.persist({.desired = here.desired,
                 .remote = there,
                 .localRevision = here.localRevision + 1,
                 .dirty = keepLocal,
                 .conflict = conflict},
                conflict ? "recovery_conflict" : "recovered");
}

// A staged row without snapshot counts too: the service named the id, even if only to say that the
// entry is gone.
bool CloudRecoveryStore::knownToService(const CloudReplica& replica) {
  return replica.remote ||
         store.database().read<bool>(
             "SELECT EXISTS (SELECT 1 FROM cloud_recovery_guard WHERE scope = ?1 AND id = ?2) OR "
             "EXISTS (SELECT 1 FROM cloud_recovery_item WHERE scope = ?1 AND id = ?2)",
             store.scope.scope, replica.desired.id);
}

void CloudRecoveryStore::markMissing(CloudReplica replica) {
  // An entry that the service never had is not missing there. It keeps its state and goes out with
  // the next writes.
  if (!knownToService(replica)) return;  // it is still to be sent
  ++replica.localRevision;
  replica.dirty = true;
  // There is no other side left to compare with, so the block takes the place of a conflict.
  replica.conflict.reset();
  replica.blocked = "cloud_record_missing";
  store.persist(replica, "recovery_missing");
}

CloudReplica CloudRecoveryStore::copyMissingRecord(const QString& id, qint64 expectedRevision) {
  Transaction transaction(store.database());
  CloudErasureStore(store).requireNotErased(id);
  store.requireNoRecovery();
  auto missing = store.replica(id);
  store.requireEditable(missing, id, expectedRevision);
  // Only an entry that a recovery has marked can be copied. For one that the service still has,
  // this would make a second entry.
  require(missing && missing->blocked == "cloud_record_missing", "invalid_request");
  CloudBabyStore(store).requireOwnBaby(missing->desired.babyId);

  CloudJournal copy = missing->desired;
  // The copy starts as a new entry of its own with base 0. It has no family, no readers and no
  // deletion date, even if the missing one had them, so nobody gets to see it until it is shared
  // again.
  copy.id = newCloudID();
  copy.familyId.reset();
  copy.readerIds.clear();
  copy.deletedAt.reset();
  const auto saved = store.save(copy, 0);
  ++missing->localRevision;  // from now on the copy is what counts
  // The missing entry is put in the trash as of the moment the copy was made, and it keeps its
  // block. Both are saved in one transaction, so there is never a copy beside an original that
  // still looks current.
  missing->desired.deletedAt = saved.desired.createdAt;
  store.persist(*missing, "missing_copied");
  transaction.commit();
  return saved;
}
