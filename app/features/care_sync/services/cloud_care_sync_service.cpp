#include "features/care_sync/services/cloud_care_sync_service.h"

#include <QCoroTimer>

using namespace std::chrono_literals;

// By a timer: posted events alone would let no click through.
QCoro::Task<> CloudCareSyncService::turn() { return QCoro::sleepFor(0ms); }

CloudCareSyncService::CloudCareSyncService(std::shared_ptr<CloudSignIn> given, QString babyId,
                                           OpenDatabase open)
    : cloud(std::move(given)),
      babyId(std::move(babyId)),
      space{std::move(open), cloud->scope.scope, this->babyId, [this] { cloud->guard(); }} {}

Job<> CloudCareSyncService::inSlices(std::function<bool(const Slice&)> work) {
  while (work(Slice(sliceTime))) {
    co_await turn();
    cloud->guard();
  }
}

Job<> CloudCareSyncService::inSteps(Lease lease, size_t count, std::function<void(CareStep&, size_t)> work) {
  size_t next = 0;
  co_await inSlices([&](const Slice& slice) {
    if (next == count) return false;
    const QuickCommits quick(space.open());
    CareStep step(*lease);
    do work(step, next++);
    while (next < count && !slice.hasExpired());
    step.commit();
    return next < count;
  });
}

std::optional<qint64> CloudCareSyncService::knownGeneration() {
  return space.open().read<std::optional<qint64>>(
      "SELECT restore_generation FROM cloud_care_state WHERE scope = ?", space.scope);
}

// The service says when it has come back from a backup: what it had is then no longer certain.
Job<> CloudCareSyncService::compareGeneration(Lease lease, bool failOnChange) {
  const qint64 generation = co_await cloud->restoreGeneration();
  cloud->guard();
  const auto known = knownGeneration();
  const bool changed = known && known != generation;
  if (changed) {
    co_await holdBackAll(lease);
  }
  if (known != generation) {
    CareStep step(*lease);
    step.database.run("UPDATE cloud_care_state SET restore_generation = ? WHERE scope = ?", generation,
                      space.scope);
    step.commit();
  }
  if (changed && failOnChange) throw CloudFailure("restore_generation_changed");
  generationCompared = true;
}

// The generation is noted only afterwards: whoever is interrupted begins anew.
Job<> CloudCareSyncService::holdBackAll(Lease lease) {
  constexpr qint64 many = 50;
  const auto last = space.open().read<std::optional<qint64>>("SELECT MAX(rowid) FROM cloud_care_replica");
  co_await inSteps(lease, last.value_or(0) / many + 1, [](CareStep& step, size_t index) {
    std::vector<CareReplica> known;
    // The plus keeps SQLite from the index of the scope: it would go through all records each time.
    Statement rows(step.database,
                   "SELECT * FROM cloud_care_replica WHERE rowid BETWEEN ? AND ? AND +scope = ? "
                   "AND blocked IS NOT 'cloud_record_deleted' AND (cloud_version > 0 OR blocked = "
                   "'version_conflict' OR cloud_id IN "
                   "(SELECT cloud_id FROM cloud_care_write WHERE scope = ?)) "
                   // What the user has decided to keep here, beside what the cloud has, stays so.
                   "AND (blocked IS NULL OR blocked LIKE 'cloud_%' OR cloud_id IN "
                   "(SELECT cloud_id FROM cloud_care_conflict_v2 WHERE scope = ?))",
                   qint64(index) * many, qint64(index + 1) * many - 1, step.scope, step.scope, step.scope);
    while (rows.next()) known.push_back(CareReplica::fromMap(rows));
    for (const CareReplica& replica : known) step.conflict(replica, "cloud_history_changed");
  });
}
