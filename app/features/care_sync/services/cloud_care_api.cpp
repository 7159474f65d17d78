/*
 * Fetches care records, a page at a time or one by its id, and turns away an answer that holds a
 * record of another account.
 */
#include "features/care_sync/services/cloud_care_api.h"

#include <QCryptographicHash>

#include "core/async/background.h"
#include "core/cloud/cloud_map.h"

Job<CloudCarePage> careRecords(CloudSignIn& cloud, std::optional<QString> cursor, QByteArray known) {
  require(!cursor || cloudID(*cursor));
  const auto sum = std::make_shared<QByteArray>();
  // Besides comparing, this leaves the sum behind in `sum`, which is read once the request is
  // done.
  const auto isKnown = [sum, known](const QByteArray& bytes) {
    *sum = QCryptographicHash::hash(bytes, QCryptographicHash::Sha1);  // four times as fast as a safe one
    return *sum == known;
  };
  const auto reply = std::make_shared<const Json>(
      co_await cloud.send({.method = "GET",
                           .path = "/v1/care-records",
                           .query = cursor ? CloudQuery{{"cursor", *cursor}} : CloudQuery(),
                           .isKnown = isKnown}));
  // With an empty `known` the page is read in any case; otherwise equal sums end it here, before
  // any record is parsed.
  if (!known.isEmpty() && *sum == known) co_return CloudCarePage{.sum = known};
  // The lambda shares `reply`, so the Json lives on while it is read in the background.
  auto page = co_await inBackground([reply] { return CloudCarePage::fromMap(*reply); });
  page.sum = *sum;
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
