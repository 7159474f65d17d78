#include <deque>

#include "core/db/cloud_care_schema.h"
#include "features/care_sync/models/cloud_care_write.h"
#include "features/care_sync/services/care_changes.h"
#include "features/care_sync/services/care_import.h"
#include "features/care_sync/services/cloud_care_api.h"
#include "features/care_sync/services/cloud_care_sync_service.h"

// What was recorded, changed or deleted here goes to the cloud.

static constexpr auto tombstones = "cloud_care_tombstone";
static constexpr std::chrono::seconds leastSending{5};  // however long it took to find what is to be sent
static constexpr size_t atOnce = 6;                     // requests: connections to one service

struct CloudCareSyncService::CareWrite {
  CareReplica replica;
  CloudWrite request;
  QString sourceHash;  // of what it says
  bool again;          // it may have been sent before, and the record may have changed since
};

// What an upload has to send, for all its senders.
struct CloudCareSyncService::Outbox {
  std::vector<Source> sources;
  size_t first = 0, end = 0;       // of those that are looked at now
  std::deque<CareWrite> prepared;  // of them: stored, but not on their way yet
  QDeadlineTimer until;
  std::exception_ptr failure;  // of the first sender that had one: the others end too
  CloudCareUploadSummary summary;
  // Perhaps the service takes none at all by now, as without their baby: then nothing is wrong with these.
  // Only when it takes another one later, something is.
  std::vector<std::pair<CareWrite, CloudFailure>> doubtful;
  size_t wrong = 0;  // so many of them, from the first
};

// Tells whether the rows of a table say something that the cloud does not know. Many are compared in no time.
class CareComparison {
 public:
  enum Result { same, changed, unregistered };

  CareComparison(const CareSpace& space, const QByteArray& table)
      : scope(space.scope), table(table), mapping(space.open(), scope), both(space.open(), query(table)) {}

  Result compare(qint64 row) {
    both.restart(row);
    both.next();
    const bool gone = both.get<bool>("gone");
    if (both.value("cloud_id").isNull()) return gone ? same : unregistered;
    const auto replica = CareReplica::fromMap(both);
    if (both.get<QString>("scope") != scope || (replica.blocked && !replica.isRefused())) return same;
    if (both.get<bool>("waiting")) return changed;
    if (gone && replica.version == 0 && !replica.blocked) return same;
    const QString hash = gone ? CareReplica::deletedHash : replica.contentOf(both, mapping).hash();
    return replica.needsNothing(hash) ? same : changed;
  }

 private:
  static std::string query(const QByteArray& table) {
    const std::string name = table.toStdString();
    // Without the replica's kind: some records have a column of that name.
    return "SELECT record.*, scope, cloud_id, source_table, source_id, cloud_version, payload_hash, "
           "remote_snapshot, deleted, blocked, record.id IS NULL OR deleted IS 1 AS gone, "
           "EXISTS (SELECT 1 FROM cloud_care_write AS waiting WHERE waiting.scope = replica.scope "
           "AND waiting.cloud_id = replica.cloud_id) AS waiting FROM (SELECT ? AS wanted) "
           "LEFT JOIN " +
           name +
           " AS record ON record.id = wanted "
           "LEFT JOIN cloud_care_replica AS replica ON source_table = '" +
           name + "' AND source_id = wanted";
  }

  const QString scope;
  const QByteArray table;
  const CareMapping mapping;
  Statement both;
};

Job<CloudCareUploadSummary> CloudCareSyncService::uploadAll(bool allowBind) {
  CloudCareUploadSummary summary = co_await upload(allowBind, QDeadlineTimer::Forever);
  const auto count = [this](const std::string& condition) {
    return space.open().read<int>(
        "SELECT COUNT(*) FROM cloud_care_replica AS replica WHERE scope = ?" + condition, space.scope);
  };
  summary.checked = count("");
  // What the cloud no longer has stays here. Once the user has seen that, there is nothing left to review.
  summary.needsReview = count(
      " AND blocked IS NOT NULL AND NOT (blocked = 'legacy_care_unverified' AND deleted) "
      "AND (blocked NOT IN ('cloud_record_deleted', 'cloud_record_missing') OR EXISTS (SELECT 1 FROM "
      "cloud_care_conflict_v2 AS open WHERE open.scope = replica.scope AND open.cloud_id = "
      "replica.cloud_id))");
  summary.unchanged = summary.checked - summary.needsReview - summary.uploaded - summary.deleted;
  co_return summary;
}

Job<CloudCareUploadSummary> CloudCareSyncService::upload(bool allowBind, QDeadlineTimer until) {
  const Lease held = lease(allowBind);
  co_await compareGeneration(held, true);
  const auto outbox = std::make_shared<Outbox>();
  outbox->sources = co_await findChanges(held);
  outbox->until = std::max(until, QDeadlineTimer(leastSending));
  const auto& sources = outbox->sources;
  const auto plans = std::ranges::find_if(
      sources, [](const Source& source) { return source.table != "baby_supplement_plan"; });
  for (const auto end : {plans, sources.end()}) {  // other records name the plans
    outbox->end = size_t(end - sources.begin());
    co_await sendAll(held, outbox);
  }
  for (const auto& [write, failure] : outbox->doubtful) {
    if (outbox->wrong == 0) throw failure;
    --outbox->wrong;
    co_await refused(held, write, failure);
  }

  outbox->summary.unfinished = outbox->first < sources.size();
  co_return outbox->summary;
}

// The rows that say something new, all of them with a replica.
Job<std::vector<CloudCareSyncService::Source>> CloudCareSyncService::findChanges(Lease lease) {
  if (!CareChanges::in(space.open()).complete) {
    co_await markAll();
  }
  co_await registerTombstones(lease);

  co_await turn();
  const std::vector<Source> written = marked();
  co_await turn();
  std::vector<Source> changed, unregistered;
  size_t next = 0;
  co_await inSlices([&](const Slice& slice) {
    std::map<QByteArray, CareComparison> tables;
    for (; next < written.size() && !slice.hasExpired(); ++next) {
      const Source& source = written[next];
      auto& table = tables.try_emplace(source.table, space, source.table).first->second;
      const auto found = table.compare(source.row);
      if (found == CareComparison::same) CareChanges::in(space.open()).unmark(source.table, source.row);
      if (found != CareComparison::same) changed.push_back(source);
      if (found == CareComparison::unregistered) unregistered.push_back(source);
    }
    return next < written.size();
  });
  co_await registerRows(lease, std::move(unregistered));
  co_return changed;
}

// Before the first comparison, and when another process has written: nobody knows what.
Job<> CloudCareSyncService::markAll() {
  const int elsewhere = CareChanges::in(space.open()).elsewhere;
  for (const auto& [table, kind] : cloudCareTableKinds) {
    const std::string name = table;
    for (const auto& ids : {"SELECT id FROM " + name + " WHERE id > ? ORDER BY id",
                            "SELECT source_id FROM cloud_care_replica WHERE source_table = '" + name +
                                "' AND source_id > ? ORDER BY source_id"}) {
      qint64 last = -1;
      co_await inSlices([&](const Slice& slice) {
        auto& rows = CareChanges::in(space.open()).rows[table];
        Statement row(space.open(), ids, last);
        while (!slice.hasExpired()) {
          if (!row.next()) return false;
          row.value(0).read(last);
          rows += last;
        }
        return true;
      });
    }
  }
  auto& changes = CareChanges::in(space.open());
  changes.rows[tombstones] += 0;
  changes.complete = changes.elsewhere == elsewhere;
}

// With those whose last write may still be under way.
std::vector<CloudCareSyncService::Source> CloudCareSyncService::marked() {
  auto& database = space.open();
  ChangedRows& changes = CareChanges::in(database).rows;
  changes.removeIf([](const auto& table) { return table->isEmpty(); });  // a set that was large stays slow
  ChangedRows rows = changes;
  rows.remove(tombstones);
  // CROSS: else SQLite may go through all records to find the few writes.
  Statement writes(database,
                   "SELECT source_table, source_id FROM cloud_care_write CROSS JOIN cloud_care_replica "
                   "USING (scope, cloud_id) WHERE scope = ?",
                   space.scope);
  while (writes.next()) rows[writes.get<QString>("source_table").toUtf8()] += writes.get<qint64>("source_id");

  std::vector<Source> sources;
  const auto add = [&](const QByteArray& table) {
    for (const qint64 row : rows.take(table)) sources.push_back({table, row});
  };
  add("baby_supplement_plan");  // first: other records name them
  const auto plans = ptrdiff_t(sources.size());
  for (const QByteArray& table : rows.keys()) add(table);
  std::ranges::sort(sources.begin() + plans, sources.end(), {}, &Source::row);
  return sources;
}

bool CloudCareSyncService::hasBeenInStep() {
  return space.open().read<bool>(
      "SELECT EXISTS (SELECT 1 FROM cloud_care_replica WHERE scope = ?1 AND remote_snapshot IS NOT NULL) OR "
      "EXISTS (SELECT 1 FROM cloud_care_remote_guard WHERE scope = ?1) OR "
      "EXISTS (SELECT 1 FROM cloud_care_link)",
      space.scope);
}

// Records that have not been in step before. Earlier versions of the program kept links to the cloud.
Job<> CloudCareSyncService::registerRows(Lease lease, std::vector<Source> sources) {
  // The folder may be a copy of another machine's, or a backup from before the cloud: what it has would be in
  // the cloud twice. What is recorded later is new, even when the cloud has deleted the same before.
  const bool mayBeCopies = !hasBeenInStep();
  std::vector<Source> linked;
  co_await inSteps(lease, sources.size(), [&](CareStep& step, size_t index) {
    const auto& [table, row] = sources[index];
    if (step.database.read<bool>(
            "SELECT EXISTS (SELECT 1 FROM cloud_care_link WHERE source_table = ? AND source_id = ?)",
            QString(table), row))
      linked.push_back(sources[index]);
    else
      step.add(
          {.cloudId = mayBeCopies ? step.idInCopies(table, row) : newCloudID(), .table = table, .row = row});
  });
  for (const Source& source : linked) {
    co_await registerLinked(lease, source);
  }
}

// None when the cloud has no such record.
Job<std::optional<CloudCareRecord>> CloudCareSyncService::fetch(QString cloudId) {
  try {
    co_return co_await careRecord(*cloud, cloudId);
  } catch (const CloudFailure& failure) {
    if (failure.status != 404 && failure.code != "care_record_deleted") throw;
    co_return std::nullopt;
  }
}

Job<> CloudCareSyncService::registerLinked(Lease lease, Source source) {
  const auto link = [&] {
    Statement row(space.open(), "SELECT * FROM cloud_care_link WHERE source_table = ? AND source_id = ?",
                  QString(source.table), source.row);
    row.next();
    return row.columns();
  }();
  CareReplica replica{.cloudId = link.get<QString>("cloud_id"), .table = source.table, .row = source.row};
  const auto record = co_await fetch(replica.cloudId);
  const bool verified =
      record && record->babyId == babyId && record->kind == CareMapping::kindOf(source.table);
  if (verified) {
    replica.version = link.get<qint64>("cloud_version");
    replica.hash = link.get<QString>("payload_hash");
    replica.snapshot = writeJson(record->toMap());
  } else {
    replica.blocked = "legacy_care_unverified";
  }
  CareStep step(*lease);
  step.add(replica);
  if (verified && record->deletedAt && step.replica(record->id))
    step.conflict(*record, "cloud_record_deleted");
  step.commit();
}

// What earlier versions of the program have deleted here only.
Job<> CloudCareSyncService::registerTombstones(Lease lease) {
  if (CareChanges::in(space.open()).rows.value(tombstones).isEmpty()) co_return;
  std::vector<ColumnMap> graves;
  {
    Statement rows(
        space.open(),
        "SELECT * FROM cloud_care_tombstone AS grave WHERE NOT EXISTS (SELECT 1 FROM cloud_care_replica "
        "WHERE source_table = grave.source_table AND source_id = grave.source_id)");
    while (rows.next()) graves.push_back(rows.columns());
  }
  for (const ColumnMap& grave : graves) {
    const auto record = co_await fetch(grave.get<QString>("cloud_id"));
    if (!record || record->babyId != babyId || record->kind != grave.get<QString>("kind")) continue;
    CareStep step(*lease);
    const CareReplica replica{.cloudId = record->id,
                              .table = grave.get<QString>("source_table").toUtf8(),
                              .row = grave.get<qint64>("source_id"),
                              .version = record->version,
                              .hash = record->deletedAt ? CareReplica::deletedHash : "",
                              .snapshot = writeJson(record->toMap()),
                              .deleted = true};
    step.add(replica);
    step.commit();
    CareChanges::in(space.open()).mark(replica.table, replica.row);
  }
  CareChanges::in(space.open()).rows.remove(tombstones);
}

static std::optional<CloudWrite> storedWrite(CareStep& step, const CareReplica& replica,
                                             QString& sourceHash) {
  Statement write(step.database, "SELECT * FROM cloud_care_write WHERE scope = ? AND cloud_id = ?",
                  step.scope, replica.cloudId);
  if (!write.next()) return {};
  sourceHash = write.get<QString>("source_hash");
  return storedCareWrite(replica.cloudId, write.get<QString>("body"), write.get<QString>("request_key"));
}

// Stored before it is first sent. None when there is nothing to send.
std::optional<CloudCareSyncService::CareWrite> CloudCareSyncService::prepare(CareStep& step,
                                                                             const Source& source) {
  const auto replica = step.replica(source.table, source.row);
  if (!replica || (replica->blocked && !replica->isRefused())) return {};
  QString hash;
  if (const auto stored = storedWrite(step, *replica, hash)) return CareWrite{*replica, *stored, hash, true};

  const auto row = step.rowOf(*replica);
  const CareContent content =
      row ? replica->contentOf(*row, step.mapping)
          : CareContent(CareMapping::kindOf(source.table), Instant::now(), Json::object());
  hash = row ? content.hash() : CareReplica::deletedHash;
  if (replica->blocked == CareReplica::refused(hash)) return {};
  const bool isNew = hash != replica->hash && (row || replica->version > 0);
  const bool refused = isNew && row && !content.valid();
  if (refused) {
    step.refuse(*replica, hash, content.recordTime);
  } else if (replica->blocked) {
    step.block(replica->cloudId, {});
    step.dropConflict(replica->cloudId);
  }
  if (!isNew || refused) return {};

  const auto write = careWrite(replica->cloudId, babyId, content, replica->version, !row);
  step.database.insert("cloud_care_write", {{"scope", space.scope},
                                            {"cloud_id", replica->cloudId},
                                            {"body", write.body},
                                            {"request_key", write.key},
                                            {"source_hash", hash}});
  return CareWrite{*replica, write, hash, false};
}

// Stores the next writes that are to be sent, together: each by itself would wait for the disk.
void CloudCareSyncService::prepareNext(Lease lease, Outbox& outbox) {
  constexpr size_t most = 24;
  const Slice slice(sliceTime);
  auto& changes = CareChanges::in(space.open());
  std::vector<std::pair<Source, bool>> looked;  // with whether it is to be compared again
  std::deque<CareWrite> prepared;
  CareStep step(*lease);
  while (outbox.first < outbox.end && prepared.size() < most &&
         (looked.size() < atOnce || !slice.hasExpired())) {
    const Source& source = outbox.sources[outbox.first++];
    auto write = prepare(step, source);
    looked.push_back({source, write && write->again});
    if (write) prepared.push_back(std::move(*write));
  }
  step.commit();
  // What was sent before may have changed since: the next pass sends that.
  for (const auto& [source, again] : looked)
    again ? changes.mark(source.table, source.row) : changes.unmark(source.table, source.row);
  outbox.prepared = std::move(prepared);
}

// Several at a time: one by one, the way there and back would take longer than all else.
Job<> CloudCareSyncService::sendAll(Lease lease, std::shared_ptr<Outbox> outbox) {
  std::vector<Job<>> senders;
  for (size_t i = 0; i < atOnce; ++i) senders.push_back(sendNext(lease, outbox));
  for (auto& sender : senders) {
    co_await std::move(sender);
  }
  if (outbox->failure) std::rethrow_exception(outbox->failure);
}

Job<> CloudCareSyncService::sendNext(Lease lease, std::shared_ptr<Outbox> outbox) {
  try {
    while (!outbox->failure) {
      cloud->guard();
      if (outbox->prepared.empty()) {
        if (outbox->first == outbox->end || outbox->until.hasExpired()) break;
        prepareNext(lease, *outbox);
        co_await turn();
        continue;
      }
      const CareWrite write = std::move(outbox->prepared.front());
      outbox->prepared.pop_front();
      co_await send(lease, write, outbox);
      emit progressed(int(outbox->first - outbox->prepared.size()), int(outbox->sources.size()));
    }
  } catch (const std::exception&) {
    if (!outbox->failure) outbox->failure = std::current_exception();
  }
}

Job<> CloudCareSyncService::send(Lease lease, CareWrite write, std::shared_ptr<Outbox> outbox) {
  std::optional<CloudFailure> refusal;
  try {
    const Json reply = co_await cloud->writeOneOfMany(write.request, [lease] { lease->renew(); });
    cloud->guard();
    const auto record = CloudCareRecord::fromMap(reply);
    const CareReplica& replica = write.replica;
    if (!isOurs(record) || record.id != replica.cloudId || record.kind != CareMapping::kindOf(replica.table))
      throw CloudFailure("invalid_response");
    const QuickCommits quick(space.open());  // without it the write would be sent again
    CareStep step(*lease);
    step.agree(replica, record, write.sourceHash);
    step.commit();
    ++(record.deletedAt ? outbox->summary.deleted : outbox->summary.uploaded);
    outbox->wrong = outbox->doubtful.size();
    co_return;
  } catch (const CloudFailure& failure) {
    constexpr size_t enough = 24;
    if (!isCareConflict(failure) && !failure.isRefusal()) throw;
    if (outbox->doubtful.size() - outbox->wrong >= enough) throw;
    refusal = failure;
  }
  if (isCareConflict(*refusal) || isCareRefusal(*refusal))
    co_await refused(lease, write, *refusal);
  else
    outbox->doubtful.push_back({write, *refusal});
}

// Only this record waits: the pass goes on with the others.
Job<> CloudCareSyncService::refused(Lease lease, CareWrite write, CloudFailure failure) {
  const QString id = write.replica.cloudId;
  std::optional<Found> found;
  if (isCareConflict(failure) || failure.status == 404) {
    found = co_await find(lease, id);
  }
  CareStep step(*lease);
  if (found && found->record && !write.replica.snapshot) {
    CareImport(true).take(step, *found->record);  // another copy of this folder has sent it before
  } else if (found) {
    reconcile(step, *found, "version_conflict");
  } else {
    step.dropWrite(id);
    const auto sent = parseJson(write.request.body).at("record_time").get<QString>();
    step.refuse(write.replica, write.sourceHash, Instant::parse(sent).value());
  }
  step.commit();
}
