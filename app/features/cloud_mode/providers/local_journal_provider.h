#pragma once
#include "features/journal/providers/journal_provider.h"

struct CopiedEntry {
  qint64 version = 0;    // that went
  bool deleted = false;  // there, since then
};

// Which entries of the local journal have gone into the workspace with which the program is used, by their
// ids.
class CopiedEntriesNotifier : public DatabaseNotifier<QHash<QString, CopiedEntry>> {
 public:
  CopiedEntriesNotifier() : DatabaseNotifier({"cloud_import", "cloud_journal"}) {}

 private:
  QHash<QString, CopiedEntry> readDatabase() override;
};
extern const Provider<CopiedEntriesNotifier> copiedEntriesProvider;

// The entries of the local journal that the cloud does not have, or only without their photos and videos.
extern const DerivedProvider<Records<JournalEntry>> localJournalProvider;

// Nobody wants to find in an export what he has deleted in the cloud.
void leaveOutDeleted(Records<JournalEntry>& entries);
