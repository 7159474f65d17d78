/*
 * Fetches the babies with the given session and turns each element of the reply's "babies" into a
 * CloudBaby, in the order they came.
 */
#include "features/account_sync/models/cloud_map.h"
#include "features/account_sync/services/cloud_api.h"

// Babies and care records.

Job<std::vector<CloudBaby>> CloudApi::babies(CloudSession session) {
  auto answer = request({.method = "GET", .path = "/v1/babies", .session = session});
  const Json reply = co_await std::move(answer);
  std::vector<CloudBaby> babies;
  for (const Json& baby : CloudMap(reply).list("babies")) babies.push_back(CloudBaby::fromMap(baby));
  co_return babies;
}
