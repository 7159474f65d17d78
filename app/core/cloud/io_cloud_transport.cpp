#include "core/cloud/io_cloud_transport.h"

#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QSslConfiguration>

#include "core/async/background.h"
#include "core/cloud/cloud_build.h"
#include "core/time/clock.h"

using namespace std::chrono_literals;

static constexpr auto limit = 20s;  // for all of it: a service that keeps sending a little is slow too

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
  if (network) QTimer::singleShot(2 * limit, network, &QObject::deleteLater);  // no request lasts so long
  network = new QNetworkAccessManager(this);
  network->setCookieJar(new NoCookies);
  lastUsed = Instant::now();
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

Job<CloudResponse> IoCloudTransport::send(CloudRequest request) {
  OneWay body(request.body);
  QByteArray received;
  const char* broken = nullptr;  // why it was ended from this side

  if (Instant::now() - lastUsed > 10s) connectAnew();
  const auto* const connections = network;
  const QPointer<QNetworkReply> reply = start(request, &body);
  const auto close = qScopeGuard([&] { delete reply.get(); });
  auto end = finished(reply);
  const auto abort = [&](const char* why) {
    if (!broken) broken = why;
    if (reply) reply->abort();
  };
  const auto read = [&] {
    received += reply->read(CloudResponse::mostBytes + 1 - received.size());
    if (received.size() > CloudResponse::mostBytes) abort("invalid_response");
  };
  reply->setReadBufferSize(256 * 1024);
  connect(reply, &QNetworkReply::readyRead, reply, read);
  connect(reply, &QNetworkReply::metaDataChanged, reply, [&] {
    const auto announced = reply->header(QNetworkRequest::ContentLengthHeader).toLongLong();
    if (announced > CloudResponse::mostBytes) abort("invalid_response");
  });

  Timer timer;
  connect(&timer, &Timer::timeout, reply, [&] {
    abort("timeout");
    if (network == connections) connectAnew();
  });
  timer.once(limit);
  const auto cancelling = request.until.onCancel([&] { abort("cancelled"); });

  co_await std::move(end);
  if (broken) throw CloudFailure(broken);
  lastUsed = Instant::now();
  if (const auto time = timeOf(*reply)) ahead = lastUsed - *time;
  received += reply->readAll();
  const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
  if (!answered(*reply) || !status) throw CloudFailure("network_unavailable");
  const QByteArray type = reply->rawHeader("Content-Type");
  if (received.size() < 64 * 1024) co_return CloudResponse::read(status, type, received);
  // A page of a thousand records would stop the window.
  co_return co_await inBackground([=] { return CloudResponse::read(status, type, received); });
}
