/*
 * Sorts replies into those a caller may use and those that fail. read() judges a complete answer,
 * beginsFile() judges status and headers before the first piece of a file is handed over; when it
 * returns false, the body is a refusal for read().
 */
#include "core/cloud/cloud_transport.h"

#include "core/cloud/io_cloud_transport.h"

CloudResponse CloudResponse::read(int status, const QByteArray& contentType, const QByteArray& bytes,
                                  const CloudKnownAnswer& isKnown) {
  // Comes before the checks of type, size and JSON, so known bytes are not parsed again.
  if (status == 200 && isKnown && isKnown(bytes)) return {status, Json::object()};
  if (status >= 300 && status < 400) throw CloudFailure("redirect_refused");
  const QByteArray mediaType = contentType.split(';').first().trimmed().toLower();
  // A JSON object is returned whatever its status, so a 503 with one is a refusal by the service,
  // while a 503 with an HTML page falls through to "network_unavailable".
  if (mediaType == "application/json" && bytes.size() <= mostBytes && bytes.isValidUtf8()) {
    try {
      Json body = parseJson(bytes);
      if (body.is_object()) return {status, std::move(body)};
    } catch (const JsonError&) {
    }
  }
  // A proxy before the service has pages of its own.
  if (status == 429) throw CloudFailure("rate_limited", status);
  if (status >= 502 && status <= 504) throw CloudFailure("network_unavailable", status);
  throw CloudFailure("invalid_response");
}

bool CloudResponse::beginsFile(const CloudFile& file, int status, const CloudHeaders& headers) {
  if (status != file.status) {
    // Another success is neither the file nor a refusal: a 200 where 206 was asked for fails, a
    // 404 returns false.
    if (status >= 200 && status < 300) throw CloudFailure("invalid_response");
    return false;
  }
  const auto header = [&](const QByteArray& name) {
    const auto found = headers.find(name.toLower());
    return found == headers.end() ? QByteArray() : found->second;
  };
  const QByteArray encoding = header("content-encoding");
  bool right = header("content-length") == QByteArray::number(file.bytes) &&
               header("content-type").split(';').first().trimmed().toLower() == file.type &&
               (encoding.isEmpty() || encoding == "identity");
  for (const auto& [name, value] : file.headers) right = right && header(name) == value;
  if (!right) throw CloudFailure("invalid_response");
  return true;
}

const Provider<CloudTransport> cloudTransportProvider([] { return std::make_unique<IoCloudTransport>(); });
