/*
 * Decides who may read an entry and which photos and videos its draft holds. Each change opens a
 * transaction first and looks up the entry or draft again inside it, so its checks and its write
 * concern the same state. Saved entries go through store.save() with the revision the user saw,
 * drafts through drafts.change(). Both kinds of sharing build their change in audience(), and
 * whatever narrows a saved entry narrows its begun draft as well. A failed check throws before the
 * commit.
 */
#include "features/cloud_workspace/services/cloud_sharing_store.h"

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/journal/models/journal_text_lines.h"

// --- Readers

// What changes in the entry, if the user may share it so.
Json CloudSharingStore::audience(const CloudJournal& entry, const std::optional<CloudFamily>& family,
                                 const QStringList& readers) {
  // With a family, the entry must not be of the kind "mother", and the family must be writable and
  // belong to the same baby. Without one, the baby has to be the user's own only while the entry
  // is at version 0. Later versions can thus always be taken back from a family.
  if (family)
    require(
        entry.kind != "mother" && family->canWrite() && cloudID(family->id) && family->babyId == entry.babyId,
        "read_only");
  else if (entry.version == 0)
    CloudBabyStore(store).requireOwnBaby(entry.babyId);
  // Both fields are always set, so that a withdrawal also clears the old readers. Readers given
  // without a family are dropped: one reader and no family yields no family id and an empty list.
  return {{"family_id", family ? std::optional(family->id) : std::nullopt},
          {"reader_ids", family ? readers : QStringList()}};
}

void CloudSharingStore::changeSharing(const QString& entryId, qint64 expectedRevision,
                                      const std::optional<CloudFamily>& family, const QStringList& readers) {
  Transaction transaction(store.database());
  store.requireNoRecovery();
  const auto current = store.replica(entryId);
  store.requireEditable(current, entryId, expectedRevision);
  // The one change that a blocked entry still admits: taking it from the family, with nothing
  // pending for it. A conflict or a deletion refuses even this.
  const bool withdrawal = !family && current && current->canOnlyBeWithdrawn() && !store.isPending(entryId);
  require(current && !current->conflict && (!current->blocked || withdrawal) && !current->desired.deletedAt,
          "read_only");
  store.save(current->desired.edit(audience(current->desired, family, readers)), expectedRevision);
  // Lifted in the same transaction as the save: the entry never stays blocked with its withdrawal
  // saved, nor the reverse.
  if (withdrawal)
    store.database().run("UPDATE cloud_journal SET blocked = NULL WHERE scope = ? AND id = ?",
                         store.scope.scope, entryId);
  // The draft may have been begun for more readers than the entry has now.
  if (const auto begun = drafts.draft(entryId)) withhold(*begun);
  transaction.commit();
}

// Writes nothing when the draft is already narrow enough, so an unneeded call leaves it as it was.
CloudDraft CloudSharingStore::withhold(const CloudDraft& draft) {
  const auto shared = drafts.withheld(draft.journal);
  return shared == draft.journal ? draft : drafts.change(draft, shared);
}

CloudDraft CloudSharingStore::limitDraftSharing(const CloudDraft& draft) {
  Transaction transaction(store.database());
  const CloudDraft limited = withhold(drafts.current(draft));
  transaction.commit();
  return limited;
}

CloudDraft CloudSharingStore::changeDraftSharing(const CloudDraft& draft,
                                                 const std::optional<CloudFamily>& family,
                                                 const QStringList& readers) {
  Transaction transaction(store.database());
  const CloudDraft before = drafts.current(draft);
  store.requireNoRecovery();
  const auto& entry = before.journal;
  require(entry.authorId == store.scope.accountId && !entry.deletedAt, "read_only");
  if (family) {
    const auto replica = store.replica(entry.id);
    // A draft shared with one family may get other readers there, or none at all, but cannot pass
    // straight to a second family. The block counts only here: making a draft private stays
    // possible.
    require((!entry.familyId || entry.familyId == family->id) && !(replica && replica->blocked), "read_only");
  }
  const CloudDraft changed =
      drafts.change(before, entry.edit(audience(entry, family, readers), CloudJournal::Source::Draft));
  transaction.commit();
  return changed;
}

// --- Photos and videos

QStringList CloudSharingStore::draftMediaOrder(const CloudDraft& draft) {
  return mediaWithUploads(draft.journal.mediaIds, drafts.draftUploads(draft.journal.id, true));
}

// Media that have a row in cloud_media_task are left out, as those are no longer waiting to be
// made ready.
std::vector<CloudSharingStore::Waiting> CloudSharingStore::waitingMedia(const QString& entryId) {
  std::vector<Waiting> all;
  Statement row(store.database(),
                "SELECT task_id, snapshot ->> 'kind' = 'video' AS is_video FROM cloud_import_media "
                "WHERE scope = ? AND target_id = ? AND task_id NOT IN (SELECT id FROM cloud_media_task) "
                "ORDER BY position",
                store.scope.scope, entryId);
  while (row.next()) all.push_back({row.get<QString>("task_id"), row.get<bool>("is_video")});
  return all;
}

// Takes copies, since it sorts them. Duplicates count: a, a, b is not the same as a, b, b.
static bool isSame(QStringList some, QStringList others) {
  some.sort();
  others.sort();
  return some == others;
}

// Without any photo a line such as "![](media:1)" would be read as it stands. Captions stay: they are words.
static QString withoutMediaLines(const QString& body) {
  QStringList lines = linesOf(body);
  // From the end, so that removing a line does not shift those still to be read. From "A", "", a
  // medium without caption, "", "B" the medium goes at index 2. Two blank lines then meet at 1 and
  // 2, and one of them goes too, which leaves "A", "", "B".
  for (qsizetype i = lines.size() - 1; i >= 0; --i) {
    const auto medium = JournalMediaLine::read(lines[i]);
    if (!medium) continue;
    lines[i] = medium->caption;
    if (!lines[i].isEmpty()) continue;
    lines.removeAt(i);
    const bool twoBlank = i > 0 && i < lines.size() && lines[i].isEmpty() && lines[i - 1].isEmpty();
    if (twoBlank) lines.removeAt(i);
  }
  return withoutBlanksAtEnd(lines.join('\n')).toString();
}

CloudDraft CloudSharingStore::editDraftMedia(const CloudDraft& draft, const QStringList& order,
                                             const std::optional<QString>& removed) {
  Transaction transaction(store.database());
  const CloudDraft before = drafts.current(draft);
  const auto& entry = before.journal;
  require(entry.authorId == store.scope.accountId, "read_only");

  QStringList left = draftMediaOrder(before);
  const auto& scope = store.scope.scope;
  // The medium may be in the order shown, among the copied ones still waiting, or an upload under
  // way, and in several of these at once. One hit is enough. With none, the user saw an older
  // draft.
  if (removed) {
    const bool shown = left.removeOne(*removed);
    const int copied = store.database().run(
        "DELETE FROM cloud_import_media WHERE scope = ? AND target_id = ? AND task_id = ?", scope, entry.id,
        *removed);
    const int stopped = store.database().run(
        std::string("UPDATE cloud_media_task SET cancel_requested = 1, paused = 0, generation = generation + "
                    "1 WHERE scope = ? AND entry_id = ? AND id = ? AND ") +
            CloudDraftUpload::notRetired,
        scope, entry.id, *removed);
    require(shown || copied || stopped, "local_version_conflict");
  }
  // The order must hold exactly what is left, so a medium added or lost in the meantime is not
  // dropped or brought back unnoticed.
  require(isSame(order, left), "local_version_conflict");
  Json changes{{"media_ids", order}};
  // Asked after the deletion above. While imported media remain, the text keeps its lines for
  // them, even if the order is empty.
  if (removed && order.isEmpty() && drafts.importedMedia(entry.id).isEmpty())
    changes["body"] = withoutMediaLines(entry.body);
  const CloudDraft changed = drafts.change(before, entry.edit(changes, CloudJournal::Source::Draft));
  transaction.commit();
  return changed;
}
