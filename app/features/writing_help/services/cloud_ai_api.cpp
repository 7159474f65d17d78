/*
 * Puts the questions of the writing help to the service and checks that each answer belongs to its
 * question. Failed checks throw, so that a caller stores only what has passed.
 */
#include "features/writing_help/services/cloud_ai_api.h"

#include "core/cloud/cloud_map.h"
#include "core/cloud/cloud_upload.h"

Job<std::vector<CloudAIModel>> aiModels(CloudSignIn& cloud) {
  co_return cloudAIModels(co_await cloud.get("/v1/ai/writing/models"));
}

static CloudAIJob read(const CloudSignIn& cloud, const Json& reply) {
  CloudAIJob job = CloudAIJob::fromMap(reply);
  // The expiry is brought to the clock of this machine, because the store compares it with the
  // time here.
  job.expiresAt = cloud.api->byClockHere(job.expiresAt);
  return job;
}

Job<CloudAIJob> sendAI(CloudSignIn& cloud, CloudWrite request) {
  co_return read(cloud, co_await cloud.write(request));
}

Job<CloudAIJob> aiJob(CloudSignIn& cloud, QString id) {
  // The id becomes part of the path, so its form is checked first.
  require(cloudID(id));
  const CloudAIJob job = read(cloud, co_await cloud.get("/v1/ai/writing/tasks/" + id));
  require(job.id == id, "invalid_response");
  co_return job;
}

Job<> abandonAI(CloudSignIn& cloud, QString id, QString key, QString requestHash) {
  require(cloudID(id) && cloudID(key) && isSha256(requestHash));
  const Json question = {{"key", key}, {"request_hash", requestHash}};
  const Json reply = co_await cloud.ask("/v1/ai/writing/tasks/" + id + "/settle", question);
  const CloudMap from(reply);
  from.requireKeys({"account_id", "task_id", "key", "request_hash", "state"});
  // The answer has to repeat the account and all that was asked. Anything else must not count as
  // confirmation, since the caller then marks the task as cancelled for good.
  from.require(from.text("account_id") == cloud.session.accountId && from.text("task_id") == id &&
               from.text("key") == key && from.text("request_hash") == requestHash &&
               from.text("state") == "cancelled");
}
