#pragma once
#include "features/journal/providers/journal_provider.h"

// Which entries of the local journal have gone into the workspace with which the program is used: their ids,
// and the version that went. While nobody is signed in there, only those that the user has deleted since: the
// others could be read nowhere.
class CopiedEntriesNotifier : public DatabaseNotifier<QHash<QString, qint64>> {
 public:
  CopiedEntriesNotifier() : DatabaseNotifier({"cloud_import"}) {}

 private:
  QHash<QString, qint64> readDatabase() override;
};
extern const Provider<CopiedEntriesNotifier> copiedEntriesProvider;

// The entries of the local journal that the cloud does not have, or only without their photos and videos.
extern const DerivedProvider<Records<JournalEntry>> localJournalProvider;
