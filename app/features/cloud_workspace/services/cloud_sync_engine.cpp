/*
 * Runs passes that bring the local journal and the service in step, under a lease that is renewed
 * between steps. A pass first looks for a restored backup and for erased entries and carries on
 * any recovery; then it sends babies, reads them, sends journal writes and finally pulls changes.
 * Each stage is bounded, and a result with "more" asks for another pass. Outcomes are stored as
 * they arrive, so a later pass needs nothing from the memory of an earlier one. Failures travel as
 * CloudFailure, whose code decides whether one entry waits or the whole pass ends.
 */
#include "features/cloud_workspace/services/cloud_sync_engine.h"

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"

// Limits of one pass: babies sent, journal writes sent or settled, and pages pulled.
constexpr int mostBabies = 20, mostWrites = 50, mostPages = 10;
// Far more than any journal takes: a service that begins anew each time is not asked for ever.
constexpr int mostPasses = 1000, mostRestores = 3;

CloudSyncEngine::CloudSyncEngine(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<CloudSignIn> cloud)
    : store(std::move(store)), cloud(std::move(cloud)) {}

// --- The pass

Job<bool> CloudSyncEngine::runUntilDone(QDeadlineTimer until) {
  for (int passes = 0, restores = 0; passes < mostPasses && restores < mostRestores; ++passes) {
    // Looked at only between passes: one that has begun may run past the deadline.
    if (until.hasExpired()) co_return false;
    try {
      const CloudSyncResult result = co_await run();
      if (!result.more) co_return true;
      // Adds one only for a pass that ended at a restored backup. The third of these ends the
      // loop, however few passes there were.
      restores += result.reason == "restore_generation_changed";
    } catch (const CloudFailure& failure) {  // changed settings end a pass: the next one follows them
      // configure() takes the lease away, which the running pass meets as "sync_paused". It is
      // passed over only while this workspace is current and enabled, and still counts as a pass.
      if (failure.code != "sync_paused" || !isCurrent() || !store->status().enabled) throw;
    }
  }
  throw CloudFailure("sync_paused");
}

Job<CloudSyncResult> CloudSyncEngine::run() {
  // The job is kept after its end, so that all who joined get the same result or failure. Only the
  // next call replaces it.
  if (!running || running->done()) running = pass();
  return *running;
}

Job<CloudSyncResult> CloudSyncEngine::pass() {
  cloud->guard();
  require(store->scope.scope == cloud->scope.scope, "identity_mismatch");
  const auto lease = store->acquire();
  // No lease means that syncing is off: the empty result has no "more", so runUntilDone() ends
  // with true.
  if (!lease) co_return CloudSyncResult{};
  // Set before the first wait, so that the lease is given back even if this object goes while the
  // job is suspended.
  whenDropped.emplace(*store, *lease);
  std::optional<CloudFailure> failure;
  try {
    const auto result = co_await steps(*lease);
    store->release(*lease, !result.more, result.reason);
    whenDropped.reset();
    co_return result;
  } catch (const CloudFailure& known) {
    failure = known;
  } catch (const std::exception& other) {
    qWarning("the journal could not be kept in step: %s", typeid(other).name());
    failure = CloudFailure("local_storage_failed");
  }
  endFailed(*lease, *failure);
  throw *failure;
}

void CloudSyncEngine::endFailed(const CloudSyncLease& lease, const CloudFailure& failure) {
  try {
    // Begun before the release, because it works under the lease. The next pass then finds the
    // recovery waiting.
    if (failure.code == "cursor_reset_required" && isCurrent())
      CloudRecoveryStore(*store).beginRecovery(lease);
    store->release(lease, false, failure.code);
  } catch (const std::exception&) {
    // The first failure says more; the next pass comes to the same point.
  }
  // If something above threw, the release may not have happened; dropping the guard then still
  // ends the lease.
  whenDropped.reset();
}

Job<CloudSyncResult> CloudSyncEngine::steps(CloudSyncLease lease) {
  cloud->guard();
  co_await cloud->api->verify(cloud->session);
  // Nothing is sent in this pass any more. The recovery that has been begun is carried on by the
  // next one.
  if (co_await restored(lease))
    co_return CloudSyncResult{.more = true, .reason = "restore_generation_changed"};
  co_await lookAhead(lease);
  if (!co_await recover(lease)) co_return CloudSyncResult{.more = true, .reason = "recovery_in_progress"};

  // Babies come before the journal, whose entries refer to them by id.
  co_await sendBabies(lease);
  co_await readBabies(lease);
  if (!co_await sendJournal(lease)) co_return CloudSyncResult{.more = true};
  co_return CloudSyncResult{.more = !co_await pull(lease)};
}

// Fails with "sync_paused" if the lease has run out or the settings have changed, so nothing more
// is begun for a pass that has lost its right.
void CloudSyncEngine::step(const CloudSyncLease& lease) {
  cloud->guard();
  store->renew(lease);
}

// --- What the service no longer has as it was

Job<bool> CloudSyncEngine::restored(CloudSyncLease lease) {
  if (!cloud->api->options.checksRestoreGeneration) co_return false;
  const qint64 generation = co_await cloud->restoreGeneration();
  const auto known = store->restoreGeneration();
  // With 4 known and 5 reported, a recovery begins, 5 is stored and the result is true. With
  // nothing known, 5 is only stored and the result is false: there is no earlier state to compare.
  if (known == generation) co_return false;
  // The recovery first: once the new generation is known, nobody would begin one.
  if (known) CloudRecoveryStore(*store).beginAfterRestore(lease);
  store->observeRestoreGeneration(generation);
  co_return known.has_value();
}

// What was erased for good goes before anything of it could be sent.
Job<> CloudSyncEngine::lookAhead(CloudSyncLease lease) {
  const auto status = store->status();
  // Without a cursor there is nothing to look ahead from, and a recovery makes its own checks for
  // erasure.
  if (status.recovering || !status.cursor) co_return;
  try {
    const CloudSyncPage page = co_await journalChanges(*cloud, status.cursor);
    CloudErasureStore(*store).observePurges(lease, page);
  } catch (const CloudFailure& failure) {
    if (failure.code != "cursor_reset_required") throw;
    CloudRecoveryStore(*store).beginRecovery(lease);
  }
}

// --- Babies

Job<> CloudSyncEngine::sendBabies(CloudSyncLease lease) {
  // Babies beyond the limit are not reported here; readBabies() ends the pass if one still has to
  // be created.
  for (int sent = 0; sent < mostBabies; ++sent) {
    step(lease);
    const auto record = CloudBabyStore(*store).nextBaby(lease);
    if (!record) co_return;
    co_await sendBaby(lease, *record);
  }
}

Job<> CloudSyncEngine::sendBaby(CloudSyncLease lease, CloudBabyRecord record) {
  Json reply;
  try {
    reply = co_await cloud->write(*record.request);
  } catch (const CloudFailure& failure) {
    // A refusal concerns this baby alone and is stored with it. Anything else, such as a lost
    // connection, ends the pass.
    if (!failure.isRefusal()) throw;
    CloudBabyStore(*store).rejectBaby(lease, record, failure.code);
    co_return;
  }
  CloudBabyStore(*store).acknowledgeBaby(lease, record, CloudBaby::fromMap(reply));
}

Job<> CloudSyncEngine::readBabies(CloudSyncLease lease) {
  step(lease);
  const auto all = co_await cloud->api->babies(cloud->session);
  cloud->guard();
  CloudBabyStore babies(*store);
  babies.cacheBabies(lease, all);
  // Ends the pass before the journal is sent, as entries could belong to a baby that the service
  // does not know yet.
  if (std::ranges::any_of(babies.babies(), &CloudBabyRecord::isCreate))
    throw CloudFailure("baby_setup_pending");
}

// --- The journal

Job<bool> CloudSyncEngine::sendJournal(CloudSyncLease lease) {
  for (int sent = 0; sent < mostWrites; ++sent) {
    step(lease);
    // Uncertain outcomes go before new writes. Both count towards the limit, so false can also
    // mean that the last one was just done.
    if (const auto unsure = store->nextSettlement(lease)) {
      co_await settle(lease, *unsure);
    } else if (const auto next = store->next(lease)) {
      co_await send(lease, *next);
    } else {
      co_return true;
    }
  }
  co_return false;
}

Job<> CloudSyncEngine::send(CloudSyncLease lease, CloudPendingWrite write) {
  // Handed along to be asked again before the write goes out, since a settlement may have become
  // due while it waited its turn.
  const auto requireWanted = [store = store, lease] {
    store->renew(lease);
    require(!store->nextSettlement(lease), "sync_paused");  // perhaps the family shall not see it any more
  };
  std::optional<CloudFailure> failure;
  try {
    const Json reply = co_await cloud->writeOneOfMany(write.request, requireWanted);
    store->acknowledge(lease, write, CloudJournal::fromMap(reply));
    co_return;
  } catch (const CloudFailure& refusal) {
    if (!refusal.status) throw;  // not the service's answer
    failure = refusal;
  }
  // Outside the handler, because C++ allows no co_await within a catch block.
  co_await refused(lease, write, *failure);
}

Job<> CloudSyncEngine::refused(CloudSyncLease lease, CloudPendingWrite write, CloudFailure failure) {
  const QString code = failure.code;
  const int status = *failure.status;
  // The status has to fit as well: the same code with another status falls through to the branches
  // below.
  if (code == "record_erased" && status == 410) {
    CloudErasureStore(*store).acknowledgeErasure(lease, write);
  } else if (code == "write_cancelled" && status == 409) {
    store->acknowledgeCancellation(lease, write);
  } else if (code == "version_conflict" || code == "record_in_trash" || code == "state_unchanged") {
    // The service's present entry is fetched, so that the conflict is stored with both sides.
    const CloudJournal current = co_await journalEntry(*cloud, write.entryId);
    store->rejectConflict(lease, write, current, code);
  } else if (failure.isRefusal()) {  // only this entry waits, until it is edited
    // A gateway before the service gives no reason: it knows nothing of anybody's rights.
    const bool revoked = (status == 403 || status == 404) && code != "server_error";
    store->rejectWrite(lease, write, revoked ? "access_revoked" : code);
  } else {
    throw failure;
  }
}

// Asks what became of a write that must not be sent again.
Job<> CloudSyncEngine::settle(CloudSyncLease lease, CloudPendingWrite write) {
  cloud->guard();
  std::optional<CloudJournal> committed;
  try {
    committed = co_await settleJournalWrite(*cloud, write.entryId, write.operation, write.request);
  } catch (const CloudFailure& failure) {
    // Erased for good is an outcome too, and is stored as such. Other failures leave the write
    // unsettled for a later pass.
    if (failure.code != "record_erased" || failure.status != 410) throw;
    CloudErasureStore(*store).acknowledgeErasure(lease, write);
    co_return;
  }
  if (committed)
    store->acknowledge(lease, write, *committed);
  else
    store->acknowledgeCancellation(lease, write);
}

Job<bool> CloudSyncEngine::pull(CloudSyncLease lease) {
  for (int pages = 0; pages < mostPages; ++pages) {
    step(lease);
    // Read anew for each page, and passed on to applyPage() as the place from which the page was
    // read.
    const auto cursor = store->status().cursor;
    const CloudSyncPage page = co_await journalChanges(*cloud, cursor);
    // A service that has just come back refuses a cursor; where there is none yet, it has to be asked.
    if (!cursor && co_await restored(lease)) co_return false;
    store->applyPage(lease, page, cursor);
    if (!page.hasMore) co_return true;
  }
  co_return false;
}
