/*
 * Works out which entries of the local journal still count as being only on this machine. The
 * notifier reads from the database what was copied into the current workspace, keyed by local id.
 * The provider filters the journal with that map and follows changes in both, while
 * leaveOutDeleted applies it once to a list handed in.
 */
#include "features/cloud_mode/providers/local_journal_provider.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/profile/providers/app_mode_provider.h"

QHash<QString, CopiedEntry> CopiedEntriesNotifier::readDatabase() {
  const auto mode = watch(appModeProvider).valueOr({}).value_or(AppMode());
  QHash<QString, CopiedEntry> copied;
  // A target that is missing from cloud_journal counts as deleted too; one whose desired is not
  // valid JSON counts as still there.
  Statement row(AppDatabase::instance(),
                "SELECT source_id, source_version, target_id NOT IN (SELECT id FROM cloud_journal WHERE "
                "scope = ?1 AND iif(json_valid(desired), desired ->> 'deleted_at', NULL) IS NULL) AS deleted "
                "FROM cloud_import WHERE scope = ?1",
                mode.scope);
  while (row.next())
    copied[row.get<QString>("source_id")] = {row.get<qint64>("source_version"), row.get<bool>("deleted")};
  return copied;
}
const Provider<CopiedEntriesNotifier> copiedEntriesProvider;

// While nobody is signed in there, the others could be read nowhere.
const DerivedProvider<Records<JournalEntry>> localJournalProvider{[](Observer& reader) {
  const auto copied = reader.watch(copiedEntriesProvider).valueOr({});
  const bool locked = reader.watch(cloudModeLockedProvider);
  Records<JournalEntry> here;
  for (const auto& entry : reader.watch(journalEntriesProvider).valueOr({}).entries) {
    // An entry without a copy gets version 0 here. One copied at version 3 and edited to 4 since
    // is listed again.
    const auto copy = copied.value(entry->id);
    if (!entry->media.isEmpty() || copy.version != entry->version || (locked && !copy.deleted)) here += entry;
  }
  return here;
}};

// With photos, an entry only waits to go there.
void leaveOutDeleted(Records<JournalEntry>& entries) {
  const auto copied = read(copiedEntriesProvider).valueOr({});
  entries.removeIf([&](const auto& entry) {
    const auto copy = copied.value(entry->id);
    return entry->media.isEmpty() && copy.deleted && copy.version == entry->version;
  });
}
