#pragma once
#include "features/cloud_mode/providers/local_journal_provider.h"
#include "features/journal/screens/journal_screen_state.h"

// The journal of this machine while the program is used in the cloud. Shown by JournalScreen.qml.
class LocalJournalScreenState : public JournalScreenState {
 public:
  LocalJournalScreenState() { showEntries(); }

 private:
  QString title() override { return AppText::translate("本机日记"); }
  const Records<JournalEntry> saved() override { return watch(localJournalProvider); }
};
