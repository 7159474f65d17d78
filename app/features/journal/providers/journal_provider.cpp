/*
 * Sets up the media store, the repository on top of it and the three lists that are read through
 * the repository. Each list is the same notifier with another table and another way to read.
 */
#include "features/journal/providers/journal_provider.h"

#include "core/files/own_folders.h"

const DerivedProvider<std::shared_ptr<JournalMediaStore>> journalMediaStoreProvider{
    [](Observer&) { return std::make_shared<JournalMediaStore>(applicationFolder()); }};

const DerivedProvider<std::shared_ptr<JournalRepository>> journalRepositoryProvider{[](Observer& reader) {
  return std::make_shared<JournalRepository>(reader.watch(journalMediaStoreProvider));
}};

JournalListNotifier::JournalListNotifier(const char* table, Read read)
    : DatabaseNotifier({table}), read(std::move(read)) {}

JournalEntries JournalListNotifier::readDatabase() { return read(*watch(journalRepositoryProvider)); }

static std::function<std::unique_ptr<JournalListNotifier>()> listOf(const char* table,
                                                                    JournalListNotifier::Read read) {
  // Copies the table name and the function, as the providers call this long after listOf has
  // returned.
  return [=] { return std::make_unique<JournalListNotifier>(table, read); };
}

const Provider<JournalListNotifier> journalEntriesProvider{
    listOf("journal_entry", [](JournalRepository& journal) { return journal.entries(); })};
// The same table as the entries: moving an entry to the bin or back concerns both lists.
const Provider<JournalListNotifier> journalTrashProvider{
    listOf("journal_entry", [](JournalRepository& journal) { return journal.entries(true); })};
const Provider<JournalListNotifier> journalDraftsProvider{
    listOf("journal_draft", [](JournalRepository& journal) { return journal.drafts(); })};

void refreshJournal() {
  for (const auto* list : {&journalEntriesProvider, &journalDraftsProvider, &journalTrashProvider})
    invalidate(*list);
}
