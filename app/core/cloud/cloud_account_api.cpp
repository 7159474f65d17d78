/*
 * Speaks with the service about the account, its devices, its deletion and its babies. Each job
 * sends through request() or write(), which check the session, and then reads the reply strictly,
 * so that a reply that does not fit ends as a failure and not as half a result. Calls from before
 * the sign-in carry no session, and two about the deletion are marked so that even an expired
 * session may make them. Times that are kept for comparing are first moved to the clock here.
 */
#include "core/cloud/cloud_api.h"
#include "core/cloud/cloud_map.h"

// What concerns the account itself: signing in and out, devices, deleting it, its babies.

// A write before anybody is signed in.
static CloudCall signedOut(const CloudWrite& write) {
  // Without a session the call skips the tests for region and expiry, gets no Authorization header
  // and cannot set off sessionRejected.
  return {.method = write.method, .path = write.path, .body = write.body.toUtf8(), .key = write.key};
}

Job<CloudEmailChallenge> CloudApi::requestEmailCode(CloudWrite write) {
  require(write.method == "POST" && write.path == "/v1/auth/email/code");
  const Json reply = co_await request(signedOut(write));
  const CloudMap from(reply);
  // A reply without data_region counts as a mismatch too.
  require(from.find("data_region") && *from.find("data_region") == Json(endpoint.region), "region_mismatch");
  // If the clock here is an hour ahead, an expiry at 10:10 by the service is kept as 11:10, so
  // that the comparison with now() below holds.
  const CloudEmailChallenge challenge{from.id("challenge_id"), byClockHere(from.instant("expires_at"))};
  from.require(challenge.expiresAt > Instant::now());
  // Read for the check alone; the value is not handed on.
  from.integer("retry_after_seconds", 60, 60);
  co_return challenge;
}

// Registering and resetting the password end alike and give no session: signing in is a call of
// its own.
Job<> CloudApi::confirmEmail(CloudWrite write) {
  require(write.method == "POST" &&
          (write.path == "/v1/auth/email/register" || write.path == "/v1/auth/email/reset-password"));
  const Json reply = co_await request(signedOut(write));
  const CloudMap from(reply);
  from.require(from.truth("completed"));
}

Job<CloudSession> CloudApi::emailSignIn(CloudWrite write) {
  require(write.method == "POST" && write.path == "/v1/auth/email/login");
  Json reply = co_await request(signedOut(write));
  // Put in before the session is read, over whatever the reply held, so that the session records
  // the address it came from.
  reply["origin"] = endpoint.origin();
  const auto session = CloudSession::fromMap(reply);
  // The same two tests meet the session at each later request; here they stop an unusable one
  // before anybody gets it.
  require(session.belongsTo(endpoint), "region_mismatch");
  require(!session.expired(), "session_expired");
  co_return session;
}

Job<> CloudApi::logout(CloudSession session) {
  co_await write(session, CloudWrite::make("POST", "/v1/auth/logout", Json::object()));
}

Job<std::vector<CloudDeviceSession>> CloudApi::deviceSessions(CloudSession session) {
  const Json reply = co_await request({.method = "GET", .path = "/v1/auth/sessions", .session = session});
  const CloudMap from(reply);
  std::vector<CloudDeviceSession> devices;
  for (const Json& device : from.list("sessions")) devices.push_back(CloudDeviceSession::fromMap(device));
  // None may be marked as the current one, but two would contradict each other.
  from.require(std::ranges::count_if(devices, &CloudDeviceSession::isCurrent) <= 1);
  co_return devices;
}

Job<> CloudApi::revokeDeviceSession(CloudSession session, QString id) {
  // The id becomes part of the path, and uri() stops ".." and "?" but not a slash.
  require(cloudID(id));
  const Json reply = co_await write(
      session, CloudWrite::make("POST", "/v1/auth/sessions/" + id + "/revoke", Json::object()));
  const CloudMap from(reply);
  from.require(from.truth("revoked"));
}

Job<qint64> CloudApi::revokeOtherDeviceSessions(CloudSession session) {
  const Json reply =
      co_await write(session, CloudWrite::make("POST", "/v1/auth/sessions/revoke-others", Json::object()));
  co_return CloudMap(reply).integer("revoked_count", 0);
}

Job<CloudDeletionStatus> CloudApi::accountDeletionStatus(CloudSession session) {
  // With deletionReceiptOnly an expired session may still ask, and a 401 does not set off
  // sessionRejected.
  const Json reply = co_await request(
      {.method = "GET", .path = "/v1/account/deletion", .session = session, .deletionReceiptOnly = true});
  co_return CloudDeletionStatus::fromMap(reply, session.accountId);
}

Job<CloudDeletionPreview> CloudApi::accountDeletionPreview(CloudSession session) {
  const Json reply =
      co_await request({.method = "GET", .path = "/v1/account/deletion-preview", .session = session});
  auto preview = CloudDeletionPreview::fromMap(reply, session.accountId);
  // fromMap leaves the service's time as it is; the shift belongs here, and must happen once.
  preview.expiresAt = byClockHere(preview.expiresAt);
  co_return preview;
}

Job<CloudDeletionStatus> CloudApi::submitAccountDeletionReceipt(CloudSession session, CloudWrite write) {
  validateDeletionWrite(write, "invalid_request");
  // Goes past write(), which cannot set deletionReceiptOnly; the key has been checked by
  // validateDeletionWrite.
  const Json reply = co_await request({.method = "POST",
                                       .path = write.path,
                                       .session = session,
                                       .body = write.body.toUtf8(),
                                       .key = write.key,
                                       .deletionReceiptOnly = true});
  co_return CloudDeletionStatus::fromMap(reply, session.accountId);
}

Job<std::vector<CloudBaby>> CloudApi::babies(CloudSession session) {
  const Json reply = co_await request({.method = "GET", .path = "/v1/babies", .session = session});
  std::vector<CloudBaby> babies;
  for (const Json& baby : CloudMap(reply).list("babies", 1000)) babies.push_back(CloudBaby::fromMap(baby));
  co_return babies;
}
