/*
 * Answers requests from a state kept in memory. handle() records a request, chooses one plan for
 * it, runs answer() unless the plan replaces it, and then lets the plan's steps alter the reply.
 * answer() finds the route, checks session and body, and turns what a route throws into a JSON
 * error; writes that may happen only once pass through answerOnce(). The remaining methods change
 * the same state directly, as another device or a restored backup would.
 */
#include "cloud/cloud_service.h"

#include <QLoggingCategory>

#include "cloud/routes.h"

Q_LOGGING_CATEGORY(cloud, "tandri.cloud", QtWarningMsg)

static ServiceReply jsonReply(int status, const Json& body) {
  return {.status = status, .body = writeJson(body).toUtf8()};
}

// Replaces the whole reply, so order matters: answer(r).delay(5s) waits five seconds, while
// delay(5s).answer(r) has only the delay that r brings. The service doesn't run the request, so
// its state stays as it was, unless twice() is asked for as well.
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
    // Parses the body as earlier steps left it; status and headers stay as they are.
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
  // With this set, handle() starts from an empty reply instead of running the request, which is
  // the difference from loseReply().
  instead = true;
  return loseReply();
}
NextRequest& NextRequest::twice() {
  comesAgain = true;
  return *this;
}
NextRequest& NextRequest::during(std::function<void()> event) {
  // The event runs after the service has done its work, so it already sees the changed state.
  steps.push_back([event](ServiceReply&) { event(); });
  return *this;
}
NextRequest& NextRequest::cut(qsizetype bytes) {
  steps.push_back([bytes](ServiceReply& reply) { reply.cut = bytes; });
  return *this;
}
NextRequest& NextRequest::drip(qsizetype bytes) {
  steps.push_back([bytes](ServiceReply& reply) { reply.drip = bytes; });
  return *this;
}

CloudService::CloudService() { loadGuides(state); }

NextRequest& CloudService::next(const QByteArray& start) {
  // A list keeps its elements in place, so the returned reference stays good while more plans are
  // added. It ends when handle() takes the plan out.
  script.emplace_back().start = start;
  return script.back();
}

void CloudService::complain(const QString& fault) {
  faults.push_back(fault);
  qCInfo(cloud, "COMPLAINT: %s", qUtf8Printable(fault));
}

ServiceReply CloudService::handle(const ServiceRequest& request) {
  requests.push_back(request);
  const QByteArray line = request.method + ' ' + request.path.toUtf8();
  NextRequest next;
  // The oldest matching plan wins, so two plans with the same start serve two requests in turn. A
  // scripted plan also comes before a storm and before loseFirstReplies().
  const auto planned =
      std::ranges::find_if(script, [&](const auto& one) { return line.startsWith(one.start); });
  if (planned != script.end()) {
    // Copied first, because erasing destroys the element.
    next = *planned;
    script.erase(planned);
  } else if (weather) {
    next = inStorm(request);
  } else if (unheard && unheard->insert(line).second) {
    // The insert succeeds only the first time for a method and path. Query and body don't count,
    // so two different requests to one path are taken for the same.
    next.loseReply();
  }
  ServiceReply reply = next.instead ? ServiceReply() : answer(request);
  // The second run comes after the first and its reply is dropped. A route that is answered once
  // only finds its stored reply here; others do their work again.
  if (next.comesAgain) answer(request);
  for (const auto& step : next.steps) step(reply);
  qCDebug(cloud, "%s %s: %d", line.constData(), qUtf8Printable(request.query.toString()), reply.status);
  return reply;
}

void CloudService::storm(unsigned seed) {
  qInfo("storm(%u)", seed);  // a failed test shows it
  weather.emplace(seed);
}
void CloudService::calm() {
  weather.reset();
  astray.clear();
}

// What happens to the next request in a storm. One that was lost may still come, long after it was given up.
NextRequest CloudService::inStorm(const ServiceRequest& request) {
  // Every call draws a number, so the same seed gives the same storm only if the requests come in
  // the same order.
  const auto chance = [&](unsigned percent) { return (*weather)() % 100 < percent; };
  // The oldest stray request is carried out before the new one, and nobody gets its reply. An old
  // write can therefore land after newer ones.
  if (!astray.empty() && chance(30)) {
    answer(astray.front());
    astray.pop_front();
  }
  NextRequest next;
  // Each chance is tried only when those before it failed. So 10% of requests are lost, 9% lose
  // their reply, 8.1% come twice, 7.3% are delayed by 0 to 24 seconds, 3.3% are refused, and about
  // 62% pass untouched.
  if (chance(10)) {
    next.loseRequest();
    if (chance(50)) astray.push_back(request);
  } else if (chance(10)) {
    next.loseReply();
  } else if (chance(10)) {
    next.twice();
  } else if (chance(10)) {
    next.delay(std::chrono::seconds((*weather)() % 25));
  } else if (chance(5)) {
    next.refuse(503, "server_error");
  }
  return next;
}

void CloudService::restore(ServiceState backup) {
  // The state being lost is kept at hand, because accounts, sessions, codes, deletion tokens and
  // erasures outlive the restore.
  const ServiceState lost = std::exchange(state, std::move(backup));
  astray.clear();
  state.accounts = lost.accounts;
  state.sessions = lost.sessions;
  state.emailCodes = lost.emailCodes;
  state.deletionTokens = lost.deletionTokens;
  state.erasures = lost.erasures;
  state.restoreGeneration = lost.restoreGeneration + 1;
  state.snapshots.clear();

  // The changes get numbers above all that were ever given: no earlier cursor is good any more.
  const auto before = std::exchange(state.feeds, {});
  // If a lost feed had come to number 7, the new one starts with both ends at 8.
  for (const auto& [account, feed] : lost.feeds)
    state.feeds[account].first = state.feeds[account].last = feed.last + 1;
  for (const auto& [account, feed] : before)
    for (const auto& [number, entry] : feed.entries) announce(state, entry, {account});
  // The backup may still hold entries that were erased after it was made. They are taken out
  // again, and their authors are told.
  for (const auto& [entry, erasure] : state.erasures) {
    state.entries.erase(entry);
    announce(state, entry, {erasure.authorId});
  }
}

CloudJournal CloudService::writeEntry(const QString& email, const QString& body) {
  const QString author = accountOf(state, email).id;
  // Takes the first baby that the author owns, and makes one when there is none, so that the entry
  // has a baby to belong to.
  const auto own =
      std::ranges::find(state.babies, author, [](const auto& one) { return one.second.ownerId; });
  const QString baby = own == state.babies.end() ? newCloudID() : own->first;
  if (own == state.babies.end())
    state.babies[baby] = {.id = baby, .ownerId = author, .name = "Mimi", .gender = "unknown", .version = 1};
  const Instant now = Instant::now();
  return keep(state, {.id = newCloudID(),
                      .authorId = author,
                      .babyId = baby,
                      .kind = "baby",
                      .body = body,
                      .eventDate = now.toUtc().toString().left(10),
                      .timezoneName = "UTC",
                      .createdAt = now});
}
CloudJournal CloudService::changeEntry(const QString& id, const Json& changes) {
  return keep(state, state.entries.at(id).now().edit(changes));
}

CloudSession CloudService::signIn(const QString& email, const QString& deviceName) {
  const QString id = accountOf(state, email).id;
  const QByteArray token = openSession(state, {.accountId = id,
                                               .deviceId = newCloudID(),
                                               .deviceName = deviceName,
                                               .platform = "unknown",
                                               .appVersion = "1.0.0+13"});
  // The expiry is read back from the stored session, so that both sides hold the same time.
  return {.accountId = id,
          .accessToken = token,
          .dataRegion = region,
          .origin = origin,
          .expiresAt = state.sessions[token].expiresAt.toUtc()};
}

QByteArray headerOf(const ServiceRequest& request, const QByteArray& name) {
  // A missing header and an empty one look the same to the caller.
  const auto found = request.headers.find(name);
  return found == request.headers.end() ? QByteArray() : found->second;
}

ServiceReply fileReply(const ServiceRequest& request, const QByteArray& bytes, const QByteArray& type) {
  ServiceReply reply{.headers = {{"Content-Type", type}, {"Cache-Control", "no-store"}}, .body = bytes};
  const QByteArray range = headerOf(request, "range");
  if (range.isEmpty()) return reply;
  // Both ends count: bytes=0-99 of a file of 1000 bytes gives 100 bytes with status 206. An end at
  // or past the size is refused, not shortened.
  const auto ends = range.mid(qstrlen("bytes=")).split('-');
  const qint64 first = ends.value(0).toLongLong(), last = ends.value(1).toLongLong();
  if (ends.size() != 2 || first > last || last >= bytes.size()) throw Refusal{416, "invalid_range"};
  reply.status = 206;
  reply.headers["Content-Range"] =
      "bytes " + range.mid(qstrlen("bytes=")) + '/' + QByteArray::number(bytes.size());
  reply.body = bytes.mid(first, last - first + 1);
  return reply;
}

// The ids in a path when it is the one of this pattern.
static std::optional<std::vector<QString>> idsIn(const QStringList& words, const QStringList& pattern) {
  // No match gives an empty optional; a pattern without placeholders that matches gives an empty
  // list. A "*" takes only a well-formed cloud id, a "#" takes any word, and both are collected in
  // the order of the path.
  std::vector<QString> ids;
  if (pattern.size() != words.size()) return {};
  for (qsizetype i = 0; i < words.size(); i++) {
    if ((pattern[i] == "*" && cloudID(words[i])) || pattern[i] == "#")
      ids.push_back(words[i]);
    else if (pattern[i] != words[i])
      return {};
  }
  return ids;
}

// The session that the request is allowed to use; none when nobody needs one.
static ServiceSession* admit(ServiceState& state, const ServiceRequest& request, For whom) {
  const auto header = request.headers.find("authorization");
  // A route for nobody refuses a session that is sent along, so the program must know where to
  // leave it out.
  if (whom == For::nobody) {
    if (header != request.headers.end()) throw Refusal{400, "unexpected_session"};
    return nullptr;
  }
  // A guest may pass here, but a session that is sent must still be a good one.
  if (whom == For::anyone && header == request.headers.end()) return nullptr;
  if (header == request.headers.end()) throw Refusal{401, "authentication_required"};
  const auto found = header->second.startsWith("Bearer ") ? state.sessions.find(header->second.mid(7))
                                                          : state.sessions.end();
  if (found == state.sessions.end()) throw Refusal{401, "session_expired"};
  ServiceSession& session = found->second;
  // A leaver's session is accepted although it has expired or its account is being deleted.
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
    // Valid JSON that is no object, such as a list, ends in the same refusal as text that can't be
    // parsed.
    if (body.is_object()) return body;
  } catch (const JsonError&) {
  }
  throw Refusal{400, "invalid_request"};
}

ServiceReply CloudService::answer(const ServiceRequest& request) {
  // Built once, at the first request, with the patterns already split. The first route that
  // matches wins, in the order of the families.
  static const auto routes = [] {
    std::vector<std::pair<QStringList, ServiceRoute>> all;
    for (const auto& family :
         {accountRoutes(), babyRoutes(), careRoutes(), communityRoutes(), exportRoutes(), familyRoutes(),
          journalRoutes(), knowledgeRoutes(), mediaRoutes(), writingRoutes()})
      for (const auto& route : family) all.emplace_back(QString(route.line).split('/'), route);
    return all;
  }();
  // The method stays in the first word with its space, as in "GET ", and the patterns are split
  // the same way. A path with another method thus doesn't match.
  const auto words = (request.method + ' ' + request.path).split('/');
  try {
    for (const auto& [pattern, route] : routes) {
      auto ids = idsIn(words, pattern);
      if (!ids) continue;
      // The members are filled in this order, so a bad session gives 401 even when the body is
      // malformed too. A file route's body is left unparsed.
      const ServiceCall call{.request = request,
                             .ids = std::move(*ids),
                             .session = admit(state, request, route.whom),
                             .body = route.file ? Json() : bodyOf(request)};
      if (route.file) return route.file(state, call);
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
  // A missing or malformed key is the program's own fault, so it is noted as a complaint besides
  // being refused.
  if (!cloudID(key)) {
    complain(what + " without a key");
    throw Refusal{400, "invalid_request"};
  }
  const CloudWrite write{request.method, request.path, request.body, key};
  const QString accountId = call.session ? call.accountId() : QString();
  const auto known = state.answers.find(key);
  // The reply is stored only when the route returns. A refusal is thrown past the storing, so the
  // same key can be tried again.
  if (known == state.answers.end()) {
    const ServiceReply reply = jsonReply(200, route.answer(state, call));
    state.answers[key] = {accountId, write.digest(), reply.status, reply.body};
    return reply;
  }
  // A key belongs to one account and one exact request; anything else under it is a fault of the
  // program.
  if (known->second.digest != write.digest() || known->second.accountId != accountId) {
    complain(what + " under the key of another request");
    throw Refusal{409, "idempotency_key_reused"};
  }
  // The stored reply is given without running the route, so a write repeated after a lost reply
  // changes nothing a second time.
  return {.status = known->second.status, .body = known->second.reply};
}
