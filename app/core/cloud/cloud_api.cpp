/*
 * Takes a call to the service and back: check() refuses what must not be sent, dressed() makes the
 * request, the transport sends it, and refusal() turns a status outside 200 to 299 into a failure.
 * write() and verify() go through request() too, so a rejected session is signalled before its
 * caller sees the failure. The session comes with each call, and nothing of it is kept between
 * calls.
 */
#include "core/cloud/cloud_api.h"

#include <QRegularExpression>

#include "core/cloud/cloud_map.h"

// The transport is held by reference and must outlive this object.
CloudApi::CloudApi(CloudEndpoint endpoint, CloudTransport& transport, Options options)
    : endpoint(std::move(endpoint)), options(options), transport(transport) {}

// Only these two remain open to a session whose account is being deleted.
static bool asksAboutDeletion(const CloudCall& call) {
  return (call.method == "GET" && call.path == "/v1/account/deletion") ||
         (call.method == "POST" && call.path == "/v1/account/delete");
}

// Runs before anything is sent, so a token never goes to an endpoint it does not belong to. The
// region comes before the expiry: a session that fails both gives region_mismatch.
static void check(const CloudCall& call, const CloudEndpoint& endpoint) {
  if (call.deletionReceiptOnly && !asksAboutDeletion(call)) throw CloudFailure("invalid_request");
  if (!call.session) return;
  if (!call.session->belongsTo(endpoint)) throw CloudFailure("region_mismatch");
  if (call.session->expired() && !call.deletionReceiptOnly) throw CloudFailure("session_expired");
}

static CloudRequest dressed(const CloudCall& call, const CloudEndpoint& endpoint) {
  CloudRequest request{.method = call.method.toUtf8(),
                       .address = endpoint.uri(call.path, call.query),
                       .headers = {{"Accept", "application/json"}, {"Content-Type", "application/json"}},
                       .body = call.body.value_or(QByteArray()),
                       .until = call.until,
                       .file = call.file,
                       .limit = call.limit,
                       .isKnown = call.isKnown};
  if (call.session) request.headers["Authorization"] = "Bearer " + call.session->accessToken.toUtf8();
  if (call.key) request.headers["Idempotency-Key"] = call.key->toUtf8();
  if (call.file) request.headers["Accept"] = call.file->type;
  // Last, so that a header of the call replaces one of ours with the same name.
  for (const auto& [name, value] : call.headers) request.headers[name] = value;
  return request;
}

// A code is taken over only in the form of our own: "email_code_invalid" stays, while "Error 500"
// becomes "server_error". The status is kept either way.
static CloudFailure refusal(const CloudResponse& response) {
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[a-z_]{1,64}"));
  const auto error = response.body.find("error");
  const bool told =
      error != response.body.end() && error->is_string() && form.match(error->get<QString>()).hasMatch();
  return CloudFailure(told ? error->get<QString>() : "server_error", response.status);
}

Job<Json> CloudApi::request(CloudCall call) {
  try {
    check(call, endpoint);
    CloudResponse response = co_await transport.send(dressed(call, endpoint));
    if (response.status < 200 || response.status > 299) throw refusal(response);
    // An answer that came too late for its asker is dropped here. If the guard throws a
    // CloudFailure, the handler below may run it again, so it should only test and change nothing.
    if (call.guard) call.guard();
    co_return std::move(response.body);
  } catch (const CloudFailure& failure) {
    // When the session is not rejected, the guard goes first: its failure then takes the place of,
    // say, a timeout that no longer matters to the asker.
    if (call.session && !call.deletionReceiptOnly && failure.rejectsSession())
      emit sessionRejected(*call.session, failure);
    else if (call.guard)
      call.guard();
    throw;
  }
}

Job<Json> CloudApi::write(CloudSession session, CloudWrite write, std::function<void()> guard) {
  // Every write from here carries a key, sent as Idempotency-Key. The failure reaches the caller
  // at its co_await, not at the call.
  if ((write.method != "POST" && write.method != "PUT") || !cloudID(write.key))
    throw CloudFailure("invalid_request");
  co_return co_await request({.method = write.method,
                              .path = write.path,
                              .session = session,
                              .body = write.body.toUtf8(),
                              .key = write.key,
                              .guard = std::move(guard)});
}

Job<> CloudApi::verify(CloudSession session) {
  const Json me = co_await request({.method = "GET", .path = "/v1/me", .session = session});
  // request() is content with any good status, so the names are compared here. A missing field
  // reads as null and counts as a mismatch.
  const char* const wrong = me.value("data_region", Json()) != Json(session.dataRegion) ? "region_mismatch"
                            : me.value("account_id", Json()) != Json(session.accountId) ? "identity_mismatch"
                                                                                        : nullptr;
  if (!wrong) co_return;
  emit sessionRejected(session, CloudFailure(wrong));
  throw CloudFailure(wrong);
}
