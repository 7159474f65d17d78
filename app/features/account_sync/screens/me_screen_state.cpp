#include "features/account_sync/screens/me_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/account_sync/screens/settings_screen_state.h"
#include "features/journal/screens/journal_archive_screen_state.h"
#include "features/pregnancy/screens/pregnancy_history_screen_state.h"
#include "features/shell/providers/app_navigation_provider.h"
#include "features/shell/providers/baby_profile_provider.h"

QString MeScreenState::babyName() { return watch(babyProfileProvider).displayName(); }
int MeScreenState::homeDestination() { return watch(homeDestinationProvider).valueOr(0); }

void MeScreenState::openSettings() { Navigator::instance().push(std::make_unique<SettingsScreenState>()); }
void MeScreenState::openPregnancyHistory() {
  Navigator::instance().push(std::make_unique<PregnancyHistoryScreenState>());
}

static void openArchive(JournalArchiveScreenState::Kind kind) {
  Navigator::instance().push(std::make_unique<JournalArchiveScreenState>(kind));
}
void MeScreenState::openDrafts() { openArchive(JournalArchiveScreenState::Drafts); }
void MeScreenState::openRecycleBin() { openArchive(JournalArchiveScreenState::RecycleBin); }

void MeScreenState::saveHome(int destination) {
  try {
    holderOf(homeDestinationProvider).save(destination);
  } catch (const std::exception&) {
    snackBars()->show(tr("设置未能保存，请重试"));
  }
}
