#pragma once
#include <set>

#include "cloud/cloud_service.h"

// The connection of one device to the service. Lives on with the requests that are under way.
struct ServiceLine {
  bool cut = false;                      // nothing comes to the service any more
  std::map<QString, QByteArray> writes;  // under way: the record, and the key of the write
  std::set<QByteArray> refused;          // the sessions that the device knows to be over
};

// Asks the service without a network. Delays follow the program's clock.
class ServiceTransport : public CloudTransport {
 public:
  explicit ServiceTransport(CloudService& service,
                            std::shared_ptr<ServiceLine> line = std::make_shared<ServiceLine>())
      : service(service), line(std::move(line)) {}
  Job<CloudResponse> send(CloudRequest request) override;

 private:
  void watch(const ServiceRequest& request);
  Job<> handOver(CloudFile file, ServiceReply reply, Cancellation until);

  CloudService& service;
  const std::shared_ptr<ServiceLine> line;
};

// From now on the program knows this service.
void goOnline(CloudService& service, std::shared_ptr<ServiceLine> line = std::make_shared<ServiceLine>());
