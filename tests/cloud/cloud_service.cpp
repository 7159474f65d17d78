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

ServiceReply CloudService::answer(const ServiceRequest& request) {
  static const std::map<QByteArray, Json (*)(ServiceState&, const ServiceRequest&)> routes{
      {"GET /v1/knowledge/bundle", knowledgeBundle},
  };
  try {
    const auto route = routes.find(request.method + ' ' + request.path.toUtf8());
    if (route == routes.end()) throw Refusal{404, "not_found"};
    return jsonReply(200, route->second(state, request));
  } catch (const Refusal& refusal) {
    return jsonReply(refusal.status, {{"error", refusal.code}});
  }
}
