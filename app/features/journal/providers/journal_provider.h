#pragma once
#include "core/db/local_records_notifier.h"
#include "features/journal/services/journal_repository.h"

extern const DerivedProvider<std::shared_ptr<JournalMediaStore>> journalMediaStoreProvider;
extern const DerivedProvider<std::shared_ptr<JournalRepository>> journalRepositoryProvider;

// A list of the repository. It follows its table: whoever writes need not tell anyone.
class JournalListNotifier : public DatabaseNotifier<JournalEntries> {
 public:
  using Read = std::function<JournalEntries(JournalRepository&)>;
  JournalListNotifier(const char* table, Read read);

 private:
  JournalEntries readDatabase() override;

  const Read read;
};
extern const Provider<JournalListNotifier> journalEntriesProvider;  // outside the recycle bin
extern const Provider<JournalListNotifier> journalTrashProvider;
extern const Provider<JournalListNotifier> journalDraftsProvider;

void refreshJournal();  // reads all three again, after a failure

// Whether a list lacks something: it could not be read, or some of its rows could not.
inline bool hasUnread(const AsyncValue<JournalEntries>& list) {
  return list.failed() || (list.value && list.value->unreadable > 0);
}
