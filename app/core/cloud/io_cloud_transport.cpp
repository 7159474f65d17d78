#include "core/cloud/io_cloud_transport.h"

#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QSslConfiguration>

#include "core/async/background.h"
#include "core/cloud/cloud_build.h"
#include "core/time/clock.h"

using namespace std::chrono_literals;

namespace {

struct NoCookies : QNetworkCookieJar {
  QList<QNetworkCookie> cookiesForUrl(const QUrl&) const override { return {}; }
  bool setCookiesFromUrl(const QList<QNetworkCookie>&, const QUrl&) override { return false; }
};

// Can be read once: else Qt sends a write again by itself when the connection breaks. (A QBuffer it would
// read around these functions.)
class OneWay : public QIODevice {
 public:
  explicit OneWay(const QByteArray& bytes) : rest(bytes) { open(ReadOnly); }
  bool isSequential() const override { return true; }
  bool reset() override { return false; }

 private:
  qint64 readData(char* to, qint64 most) override {
    if (rest.isEmpty()) return -1;
    const QByteArray next = rest.left(most);
    std::ranges::copy(next, to);
    rest.remove(0, next.size());
    return next.size();
  }
  qint64 writeData(const char*, qint64) override { return -1; }

  QByteArray rest;
};

}  // namespace

IoCloudTransport::IoCloudTransport() {
  if (*CloudBuild::certificate) {
    auto trusted = QSslConfiguration::defaultConfiguration();
    trusted.addCaCertificates(CloudBuild::certificate);
    QSslConfiguration::setDefaultConfiguration(trusted);
  }
  connectAnew();
}

// The machine slept, or is in another network: then a connection is dead, and nobody says so.
void IoCloudTransport::connectAnew() {
  closeUnused(std::exchange(network, new QNetworkAccessManager(this)));
  network->setCookieJar(new NoCookies);
  lastUsed = Instant::now();
}

// Goes with its last request.
void IoCloudTransport::closeUnused(QNetworkAccessManager* connections) {
  if (connections && connections != network && !connections->findChild<QNetworkReply*>())
    connections->deleteLater();
}

QNetworkReply* IoCloudTransport::start(const CloudRequest& asked, QIODevice* body) {
  QNetworkRequest request(asked.address);
  request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::ManualRedirectPolicy);
  request.setAttribute(QNetworkRequest::Http2AllowedAttribute, false);  // it would repeat by other rules
  request.setRawHeader("Accept-Encoding", "identity");  // else a small reply unpacks to a huge one
  request.setRawHeader("Accept-Language", "*");         // else it tells the system's language
  for (const auto& [name, value] : asked.headers) request.setRawHeader(name, value);
  if (asked.method == "GET") return network->get(request);
  request.setAttribute(QNetworkRequest::DoNotBufferUploadDataAttribute, true);
  request.setHeader(QNetworkRequest::ContentLengthHeader, asked.body.size());
  return network->sendCustomRequest(request, asked.method, body);
}

static std::optional<Instant> timeOf(const QNetworkReply& reply) {
  auto time = QLocale::c().toDateTime(reply.rawHeader("Date"), "ddd, dd MMM yyyy hh:mm:ss 'GMT'");
  time.setTimeSpec(Qt::UTC);
  if (!time.isValid()) return {};
  return Instant(std::chrono::milliseconds(time.toMSecsSinceEpoch()));
}

// Refusals of the service count as errors too, but then there is an answer.
static bool answered(const QNetworkReply& reply) {
  const auto error = reply.error();
  return error == QNetworkReply::NoError ||
         (error >= QNetworkReply::ContentAccessDenied && error != QNetworkReply::ContentReSendError &&
          error != QNetworkReply::ProtocolFailure);
}

static Job<bool> finished(QNetworkReply* reply) {
  Completer<bool> end;
  QObject::connect(reply, &QNetworkReply::finished, reply, [end]() mutable { end.complete(true); });
  return end.job();
}

static CloudHeaders headersOf(const QNetworkReply& reply) {
  CloudHeaders headers;
  for (const auto& [name, value] : reply.rawHeaderPairs()) headers[name.toLower()] = value;
  return headers;
}

Job<CloudResponse> IoCloudTransport::send(CloudRequest request) {
  OneWay body(request.body);
  QByteArray received;
  std::optional<bool> fileFollows;  // once the reply has begun
  qint64 missing = request.file ? request.file->bytes : 0;
  std::exception_ptr broken;  // why it was ended from this side

  if (Instant::now() - lastUsed > 10s) connectAnew();
  auto* const connections = network;
  const QPointer<QNetworkReply> reply = start(request, &body);
  const auto close = qScopeGuard([&] { delete reply.get(); });
  auto end = finished(reply);
  const auto abort = [&](std::exception_ptr why) {
    if (!broken) broken = why;
    if (reply) reply->abort();
  };
  const auto fail = [&](const char* code) { abort(std::make_exception_ptr(CloudFailure(code))); };

  Timer timer;
  connect(&timer, &Timer::timeout, reply, [&] {
    fail("timeout");
    if (network == connections) connectAnew();
  });
  timer.once(request.limit);
  const auto goesOn = [&] {  // a slow line is not a broken one
    lastUsed = Instant::now();
    timer.once(request.limit);
  };

  const auto read = [&] {
    if (!fileFollows || broken) return;
    if (!*fileFollows) {
      received += reply->read(CloudResponse::mostBytes + 1 - received.size());
      if (received.size() > CloudResponse::mostBytes) fail("invalid_response");
      return;
    }
    const QByteArray piece = reply->readAll();
    if (piece.isEmpty()) return;
    missing -= piece.size();
    goesOn();
    try {
      require(missing >= 0, "invalid_response");
      request.file->take(piece);
    } catch (...) {
      abort(std::current_exception());
    }
  };
  reply->setReadBufferSize(256 * 1024);
  connect(reply, &QNetworkReply::readyRead, reply, read);
  connect(reply, &QNetworkReply::metaDataChanged, reply, [&] {
    const auto announced = reply->header(QNetworkRequest::ContentLengthHeader).toLongLong();
    const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    try {
      fileFollows = request.file && CloudResponse::beginsFile(*request.file, status, headersOf(*reply));
    } catch (const CloudFailure&) {
      return abort(std::current_exception());
    }
    if (!*fileFollows && announced > CloudResponse::mostBytes) fail("invalid_response");
  });
  connect(reply, &QNetworkReply::uploadProgress, reply, [&](qint64 sent) {
    if (sent > 0 && !fileFollows) goesOn();
  });
  const auto cancelling = request.until.onCancel([&] { fail("cancelled"); });

  co_await std::move(end);
  read();
  const bool heard = answered(*reply);
  const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
  const QByteArray type = reply->rawHeader("Content-Type");
  const auto time = timeOf(*reply);
  delete reply.get();
  closeUnused(connections);
  if (broken) std::rethrow_exception(broken);
  lastUsed = Instant::now();
  if (time) ahead = lastUsed - *time;
  if (!heard || !status || (fileFollows == true && missing)) throw CloudFailure("network_unavailable");
  if (fileFollows == true) co_return CloudResponse{status, Json::object()};
  if (received.size() < 64 * 1024) co_return CloudResponse::read(status, type, received);
  // A page of a thousand records would stop the window.
  co_return co_await inBackground([=] { return CloudResponse::read(status, type, received); });
}
