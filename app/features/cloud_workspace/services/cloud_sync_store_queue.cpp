/*
 * Brings local changes to the service and its answers and news back into the database. An entry to
 * be sent becomes a stored write with its complete request; next hands out a stored write before
 * it makes a new one. The pass reports the outcome through acknowledge, acknowledgeCancellation,
 * rejectWrite or rejectConflict, and endWrite then changes the entry and removes the write in one
 * transaction. applyPage takes in the service's changes, but only while no write is pending. These
 * steps check the lease first, so a pass that has lost it can change nothing.
 */
#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"

// --- What is to be sent

bool CloudSyncStore::isPending(const QString& entryId) {
  return database().read<bool>("SELECT count(*) FROM cloud_journal_write WHERE scope = ? AND entry_id = ?",
                               scope.scope, entryId);
}

void CloudSyncStore::dropWrite(const QString& entryId) {
  database().run("DELETE FROM cloud_journal_write WHERE scope = ? AND entry_id = ?", scope.scope, entryId);
}

// Must run inside a transaction that is committed, since it may delete. Each write returned has a
// readable entry, which is why touchesMother and wasWithdrawn can use the replica without a check.
std::vector<CloudPendingWrite> CloudSyncStore::pendingWrites() {
  std::vector<CloudPendingWrite> writes;
  QStringList broken;
  Statement row(database(), "SELECT * FROM cloud_journal_write WHERE scope = ? ORDER BY entry_id",
                scope.scope);
  while (row.next()) {
    const auto id = row.get<QString>("entry_id");
    try {
      if (!replica(id)) throw UnreadableRow("without its entry");
      writes.push_back(CloudPendingWrite::fromRow(row));
    } catch (const UnreadableRow& failure) {
      qWarning("a write of the journal is given up: %s", failure.what());
      broken += id;
    }
  }
  // Deleted after the loop, so that the table does not change under the statement that is reading
  // it.
  for (const auto& id : broken) dropWrite(id);
  return writes;
}

bool CloudSyncStore::touchesMother(const CloudPendingWrite& write) {
  // Both states count: the snapshot is what the request carries, and the entry may have been
  // changed since.
  return write.snapshot.kind == "mother" || replica(write.entryId)->requiresMotherConsent();
}

// Whether some whom it would show the entry to shall no longer see it.
bool CloudSyncStore::wasWithdrawn(const CloudPendingWrite& write) {
  // Only a save carries readers; trash and restore send no more than the base version. If the
  // snapshot names readers A and B and the entry now only A, the write counts as withdrawn.
  return write.operation == "save" && write.snapshot.hasReadersBeyond(replica(write.entryId)->desired);
}

std::optional<CloudPendingWrite> CloudSyncStore::nextSettlement(const CloudSyncLease& lease) {
  Transaction transaction(database());
  checkLease(lease);
  const bool motherConsent = status().motherConsent;
  std::optional<CloudPendingWrite> next;
  for (const auto& write : pendingWrites())
    if (!next && ((!motherConsent && touchesMother(write)) || wasWithdrawn(write))) next = write;
  // Committed although nothing was queued: pendingWrites may have dropped unreadable writes.
  transaction.commit();
  return next;
}

std::optional<CloudPendingWrite> CloudSyncStore::next(const CloudSyncLease& lease) {
  Transaction transaction(database());
  checkLease(lease);
  requireNoRecovery();
  const bool motherConsent = status().motherConsent;
  std::optional<CloudPendingWrite> next;
  // A stored write may have reached the service without its answer coming back. It is handed out
  // again with the same key before anything new. Those held back for want of consent are left to
  // nextSettlement.
  for (const auto& write : pendingWrites())
    if (!next && (motherConsent || !touchesMother(write))) next = write;
  if (!next) next = queueNext(motherConsent);
  transaction.commit();
  return next;
}

// Goes through the candidates until one needs a request, and settles the others on the way. An
// entry that has a write already is left out, so there is no second one beside it.
std::optional<CloudPendingWrite> CloudSyncStore::queueNext(bool motherConsent) {
  Statement row(database(),
                "SELECT * FROM cloud_journal j WHERE scope = ? AND dirty = 1 AND conflict IS NULL AND "
                "blocked IS NULL AND author_id = ? AND NOT EXISTS (SELECT 1 FROM cloud_journal_write w "
                "WHERE w.scope = j.scope AND w.entry_id = j.id) ORDER BY id",
                scope.scope, scope.accountId);
  while (row.next()) {
    const auto found = readRecord<CloudReplica>(row, "cloud_journal", &CloudReplica::fromRow);
    if (!found || (!motherConsent && found->requiresMotherConsent())) continue;
    const auto& [desired, remote] = std::tie(found->desired, found->remote);
    // Nothing is to be told when an edit was undone, for example from "a" to "b" and back, or when
    // an entry went to the trash before the service had it. Only the flag changes, so no new
    // revision is made.
    if (remote ? desired.sameIntent(*remote) : desired.deletedAt.has_value()) {
      database().run("UPDATE cloud_journal SET dirty = 0 WHERE scope = ? AND id = ?", scope.scope,
                     desired.id);
    } else if (remote && desired.deletedAt && remote->deletedAt) {
      // Both sides are in the trash but differ. The service takes no text there, so no request
      // could bring them together, and the user has to choose.
      CloudReplica next = *found;
      ++next.localRevision;
      next.conflict = "deleted_content_conflict";
      persist(next, "conflict");
    } else {
      return queue(*found);
    }
  }
  return {};
}

static CloudWrite requestFor(const CloudReplica& replica, const QString& operation) {
  const QString path = "/v1/journal/" + replica.desired.id;
  // Names the version that the change was made from. It is 0 for an entry without a remote, and
  // acknowledge then expects version 1 in return.
  const qint64 baseVersion = replica.remote ? replica.remote->version : 0;
  if (operation != "save")
    return CloudWrite::make("POST", path + '/' + operation, {{"base_version", baseVersion}});
  Json body = replica.desired.content();
  body["base_version"] = baseVersion;
  return CloudWrite::make("PUT", path, body);
}

bool CloudSyncStore::wasRefused(const QString& id) {
  // Trash and restore leave the text alone, so they are skipped. After save, rejected, trash the
  // answer is yes; after rejected, save, trash it is no, because the text was changed after the
  // refusal.
  const auto last = database().read<std::optional<QString>>(
      "SELECT reason FROM cloud_journal_revision WHERE scope = ? AND id = ? AND reason NOT IN "
      "('trash', 'restore') ORDER BY revision DESC LIMIT 1",
      scope.scope, id);
  return last == "rejected";
}

// Works on a copy: what is altered here reaches the snapshot and the request, while the stored
// entry stays in the trash. For an entry in the trash the remote must exist, which queueNext
// ensures by settling those without one.
CloudPendingWrite CloudSyncStore::queue(CloudReplica replica) {
  CloudJournal& desired = replica.desired;
  // The service takes no text for what is in the trash. So what was changed before goes first, and to nobody
  // but the author; unless the service has refused it.
  if (desired.deletedAt && desired.content() != replica.remote->content() && !wasRefused(desired.id)) {
    // With version 4 at the service and a text changed before it was thrown away, this sends a
    // save on base 4. Once that is acknowledged as version 5, the contents match and the next call
    // sends the trash on base 5.
    desired.deletedAt.reset();
    desired.familyId.reset();
    desired.readerIds.clear();
  }
  const bool deleted = desired.deletedAt.has_value();
  const bool deletedThere = replica.remote && replica.remote->deletedAt;
  // A restore carries no text. If the text was changed too, the entry stays dirty after the
  // acknowledgement and a save follows.
  const QString operation = deleted ? "trash" : deletedThere ? "restore" : "save";
  const CloudPendingWrite write{.entryId = replica.desired.id,
                                .operation = operation,
                                .localRevision = replica.localRevision,
                                .snapshot = replica.desired,
                                .request = requestFor(replica, operation)};
  // Stored before it is sent, so that a later pass can repeat exactly this request. The snapshot
  // is kept because the entry may be edited while the answer is awaited.
  database().insert("cloud_journal_write", {{"scope", scope.scope},
                                            {"entry_id", write.entryId},
                                            {"local_revision", write.localRevision},
                                            {"operation", operation},
                                            {"snapshot", journalText(write.snapshot)},
                                            {"method", write.request.method},
                                            {"path", write.request.path},
                                            {"body", write.request.body},
                                            {"idempotency_key", write.request.key}});
  return write;
}

// --- What became of it

CloudReplica CloudSyncStore::checkPending(const CloudSyncLease& lease, const CloudPendingWrite& write) {
  checkLease(lease);
  const auto key = database().read<std::optional<QString>>(
      "SELECT idempotency_key FROM cloud_journal_write WHERE scope = ? AND entry_id = ?", scope.scope,
      write.entryId);
  // An answer counts only for the write that is stored now. If that is gone or was replaced, the
  // keys differ, so the same answer cannot be applied twice.
  require(key == write.request.key, "sync_paused");
  const auto current = replica(write.entryId);
  if (!current) throw DatabaseError("a write without its entry");
  return *current;
}

// Ends the write with the entry as it is from now on.
template<class Change>
void CloudSyncStore::endWrite(const CloudSyncLease& lease, const CloudPendingWrite& write, const char* reason,
                              Change change) {
  const QuickCommits quick(database());  // without it the write is sent again, and gets the same answer
  Transaction transaction(database());
  CloudReplica replica = checkPending(lease, write);
  // The change sees the entry as it is now, perhaps edited since the write was queued. If it
  // throws, nothing is committed and the write stays pending.
  change(replica);
  // Raised only after the change: rejectWrite compares the revision with that of the write, and
  // isOnlyCopied looks it up in the history.
  ++replica.localRevision;
  persist(replica, reason);
  dropWrite(write.entryId);
  transaction.commit();
}

void CloudSyncStore::acknowledge(const CloudSyncLease& lease, const CloudPendingWrite& write,
                                 const CloudJournal& returned) {
  endWrite(lease, write, "acknowledged", [&](CloudReplica& replica) {
    CloudJournal& desired = replica.desired;  // perhaps edited since
    // The base is read from the request that was sent. With base 4 the answer must be version 5,
    // and a save must come back with the intent of the snapshot, not of the entry, which may have
    // moved on.
    const auto baseVersion = parseJson(write.request.body).at("base_version").get<qint64>();
    require(returned.id == write.entryId && returned.authorId == scope.accountId &&
                returned.babyId == desired.babyId && returned.version == baseVersion + 1 &&
                (write.operation != "save" || returned.sameIntent(write.snapshot)) &&
                returned.deletedAt.has_value() == (write.operation == "trash"),
            "invalid_response");
    desired.version = returned.version;
    desired.createdAt = returned.createdAt;
    // The service restores an entry for its author alone.
    const bool restored = write.operation == "restore" && desired.familyId == write.snapshot.familyId;
    // Sharing is dropped here too after a restore, unless the family was changed meanwhile, and
    // for an entry in the trash, whose text queue had sent to nobody. Without the latter the
    // contents would still differ and the same save would be sent again.
    if (!returned.familyId && (restored || desired.deletedAt)) {
      desired.familyId.reset();
      desired.readerIds.clear();
    }
    // If "a" was sent and the user has written "b" since, the entry stays dirty with "a" as its
    // remote, and the next save builds on the version just returned.
    replica.dirty = !desired.sameIntent(returned);
    if (!replica.dirty) desired = returned;
    replica.remote = returned;
    replica.conflict.reset();
    replica.blocked.reset();
  });
}

void CloudSyncStore::acknowledgeCancellation(const CloudSyncLease& lease, const CloudPendingWrite& write) {
  // The entry keeps its content and its dirty flag, so queueNext can make a fresh write from its
  // present state.
  endWrite(lease, write, "write_cancelled", [](CloudReplica&) {});
}

void CloudSyncStore::rejectWrite(const CloudSyncLease& lease, const CloudPendingWrite& write,
                                 const QString& code) {
  endWrite(lease, write, "rejected", [&](CloudReplica& replica) {
    // What deserves an attempt of its own: a later edit, or the way to the trash.
    const bool more = replica.localRevision != write.localRevision ||
                      (write.operation == "save" && replica.desired.deletedAt);
    // If the write came from revision 3 and the entry is at 4 now, it is not blocked and gets
    // another try; still at 3, it is blocked with the code. A refused save of an entry in the
    // trash is not blocked either: wasRefused then lets queue go straight to the trash request.
    replica.blocked = more && code != "access_revoked" ? std::nullopt : std::optional(code);
    replica.dirty = true;
  });
}

// As it was copied from the local journal. If the service has that memory already, another machine with the
// same folder has sent this very text before: what is there now was made of it.
bool CloudSyncStore::isOnlyCopied(const CloudReplica& replica) {
  // Asks about the current revision alone, so an edit, which raises the revision, ends this state.
  return database().read<bool>(
      "SELECT count(*) FROM cloud_journal_revision WHERE scope = ? AND id = ? AND revision = ? AND reason = "
      "'imported'",
      scope.scope, replica.desired.id, replica.localRevision);
}

// The service's version, in place of the one here or beside it: only where they differ the user has to
// choose.
void CloudSyncStore::takeIn(CloudReplica& replica, const CloudJournal& incoming, const QString& conflict) {
  // Until now the service did not need to hear of it.
  const bool isThrownAway = replica.desired.deletedAt && !replica.remote && !replica.blocked;
  // An entry thrown away before it was ever sent is not dirty, yet the incoming version must not
  // silently bring it back; so it counts as changed. Without a local change, or with the same
  // intent on both sides, the service's version simply replaces the one here.
  replica.dirty =
      (replica.dirty || isThrownAway) && !replica.desired.sameIntent(incoming) && !isOnlyCopied(replica);
  if (!replica.dirty) replica.desired = incoming;
  replica.remote = incoming;
  replica.conflict = replica.dirty ? std::optional(conflict) : std::nullopt;
  replica.blocked.reset();
}

void CloudSyncStore::rejectConflict(const CloudSyncLease& lease, const CloudPendingWrite& write,
                                    const CloudJournal& current, const QString& code) {
  endWrite(lease, write, "conflict", [&](CloudReplica& replica) {
    // The version may equal the one known here but not lie below it, and neither author nor baby
    // may differ.
    require(current.id == write.entryId && current.authorId == scope.accountId &&
                current.babyId == replica.desired.babyId &&
                current.version >= (replica.remote ? replica.remote->version : 0),
            "invalid_response");
    takeIn(replica, current, code);
  });
}

// --- What the service tells

void CloudSyncStore::applyPage(const CloudSyncLease& lease, const CloudSyncPage& page,
                               const std::optional<QString>& sent) {
  const QuickCommits quick(database());  // without it the page is read again
  Transaction transaction(database());
  checkLease(lease);
  requireNoRecovery();
  CloudSyncPage::sequence(page.cursor, scope.accountId);
  // The page continues from the cursor it was asked with. If the stored one has moved since,
  // applying it could leave out or repeat changes.
  require(status().cursor == sent, "local_version_conflict");
  // The outcome of a pending write is unknown. If it was carried out and only its answer was lost,
  // the page would show the user's own change as a conflict.
  require(pendingWrites().empty(), "pending_receipt");
  for (const auto& change : page.changes) apply(change);
  // Moves in the same transaction as the changes, so the cursor never stands behind a page that
  // was applied only in part.
  database().run("UPDATE cloud_sync_scope SET cursor = ? WHERE scope = ?", page.cursor, scope.scope);
  transaction.commit();
}

void CloudSyncStore::apply(const CloudChange& change) {
  CloudErasureStore erasures(*this);
  if (change.purge) return erasures.purge(change.entryId);
  // Skipped quietly, since persist would refuse an erased entry and with that fail the whole page.
  if (erasures.isErased(change.entryId)) return;
  std::optional<CloudReplica> current;
  try {
    current = replica(change.entryId);
  } catch (const UnreadableRow& failure) {
    qWarning("an entry of the cloud journal cannot be read: %s", failure.what());
    // Only a row with nothing unsent can be replaced by the service's version. It is forgotten
    // first, so that upsert stores the entry as new.
    if (!change.entry || hasUnsent(change.entryId)) return;  // it stays as it is
    forget(change.entryId);
  }
  change.entry ? upsert(std::move(current), *change.entry) : remove(std::move(current), change.entryId);
}

void CloudSyncStore::upsert(std::optional<CloudReplica> current, const CloudJournal& incoming) {
  if (!current)
    return persist({.desired = incoming, .remote = incoming, .localRevision = 1, .dirty = false},
                   "downloaded");
  const auto& [desired, remote] = std::tie(current->desired, current->remote);
  require(desired.authorId == incoming.authorId && desired.babyId == incoming.babyId, "invalid_response");
  // What the service had lost, another machine may have sent again: as a first version.
  if (remote && current->blocked != "cloud_record_missing") {
    // Pages may lag behind what acknowledge has stored: with version 5 here, a 4 is ignored. The
    // same number must mean the same content, otherwise the page is refused.
    if (remote->version > incoming.version) return;
    if (remote->version == incoming.version) return require(remote->sameIntent(incoming), "invalid_response");
  }

  takeIn(*current, incoming,
         current->stillAsksForReaders(incoming) ? *current->conflict : "version_conflict");
  // Comes after takeIn, which still needs the old revision to find out whether the entry was only
  // copied.
  ++current->localRevision;
  persist(*current, current->conflict ? "conflict" : "downloaded");
}

// Another author's entry disappears with its history, while the user's own text is kept. The block
// holds it back from queueNext, also after edits, until for example upsert takes the entry in
// again.
void CloudSyncStore::remove(std::optional<CloudReplica> current, const QString& id) {
  if (!current || current->desired.authorId != scope.accountId) return forget(id);
  current->remote.reset();
  current->conflict.reset();  // there is nothing to compare with any more
  ++current->localRevision;
  current->blocked = "access_revoked";
  persist(*current, "access_revoked");
}

bool CloudSyncStore::hasUnsent(const QString& id) {
  // Reads the flag alone and not the stored texts, so it also answers for a row that replica()
  // fails on.
  return database().read<bool>("SELECT count(*) FROM cloud_journal WHERE scope = ? AND id = ? AND dirty <> 0",
                               scope.scope, id);
}

// The history goes too, because an entry that is downloaded again starts anew at revision 1.
void CloudSyncStore::forget(const QString& id) {
  database().run("DELETE FROM cloud_journal WHERE scope = ? AND id = ?", scope.scope, id);
  database().run("DELETE FROM cloud_journal_revision WHERE scope = ? AND id = ?", scope.scope, id);
}
