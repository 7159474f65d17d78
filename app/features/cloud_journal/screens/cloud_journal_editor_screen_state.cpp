#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"

#include "features/cloud_journal/models/cloud_journal_title.h"
#include "features/journal/models/journal_rich_doc.h"

std::shared_ptr<const CloudDraft> CloudJournalEditorScreenState::draft() {
  const auto drafts = data().drafts;
  const auto found = std::ranges::find(drafts, entryId, [](const auto& one) { return one->journal.id; });
  return found == drafts.end() ? nullptr : *found;
}
QString CloudJournalEditorScreenState::title() {
  const auto shown = draft();
  return shown ? cloudJournalTitle(shown->journal) : QString();
}
QString CloudJournalEditorScreenState::body() {
  const auto shown = draft();
  return shown ? JournalRichDoc::plainText(shown->journal.body) : QString();
}
