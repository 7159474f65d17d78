#include "core/cloud/io_cloud_transport.h"

#include <QHostAddress>
#include <QNetworkCookie>
#include <QNetworkCookieJar>
#include <QSslConfiguration>

#include "core/async/background.h"
#include "core/cloud/cloud_build.h"
#include "core/time/clock.h"

using namespace std::chrono_literals;

// Of an answer: as long as so much comes within the time for all of it, the line is slow and not broken.
constexpr qsizetype slowPart = 64 * 1024;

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

// What the system has said. The toolkit would ask it before each request, and stop the window meanwhile.
class IoCloudTransport::KnownWays : public QNetworkProxyFactory {
 public:
  explicit KnownWays(const WaysOut& ways) : ways(ways) {}

  QList<QNetworkProxy> queryProxy(const QNetworkProxyQuery& query) override {
    const auto way = ways.find(query.url().host());
    return way == ways.end() || way->second.isEmpty() ? QList<QNetworkProxy>{QNetworkProxy::NoProxy}
                                                      : way->second;
  }

 private:
  const WaysOut& ways;
};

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
  network->setProxyFactory(new KnownWays(ways));
  ways.clear();
  lastUsed = Instant::now();
}

static bool isHere(const QString& host) { return host == "localhost" || QHostAddress(host).isLoopback(); }

// Behind a company's proxy nothing else leads out. The system may have to load a script to know it, or wait
// for a network that is silent: then the direct way is tried.
Job<> IoCloudTransport::findWay(QUrl address, Cancellation until) {
  if (isHere(address.host()) || ways.contains(address.host())) co_return;
  Completer<bool> found;
  const auto goOn = [found]() mutable { found.complete(false); };
  Timer patience;
  connect(&patience, &Timer::timeout, &patience, goOn);
  patience.once(5s);
  const auto cancelling = until.onCancel(goOn);
  askSystem(address, found);
  co_await found.job();
  ways.try_emplace(address.host());
}

Job<> IoCloudTransport::askSystem(QUrl address, Completer<bool> found) {
  ways[address.host()] = co_await inBackground(
      [address] { return QNetworkProxyFactory::systemProxyForQuery(QNetworkProxyQuery(address)); });
  found.complete(true);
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
  request.setRawHeader("Accept-Language", "*");                         // else it tells the system's language
  if (asked.file) request.setRawHeader("Accept-Encoding", "identity");  // it comes as it is, to the byte
  for (const auto& [name, value] : asked.headers) request.setRawHeader(name, value);
  if (!asked.file) request.setPriority(QNetworkRequest::HighPriority);  // no page waits for thirty photos
  if (asked.method == "GET") return network->get(request);
  request.setAttribute(QNetworkRequest::DoNotBufferUploadDataAttribute, true);
  request.setHeader(QNetworkRequest::ContentLengthHeader, asked.body.size());
  return network->sendCustomRequest(request, asked.method, body);
}

static std::optional<Instant> timeOf(const QNetworkReply& reply) {
  auto time = QLocale::c().toDateTime(reply.rawHeader("Date"), "ddd, dd MMM yyyy hh:mm:ss 'GMT'");
  time.setTimeZone(QTimeZone::utc());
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

// The toolkit has six connections to a host: whoever comes later waits in line.
static bool mustWait(const QNetworkAccessManager& connections) {
  return connections.findChildren<QNetworkReply*>().size() > 6;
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
  co_await findWay(request.address, request.until);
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
  // A slow line is not a broken one. Much of a body may lie in the system's buffers for a while.
  const auto limit = request.limit + std::chrono::seconds(request.body.size() / (64 * 1024));
  const auto goesOn = [&] { timer.once(limit); };
  if (mustWait(*connections)) {
    connect(reply, &QNetworkReply::socketStartedConnecting, reply, goesOn);
    connect(reply, &QNetworkReply::requestSent, reply, goesOn);
  } else {
    goesOn();
  }

  const auto read = [&] {
    if (!fileFollows || broken) return;
    if (!*fileFollows) {
      const auto parts = received.size() / slowPart;
      received += reply->read(CloudResponse::mostBytes + 1 - received.size());
      if (received.size() > CloudResponse::mostBytes) return fail("invalid_response");
      if (received.size() / slowPart > parts) goesOn();
      return;
    }
    const QByteArray piece = reply->readAll();
    if (piece.isEmpty()) return;
    missing -= piece.size();
    try {
      require(missing >= 0, "invalid_response");
      request.file->take(piece);
      goesOn();
    } catch (...) {
      abort(std::current_exception());
    }
  };
  reply->setReadBufferSize(256 * 1024);
  connect(reply, &QNetworkReply::readyRead, reply, read);
  connect(reply, &QNetworkReply::metaDataChanged, reply, [&] {
    const auto announced = reply->header(QNetworkRequest::ContentLengthHeader).toLongLong();
    const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
    if (const auto time = timeOf(*reply))
      ahead = Instant::now() - *time;  // now, not when a long file has come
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
  delete reply.get();
  closeUnused(connections);
  if (broken) std::rethrow_exception(broken);
  // While a long file came, the other connections may have died.
  if (const Instant now = Instant::now(); connections == network && now - lastUsed <= 10s) lastUsed = now;
  if (!heard || !status || (fileFollows == true && missing)) throw CloudFailure("network_unavailable");
  if (fileFollows == true) co_return CloudResponse{status, Json::object()};
  const auto answer = [=, isKnown = request.isKnown] {
    return CloudResponse::read(status, type, received, isKnown);
  };
  if (received.size() < 64 * 1024) co_return answer();
  co_return co_await inBackground(answer);  // a page of a thousand records would stop the window
}
