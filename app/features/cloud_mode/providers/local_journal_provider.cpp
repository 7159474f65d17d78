#include "features/cloud_mode/providers/local_journal_provider.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/profile/providers/app_mode_provider.h"

QHash<QString, qint64> CopiedEntriesNotifier::readDatabase() {
  const auto mode = watch(appModeProvider).valueOr({}).value_or(AppMode());
  QHash<QString, qint64> copied;
  Statement row(
      AppDatabase::instance(),
      "SELECT source_id, source_version FROM cloud_import WHERE scope = ?1 AND (NOT ?2 OR target_id "
      "NOT IN (SELECT id FROM cloud_journal WHERE scope = ?1 AND "
      "iif(json_valid(desired), desired ->> 'deleted_at', NULL) IS NULL))",
      mode.scope, watch(cloudModeLockedProvider));
  while (row.next()) copied[row.get<QString>("source_id")] = row.get<qint64>("source_version");
  return copied;
}
const Provider<CopiedEntriesNotifier> copiedEntriesProvider;

const DerivedProvider<Records<JournalEntry>> localJournalProvider{[](Observer& reader) {
  const auto copied = reader.watch(copiedEntriesProvider).valueOr({});
  Records<JournalEntry> here;
  for (const auto& entry : reader.watch(journalEntriesProvider).valueOr({}).entries)
    if (!entry->media.isEmpty() || copied.value(entry->id) != entry->version) here += entry;
  return here;
}};
