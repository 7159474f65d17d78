#include "cloud/service_transport.h"

#include "core/time/clock.h"
#include "features/account_sync/providers/cloud_providers.h"

using namespace std::chrono_literals;

static ServiceRequest received(const CloudRequest& request) {
  ServiceRequest result{.method = request.method,
                        .path = request.address.path(),
                        .query = QUrlQuery(request.address),
                        .body = request.body};
  for (const auto& [name, value] : request.headers) result.headers[name.toLower()] = value;
  return result;
}

static QByteArray sessionOf(const ServiceRequest& request) {
  const auto header = request.headers.find("authorization");
  return header == request.headers.end() ? QByteArray() : header->second;
}

// "/v1/journal/…": what the request writes to; empty when it writes to no record.
static QString recordOf(const ServiceRequest& request) {
  const QString id = request.path.section('/', 3, 3);
  return request.headers.contains("idempotency-key") && cloudID(id) ? request.path.section('/', 0, 3) : "";
}

// Complains of what only a faulty program sends.
void ServiceTransport::watch(const ServiceRequest& request, const QString& record) {
  const QString what = request.method + ' ' + request.path;
  const bool leaving = request.path == "/v1/auth/logout" || request.path.startsWith("/v1/account/delet");
  if (!leaving && line->refused.contains(sessionOf(request)))
    service.complain(what + " after its session was refused");
  if (line->writing.contains(record)) service.complain(what + " during another write of the same record");
}

Job<CloudResponse> ServiceTransport::send(CloudRequest request) {
  const auto line = this->line;
  const ServiceRequest sent = received(request);
  const QString record = recordOf(sent);
  ServiceReply reply{.lost = true};
  if (!line->cut) {
    watch(sent, record);
    reply = service.handle(sent);
  }
  if (!record.isEmpty()) line->writing.insert(record);
  const auto over = qScopeGuard([line, record] { line->writing.erase(record); });

  Completer<bool> arrival;
  Timer timer;
  connect(&timer, &Timer::timeout, &timer, [&] { arrival.complete(true); });
  const auto cancelling = request.until.onCancel([&] { arrival.complete(true); });
  const bool late = reply.delay >= 20s || reply.dripping;
  if (late || reply.delay > 0s)
    timer.once(late ? 20s : reply.delay);
  else
    QMetaObject::invokeMethod(&timer, [&] { arrival.complete(true); }, Qt::QueuedConnection);
  auto arrived = arrival.job();
  co_await std::move(arrived);

  if (request.until.cancelled()) throw CloudFailure("cancelled");
  if (late) throw CloudFailure("timeout");
  if (reply.lost || reply.cut) throw CloudFailure("network_unavailable");
  if (reply.status == 401 && !sessionOf(sent).isEmpty())  // whoever asked hears of it first
    QTimer::singleShot(1, [line, session = sessionOf(sent)] { line->refused.insert(session); });
  const auto type = reply.headers.find("Content-Type");
  co_return CloudResponse::read(reply.status, type == reply.headers.end() ? "" : type->second, reply.body);
}

void goOnline(CloudService& service, std::shared_ptr<ServiceLine> line) {
  Container::root().override(cloudTransportProvider,
                             [&service, line] { return std::make_unique<ServiceTransport>(service, line); });
  cloudEndpointProvider.set(CloudEndpoint::validate(service.origin, CloudService::region));
}
