#pragma once
#include <QNetworkAccessManager>
#include <QNetworkReply>

#include "core/cloud/cloud_transport.h"

// The exchange over the network. Connections stay open for the requests that follow at once.
class IoCloudTransport : public CloudTransport {
 public:
  IoCloudTransport();
  Job<CloudResponse> send(CloudRequest request) override;

 private:
  void connectAnew();
  void closeUnused(QNetworkAccessManager* connections);
  QNetworkReply* start(const CloudRequest& request, QIODevice* body);

  QNetworkAccessManager* network = nullptr;  // with its connections
  Instant lastUsed;                          // as far as is known
};
