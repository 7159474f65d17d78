/*
 * Supplies the texts, flags and actions of a page about the account, the sync and the journal.
 * Most getters combine a few watched providers, chiefly the app mode, the session and the state of
 * the sync, and build on one another: cloudMode() and syncPaused() decide most of the texts. The
 * actions push other pages, save the home tab or export the journal. Values not known yet fall
 * back to defaults, so the getters can be asked before loading is done.
 */
#include "features/settings/screens/me_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "core/runtime/platform_capabilities.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/account/screens/cloud_account_screen_state.h"
#include "features/cloud_exports/screens/cloud_export_screen_state.h"
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"
#include "features/cloud_mode/providers/cloud_mode_provider.h"
#include "features/cloud_mode/providers/local_journal_provider.h"
#include "features/cloud_mode/screens/open_cloud_mode_setup.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/community/screens/community_screen_state.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/export_journal.h"
#include "features/journal/screens/journal_archive_screen_state.h"
#include "features/pregnancy/screens/pregnancy_history_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "features/settings/screens/settings_screen_state.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

QString MeScreenState::babyName() { return watch(babyProfileProvider).displayName(); }
int MeScreenState::homeDestination() { return watch(homeDestinationProvider).valueOr(0); }

// --- The account and the cloud

bool MeScreenState::cloudMode() {
  const auto mode = watch(appModeProvider).valueOr({});
  return mode && mode->cloud();
}
bool MeScreenState::signedIn() { return watch(cloudAccountProvider).valueOr({}).session.has_value(); }
// Cloud mode is enough without a session, so the account stays within reach when the sign-in has
// been lost. Without an endpoint there is none.
bool MeScreenState::hasAccount() { return watch(cloudEndpointProvider) && (cloudMode() || signedIn()); }
QString MeScreenState::whereRecordsAre() {
  // Paused cloud mode falls through to the texts for this device, since new changes stay here for
  // the time being.
  if (cloudMode() && !syncPaused()) return tr("已登录 · 自动同步到云端");
  return signedIn() ? tr("已登录 · 保存在这台设备") : tr("未登录 · 保存在这台设备");
}

QString MeScreenState::storage() {
  if (!cloudMode()) return tr("仅本机");
  return syncPaused() ? tr("本机") : tr("已云同步");  // what was synced before is in the cloud too
}

// --- The sync

int MeScreenState::toReview() { return watch(cloudReviewsProvider); }
bool MeScreenState::syncPaused() {
  const auto counts = watch(cloudWorkspaceCountsProvider).valueOr({});
  // Counts that are not known yet do not count as paused, which keeps the notice from showing
  // while they load.
  return watch(cloudModeLockedProvider) || (counts && !counts->status.enabled);
}
bool MeScreenState::syncNeedsUser() {
  // A locked workspace also makes syncPaused() true, so it is ruled out first. What remains is
  // records to review or a sync that is switched off.
  return cloudMode() && !watch(cloudModeLockedProvider) && (toReview() > 0 || syncPaused());
}
QString MeScreenState::syncDetails() {
  // The order is the priority: with 2 records to review and the sync paused, the text speaks of
  // the 2 records.
  if (const int count = toReview()) return AppText::translate("{0} 项记录需要核对", {count});
  if (syncPaused()) return tr("自动同步已暂停 · 新修改暂存本机");
  if (const auto here = watch(localJournalProvider).size())  // with photos, or changed while signed out
    return AppText::translate("{0} 段回忆留在这台设备，其余会自动同步", {here});
  // Only the phase synced may claim that everything has been sent; in other phases the text
  // describes what the backup does.
  const bool allSent = watch(cloudAutoSyncProvider).known().phase == CloudAutoSyncPhase::synced;
  return allSent ? tr("日常照护、回忆与照片已自动同步到云端") : tr("所有日常照护、回忆与照片自动备份到云端");
}

QString MeScreenState::privacyNote() {
  if (cloudMode())
    return PlatformCapabilities::withMediaNotice(tr(
        "已登录状态下，你的日常照护、成长回忆与照片会自动备份到个人私密云端，断网也能正常记录，联网后自动续"
        "传。"));
  // The invitation to sign in is left for those whom it can help: not for somebody signed in, nor
  // where no endpoint is set.
  if (signedIn() || !watch(cloudEndpointProvider)) return tr("所有记录仅保存在这台设备。");
  return tr("当前未登录，所有记录仅保存在这台设备。需要换机同步或家庭共享时，随时登录账号即可自动云端备份。");
}

QString MeScreenState::signInDetails() {
  // Tested first, because without an endpoint signing in leads nowhere, whatever the session says.
  if (!watch(cloudEndpointProvider)) return tr("当前版本仅本机保存，云端同步尚未配置。");
  return signedIn() ? tr("你已登录，记录还只保存在这台设备")
                    : PlatformCapabilities::withMediaNotice(tr("登录后，所有记录与照片自动同步到云端"));
}
void MeScreenState::signIn() { openCloudModeSetup(*this); }
void MeScreenState::openAccount() { CloudAccountScreenState::open(); }
// The argument tells the page whether something waits for review.
void MeScreenState::openSync() { CloudSyncScreenState::open(toReview() > 0); }

// --- Other pages

void MeScreenState::openSettings() { Navigator::instance().push(std::make_unique<SettingsScreenState>()); }
void MeScreenState::openPregnancyHistory() {
  Navigator::instance().push(std::make_unique<PregnancyHistoryScreenState>());
}

void MeScreenState::openCommunity() { Navigator::instance().push(std::make_unique<CommunityScreenState>()); }

static void openArchive(JournalArchiveScreenState::Kind kind) {
  Navigator::instance().push(std::make_unique<JournalArchiveScreenState>(kind));
}
void MeScreenState::openDrafts() { openArchive(JournalArchiveScreenState::Drafts); }
void MeScreenState::openRecycleBin() { openArchive(JournalArchiveScreenState::RecycleBin); }

static bool isFilled(const AsyncValue<JournalEntries>& list) {
  // A list without a value counts as empty. Unreadable records count as content even when no entry
  // could be read, so the row leading to them does not vanish.
  return list.value && (list.value->unreadable || !list.value->entries.isEmpty());
}
// Outside cloud mode the row is there even when the list is empty; in cloud mode only while it
// holds something. The next two follow the same rule.
bool MeScreenState::hasDrafts() { return !cloudMode() || isFilled(watch(journalDraftsProvider)); }
bool MeScreenState::hasRecycleBin() { return !cloudMode() || isFilled(watch(journalTrashProvider)); }
bool MeScreenState::hasExport() { return !cloudMode() || isFilled(watch(journalEntriesProvider)); }

QString MeScreenState::workspace() {
  const auto mode = watch(appModeProvider).valueOr({});
  const auto store = watch(cloudWorkspaceProvider);
  // The mode and the opened store must name the same scope. While one is missing or they disagree,
  // as they may during a change of account, the answer is empty.
  return mode && store && mode->scope == store->scope.scope ? store->scope.scope : QString();
}
void MeScreenState::openCloudExports() {
  const auto mode = read(appModeProvider).valueOr({});
  // A workspace that is not empty proves that the mode is known and has a scope, so both can be
  // dereferenced. Keep this test in front. A missing baby is passed on as an empty string.
  if (!workspace().isEmpty()) CloudExportScreenState::open(*mode->scope, mode->baby.value_or(QString()));
}

Job<> MeScreenState::exportJournal() {
  // Tests and sets the flag in one step, so a second tap during an export returns at once.
  if (std::exchange(exporting, true)) co_return;
  emit changed();
  try {
    auto saved = read(journalRepositoryProvider)->entries();
    // Must precede the test for an empty list: a journal with nothing but deleted entries counts
    // as empty.
    leaveOutDeleted(saved.entries);
    // Goes before the message about an empty journal, which would be wrong when records exist but
    // cannot be read.
    if (saved.unreadable > 0)
      snackBars()->showWithAction(
          AppText::translate("{0} 条记录暂时无法读取，不在导出包中。它们仍保存在本机。", {saved.unreadable}),
          tr("知道了"), {});
    else if (saved.entries.isEmpty())
      snackBars()->show(tr("还没有已保存的成长记录"));
    co_await ::exportJournal(*this, saved.entries);
  } catch (const std::exception& failure) {
    snackBars()->show(messageOf(failure, tr("记录未能读取，请重试")));
  }
  // Stands after the catch so that a failed export also frees the button again.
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
