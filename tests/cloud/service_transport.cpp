#include "cloud/service_transport.h"

#include "core/time/clock.h"
#include "features/account_sync/providers/cloud_providers.h"
#include "features/knowledge/providers/knowledge_providers.h"

using namespace std::chrono_literals;

Job<CloudResponse> ServiceTransport::send(CloudRequest request) {
  ServiceRequest sent{.method = request.method,
                      .path = request.address.path(),
                      .query = QUrlQuery(request.address),
                      .body = request.body};
  for (const auto& [name, value] : request.headers) sent.headers[name.toLower()] = value;
  const ServiceReply reply = service.handle(sent);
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
  const auto type = reply.headers.find("Content-Type");
  co_return CloudResponse::read(reply.status, type == reply.headers.end() ? "" : type->second, reply.body);
}

void goOnline(CloudService& service) {
  Container::root().override(cloudTransportProvider,
                             [&] { return std::make_unique<ServiceTransport>(service); });
  cloudEndpointProvider.set(CloudEndpoint::validate(service.origin, CloudService::region));
}
