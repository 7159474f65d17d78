/*
 * Shows drafts or deleted entries as rows and carries out what the user picks. One provider,
 * chosen by isBin, feeds the rows, the lookup and the loading state, and each change signal builds
 * the rows anew. The page names an entry by its id, so open and takeOut look it up in the present
 * list before they act.
 */
#include "features/journal/screens/journal_archive_screen_state.h"

#include "features/journal/screens/journal_editor_screen_state.h"
#include "ui/dialogs/message_dialog_state.h"

JournalArchiveScreenState::JournalArchiveScreenState(Kind kind) : isBin(kind == RecycleBin) {
  connect(this, &ScreenState::changed, this, &JournalArchiveScreenState::showEntries);
  // The signal tells of later changes only, so the first rows are filled in here.
  showEntries();
}

AsyncValue<JournalEntries> JournalArchiveScreenState::list() {
  return watch(isBin ? journalTrashProvider : journalDraftsProvider);
}

void JournalArchiveScreenState::showEntries() {
  std::vector<ListRows::Row> next;
  // Each row holds the shared pointer, so the entry outlives the list it came from.
  for (const auto& entry : list().valueOr({}).entries)
    next.push_back({entry->id, [entry] {
                      return QVariantMap{{"id", entry->id},
                                         {"title", entry->title()},
                                         {"date", journalDate(entry->eventDate)}};
                    }});
  rows.show(std::move(next));
}

std::shared_ptr<const JournalEntry> JournalArchiveScreenState::find(const QString& id) {
  const auto entries = list().valueOr({}).entries;
  const auto found = std::ranges::find(entries, id, &JournalEntry::id);
  return found == entries.end() ? nullptr : *found;
}

void JournalArchiveScreenState::open(const QString& id) {
  if (const auto draft = find(id)) openJournalEditor(*draft);
}

Job<> JournalArchiveScreenState::takeOut(QString id) {
  const bool agreed = co_await confirm([isBin = isBin] {
    return isBin ? Question{.title = tr("恢复到时间线？"),
                            .text = tr("恢复后仍然仅自己可见。"),
                            .agree = tr("确认")}
                 : Question{.title = tr("丢弃这份草稿？"),
                            .text = tr("未保存的内容将丢失；已保存的原记录不变。"),
                            .agree = tr("确认"),
                            .variant = ButtonVariant::Destructive};
  });
  // Looked up after the question: an entry that left the list meanwhile is not touched.
  const auto entry = find(id);
  if (!agreed || !entry) co_return;
  try {
    const auto repository = read(journalRepositoryProvider);
    if (isBin)
      repository->setDeleted(*entry, false);
    else
      repository->discardDraft(id);
  } catch (const std::exception&) {
    snackBars()->show(tr("操作未完成，请重试"));
  }
}
