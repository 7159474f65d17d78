/*
 * Drives the sync of one workspace and lists what needs attention in it. Much depends on bound():
 * when the app's mode has this same scope, passes, messages and the conflicts of care and settings
 * come from the automatic sync; otherwise the plain cloud sync provider is used and those
 * conflicts count as none. Switching a setting on asks for agreement before it is stored, and the
 * two lists are rebuilt on each change.
 */
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

#include "core/cloud/cloud_failure.h"
#include "core/navigation/navigator.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/care_sync/providers/cloud_preferences_provider.h"
#include "features/care_sync/screens/cloud_care_records_screen_state.h"
#include "features/care_sync/screens/cloud_preferences_screen_state.h"
#include "features/cloud_journal/models/cloud_journal_title.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/settings/screens/settings_screen_state.h"
#include "features/sync_centre/screens/cloud_baby_dialog_state.h"
#include "features/sync_centre/screens/cloud_baby_profile_screen_state.h"
#include "ui/dialogs/message_dialog_state.h"

Job<QVariant> CloudSyncScreenState::open(bool reviews) {
  return Navigator::instance().push(std::make_unique<CloudSyncScreenState>(currentScope(), reviews),
                                    {.name = "/cloud/sync"});
}

CloudSyncScreenState::CloudSyncScreenState(const QString& scope, bool reviews)
    : CloudPageState(scope), reviews(reviews) {
  // Later changes rebuild the rows; the direct call below fills them before the first change
  // comes.
  connect(this, &ScreenState::changed, this, &CloudSyncScreenState::showRows);
  showRows();
}

// --- Passes

bool CloudSyncScreenState::syncing() {
  const auto automatic = watch(cloudAutoSyncProvider);
  // The automatic pass adds to this only when it was asked for; one that started by itself does
  // not count here.
  return CloudPageState::syncing() ||
         (bound() && automatic.phase == CloudAutoSyncPhase::syncing && automatic.asked);
}

// It stays until the next run has ended, and with it all that lies below.
QString CloudSyncScreenState::message() {
  if (bound()) {
    const auto automatic = watch(cloudAutoSyncProvider).known();
    // An automatic run is reported only when it needs attention or was in vain; otherwise the text
    // is empty.
    const bool told = automatic.phase == CloudAutoSyncPhase::attention || automatic.inVain;
    return told ? automatic.message() : QString();
  }
  const auto sync = watch(cloudSyncProvider);
  // The result is kept as a function, so its text is made at the time of reading. While another
  // run is busy, or the provider serves another scope, the last one stays.
  if (sync.scope == scope && !sync.busy) ended = sync.message;
  return ended ? ended() : QString();
}

void CloudSyncScreenState::sync() {
  if (bound())
    holderOf(cloudAutoSyncProvider).run();
  else
    holderOf(cloudSyncProvider).run();
}

// --- Settings

Job<> CloudSyncScreenState::setEnabled(bool on) {
  // Switching off skips the question. The wording differs because a bound workspace uploads
  // photos, care records and settings as well.
  const bool agreed = !on || co_await confirm([everything = bound()] {
    return Question{
        tr("启用云端同步？"),
        everything ? tr("继续自动同步日记、影像、照护记录与设置到云端。")
                   : tr("文字日记和宝宝档案将保存到云端空间。本机旧记录、照片视频和照护数据不会自动上传。"),
        tr("同意并启用")};
  });
  if (!agreed) co_return;
  // configure takes both settings at once, so the consent is passed on as it is stored. Only
  // switching on starts a pass.
  const bool stored = perform([on](auto& store) { store.configure(on, store.status().motherConsent); });
  if (stored && on) sync();
}

Job<> CloudSyncScreenState::setMotherConsent(bool given) {
  const bool agreed = !given || co_await confirm([everything = bound()] {
    return Question{tr("允许上传妈妈日记？"),
                    everything ? tr("妈妈日记将保存到此账户，包括本机已写的。仅本人可见，不跟随家庭共享。")
                               : tr("云端空间中的妈妈日记将保存到此账户，仅本人可见，不跟随家庭共享。本机妈妈"
                                    "记录仍需单独选择。"),
                    tr("授权")};
  });
  // Here enabled is carried over unchanged, and no pass is started.
  if (agreed) perform([given](auto& store) { store.configure(store.status().enabled, given); });
}

bool CloudSyncScreenState::bound() {
  const auto mode = watch(appModeProvider).valueOr({});
  return mode && mode->scope == scope;
}

void CloudSyncScreenState::openPreferences() {
  Navigator::instance().push(std::make_unique<CloudPreferencesScreenState>());
}

// --- What waits for the user

int CloudSyncScreenState::careToCheck() { return bound() ? watch(careConflictsProvider).valueOr(0) : 0; }
bool CloudSyncScreenState::settingsToCheck() {
  return bound() && watch(cloudPreferencesConflictProvider).valueOr({}).has_value();
}

void CloudSyncScreenState::openCareRecords() {
  const auto binding = careBinding();
  const auto babies = data().babies;
  // Without a binding nothing matches, and then no page opens, just as for a bound baby that this
  // workspace does not list.
  const auto baby = std::ranges::find_if(
      babies, [&](const auto& known) { return binding && known.baby.id == binding->babyId; });
  if (baby != babies.end())
    Navigator::instance().push(
        std::make_unique<CloudCareRecordsScreenState>(scope, baby->baby.id, baby->baby.name));
}

// --- Babies and entries

static QString detailsOf(const CloudBabyRecord& record, const QString& accountId) {
  // An error outranks a waiting request, and that outranks ownership: a refused profile of one's
  // own shows the reason, not whose it is.
  if (record.error) return CloudFailure(*record.error).message();
  if (record.request) return AppText::translate("档案待同步");
  return record.baby.ownerId == accountId ? AppText::translate("本人档案") : AppText::translate("家庭档案");
}

void CloudSyncScreenState::showRows() {
  const auto workspace = store();
  const auto known = data();
  std::vector<ListRows::Row> babies, entries;
  // The row functions hold copies of the record and the account id, so they can run after this
  // method has returned.
  for (const auto& record : known.babies)
    babies.push_back({record.baby.id, [record, account = workspace->scope.accountId] {
                        return QVariantMap{{"id", record.baby.id},
                                           {"name", record.baby.name},
                                           {"details", detailsOf(record, account)},
                                           {"refused", record.error && record.error != "version_conflict"}};
                      }});
  // Entries that merely wait are left out; those in conflict or blocked become rows.
  for (const auto& entry : known.entries)
    if (entry->conflict || entry->isBlocked())
      entries.push_back({entry->desired.id, [entry, status = known.status] {
                           return QVariantMap{{"id", entry->desired.id},
                                              {"title", cloudJournalTitle(entry->desired)},
                                              {"details", cloudRecordStatus(*entry, status)}};
                         }});
  babyRows.show(std::move(babies));
  entryRows.show(std::move(entries));
}

Job<> CloudSyncScreenState::addBaby() {
  const QVariant stored =
      co_await Navigator::instance().showDialog(std::make_unique<CloudBabyDialogState>(scope));
  if (stored.toBool()) sync();
}

void CloudSyncScreenState::openBaby(const QString& id) {
  const auto mode = read(appModeProvider).valueOr({});
  // bound() is tested first, as there may be no mode to look into.
  if (bound() && mode->baby == id) {  // its profile follows the one of this machine
    Navigator::instance().push(std::make_unique<SettingsScreenState>());
    return;
  }
  Navigator::instance().push(std::make_unique<CloudBabyProfileScreenState>(scope, id));
}

void CloudSyncScreenState::sendBabyAgain(const QString& id) {
  // sync() picks the pass that fits bound(), so a retried baby goes out the same way as with a
  // pass started by the user.
  if (perform([id](auto& store) { CloudBabyStore(store).retryBaby(id); })) sync();
}

void CloudSyncScreenState::openEntry(const QString& id) {
  Navigator::instance().push(std::make_unique<CloudJournalDetailScreenState>(scope, id));
}
