#include "core/cloud/cloud_api.h"
#include "core/cloud/cloud_map.h"

// What concerns the account itself: signing in and out, devices, deleting it, its babies.

// A write before anybody is signed in.
static CloudCall signedOut(const CloudWrite& write) {
  return {.method = write.method, .path = write.path, .body = write.body, .key = write.key};
}

Job<CloudEmailChallenge> CloudApi::requestEmailCode(CloudWrite write) {
  require(write.method == "POST" && write.path == "/v1/auth/email/code");
  auto answer = request(signedOut(write));
  const Json reply = co_await std::move(answer);
  const CloudMap from(reply);
  require(from.find("data_region") && *from.find("data_region") == Json(endpoint.region), "region_mismatch");
  const CloudEmailChallenge challenge{from.id("challenge_id"), from.instant("expires_at") + transport.ahead};
  from.require(challenge.expiresAt > Instant::now());
  from.integer("retry_after_seconds", 60, 60);
  co_return challenge;
}

Job<> CloudApi::confirmEmail(CloudWrite write) {
  require(write.method == "POST" &&
          (write.path == "/v1/auth/email/register" || write.path == "/v1/auth/email/reset-password"));
  auto answer = request(signedOut(write));
  const Json reply = co_await std::move(answer);
  const CloudMap from(reply);
  from.require(from.truth("completed"));
}

Job<CloudSession> CloudApi::emailSignIn(CloudWrite write) {
  require(write.method == "POST" && write.path == "/v1/auth/email/login");
  auto answer = request(signedOut(write));
  Json reply = co_await std::move(answer);
  reply["origin"] = endpoint.origin();
  const auto session = CloudSession::fromMap(reply);
  require(session.belongsTo(endpoint), "region_mismatch");
  require(!session.expired(), "session_expired");
  co_return session;
}

Job<> CloudApi::logout(CloudSession session) {
  auto answer = write(session, CloudWrite::make("POST", "/v1/auth/logout", Json::object()));
  co_await std::move(answer);
}

Job<std::vector<CloudDeviceSession>> CloudApi::deviceSessions(CloudSession session) {
  auto answer = request({.method = "GET", .path = "/v1/auth/sessions", .session = session});
  const Json reply = co_await std::move(answer);
  const CloudMap from(reply);
  std::vector<CloudDeviceSession> devices;
  for (const Json& device : from.list("sessions")) devices.push_back(CloudDeviceSession::fromMap(device));
  from.require(std::ranges::count_if(devices, &CloudDeviceSession::isCurrent) <= 1);
  co_return devices;
}

Job<> CloudApi::revokeDeviceSession(CloudSession session, QString id) {
  require(cloudID(id));
  auto answer =
      write(session, CloudWrite::make("POST", "/v1/auth/sessions/" + id + "/revoke", Json::object()));
  const Json reply = co_await std::move(answer);
  const CloudMap from(reply);
  from.require(from.truth("revoked"));
}

Job<qint64> CloudApi::revokeOtherDeviceSessions(CloudSession session) {
  auto answer = write(session, CloudWrite::make("POST", "/v1/auth/sessions/revoke-others", Json::object()));
  const Json reply = co_await std::move(answer);
  co_return CloudMap(reply).integer("revoked_count", 0);
}

Job<CloudDeletionStatus> CloudApi::accountDeletionStatus(CloudSession session) {
  auto answer = request(
      {.method = "GET", .path = "/v1/account/deletion", .session = session, .deletionReceiptOnly = true});
  const Json reply = co_await std::move(answer);
  co_return CloudDeletionStatus::fromMap(reply, session.accountId);
}

Job<CloudDeletionPreview> CloudApi::accountDeletionPreview(CloudSession session) {
  auto answer = request({.method = "GET", .path = "/v1/account/deletion-preview", .session = session});
  const Json reply = co_await std::move(answer);
  co_return CloudDeletionPreview::fromMap(reply, session.accountId);
}

Job<CloudDeletionStatus> CloudApi::submitAccountDeletionReceipt(CloudSession session, CloudWrite write) {
  validateDeletionWrite(write, "invalid_request");
  auto answer = request({.method = "POST",
                         .path = write.path,
                         .session = session,
                         .body = write.body,
                         .key = write.key,
                         .deletionReceiptOnly = true});
  const Json reply = co_await std::move(answer);
  co_return CloudDeletionStatus::fromMap(reply, session.accountId);
}

Job<std::vector<CloudBaby>> CloudApi::babies(CloudSession session) {
  auto answer = request({.method = "GET", .path = "/v1/babies", .session = session});
  const Json reply = co_await std::move(answer);
  std::vector<CloudBaby> babies;
  for (const Json& baby : CloudMap(reply).list("babies", 1000)) babies.push_back(CloudBaby::fromMap(baby));
  co_return babies;
}
