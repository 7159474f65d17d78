/*
 * Carries a recovery forward in small steps, as part of a pass. Each round reads the stored state
 * anew, settles a write whose outcome is open, or does one thing: start the snapshot, fetch a
 * page, or check one missing entry. When all is collected and checked, the result is merged at
 * once and the pass goes on to sending.
 */
#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"
#include "features/cloud_workspace/services/cloud_sync_engine.h"

constexpr int mostSteps = 20, mostRestarts = 3;

Job<bool> CloudSyncEngine::recover(CloudSyncLease lease) {
  CloudRecoveryStore recoveries(*store);
  for (int steps = 0; steps < mostSteps; ++steps) {
    step(lease);
    const auto recovery = recoveries.recovery();
    if (!recovery) co_return true;
    if (const auto write = recoveries.recoveryPending(lease)) {
      co_await settle(lease, *write);
      continue;
    }
    try {
      if (co_await recoverStep(lease, *recovery)) co_return true;
    } catch (const CloudFailure& failure) {
      if (failure.code != "snapshot_expired" && failure.code != "cursor_reset_required") throw;
      // The restart is stored before anything is thrown. The count lives as long as the engine,
      // across passes: the third, sixth and ninth restart are reported, the others just end the
      // pass.
      recoveries.restartRecovery(lease);
      // A service whose snapshots always expire has peace, and the user hears of it.
      if (++restarts % mostRestarts == 0) throw;
      co_return false;
    }
  }
  co_return false;
}

Job<bool> CloudSyncEngine::recoverStep(CloudSyncLease lease, CloudRecovery recovery) {
  CloudRecoveryStore recoveries(*store);
  if (!recovery.ready) {
    co_await collect(lease, recovery);
    co_return false;
  }
  const auto missing = recoveries.nextRecoveryErasureCheck(lease);
  if (!missing) {
    // Asked last, right before the merge. If a backup has come back, the recovery begins anew and
    // the next round starts from that.
    if (co_await restored(lease)) co_return false;  // what was collected is older
    const auto babies = co_await cloud->api->babies(cloud->session);
    CloudBabyStore(*store).createLostBabies(lease, babies);
    recoveries.finishRecovery(lease);
    co_return true;
  }
  const auto erasure = co_await journalErasure(*cloud, *missing);
  recoveries.acceptRecoveryErasureCheck(lease, *missing, erasure.has_value());
  co_return false;
}

// Whether a snapshot has expired is for the service to say: the clock here may be wrong.
Job<> CloudSyncEngine::collect(CloudSyncLease lease, CloudRecovery recovery) {
  CloudRecoveryStore recoveries(*store);
  const auto& snapshot = recovery.snapshot;
  // With a total of 250, an offset of 200 fetches another page, and 250 turns to the changes made
  // since the snapshot. The cursor for these must be set by then.
  if (!snapshot) {
    const CloudSnapshot started = co_await startSnapshot(*cloud, recovery.request);
    recoveries.acceptSnapshot(lease, recovery.request, started);
  } else if (recovery.nextOffset < snapshot->total) {
    const CloudSnapshotPage page = co_await snapshotPage(*cloud, *snapshot, recovery.nextOffset);
    recoveries.stageSnapshot(lease, page);
  } else {
    const CloudSyncPage page = co_await journalChanges(*cloud, recovery.catchupCursor);
    recoveries.stageRecoveryChanges(lease, page, *recovery.catchupCursor);
  }
}
