/*
 * Backs the tab with the baby's name, the choice of the home destination, the ways to further
 * screens and the export of the journal. Screens are opened by handing a new state to the
 * navigator. Exporting and saving do not let ordinary exceptions out: they end as a notice in the
 * snack bar.
 */
#include "features/account_sync/screens/me_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "features/account_sync/screens/settings_screen_state.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/export_journal.h"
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

// Drafts and recycle bin are one screen, told apart only by the kind it is built with.
static void openArchive(JournalArchiveScreenState::Kind kind) {
  Navigator::instance().push(std::make_unique<JournalArchiveScreenState>(kind));
}
void MeScreenState::openDrafts() { openArchive(JournalArchiveScreenState::Drafts); }
void MeScreenState::openRecycleBin() { openArchive(JournalArchiveScreenState::RecycleBin); }

Job<> MeScreenState::exportJournal() {
  // Sets the flag and learns its old value in one step: a second tap during an export finds true
  // and leaves without touching anything.
  if (std::exchange(exporting, true)) co_return;
  emit changed();
  try {
    const auto saved = read(journalRepositoryProvider)->entries();
    // Entries that cannot be read are reported first. With two unreadable and none readable, only
    // this notice appears, not the one that nothing has been saved.
    if (saved.unreadable > 0)
      snackBars()->showWithAction(
          AppText::translate("{0} 条记录暂时无法读取，不在导出包中。它们仍保存在本机。", {saved.unreadable}),
          tr("知道了"), {});
    else if (saved.entries.isEmpty())
      snackBars()->show(tr("还没有已保存的成长记录"));
    // The leading :: picks the free function; without it the name would mean this very method.
    co_await ::exportJournal(*this, saved.entries);
  } catch (const std::exception& failure) {
    snackBars()->show(messageOf(failure, tr("记录未能读取，请重试")));
  }
  // Also reached after a failure, because the handler above does not throw on. Were the flag left
  // true, each later export would be turned away at the top.
  exporting = false;
  emit changed();
}

void MeScreenState::saveHome(int destination) {
  try {
    holderOf(homeDestinationProvider).save(destination);
  } catch (const std::exception&) {
    snackBars()->show(tr("设置未能保存，请重试"));
  }
}
