#include "features/care_sync/services/cloud_care_api.h"

#include "core/async/background.h"
#include "core/cloud/cloud_map.h"

Job<CloudCarePage> careRecords(CloudSignIn& cloud, std::optional<QString> cursor) {
  require(!cursor || cloudID(*cursor));
  const auto reply = std::make_shared<const Json>(
      co_await cloud.get("/v1/care-records", cursor ? CloudQuery{{"cursor", *cursor}} : CloudQuery()));
  const auto page = co_await inBackground([reply] { return CloudCarePage::fromMap(*reply); });
  CloudMap(*reply).require(std::ranges::all_of(
      page.records, [&](const auto& one) { return one->accountId == cloud.session.accountId; }));
  co_return page;
}

Job<CloudCareRecord> careRecord(CloudSignIn& cloud, QString id) {
  require(cloudID(id));
  const Json reply = co_await cloud.get("/v1/care-records/" + id);
  auto record = CloudCareRecord::fromMap(reply);
  CloudMap(reply).require(record.id == id && record.accountId == cloud.session.accountId);
  co_return record;
}
