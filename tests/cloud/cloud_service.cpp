#include "cloud/cloud_service.h"

#include <QLoggingCategory>

#include "cloud/routes.h"

Q_LOGGING_CATEGORY(cloud, "tandri.cloud", QtWarningMsg)

static ServiceReply jsonReply(int status, const Json& body) {
  return {.status = status, .body = writeJson(body).toUtf8()};
}

NextRequest& NextRequest::answer(ServiceReply reply) {
  instead = true;
  steps.push_back([reply](ServiceReply& ours) { ours = reply; });
  return *this;
}
NextRequest& NextRequest::refuse(int status, const char* code) {
  return answer(jsonReply(status, {{"error", code}}));
}
NextRequest& NextRequest::change(std::function<void(Json&)> edit) {
  steps.push_back([edit](ServiceReply& reply) {
    Json body = parseJson(reply.body);
    edit(body);
    reply.body = writeJson(body).toUtf8();
  });
  return *this;
}
NextRequest& NextRequest::delay(std::chrono::milliseconds time) {
  steps.push_back([time](ServiceReply& reply) { reply.delay = time; });
  return *this;
}
NextRequest& NextRequest::loseReply() {
  steps.push_back([](ServiceReply& reply) { reply.lost = true; });
  return *this;
}
NextRequest& NextRequest::loseRequest() {
  instead = true;
  return loseReply();
}
NextRequest& NextRequest::cut(qsizetype bytes) {
  steps.push_back([bytes](ServiceReply& reply) { reply.cut = bytes; });
  return *this;
}
NextRequest& NextRequest::drip() {
  steps.push_back([](ServiceReply& reply) { reply.dripping = true; });
  return *this;
}

CloudService::CloudService() { loadGuides(state); }

NextRequest& CloudService::next(const QByteArray& start) {
  script.emplace_back().start = start;
  return script.back();
}

ServiceReply CloudService::handle(const ServiceRequest& request) {
  requests.push_back(request);
  const QByteArray line = request.method + ' ' + request.path.toUtf8();
  NextRequest next;
  const auto planned =
      std::ranges::find_if(script, [&](const auto& one) { return line.startsWith(one.start); });
  if (planned != script.end()) {
    next = *planned;
    script.erase(planned);
  }
  ServiceReply reply = next.instead ? ServiceReply() : answer(request);
  for (const auto& step : next.steps) step(reply);
  qCDebug(cloud, "%s %s: %d", line.constData(), qUtf8Printable(request.query.toString()), reply.status);
  return reply;
}

CloudSession CloudService::signIn(const QString& email, const QString& deviceName) {
  const QString id = accountOf(state, email).id;
  const QByteArray token = openSession(state, {.accountId = id,
                                               .deviceId = newCloudID(),
                                               .deviceName = deviceName,
                                               .platform = "unknown",
                                               .appVersion = "1.0.0+13"});
  return {.accountId = id,
          .accessToken = token,
          .dataRegion = region,
          .origin = origin,
          .expiresAt = state.sessions[token].expiresAt.toUtc()};
}

// The ids in the path when it is the one of this route.
static std::optional<std::vector<QString>> idsFor(const ServiceRoute& route, const ServiceRequest& request) {
  const auto pattern = QString(route.line).split('/');
  const auto words = (request.method + ' ' + request.path).split('/');
  std::vector<QString> ids;
  if (pattern.size() != words.size()) return {};
  for (qsizetype i = 0; i < words.size(); i++) {
    if (pattern[i] == "*" && cloudID(words[i]))
      ids.push_back(words[i]);
    else if (pattern[i] != words[i])
      return {};
  }
  return ids;
}

// The session that the request is allowed to use; none when nobody needs one.
static ServiceSession* admit(ServiceState& state, const ServiceRequest& request, For whom) {
  const auto header = request.headers.find("authorization");
  if (whom == For::nobody) {
    if (header != request.headers.end()) throw Refusal{400, "unexpected_session"};
    return nullptr;
  }
  if (header == request.headers.end()) throw Refusal{401, "authentication_required"};
  const auto found = header->second.startsWith("Bearer ") ? state.sessions.find(header->second.mid(7))
                                                          : state.sessions.end();
  if (found == state.sessions.end()) throw Refusal{401, "session_expired"};
  ServiceSession& session = found->second;
  if (whom != For::leaver) {
    if (session.expiresAt <= Instant::now()) throw Refusal{401, "session_expired"};
    if (state.accounts.at(session.accountId).deletion) throw Refusal{401, "account_deletion_pending"};
  }
  session.lastSeenAt = Instant::now();
  return &session;
}

static Json bodyOf(const ServiceRequest& request) {
  if (request.method == "GET") return {};
  try {
    Json body = parseJson(request.body);
    if (body.is_object()) return body;
  } catch (const JsonError&) {
  }
  throw Refusal{400, "invalid_request"};
}

ServiceReply CloudService::answer(const ServiceRequest& request) {
  static const std::vector<ServiceRoute> routes = [] {
    std::vector<ServiceRoute> all;
    for (const auto& family : {accountRoutes(), knowledgeRoutes()})
      all.insert(all.end(), family.begin(), family.end());
    return all;
  }();
  try {
    for (const ServiceRoute& route : routes) {
      auto ids = idsFor(route, request);
      if (!ids) continue;
      const ServiceCall call{.request = request,
                             .ids = std::move(*ids),
                             .session = admit(state, request, route.whom),
                             .body = bodyOf(request)};
      if (request.method != "GET" && route.onceOnly) return answerOnce(request, route, call);
      return jsonReply(200, route.answer(state, call));
    }
    throw Refusal{404, "not_found"};
  } catch (const Refusal& refusal) {
    return jsonReply(refusal.status, {{"error", refusal.code}});
  } catch (const CloudFailure& failure) {
    return jsonReply(400, {{"error", failure.code}});
  }
}

ServiceReply CloudService::answerOnce(const ServiceRequest& request, const ServiceRoute& route,
                                      const ServiceCall& call) {
  const QString what = request.method + ' ' + request.path;
  const auto header = request.headers.find("idempotency-key");
  const QString key = header == request.headers.end() ? QString() : header->second;
  if (!cloudID(key)) {
    complain(what + " without a key");
    throw Refusal{400, "invalid_request"};
  }
  const CloudWrite write{request.method, request.path, request.body, key};
  const QString accountId = call.session ? call.accountId() : QString();
  const auto known = state.answers.find(key);
  if (known == state.answers.end()) {
    const Json reply = route.answer(state, call);
    state.answers[key] = {accountId, write.digest(), 200, reply};
    return jsonReply(200, reply);
  }
  if (known->second.digest != write.digest() || known->second.accountId != accountId) {
    complain(what + " under the key of another request");
    throw Refusal{409, "idempotency_key_reused"};
  }
  return jsonReply(known->second.status, known->second.reply);
}
