/*
 * Takes the first of these that is not blank: the milestone, the title from the body's first line,
 * then a fixed text, which for three media ids counts 3.
 */
#include "features/cloud_journal/models/cloud_journal_title.h"

#include "core/l10n/app_text.h"
#include "features/journal/models/journal_rich_doc.h"

QString cloudJournalTitle(const CloudJournal& entry) {
  if (!entry.milestone.trimmed().isEmpty()) return entry.milestone;
  const QString beginning = JournalRichDoc::firstLineTitle(entry.body);
  if (!beginning.isEmpty()) return beginning;
  return entry.mediaIds.isEmpty() ? AppText::translate("未完成的日记")
                                  : AppText::translate("影像日记 · {0} 项", {entry.mediaIds.size()});
}
