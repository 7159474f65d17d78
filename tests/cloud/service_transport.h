#pragma once
#include "cloud/cloud_service.h"

// Asks the service without a network. Delays follow the program's clock.
class ServiceTransport : public CloudTransport {
 public:
  explicit ServiceTransport(CloudService& service) : service(service) {}
  Job<CloudResponse> send(CloudRequest request) override;

 private:
  CloudService& service;
};

// From now on the program knows this service.
void goOnline(CloudService& service);
