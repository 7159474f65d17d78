#include "features/cloud_mode/services/cloud_auto_sync_pass.h"

#include <sqlite3.h>

#include "core/cloud/cloud_failure.h"
#include "core/l10n/app_text.h"
#include "features/cloud_import/providers/cloud_import_provider.h"
#include "features/cloud_mode/providers/cloud_mode_provider.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/services/cloud_upload_network.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/profile/models/earlier_child.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/due_date_provider.h"

using namespace std::chrono_literals;
using Phase = CloudAutoSyncPhase;

constexpr auto uploadTime = 20s;  // then the other steps have their turn
constexpr int part = 25;          // entries of the local journal that are copied together
constexpr auto patience = 10min;  // without an answer, before the user hears of it

// --- What may go wrong

static const CloudFailure* cloudFailureIn(const std::exception& failure) {
  return dynamic_cast<const CloudFailure*>(&failure);
}

// The connection, the service or a locked database: the user hears of it only when it lasts.
static bool isTrouble(const std::exception& failure) {
  const auto* known = cloudFailureIn(failure);
  if (const auto* database = dynamic_cast<const DatabaseError*>(&failure))
    return database->getErrorCode() == SQLITE_BUSY || database->getErrorCode() == SQLITE_LOCKED;
  if (!known) return false;
  return known->passes() || known->status >= 500;
}

// Others are at work, the settings have just changed, or the next pass goes on from there.
static bool passesByItself(const std::exception& failure) {
  static const QSet<QString> codes{"busy",
                                   "care_sync_busy",
                                   "restore_generation_changed",
                                   "sync_paused",
                                   "consent_required",
                                   "recovery_in_progress",
                                   "session_changed",
                                   "cursor_reset_required"};
  const auto* known = cloudFailureIn(failure);
  return known && (codes.contains(known->code) || known->rejectsSession());
}

static std::function<QString()> textOf(const std::exception& failure) {
  if (const auto* known = cloudFailureIn(failure)) return [failure = *known] { return failure.message(); };
  qWarning("the automatic sync: %s", typeid(failure).name());
  return [] { return AppText::translate("同步暂未完成，将自动重试。"); };
}

// --- The pass

CloudAutoSyncPass::CloudAutoSyncPass(std::shared_ptr<CloudSyncStore> given,
                                     std::shared_ptr<CloudSignIn> signIn, const QString& babyId,
                                     CloudAutoSyncMemory& memory, bool asked)
    : babyId(babyId),
      store(std::move(given)),
      cloud(std::move(signIn)),
      settings(store, cloud, babyId),
      care(cloud, babyId),
      memory(memory),
      asked(asked) {}

// What is still to go to the cloud, or at least to be compared with it.
static qsizetype waiting(CloudSyncStore& store) {
  auto count = store.database().read<qint64>(
      "SELECT (SELECT count(*) FROM cloud_journal WHERE scope = ?1 AND dirty = 1) + "
      "(SELECT count(*) FROM cloud_care_write WHERE scope = ?1)",
      store.scope.scope);
  for (const auto& rows : CareChanges::in(store.database()).rows) count += rows.size();
  return count;
}

Job<std::optional<CloudAutoSyncState>> CloudAutoSyncPass::run() {
  using Pass = CloudAutoSyncPass;
  const auto before = waiting(*store);
  for (const auto step : {&Pass::copyHistory, &Pass::syncJournal, &Pass::syncSettings, &Pass::sendCare,
                          &Pass::readCare, &Pass::sendMedia, &Pass::publishDrafts}) {
    bool goesOn = true;
    try {
      co_await (this->*step)();
    } catch (const std::exception& failure) {
      goesOn = note(failure);
    }
    if (!cloud->isCurrent()) co_return std::nullopt;
    if (!goesOn) break;
  }
  const bool getsOn = waiting(*store) < before;  // then it is only too fast, or the line is bad
  if (trouble && (getsOn || !memory.troubled)) memory.patience.once(patience);
  memory.troubled = bool(trouble);
  memory.told = trouble && (asked || memory.told);
  memory.turnedAway = !turnedAway ? 0 : getsOn ? 1 : memory.turnedAway + 1;
  if (!problem && !memory.patience.running()) problem = trouble;
  co_return outcome();
}

// --- The steps

// On a new machine the user waits for what the family has set.
std::chrono::seconds CloudAutoSyncPass::journalTime() const {
  return read(familySettingsReadProvider) ? uploadTime : 3s;
}

// What was written in the local journal since the move. Each part is stored by itself, so that every pass
// gets on.
Job<> CloudAutoSyncPass::copyHistory() {
  if (!memory.journalChanged && !asked) {
    problem = memory.copyProblem;
    co_return;
  }
  const auto imports = read(cloudImportServiceProvider);
  require(imports && imports->store == store, "session_changed");
  memory.journalChanged = false;
  memory.copyProblem = nullptr;
  try {
    auto plan = imports->preview(babyId).automatic();
    const auto all = std::exchange(plan.candidates, {});
    const QDeadlineTimer until(journalTime());
    for (qsizetype next = 0; next < all.size() && !more; next += part) {
      plan.candidates = all.mid(next, part);
      co_await imports->copy(plan, cloud->isCurrent);
      more = until.hasExpired() && next + part < all.size();
    }
    memory.journalChanged |= more;
  } catch (const std::exception& failure) {
    if (isTrouble(failure) || passesByItself(failure)) {
      memory.journalChanged = true;
      throw;
    }
    problem = memory.copyProblem = textOf(failure);
  }
}

Job<> CloudAutoSyncPass::syncJournal() {
  more |= !co_await holderOf(cloudSyncProvider).runUnseen(cloud, QDeadlineTimer(journalTime()));
}

// A new machine need not ask again what the family has told on another one.
static void adoptStage() {
  if (read(careStageProvider).valueOr(CareStage::pregnancy)) return;
  const auto birth = read(babyBirthDateProvider), due = read(dueDateProvider);
  if ((birth || due) && !isOfAnEarlierChild(birth, due))  // else only the user knows
    holderOf(careStageProvider).save(birth ? CareStage::parenting : CareStage::pregnancy);
}

Job<> CloudAutoSyncPass::syncSettings() {
  try {
    co_await settings.run();
  } catch (const CloudFailure&) {
    // What the user has to compare may wait for days: nobody waits for that.
    if (settings.conflict()) familySettingsReadProvider.set(true);
    throw;
  }
  adoptStage();
  familySettingsReadProvider.set(true);
  settings.updateBabyProjection();
}

Job<> CloudAutoSyncPass::sendCare() { more |= !co_await care.uploadUnseen(QDeadlineTimer(uploadTime)); }

Job<> CloudAutoSyncPass::readCare() {
  if (memory.careRest.running() && !asked) co_return;
  std::chrono::seconds took{};
  Timer seconds;  // unlike the time of day they stand still while the machine sleeps
  connect(&seconds, &Timer::timeout, &seconds, [&] { took += 1s; });
  seconds.every(1s);
  std::exception_ptr failure;
  std::chrono::seconds longest = 1h;
  int records = 0;
  try {
    const auto found = co_await care.downloadChanges();
    records = found.saved + found.unchanged + found.needsReview;
  } catch (const std::exception& why) {
    const auto* known = cloudFailureIn(why);
    longest = known && known->isOffline() ? 0min : 5min;  // most of it was waiting for a line that was gone
    failure = std::current_exception();
  }
  // A hundred are 40 KB: somebody may pay for the line.
  memory.careRest.once(std::min(std::max(10 * took, records / 100 * 1s), longest));
  if (failure) std::rethrow_exception(failure);
}

// Only over a network for which nobody pays, and what the user has not stopped himself.
Job<> CloudAutoSyncPass::sendMedia() {
  const auto uploads = read(cloudUploadStoreProvider);
  require(uploads && uploads->scope() == store->scope.scope, "session_changed");
  const auto tasks = uploads->tasks();
  uploading = std::ranges::any_of(tasks, [](const auto& task) { return task->open(); });
  const auto network = read(cloudUploadNetworkProvider);
  if (!uploading || !network || !network->wifi || network->objection(false)) co_return;
  QStringList ids;
  for (const auto& task : tasks)
    if (task->goesOn()) ids += task->id;
  co_await holderOf(cloudUploadActivityProvider).start(uploads->scope(), ids, {.automatic = true});
}

Job<> CloudAutoSyncPass::publishDrafts() {
  int published = 0;
  if (std::exchange(memory.draftsChanged, false)) {
    try {
      published = co_await finishQueuedPublications(*cloud, store);
    } catch (const std::exception&) {
      memory.draftsChanged = true;
      throw;
    }
  }
  if (published > 0 || babyWaits()) {
    co_await syncJournal();
  }
}

bool CloudAutoSyncPass::babyWaits() const {
  const auto babies = CloudBabyStore(*store).babies();
  return std::ranges::any_of(babies, [](const auto& baby) { return baby.request && !baby.error; });
}

// --- How it ended

// False: the other steps would fail likewise.
bool CloudAutoSyncPass::note(const std::exception& failure) {
  if (isTrouble(failure)) {
    if (!trouble) trouble = textOf(failure);
    waits = true;
    const auto* known = cloudFailureIn(failure);
    turnedAway = known && known->status == 429;
    return !(known && known->passes());
  }
  if (passesByItself(failure))
    waits = true;
  else if (!problem)
    problem = textOf(failure);
  return true;
}

CloudAutoSyncState CloudAutoSyncPass::outcome() {
  const auto state = [&](Phase phase, std::function<QString()> text) {
    return CloudAutoSyncState{phase, store->scope.scope, std::move(text)};
  };
  const auto toldAs = [](const std::function<QString()>& reason) {
    return [reason] { return AppText::translate("本机已保存 · {0}", {reason()}); };
  };
  if (problem) return state(Phase::attention, toldAs(problem));
  if (memory.told) {
    auto failed = state(Phase::waiting, toldAs(trouble));
    failed.inVain = true;
    return failed;
  }
  const auto counts = read(cloudWorkspaceCountsProvider).valueOr({}).value_or(CloudWorkspaceCounts());
  if (read(cloudReviewsProvider) > 0)
    return state(Phase::attention, [] { return AppText::translate("本机已保存 · 有资料需要核对"); });
  if (waits || more || uploading || counts.unsent > 0 || babyWaits())
    return state(Phase::waiting,
                 [] { return AppText::translate("本机已保存 · 部分内容待同步（可在同步中心查看）"); });
  return state(Phase::synced, [] { return AppText::translate("已保存记录已同步"); });
}
