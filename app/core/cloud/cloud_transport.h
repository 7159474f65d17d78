#pragma once
#include <QUrl>

#include "core/async/cancellation.h"
#include "core/async/job.h"
#include "core/cloud/cloud_failure.h"
#include "core/json/json.h"
#include "core/state/provider.h"
#include "core/time/instant.h"

using CloudHeaders = std::map<QByteArray, QByteArray>;

struct CloudRequest {
  QByteArray method;
  QUrl address;
  CloudHeaders headers;
  QByteArray body;
  Cancellation until;
};

// What the service answered, also when it refused: a JSON object.
struct CloudResponse {
  int status;
  Json body;

  static constexpr qint64 mostBytes = 4 * 1024 * 1024;

  // Fails with a CloudFailure unless this is what the cloud may answer.
  static CloudResponse read(int status, const QByteArray& contentType, const QByteArray& bytes);
};

// One exchange with the cloud service. No write is repeated, no redirect followed, nothing remembered;
// whatever goes wrong is a CloudFailure.
class CloudTransport : public Node {
 public:
  virtual Job<CloudResponse> send(CloudRequest request) = 0;

  Instant::Duration ahead{};  // how far the clock here is ahead of the service's, as it last said

 private:
  void make() override {}
};
extern const Provider<CloudTransport> cloudTransportProvider;
