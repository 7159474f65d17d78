/*
 * Hands the program's requests straight to a CloudService and acts out the delay, loss, drip or
 * cut that its reply asks for. The service does its work at the start of send(), before the
 * waiting, so a write may be done although its caller gets "cancelled", "timeout" or
 * "network_unavailable". The line, shared by the transports made for one device, holds the writes
 * under way and the refused sessions, by which watch() finds requests that a sound program would
 * not send.
 */
#include "cloud/service_transport.h"

#include "cloud/routes.h"
#include "core/time/clock.h"
#include "features/account/providers/cloud_providers.h"

using namespace std::chrono_literals;

static ServiceRequest received(const CloudRequest& request) {
  ServiceRequest result{.method = request.method,
                        .path = request.address.path(),
                        .query = QUrlQuery(request.address),
                        .body = request.body};
  // Lookups such as "idempotency-key" are in lower case, whatever the program wrote.
  for (const auto& [name, value] : request.headers) result.headers[name.toLower()] = value;
  return result;
}

// "/v1/journal/…": what the request writes to; empty when it writes to no record.
static QString recordOf(const ServiceRequest& request) {
  // The path begins with a slash, so part 0 is empty and part 3 is the id. "/v1/journal/ID/trash"
  // and "/v1/journal/ID" both give "/v1/journal/ID" and count as the same record.
  const bool writes = request.headers.contains("idempotency-key") && cloudID(request.path.section('/', 3, 3));
  return writes ? request.path.section('/', 0, 3) : QString();
}

// Complains of what only a faulty program sends. A write that is sent again as it was is no fault.
void ServiceTransport::watch(const ServiceRequest& request) {
  const QString what = request.method + ' ' + request.path;
  // The prefix takes in both "delete" and "deletion": these requests may still come with a refused
  // session.
  const bool leaving = request.path == "/v1/auth/logout" || request.path.startsWith("/v1/account/delet");
  if (!leaving && line->refused.contains(headerOf(request, "authorization")))
    service.complain(what + " after its session was refused");
  // An empty record finds nothing, since send() notes none. The same key means the same write sent
  // again.
  const auto other = line->writes.find(recordOf(request));
  if (other != line->writes.end() && other->second != headerOf(request, "idempotency-key"))
    service.complain(what + " during another write of the same record");
}

static CloudHeaders headersIn(const ServiceReply& reply) {
  CloudHeaders headers{{"content-length", QByteArray::number(reply.body.size())}};
  for (const auto& [name, value] : reply.headers) headers[name.toLower()] = value;
  return headers;
}

// Only the event loop holds the answer: it ends with the transport.
static Job<bool> nextTurn(ServiceTransport& transport) {
  Completer<bool> turn;
  QTimer::singleShot(0, &transport, [turn]() mutable { turn.complete(true); });
  return turn.job();
}

// Piece by piece, so that much can happen meanwhile.
Job<> ServiceTransport::handOver(CloudFile file, ServiceReply reply, Cancellation until) {
  // A body of 600 KiB goes in pieces of 256, 256 and 88. Cut at 300 KiB, it goes in pieces of 256
  // and 44, and then fails.
  const qint64 end = reply.cut.value_or(reply.body.size());
  for (qint64 at = 0; at < end; at += 256 * 1024) {
    co_await nextTurn(*this);
    // Asked after the turn, so that a cancellation during it keeps the next piece out of the file.
    require(!until.cancelled(), "cancelled");
    file.take(reply.body.mid(at, std::min<qint64>(end - at, 256 * 1024)));
  }
  require(!reply.cut, "network_unavailable");
}

Job<CloudResponse> ServiceTransport::send(CloudRequest request) {
  // A share of its own, because the guard and the timer below may need the line after the
  // transport is gone.
  const auto line = this->line;
  const ServiceRequest sent = received(request);
  const QString record = recordOf(sent);
  if (!line->cut) watch(sent);
  // Noted only after watch(), or it would overwrite the key of the other write and hide the clash.
  if (!record.isEmpty()) line->writes[record] = headerOf(sent, "idempotency-key");
  const auto over = qScopeGuard([line, record] { line->writes.erase(record); });
  const ServiceReply reply = line->cut ? ServiceReply{.lost = true} : service.handle(sent);

  Completer<bool> arrival;
  Timer timer;
  connect(&timer, &Timer::timeout, &timer, [&] { arrival.complete(true); });
  const auto cancelling = request.until.onCancel([&] { arrival.complete(true); });
  // A delay as long as the limit is already too late, and a dripping reply is late however short
  // it is: the caller waits out the limit and gets "timeout".
  const bool late = reply.delay >= request.limit || reply.drip;
  // Without a delay the answer still comes through the event loop, never within the call, and the
  // clock need not move for it.
  if (late || reply.delay > 0s)
    timer.once(late ? request.limit : reply.delay);
  else
    QMetaObject::invokeMethod(&timer, [&] { arrival.complete(true); }, Qt::QueuedConnection);
  co_await arrival.job();

  // Cancelling and the timer complete the same arrival, so what ended the wait is asked here,
  // cancellation first.
  if (request.until.cancelled()) throw CloudFailure("cancelled");
  if (late) throw CloudFailure("timeout");
  if (request.file && !reply.lost &&
      CloudResponse::beginsFile(*request.file, reply.status, headersIn(reply))) {
    co_await handOver(*request.file, reply, request.until);
    co_return CloudResponse{reply.status, Json::object()};
  }
  if (reply.lost || reply.cut) throw CloudFailure("network_unavailable");
  const QByteArray session = headerOf(sent, "authorization");
  if (reply.status == 401 && !session.isEmpty())  // whoever asked hears of it first
    QTimer::singleShot(1, [line, session] { line->refused.insert(session); });
  const auto type = reply.headers.find("Content-Type");
  co_return CloudResponse::read(reply.status, type == reply.headers.end() ? "" : type->second, reply.body,
                                request.isKnown);
}

void goOnline(CloudService& service, std::shared_ptr<ServiceLine> line) {
  // Each transport made here gets the same line, so whoever holds it can cut them all off at once.
  Container::root().override(cloudTransportProvider,
                             [&service, line] { return std::make_unique<ServiceTransport>(service, line); });
  cloudEndpointProvider.set(CloudEndpoint::validate(service.origin, CloudService::region));
}
