#pragma once
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include "core/cloud/cloud_transport.h"

// The exchange over the network. Its manager is the only one of the program: connections stay open between
// requests.
class IoCloudTransport : public CloudTransport {
 public:
  IoCloudTransport();
  Job<CloudResponse> send(CloudRequest request) override;

 private:
  QNetworkReply* start(const CloudRequest& request, QIODevice* body);

  QNetworkAccessManager network;
};
