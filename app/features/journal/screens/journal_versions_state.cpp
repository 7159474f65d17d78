/*
 * Gives each saved version a row of the sheet: the number of the version and a function that
 * builds the map from the captured version and its place, counted from zero.
 */
#include "features/journal/screens/journal_versions_state.h"

#include "features/journal/models/journal_rich_doc.h"

// A version without a body shows its title.
static QVariantMap rowOf(const JournalEntry& version, int place) {
  return {{"place", place},
          {"version", version.version},
          {"date", journalDate(version.updatedAt.date())},
          {"text", version.body.isEmpty() ? version.title() : JournalRichDoc::plainText(version.body)}};
}

JournalVersionsSheetState::JournalVersionsSheetState(const JournalEntries& versions)
    : missing(versions.unreadable) {
  std::vector<ListRows::Row> next;
  for (const auto& version : versions.entries)
    next.push_back(
        {version->version, [version, place = int(next.size())] { return rowOf(*version, place); }});
  rows.show(std::move(next));
}
