#include "core/cloud/cloud_transport.h"

#include "core/cloud/io_cloud_transport.h"

CloudResponse CloudResponse::read(int status, const QByteArray& contentType, const QByteArray& bytes) {
  if (status >= 300 && status < 400) throw CloudFailure("redirect_refused");
  const QByteArray mediaType = contentType.split(';').first().trimmed().toLower();
  if (mediaType == "application/json" && bytes.size() <= mostBytes && bytes.isValidUtf8()) {
    try {
      Json body = parseJson(bytes);
      if (body.is_object()) return {status, std::move(body)};
    } catch (const JsonError&) {
    }
  }
  throw CloudFailure("invalid_response");
}

const Provider<CloudTransport> cloudTransportProvider([] { return std::make_unique<IoCloudTransport>(); });
