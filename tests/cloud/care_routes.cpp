/*
 * Plays the part of the cloud service that keeps care records, with reading, paging and saving. A
 * save creates a record, changes it or marks it deleted, and each one raises the version. Deleted
 * records stay in the list so that other devices learn of them, while forgotten ones are skipped
 * there and answer 410 when read.
 */
#include "cloud/routes.h"
#include "core/cloud/cloud_map.h"

// The records of one account, settings and deleted ones too.

static const CloudCareRecord* findRecord(const ServiceState& state, const ServiceCall& call) {
  const auto found = state.careRecords.find(call.id());
  if (found == state.careRecords.end()) return nullptr;
  if (found->second.accountId != call.accountId()) throw Refusal{404, "not_found"};
  return &found->second;
}

static Json readRecord(ServiceState& state, const ServiceCall& call) {
  const CloudCareRecord* const record = findRecord(state, call);
  if (!record) throw Refusal{404, "not_found"};
  if (state.forgottenCareRecords.contains(record->id)) throw Refusal{410, "care_record_deleted"};
  return proven(record->toMap(), CloudCareRecord::fromMap);
}

static Json listRecords(ServiceState& state, const ServiceCall& call) {
  constexpr size_t mostRecords = 1000, mostBytes = 3'000'000;
  Json records = Json::array();
  QString last = call.request.query.queryItemValue("cursor");
  if (!last.isEmpty() && !cloudID(last)) throw Refusal{400, "invalid_care_cursor"};
  size_t bytes = 0;
  // The records are ordered by id, and the page starts just after the cursor. An empty cursor
  // sorts before every id and so starts at the beginning.
  for (auto next = state.careRecords.upper_bound(last); next != state.careRecords.end(); ++next) {
    const auto& [id, record] = *next;
    if (record.accountId != call.accountId() || state.forgottenCareRecords.contains(id)) continue;
    const Json map = record.toMap();
    bytes += map.dump().size() + 1;
    // The limits are checked before the record is added, so one that doesn't fit opens the next
    // page. With exactly 1000 records the loop runs out and no cursor is given; a record more
    // makes the last one taken the cursor.
    if (records.size() == mostRecords || bytes > mostBytes)
      return proven({{"records", records}, {"next_cursor", last}}, CloudCarePage::fromMap);
    records.push_back(map);
    last = id;
  }
  return proven({{"records", records}, {"next_cursor", Json()}}, CloudCarePage::fromMap);
}

static Json saveRecord(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_care_record");
  from.requireKeys({"baby_id", "kind", "record_time", "payload", "base_version", "deleted"});
  const CloudCareRecord* const before = findRecord(state, call);
  if (before && before->deletedAt) throw Refusal{409, "care_record_deleted"};
  // A new record must be based on version 0 and becomes version 1; a change based on 4 becomes 5.
  if (from.integer("base_version", 0) != (before ? before->version : 0))
    throw Refusal{409, "version_conflict"};

  const Instant now = Instant::now().toUtc();
  CloudCareRecord record{.id = call.id(),
                         .accountId = call.accountId(),
                         .babyId = from.id("baby_id"),
                         .kind = from.text("kind"),
                         .recordTime = from.instant("record_time"),
                         .createdAt = before ? before->createdAt : now,
                         .updatedAt = now,
                         .payload = from.object("payload"),
                         .version = from.integer("base_version") + 1};
  // Called for its refusals alone: only the owner of the baby may save records about it.
  ownBaby(state, record.babyId, record.accountId);
  // A record can't move to another baby or become another kind.
  from.require(!before || (before->babyId == record.babyId && before->kind == record.kind));
  if (from.truth("deleted")) {  // it stays what it was, as a deleted one
    // Only an existing record can be deleted, and the request must bring an empty payload. The
    // record time it sends is replaced by the stored one.
    from.require(before && record.payload.empty());
    record.payload = before->payload;
    record.recordTime = before->recordTime;
    record.deletedAt = now;
  }
  // This comes after the deleted case has put the stored content back, as the empty payload sent
  // there isn't what gets saved.
  if (!validCareContent(record.kind, record.recordTime, record.payload))
    throw Refusal{400, "invalid_care_payload"};
  // The earlier record is overwritten in place, so what is needed from it has to be read before
  // this.
  state.careRecords[record.id] = record;
  return proven(record.toMap(), CloudCareRecord::fromMap);
}

std::vector<ServiceRoute> careRoutes() {
  return {
      {"GET /v1/care-records", listRecords},
      {"GET /v1/care-records/*", readRecord},
      {"PUT /v1/care-records/*", saveRecord},
  };
}
