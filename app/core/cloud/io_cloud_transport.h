#pragma once
#include <QNetworkAccessManager>
#include <QNetworkProxy>
#include <QNetworkReply>

#include "core/cloud/cloud_transport.h"

// The exchange over the network. Connections stay open for the requests that follow at once.
class IoCloudTransport : public CloudTransport {
 public:
  IoCloudTransport();
  Job<CloudResponse> send(CloudRequest request) override;

 private:
  // The proxies that lead out of here, by host; none: directly.
  using WaysOut = std::map<QString, QList<QNetworkProxy>>;
  class KnownWays;

  Job<> findWay(QUrl address, Cancellation until);
  Job<> askSystem(QUrl address, Completer<bool> found);
  void connectAnew();
  void closeUnused(QNetworkAccessManager* connections);
  QNetworkReply* start(const CloudRequest& request, QIODevice* body);

  QNetworkAccessManager* network = nullptr;  // with its connections
  Instant lastUsed;                          // all of them, as far as is known
  WaysOut ways;
};
