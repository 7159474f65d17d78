/*
 * Runs one sync pass at a time and decides when the next one comes. Changes and returns to the
 * program go through schedule() to the timer `next`, which calls begin(); that checks mode,
 * account and settings and hands over to pass(). end() then publishes the outcome and starts
 * another pass at once, in a second, or after the pause of rest(). What happens during a pass is
 * noted in `again`, `asked` and `memory`, so that it is not lost to the pass that follows.
 */
#include "features/cloud_mode/providers/cloud_auto_sync_provider.h"

#include "core/db/cloud_care_schema.h"
#include "core/l10n/app_text.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/care_sync/services/care_preferences.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"

using namespace std::chrono_literals;
using Phase = CloudAutoSyncPhase;

// Used here for waiting, signed out, syncing and paused. The text is looked up when it is asked
// for, so it follows a change of language.
static CloudAutoSyncState state(Phase phase, std::optional<QString> scope = {}) {
  const auto text = [phase] {
    switch (phase) {
      case Phase::signedOut:
        return AppText::translate("本机内容保留 · 请登录原账户继续同步");
      case Phase::syncing:
        return AppText::translate("本机已保存 · 正在自动同步");
      case Phase::paused:
        return AppText::translate("本机已保存 · 自动同步已暂停");
      default:
        return AppText::translate("本机已保存 · 等待同步");
    }
  };
  return {phase, std::move(scope), text};
}

static QString sharedPreferences() { return carePreferencesText(storedCarePreferences()); }

CloudAutoSyncNotifier::CloudAutoSyncNotifier()
    : Holder(state(Phase::waiting)), last(current), preferences(sharedPreferences()) {
  const auto* lifecycle = &AppLifecycle::instance();
  connect(lifecycle, &AppLifecycle::resumed, this, [this] { schedule(); });
  connect(lifecycle, &AppLifecycle::left, this, &CloudAutoSyncNotifier::leave);
  connect(&next, &Timer::timeout, this, [this] { begin(false); });
  connect(&Preferences::instance(), &Preferences::changed, this, &CloudAutoSyncNotifier::followPreferences);
  // All that there is goes up after the move, also when the user did not stay to see its end.
  ::listen(this, appModeProvider, [this](const auto&, const auto&) { schedule(true); });
  schedule();
}

// --- When

void CloudAutoSyncNotifier::schedule(bool changed) {
  // A running pass is not disturbed; end() sees the mark and schedules the next one.
  if (running) {
    again = true;
    return;
  }
  // Without a change there is no hurry, so nothing is started in the background. A change is
  // scheduled there too.
  if (!changed && !AppLifecycle::instance().foreground()) return;
  if (changed && current.phase == Phase::synced) publish(state(Phase::waiting, current.scope));
  due |= changed;
  next.once(1s);
}

void CloudAutoSyncNotifier::leave() {
  // With something due the timer goes on, and the pass runs after the user has left.
  if (!due) next.stop();
}

void CloudAutoSyncNotifier::rest() {
  // The pause doubles with memory.turnedAway: 30 seconds at 0, 60 at 1, 240 at 3, and from 5 on it
  // stays at 960, which is 16 minutes.
  const auto pause = 30s * (1 << std::min(memory.turnedAway, 5));
  if (due || AppLifecycle::instance().foreground()) next.once(pause);
}

// What a pass writes comes here too: one more looks at it, and then writes nothing.
void CloudAutoSyncNotifier::follow(const ChangedRows& rows) {
  const auto touch = [&](std::initializer_list<const char*> tables) {
    return std::ranges::any_of(tables, [&](const char* table) { return rows.contains(table); });
  };
  const auto isCare = [&](const auto& care) { return rows.contains(care.table); };
  const bool journal = touch({"journal_entry", "journal_attachment", "journal_media"});
  memory.journalChanged |= journal || touch({"cloud_baby"});  // without its baby nothing can be copied
  // Of these tables only cloud_auto_publish also schedules a pass below; a change in the others is
  // remembered for whichever pass comes next.
  memory.draftsChanged |=
      touch({"cloud_auto_publish", "cloud_draft", "cloud_import_media", "cloud_media_task"});
  if (journal || touch({"cloud_journal", "cloud_baby", "cloud_auto_publish"}) ||
      std::ranges::any_of(cloudCareTableKinds, isCare))
    schedule(true);
}

// Nothing is known about which rows differ, so the next pass has to take both drafts and journal
// as changed.
void CloudAutoSyncNotifier::forgetDatabase() { memory.draftsChanged = memory.journalChanged = true; }

void CloudAutoSyncNotifier::followPreferences() {
  const QString now = sharedPreferences();
  // The signal does not say what has changed; comparing the text lets through just what concerns
  // the shared preferences.
  if (std::exchange(preferences, now) != now) schedule(true);
}

// Only in cloud mode: else nobody need unlock the keyring.
void CloudAutoSyncNotifier::followAccount() {
  // begin() comes here on each pass in cloud mode, but the listeners may be added only once.
  if (std::exchange(followsAccount, true)) return;
  ::listen(this, cloudModeLockedProvider, [this](bool, bool) { schedule(); });
  ::listen(this, cloudWorkspaceProvider, [this](const auto&, const auto&) { schedule(due); });
  const auto settingsOf = [](const auto& counts) {
    const auto status = counts.valueOr({}).value_or(CloudWorkspaceCounts()).status;
    return std::pair(status.enabled, status.motherConsent);
  };
  ::listen(this, cloudWorkspaceCountsProvider, [=, this](const auto& before, const auto& now) {
    // Other counts change too, for which no pass is needed.
    if (settingsOf(before) == settingsOf(now)) return;
    memory.journalChanged = true;  // perhaps the mother's diary may go now
    schedule(true);
  });
}

// --- The pass

Job<> CloudAutoSyncNotifier::begin(bool wanted) {
  next.stop();
  // Stays set until pass() takes it over, so the wish outlasts a pass that is running now.
  asked |= wanted;
  if (running) {
    again = true;
    if (wanted && !current.asked) {  // he waits from now on: his own pass follows this one
      auto meanwhile = current;
      meanwhile.asked = true;
      publish(meanwhile);
    }
    co_return;
  }
  const auto mode = read(appModeProvider).valueOr({});
  if (!mode || !mode->cloud()) co_return;
  followAccount();
  if (read(cloudModeLockedProvider)) {
    publish(last = state(Phase::signedOut));
    co_return;
  }
  const auto store = read(cloudWorkspaceProvider);
  if (!store) co_return;  // the account is being read or checked: what comes of it is heard
  try {
    // A unique connection succeeds only if it is not there yet, so success means that this
    // database was not followed before.
    if (connect(&store->database(), &SqliteDatabase::changed, this, &CloudAutoSyncNotifier::follow,
                Qt::UniqueConnection))
      forgetDatabase();  // it is another one
    connect(&store->database(), &SqliteDatabase::changedElsewhere, this,
            &CloudAutoSyncNotifier::forgetDatabase, Qt::UniqueConnection);
    if (!store->status().enabled) {
      publish(last = state(Phase::paused, store->scope.scope));
      co_return;
    }
  } catch (const DatabaseError&) {
    rest();  // the pages say what is wrong with the file; perhaps it was only locked
    co_return;
  }
  co_await pass(store, *mode);
}

Job<> CloudAutoSyncNotifier::pass(std::shared_ptr<CloudSyncStore> store, AppMode mode) {
  // The sign-in is bound to this: the same mode, no lock, and the sync still switched on. Counts
  // that are not read yet do not speak against it.
  const auto isWanted = [mode] {
    const auto counts = read(cloudWorkspaceCountsProvider).valueOr({});
    return read(appModeProvider).valueOr({}) == mode && !read(cloudModeLockedProvider) &&
           (!counts || counts->status.enabled);
  };
  const auto cloud = cloudSignIn(isWanted);
  if (!cloud) co_return;
  // Taken over only once there is a sign-in; returning above leaves `asked`, `due` and `again` as
  // they were. They are cleared before the pass starts, so what is set during it belongs to the
  // next one.
  const bool wanted = std::exchange(asked, false);
  again = due = false;
  running = std::make_unique<CloudAutoSyncPass>(store, cloud, *mode.baby, memory, wanted);
  auto syncing = state(Phase::syncing, mode.scope);
  syncing.asked = wanted;
  // known() unwraps a state that has a `before` of its own, so that no chain of old states builds
  // up.
  syncing.before = std::make_shared<CloudAutoSyncState>(current.known());
  publish(syncing);

  std::optional<CloudAutoSyncState> outcome;
  try {
    // If this throws, `outcome` stays empty, and end() falls back on what was known before.
    outcome = co_await running->run();
  } catch (const std::exception& failure) {
    qWarning("the automatic sync: %s", typeid(failure).name());
  }
  // Cleared before end(), as begin() and schedule() would otherwise just take note and start
  // nothing. `ended` keeps the pass alive while its results are read.
  const auto ended = std::exchange(running, nullptr);
  due |= ended->waits;
  bool unfinished = ended->more;
  // Leaves the rest to the growing pause: with turnedAway at 2 the next try comes after 120
  // seconds. If the user asked during the pass, end() still begins at once.
  if (outcome && memory.turnedAway) again = unfinished = false;  // what is left has to wait
  // The user's wait is not over yet, so it carries on into the pass that continues this one.
  if (unfinished) asked |= wanted;
  end(outcome, unfinished);
}

void CloudAutoSyncNotifier::end(std::optional<CloudAutoSyncState> outcome, bool unfinished) {
  if (outcome)
    last = *outcome;
  else if (last.phase != Phase::attention)  // what was wrong before still is
    last = state(Phase::waiting, last.scope);
  const bool followed = unfinished || again;
  // With another pass to follow, "synced" would be premature, so waiting is shown, while `last`
  // keeps the true outcome.
  publish(followed && last.phase == Phase::synced ? state(Phase::waiting, last.scope) : last);
  // Queued, so that the next pass begins after this one has returned. `asked` still holds the
  // user's wish, though false is passed.
  if (unfinished || asked)
    QMetaObject::invokeMethod(this, [this] { begin(false); }, Qt::QueuedConnection);
  else if (again)
    schedule(true);
  else
    rest();
}
const Provider<CloudAutoSyncNotifier> cloudAutoSyncProvider;
