/*
 * Sends requests for one account through the shared api, each with this session and a guard from
 * whenAnswered(). The single calls only differ in what they put into the request; writeOneOfMany()
 * adds repeats on top of write(), and restoreGeneration() reads its number through get().
 */
#include "core/cloud/cloud_sign_in.h"

#include "core/async/wait.h"
#include "core/cloud/cloud_map.h"

using namespace std::chrono_literals;

// The parameters are moved from, so the scope is built from the members. This needs `api` and
// `session` to stay declared before `scope`.
CloudSignIn::CloudSignIn(std::shared_ptr<CloudApi> api, CloudSession session, std::function<bool()> isCurrent)
    : api(std::move(api)),
      session(std::move(session)),
      scope(this->api->endpoint, this->session),
      isCurrent(std::move(isCurrent)) {}

void CloudSignIn::guard() const {
  require(isCurrent(), "session_changed");
  require(!session.expired(), "session_expired");
}

std::function<void()> CloudSignIn::whenAnswered() const {
  // The callback may outlive this object, hence the QPointer instead of a bare `this`.
  return [self = QPointer(this)] {
    if (self) self->guard();
  };
}

Job<Json> CloudSignIn::get(const QString& path, const CloudQuery& query) {
  return api->request(
      {.method = "GET", .path = path, .session = session, .query = query, .guard = whenAnswered()});
}

Job<Json> CloudSignIn::ask(const QString& path, const Json& question) {
  return api->request({.method = "POST",
                       .path = path,
                       .session = session,
                       .body = writeJson(question).toUtf8(),
                       .guard = whenAnswered()});
}

Job<Json> CloudSignIn::write(const CloudWrite& write) { return api->write(session, write, whenAnswered()); }

Job<Json> CloudSignIn::writeOneOfMany(CloudWrite write, std::function<void()> requireWanted) {
  // Waits 1, 2 and 4 seconds between tries; when the fourth fails, the pause stands at 8 and the
  // failure goes to the caller. Each try sends the same write with the same key.
  for (auto pause = 1s;; pause *= 2) {
    try {
      co_return co_await this->write(write);
    } catch (const CloudFailure& failure) {
      // A proxy before the service mostly says it with a 503 and a page of its own.
      const bool tooFast = failure.status == 429 || (failure.status == 503 && failure.isOffline());
      if (!tooFast || pause > 4s) throw;
    }
    // A coroutine cannot co_await inside a catch block, so the wait stands after it. Session and
    // wish may both have changed meanwhile and are checked again before the next try.
    co_await waitFor(*this, pause, {});
    guard();
    requireWanted();
  }
}

Job<Json> CloudSignIn::send(CloudCall call) {
  // Replaces whatever session or guard the caller has put into the call.
  call.session = session;
  call.guard = whenAnswered();
  return api->request(std::move(call));
}

Job<qint64> CloudSignIn::restoreGeneration() {
  const Json reply = co_await get("/v1/sync/status");
  const CloudMap from(reply);
  from.require(from.text("account_id") == session.accountId &&
               from.text("data_region") == session.dataRegion && from.integer("change_watermark") >= 0);
  co_return from.integer("restore_generation", 1);
}
