#pragma once
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_mode/providers/local_journal_provider.h"
#include "features/journal/screens/journal_screen_state.h"

// The journal of this machine while the program is used in the cloud. Shown by JournalScreen.qml.
class LocalJournalScreenState : public JournalScreenState {
 public:
  LocalJournalScreenState() { showEntries(); }

 private:
  QString title() override { return AppText::translate("本机日记"); }
  // What was just written here goes to the cloud by itself, and must not seem lost.
  QString elsewhere() override {
    const bool copied = saved().size() < watch(journalEntriesProvider).valueOr({}).entries.size();
    if (!copied || watch(cloudModeLockedProvider)) return {};
    return AppText::translate("已同步到云端的回忆，请在「回忆」页查看。");
  }
  const Records<JournalEntry> saved() override { return watch(localJournalProvider); }
};
