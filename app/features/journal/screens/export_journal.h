#pragma once
#include "core/db/records.h"
#include "core/navigation/screen_state.h"
#include "features/journal/models/journal_entry.h"

// Asks what an archive is to hold, makes it and hands it to the user. Says itself what went wrong.
Job<> exportJournal(ScreenState& screen, Records<JournalEntry> entries);

// What comes with an archive. Closes with whether photos are added as they were before they were edited;
// without a result when the user wants no archive.
class JournalExportDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(int entries MEMBER entries CONSTANT)
  Q_PROPERTY(bool hasSources MEMBER hasSources CONSTANT)

 public:
  explicit JournalExportDialogState(const Records<JournalEntry>& entries);

 private:
  const int entries;
  const bool hasSources;  // some photos were edited
};
