#include "core/async/background.h"
#include "core/cloud/cloud_api.h"
#include "core/cloud/cloud_map.h"
#include "features/care_sync/models/cloud_care_record.h"

// Babies and care records.

Job<std::vector<CloudBaby>> CloudApi::babies(CloudSession session) {
  auto answer = request({.method = "GET", .path = "/v1/babies", .session = session});
  const Json reply = co_await std::move(answer);
  std::vector<CloudBaby> babies;
  for (const Json& baby : CloudMap(reply).list("babies")) babies.push_back(CloudBaby::fromMap(baby));
  co_return babies;
}

Job<CloudCarePage> CloudApi::careRecords(CloudSession session, std::optional<QString> cursor) {
  if (cursor && !cloudID(*cursor)) throw CloudFailure("invalid_request");
  const CloudQuery query = cursor ? CloudQuery{{"cursor", *cursor}} : CloudQuery();
  auto answer = request({.method = "GET", .path = "/v1/care-records", .session = session, .query = query});
  const auto reply = std::make_shared<const Json>(co_await std::move(answer));
  const auto page = co_await inBackground([reply] { return CloudCarePage::fromMap(*reply); });
  CloudMap(*reply).require(std::ranges::all_of(
      page.records, [&](const auto& one) { return one->accountId == session.accountId; }));
  co_return page;
}

Job<CloudCareRecord> CloudApi::careRecord(CloudSession session, QString id) {
  if (!cloudID(id)) throw CloudFailure("invalid_request");
  auto answer = request({.method = "GET", .path = "/v1/care-records/" + id, .session = session});
  const Json reply = co_await std::move(answer);
  auto record = CloudCareRecord::fromMap(reply);
  CloudMap(reply).require(record.id == id && record.accountId == session.accountId);
  co_return record;
}
