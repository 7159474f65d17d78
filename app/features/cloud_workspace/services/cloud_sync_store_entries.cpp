/*
 * Lets screens read the stored journal and turns the user's edits into new local revisions. An
 * edit in save, setDeleted or resolve reads the stored replica, checks it with requireEditable,
 * builds a replica one revision higher and hands it to persist, which writes both the current row
 * and its history. The dirty flag set on the way decides whether the entry is to be sent later.
 * setDeleted and resolve open their own transaction, while save and persist rely on one that the
 * caller holds. The history is also read back, to find what both sides of a conflict started from.
 */
#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"

// --- Reading

Records<CloudReplica> CloudSyncStore::entries() {
  const auto all = replicas.read(database());
  if (!recovering()) return all;
  // Whether the others may still be read is not known now.
  Records<CloudReplica> own;
  for (const auto& replica : all)
    if (replica->desired.authorId == scope.accountId) own += replica;
  return own;
}

Records<CloudDraft> CloudSyncStore::drafts() { return draftRecords.read(database()); }

// Long texts: a few at a time, or the window would wait.
bool CloudSyncStore::readAhead() {
  // The drafts get their turn only once the replicas report that nothing is left, so a true from
  // the first spares the second for this call.
  return replicas.readAhead(database(), 100) || draftRecords.readAhead(database(), 100);
}

std::optional<CloudReplica> CloudSyncStore::get(const QString& id) {
  const auto found = replica(id);
  // The condition covers the whole conjunction: another author's entry counts as absent while a
  // recovery runs, by the same rule as in entries(). The user's own is returned at any time.
  return found && found->desired.authorId != scope.accountId && recovering() ? std::nullopt : found;
}

// Applies no rule about who may see the entry, so screens go through get(). A row that cannot be
// read surfaces as UnreadableRow, which apply and pendingWrites catch.
std::optional<CloudReplica> CloudSyncStore::replica(const QString& id) {
  Statement row(database(), "SELECT * FROM cloud_journal WHERE scope = ? AND id = ?", scope.scope, id);
  if (!row.next()) return {};
  return CloudReplica::fromRow(row);
}

// --- Writing

void CloudSyncStore::persist(const CloudReplica& replica, const QString& reason) {
  // The journal row is replaced, but the history row is added. Callers therefore raise
  // localRevision first, or start at 1 for a new entry, so that one revision stands for one state.
  const auto& entry = replica.desired;
  CloudErasureStore(*this).requireNotErased(entry.id);
  const QString desired = journalText(entry);
  const auto remote = replica.remote ? std::optional(journalText(*replica.remote)) : std::nullopt;
  database().run(
      "INSERT INTO cloud_journal (scope, id, author_id, desired, remote, local_revision, dirty, conflict, "
      "blocked) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?) ON CONFLICT (scope, id) DO UPDATE SET "
      "author_id = excluded.author_id, desired = excluded.desired, remote = excluded.remote, "
      "local_revision = excluded.local_revision, dirty = excluded.dirty, conflict = excluded.conflict, "
      "blocked = excluded.blocked",
      scope.scope, entry.id, entry.authorId, desired, remote, replica.localRevision, replica.dirty,
      replica.conflict, replica.blocked);
  database().run(
      "INSERT INTO cloud_journal_revision (scope, id, revision, snapshot, remote, reason, created_at) "
      "VALUES (?, ?, ?, ?, ?, ?, ?)",
      scope.scope, entry.id, replica.localRevision, desired, remote, reason, now());
}

// An entry that is not stored counts as revision 0. If a screen showed revision 4 and a pass has
// stored 5 since, the edit fails instead of overwriting what the user never saw.
void CloudSyncStore::requireEditable(const std::optional<CloudReplica>& current, const QString& id,
                                     qint64 expectedRevision) {
  require(cloudID(id), "invalid_request");
  require(expectedRevision == (current ? current->localRevision : 0), "local_version_conflict");
  require(!current || current->desired.authorId == scope.accountId, "read_only");
}

static bool hasAttribution(const CloudReplica& replica) {
  return replica.desired.aiWriting || (replica.remote && replica.remote->aiWriting);
}

// Only what the user wrote may have been the reason.
static bool outlastsEdit(const std::optional<QString>& blocked) {
  // Any other code is lifted by an edit, and queueNext, which passes over blocked entries, can
  // then try the entry again.
  return blocked == "access_revoked" || blocked == "cloud_record_missing";
}

CloudReplica CloudSyncStore::save(const CloudJournal& entry, qint64 expectedRevision) {
  CloudErasureStore(*this).requireNotErased(entry.id);
  const auto edited = entry.validate();
  require(edited.authorId == scope.accountId && !edited.deletedAt, "invalid_request");
  // The date is judged by the clock of the entry's own time zone. At 23:30 UTC with an offset of
  // 120 minutes it is 01:30 of the next day there, so that next day is accepted.
  const auto there = now() + std::chrono::minutes(edited.timezoneOffsetMinutes);
  require(edited.eventDate <= there.toString().left(10), "future_event_date");

  const auto current = replica(edited.id);
  requireEditable(current, edited.id, expectedRevision);
  if (current) {
    require(!current->desired.deletedAt, "record_in_trash");
    require(current->desired.babyId == edited.babyId, "baby_cannot_change");
    require(!hasAttribution(*current) || edited.aiWriting, "ai_attribution_required");
  }

  // An edit does not settle a conflict: it is carried over, and queueNext leaves the entry alone
  // until resolve has ended it.
  CloudReplica next{.desired = edited, .localRevision = expectedRevision + 1, .dirty = true};
  if (current) {
    next.remote = current->remote;
    next.conflict = current->conflict;
    if (outlastsEdit(current->blocked)) next.blocked = current->blocked;
  }
  // The version follows the service's copy, whatever the edit brought along; 0 means that no copy
  // of the service's is held.
  next.desired.version = next.remote ? next.remote->version : 0;
  next.desired.updatedAt = now();
  next.desired.createdAt = current ? current->desired.createdAt : next.desired.updatedAt;
  persist(next, "save");
  return next;
}

// An entry without a remote and without a pending write goes to the trash with dirty unset, so it
// is not sent. With a pending write it stays dirty, because the service may already have received
// it.
CloudReplica CloudSyncStore::setDeleted(const QString& id, bool deleted, qint64 expectedRevision) {
  Transaction transaction(database());
  CloudErasureStore(*this).requireNotErased(id);
  const auto current = replica(id);
  requireEditable(current, id, expectedRevision);
  // requireEditable lets a missing entry pass with revision 0, so its presence has to be checked
  // here before it is copied.
  require(current && current->desired.deletedAt.has_value() != deleted, "state_unchanged");
  require(!current->conflict, "version_conflict");

  CloudReplica next = *current;
  ++next.localRevision;
  next.desired.updatedAt = now();
  next.desired.deletedAt = deleted ? std::optional(next.desired.updatedAt) : std::nullopt;
  if (!outlastsEdit(next.blocked)) next.blocked.reset();  // else the entry would stay on other machines
  // The service need not hear of an entry that it never got.
  next.dirty = !deleted || next.remote || isPending(id);
  persist(next, deleted ? "trash" : "restore");
  transaction.commit();
  return next;
}

// As the service had it before both sides changed it; none if that is not known any more, or if the service
// has come back from a backup since: what it lacks then, nobody has removed.
std::shared_ptr<const CloudJournal> CloudSyncStore::before(const CloudReplica& now) {
  if (now.conflict == "cloud_history_changed" || now.asksForReaders()) return nullptr;
  // Rows with the reason "conflict" are not asked for: their remote is the version that the user
  // has to decide about, not a common start.
  Statement row(database(),
                "SELECT remote, reason FROM cloud_journal_revision WHERE scope = ? AND id = ? AND reason IN "
                "('acknowledged', 'downloaded', 'recovered', 'recovery_conflict', 'resolved_local', "
                "'resolved_remote') ORDER BY revision DESC",
                scope.scope, now.desired.id);
  std::shared_ptr<const CloudJournal> later;
  while (row.next()) {
    const auto known = readRecord<CloudJournal>(row, "cloud_journal_revision", [](const Columns& revision) {
      return journalIn(revision.get<QString>("remote"));
    });
    // Going back in time, versions must fall. If the later row has version 6 and this one 5, the
    // walk goes on; if the later has 3 and this one 5 with other content, the two do not belong to
    // one line and no start is known.
    if (!known || (later && later->version <= known->version && !later->sameIntent(*known))) return nullptr;
    if (row.get<QString>("reason") != "recovery_conflict") return known;
    later = known;
  }
  return nullptr;
}

static CloudJournal chosenEntry(const CloudReplica& current, const CloudSyncStore::Resolution& resolution,
                                const CloudJournal* before) {
  const auto& remote = *current.remote;
  const bool local = resolution.choice == CloudConflictChoice::local;
  auto chosen = local ? current.desired : remote;
  // Keeping the local text over an entry in the service's trash means taking it out of there. The
  // remote still counts as deleted afterwards, so queue sends a restore first and the text in a
  // later save.
  if (local && remote.deletedAt && !chosen.sameIntent(remote)) {
    require(resolution.restoreConfirmed, "restore_confirmation_required");
    chosen.deletedAt.reset();
  }
  if (resolution.mergedBody) {
    require(local && !chosen.deletedAt, "invalid_request");
    // The page merges only the text: what else was changed on the other machine alone would be lost.
    const auto follow = [&](auto part, bool isMissing) {
      // A part that is still as it was before takes the service's value; one that was changed here
      // stays. With milestone "A" before and here and "B" there, the result is "B"; with "C" here,
      // it stays "C". Without a known start, only a missing part is filled.
      if (before ? chosen.*part == before->*part : isMissing) chosen.*part = remote.*part;
    };
    follow(&CloudJournal::milestone, chosen.milestone.trimmed().isEmpty());
    follow(&CloudJournal::eventDate, false);
    // Of photos on both sides the page says whose it takes.
    if (chosen.mediaIds.isEmpty()) follow(&CloudJournal::mediaIds, true);
    try {
      chosen = chosen.edit({{"body", *resolution.mergedBody}});
    } catch (const CloudFailure&) {  // it would blame the service
      throw CloudFailure("invalid_request");
    }
  }
  // A local text cannot lose the mark that the service's version carries.
  if (!chosen.aiWriting) chosen.aiWriting = remote.aiWriting;
  // Who may read it is only asked after a restore. Else the fewest win, whichever text is taken.
  return chosen.deletedAt || current.asksForReaders()
             ? chosen
             : chosen.sharedAtMostAs(current.desired).withheldAs(remote);
}

CloudReplica CloudSyncStore::resolve(const QString& id, const Resolution& resolution,
                                     qint64 expectedRevision) {
  Transaction transaction(database());
  CloudErasureStore(*this).requireNotErased(id);
  const auto current = replica(id);
  requireNoRecovery();
  requireEditable(current, id, expectedRevision);
  // The choice holds only for the version the user was shown. If they saw version 7 and a page has
  // brought 8 since, they have to choose again.
  require(
      current && current->conflict && current->remote && current->remote->version == resolution.remoteVersion,
      "local_version_conflict");

  // Conflict and blocked are left unset in the new replica, which opens the way for queueNext.
  CloudReplica next{.desired = chosenEntry(*current, resolution, before(*current).get()),
                    .remote = current->remote,
                    .localRevision = current->localRevision + 1};
  // Compared rather than derived from the choice, since chosenEntry may narrow the readers of the
  // service's version as well.
  next.dirty = !next.desired.sameIntent(*next.remote);
  persist(next, resolution.choice == CloudConflictChoice::local ? "resolved_local" : "resolved_remote");
  transaction.commit();
  return next;
}
