/*
 * Keeps one entry on view by looking it up by id in the watched list, and runs the actions on it.
 * status() is the centre: it finds the entry and stores it in `shown`, from which entry() and so
 * the displayed values are read. Editing, exporting, ticking and restoring set `busy` while they
 * run and refuse to start when it is set. Past versions return by way of a stored draft and the
 * editor.
 */
#include "features/journal/screens/journal_detail_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "features/journal/models/journal_rich_doc.h"
#include "features/journal/screens/export_journal.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/journal/screens/journal_media_screen_state.h"
#include "features/journal/screens/journal_versions_state.h"
#include "features/journal/screens/move_to_recycle_bin.h"
#include "features/journal/widgets/journal_attachment.h"
#include "features/profile/providers/baby_birth_date_provider.h"

JournalDetailScreenState::JournalDetailScreenState(const QString& entryId, std::function<void()> onClose)
    : entryId(entryId), onClose(std::move(onClose)) {}

JournalDetailScreenState::Status JournalDetailScreenState::status() {
  const auto all = watch(journalEntriesProvider);
  const auto entries = all.valueOr({}).entries;
  const auto found = std::ranges::find(entries, entryId, &JournalEntry::id);
  // Reached only when the id is not in the list. Failure is asked first, so an entry is called
  // Gone only when a list is there and reading it did not fail; with neither a failure nor a list
  // it is Loading.
  if (found == entries.end()) return all.failed() ? Unread : all.value ? Gone : Loading;
  shown = *found;
  return There;
}

const JournalEntry& JournalDetailScreenState::entry() {
  // Called for its side effect: it refreshes `shown`, which keeps the last entry seen when the id
  // is gone, so the reference is valid even then.
  status();
  return *shown;
}

void JournalDetailScreenState::setBusy(bool on) {
  busy = on;
  emit changed();
}

// --- What it shows

QString JournalDetailScreenState::about() {
  const auto birth = watch(babyBirthDateProvider);
  return entry().about(birth);
}

QVariantList JournalDetailScreenState::media() { return JournalAttachment::listOf(entry().media); }

QString JournalDetailScreenState::updated() {
  return AppText::translate("修改于 {0}", {entry().updatedAt.toString("yyyy-MM-dd HH:mm")});
}

// --- What the user does

void JournalDetailScreenState::leave() const {
  const auto close = onClose;  // it may end this screen
  close();
}

Job<> JournalDetailScreenState::edit() {
  if (busy || status() != There) co_return;
  setBusy(true);
  co_await openJournalEditor(entry());
  setBusy(false);
}

void JournalDetailScreenState::openMedia(int index) {
  Navigator::instance().push(std::make_unique<JournalMediaScreenState>(entry().media, index));
}

Job<> JournalDetailScreenState::remove() {
  if (co_await moveToRecycleBin(*this, entry())) leave();
}

Job<> JournalDetailScreenState::exportEntry() {
  if (busy || status() != There) co_return;
  setBusy(true);
  co_await exportJournal(*this, {shown});
  setBusy(false);
}

// A tick is a new version of the entry, like any other change.
Job<> JournalDetailScreenState::toggleChecklist(int segment, int line) {
  if (busy) co_return;
  try {
    const auto repository = read(journalRepositoryProvider);
    if (repository->hasDraft(entry().id)) {
      snackBars()->showAtOnce(tr("已有未完成草稿，请先在草稿中修改清单"));
      co_return;
    }
    const auto doc = JournalRichDoc::parse(entry().body, int(entry().media.size()));
    const QString before = doc.segments.value(segment);
    const QString after = JournalRichDoc::toggleChecklistLine(before, line);
    // Leaves before setBusy, so no busy state stays behind and no version is made for a line that
    // did not change.
    if (after == before) co_return;
    setBusy(true);
    co_await repository->save(entry().edit({.body = doc.updateSegment(segment, after).serialize()}));
  } catch (const std::exception& failure) {
    qWarning("a tick was not stored: %s", typeid(failure).name());
    snackBars()->showAtOnce(tr("未能更新清单状态，请重试"));
  }
  setBusy(false);
}

Job<> JournalDetailScreenState::openVersions() {
  if (busy) co_return;
  setBusy(true);
  try {
    // restoreVersion returns early at several places; the busy state is cleared here for all of
    // them.
    co_await restoreVersion();
  } catch (const std::exception& failure) {
    snackBars()->showAtOnce(messageOf(failure, tr("未能读取修订历史，请重试")));
  }
  setBusy(false);
}

// An earlier version comes back as a draft: nothing changes before the user saves it.
Job<> JournalDetailScreenState::restoreVersion() {
  const auto repository = read(journalRepositoryProvider);
  const auto versions = repository->revisions(entry().id);
  const auto chosen =
      co_await Navigator::instance().showSheet(std::make_unique<JournalVersionsSheetState>(versions));
  if (!chosen.isValid()) co_return;
  // A copy, since version and deletedAt are changed below.
  auto draft = *versions.entries[chosen.toInt()];
  const auto agreed =
      co_await Navigator::instance().showDialog(std::make_unique<JournalVersionDialogState>(draft));
  if (!agreed.toBool()) co_return;
  if (repository->hasDraft(entry().id)) {
    snackBars()->showAtOnce(tr("已有未完成草稿，请先保存或丢弃后再恢复版本"));
    co_return;
  }
  // Old content under the present version number: version 2 restored while the entry stands at 5
  // gives a draft with 5.
  draft.version = entry().version;
  draft.deletedAt = {};
  repository->saveDraft(draft);
  co_await openJournalEditor(draft);
}
