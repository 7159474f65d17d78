#pragma once
#include <QUrl>

#include "core/async/cancellation.h"
#include "core/async/job.h"
#include "core/cloud/cloud_failure.h"
#include "core/json/json.h"
#include "core/state/provider.h"
#include "core/time/instant.h"

using CloudHeaders = std::map<QByteArray, QByteArray>;

// A file that is asked for. It is handed over piece by piece, as it comes, and only when the reply begins as
// it has to.
struct CloudFile {
  qint64 bytes;                                       // that have to come
  QByteArray type;                                    // "video/mp4"
  std::function<void(const QByteArray& piece)> take;  // what it throws ends the request; never once cancelled
  int status = 200;                                   // 206: a part of a file
  CloudHeaders headers;                               // what else the reply has to carry, to the letter
};

// Whether whoever asks knows these bytes already. Then they are not read, and the answer comes empty. It may
// be called beside the UI thread.
using CloudKnownAnswer = std::function<bool(const QByteArray& bytes)>;

struct CloudRequest {
  QByteArray method;
  QUrl address;
  CloudHeaders headers;
  QByteArray body;
  Cancellation until;
  std::optional<CloudFile> file;   // then there is no JSON in an answer, only in a refusal
  std::chrono::seconds limit{20};  // for an answer; of a file, a body and a long answer for each piece
  CloudKnownAnswer isKnown;        // may be empty
};

// What the service answered, also when it refused: a JSON object.
struct CloudResponse {
  int status;
  Json body;

  static constexpr qint64 mostBytes = 4 * 1024 * 1024;

  // Fails with a CloudFailure unless this is what the cloud may answer.
  static CloudResponse read(int status, const QByteArray& contentType, const QByteArray& bytes,
                            const CloudKnownAnswer& isKnown = {});

  // Whether the file that was asked for follows, or else a refusal. Fails when it is neither. Names of
  // headers are in lower case.
  static bool beginsFile(const CloudFile& file, int status, const CloudHeaders& headers);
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
