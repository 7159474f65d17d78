#include "core/async/background.h"
#include "features/care_sync/services/care_import.h"
#include "features/care_sync/services/cloud_care_api.h"
#include "features/care_sync/services/cloud_care_sync_service.h"

// What the cloud has comes here.

// Finds out quickly which records of the cloud are just as they are here.
class CareAgreement {
 public:
  explicit CareAgreement(const CareSpace& space)
      : scope(space.scope),
        known(space.open(),
              "SELECT replica.*, EXISTS (SELECT 1 FROM cloud_care_write AS waiting "
              "WHERE waiting.scope = replica.scope AND waiting.cloud_id = replica.cloud_id) AS waiting "
              "FROM cloud_care_replica AS replica WHERE scope = ? AND cloud_id = ?"),
        gone(space.open(),
             "SELECT EXISTS (SELECT 1 FROM cloud_care_remote_guard WHERE scope = ? AND cloud_id = ?) "
             "AND NOT EXISTS (SELECT 1 FROM cloud_care_link WHERE cloud_id = ?)") {}

  bool holds(const CloudCareRecord& record, const QString& hash) {
    known.restart(scope, record.id);
    if (known.next()) {
      const auto replica = CareReplica::fromMap(known);
      return !known.get<bool>("waiting") && !replica.blocked && replica.version == record.version &&
             replica.deleted == record.deletedAt.has_value() &&
             replica.hash == (replica.deleted ? CareReplica::deletedHash : hash);
    }
    if (!record.deletedAt) return false;
    gone.restart(scope, record.id, record.id);
    return gone.next() && gone.value(0) == SqlValue(1);
  }

 private:
  const QString scope;
  Statement known, gone;
};

Job<Records<CloudCareRecord>> CloudCareSyncService::records() {
  auto listed = co_await list(nullptr, {}, everything);
  co_return std::move(listed.records);
}

Job<CloudCareImportSummary> CloudCareSyncService::downloadChanges() {
  // What a service that has come back from a backup has is no newer version of what is here: the next upload
  // looks at that.
  if (!generationCompared) {
    const qint64 generation = co_await cloud->restoreGeneration();
    cloud->guard();
    require(knownGeneration().value_or(generation) == generation, "restore_generation_changed");
  }
  const QPointer changes = &CareChanges::in(space.open());
  const int before = changes->forgotten;
  auto listed = co_await list(nullptr, {});
  CloudCareImportSummary summary = co_await importRecords(std::move(listed.records), true);
  summary.unchanged += listed.agreeing;
  if (changes && changes->forgotten == before) changes->pages = listed.pages;
  co_return summary;
}

// The newest version of each record of this baby: of the ones asked for, or else of those that are not just
// as they are here. Then pages on which nothing has changed are only counted.
Job<CloudCareSyncService::Listed> CloudCareSyncService::list(Lease lease, std::optional<QSet<QString>> ids,
                                                             Listing listing) {
  struct Newest {
    qint64 version = 0;
    std::shared_ptr<const CloudCareRecord> record;  // none: it agrees
  };
  const bool compares = !ids && listing == differing;
  Listed listed;
  QHash<QString, Newest> all;
  std::optional<QString> cursor;
  do {
    cloud->guard();
    if (lease) lease->renew();  // reading may take long
    const QString place = cursor.value_or(QString());
    auto known = compares ? CareChanges::in(space.open()).pages.value(place) : CareChanges::Page();
    const CloudCarePage page = co_await careRecords(*cloud, cursor, known.sum);
    if (!known.sum.isEmpty() && page.sum == known.sum)
      listed.agreeing += known.records;
    else
      known = {page.sum, page.nextCursor};
    const auto hashes = co_await inBackground([records = page.records] {
      std::vector<QString> hashes;
      for (const auto& record : records) hashes.push_back(CareContent(*record).hash());
      return hashes;
    });
    size_t next = 0;
    co_await inSlices([&](const Slice& slice) {
      CareAgreement agreement(space);
      for (; next < hashes.size() && !slice.hasExpired(); ++next) {
        const auto& record = page.records[qsizetype(next)];
        if (record->babyId != babyId || record->kind == "care_preferences") continue;
        if (ids && !ids->contains(record->id)) continue;
        ++known.records;
        Newest& newest = all[record->id];
        if (record->version <= newest.version) continue;
        const bool agrees = compares && agreement.holds(*record, hashes[next]);
        newest = {record->version, agrees ? nullptr : record};
      }
      return next < hashes.size();
    });
    listed.pages[place] = known;
    cursor = known.next;
    if (cursor && (listed.pages.contains(*cursor) || listed.pages.size() > 1000))
      throw CloudFailure("invalid_care_cursor");
  } while (cursor);

  for (const Newest& newest : std::as_const(all)) {
    if (newest.record)
      listed.records += newest.record;
    else
      ++listed.agreeing;
  }
  co_return listed;
}

// Plans first: other records name them. The user is asked about the others in the order of their time.
static Records<CloudCareRecord> inOrder(Records<CloudCareRecord> records, const QString& accountId,
                                        const QString& babyId) {
  QSet<QString> ids;
  for (const auto& record : std::as_const(records)) {
    const bool isOurs = record->accountId == accountId && record->babyId == babyId;
    if (!isOurs || ids.contains(record->id)) throw CloudFailure("invalid_response");
    CareMapping::tableOf(record->kind);  // fails when there is none
    ids += record->id;
  }
  std::ranges::sort(records, {}, [](const auto& record) {
    return std::pair(record->kind != "supplement_plan", record->recordTime);
  });
  return records;
}

Job<CloudCareImportSummary> CloudCareSyncService::importRecords(Records<CloudCareRecord> records,
                                                                bool applyCleanRemoteChanges) {
  cloud->guard();
  records = co_await inBackground([records, account = cloud->session.accountId, baby = babyId] {
    return inOrder(records, account, baby);
  });
  cloud->guard();

  CloudCareImportSummary summary;
  CareImport import(applyCleanRemoteChanges);
  const Lease held = lease(true);
  if (!hasBeenInStep()) {
    co_await findChanges(held);  // else what a copied folder has would come here a second time
  }
  co_await inSteps(held, size_t(records.size()), [&](CareStep& step, size_t index) {
    const auto record = std::exchange(records[qsizetype(index)], nullptr);  // all at the end would take long
    switch (import.take(step, *record)) {
      case CareImport::saved:
        ++summary.saved;
        break;
      case CareImport::unchanged:
        ++summary.unchanged;
        break;
      case CareImport::needsReview:
        ++summary.needsReview;
        break;
    }
  });
  co_return summary;
}
