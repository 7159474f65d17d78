/*
 * Answers HTTPS requests on the loopback address with what a CloudService replies. The bytes of a
 * request stay in the socket's buffer until it is complete; then service.handle() makes the reply,
 * which goes out at once or after its delay, and whole, in drips, cut short or not at all. All of
 * it runs on signals, so nothing is answered unless the event loop runs. Making a server also
 * replaces the TLS configuration that the whole process uses by default.
 */
#include "cloud/service_server.h"

#include <QFile>
#include <QProcess>
#include <QSslCertificate>
#include <QSslConfiguration>
#include <QSslKey>
#include <QSslSocket>
#include <QTemporaryDir>

#include "core/time/clock.h"

using namespace std::chrono_literals;

static QByteArray contentOf(const QString& path) {
  QFile file(path);
  return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

// The certificate stays at the path, while the private key goes with the temporary folder on
// return. As that folder is new each time, a run of openssl that failed leaves no key to read and
// ends in the qFatal below, even if an older certificate is at the path.
static QSslConfiguration makeCertificate(const QString& path) {
  const QTemporaryDir folder;
  const QString key = folder.filePath("key.pem");
  QProcess openssl;
  openssl.start("openssl", {"req", "-x509", "-newkey", "ec", "-pkeyopt", "ec_paramgen_curve:prime256v1",
                            "-nodes", "-days", "30", "-subj", "/CN=localhost", "-addext",
                            "subjectAltName=DNS:localhost,DNS:cloud.test", "-keyout", key, "-out", path});
  openssl.waitForFinished();
  auto result = QSslConfiguration::defaultConfiguration();
  result.setLocalCertificate(QSslCertificate(contentOf(path)));
  result.setPrivateKey(QSslKey(contentOf(key), QSsl::Ec));
  if (result.localCertificate().isNull() || result.privateKey().isNull())
    qFatal("no certificate could be made");
  return result;
}

ServiceServer::ServiceServer(CloudService& service, quint16 port, const QString& certificateFile)
    : service(service) {
  const QTemporaryDir folder;
  const QString file = certificateFile.isEmpty() ? folder.filePath("service.pem") : certificateFile;
  setSslConfiguration(makeCertificate(file));
  auto trusting = QSslConfiguration::defaultConfiguration();
  // Replaces the list of authorities rather than adding to it: connections that use the default
  // configuration then accept this certificate and no public one.
  trusting.setCaCertificates({sslConfiguration().localCertificate()});
  QSslConfiguration::setDefaultConfiguration(trusting);

  connect(this, &QTcpServer::pendingConnectionAvailable, this, [this] {
    while (auto* socket = qobject_cast<QSslSocket*>(nextPendingConnection())) {
      connect(socket, &QSslSocket::disconnected, socket, &QObject::deleteLater);
      connect(socket, &QSslSocket::readyRead, this, [this, socket] { serve(socket); });
      // Bytes may have come before readyRead was connected, and no signal would tell of them
      // again.
      serve(socket);
    }
  });
  if (!listen(QHostAddress::LocalHost, port)) qFatal("port %d is taken", port);
  // Only after listen(): with port 0 the system chooses the port, and origin() reads the one it
  // chose.
  service.origin = origin().toString();
}

QUrl ServiceServer::origin() const { return QUrl("https://localhost:" + QString::number(serverPort())); }

// Takes a whole request from the socket, or none yet.
static std::optional<ServiceRequest> readRequest(QSslSocket* socket) {
  // Only peeks, so an incomplete request stays in the buffer and is read from its start again when
  // more arrives.
  const QByteArray waiting = socket->peek(socket->bytesAvailable());
  const qsizetype head = waiting.indexOf("\r\n\r\n");
  if (head < 0) return {};
  auto lines = waiting.left(head).split('\n');
  const auto words = lines.takeFirst().split(' ');
  const QUrl address = QUrl::fromEncoded(words.value(1));
  ServiceRequest request{.method = words[0], .path = address.path(), .query = QUrlQuery(address)};
  // Splitting at \n leaves a \r at the end of each line, which trimmed() takes off. Names are kept
  // in lower case for the lookups.
  for (const auto& line : lines)
    request.headers[line.left(line.indexOf(':')).toLower()] = line.mid(line.indexOf(':') + 1).trimmed();
  const auto length = request.headers.find("content-length");
  const qsizetype size = length == request.headers.end() ? 0 : length->second.toLongLong();
  // With the blank line at 100 and a length of 20, 124 bytes must be there. Exactly those are
  // taken, so a request that follows stays for the next round of serve().
  if (waiting.size() < head + 4 + size) return {};
  request.body = socket->read(head + 4 + size).mid(head + 4);
  return request;
}

void ServiceServer::serve(QSslSocket* socket) {
  while (const auto request = readRequest(socket)) {
    const ServiceReply reply = service.handle(*request);
    if (reply.delay == 0s) {
      send(socket, reply);
      continue;
    }
    // The timer belongs to the socket: if the connection goes first, the reply goes with it.
    auto* timer = new Timer(socket);
    connect(timer, &Timer::timeout, socket, [=] { send(socket, reply); });
    timer->once(reply.delay);
  }
}

void ServiceServer::send(QSslSocket* socket, const ServiceReply& reply) {
  if (reply.lost) return socket->disconnectFromHost();
  socket->write("HTTP/1.1 " + QByteArray::number(reply.status) + " -\r\n");
  for (const auto& [name, value] : reply.headers) socket->write(name + ": " + value + "\r\n");
  // States the full size even of a body that is cut, which is how the client can tell that some is
  // missing.
  socket->write("Content-Length: " + QByteArray::number(reply.body.size()) + "\r\n\r\n");
  if (reply.drip) {
    auto* timer = new Timer(socket);
    // A body of 10 bytes with a drip of 4 goes out as 4, 4 and 2, the first after a second. Past
    // the end mid() is empty, and the connection stays open.
    connect(timer, &Timer::timeout, socket, [=, sent = qsizetype(0)]() mutable {
      socket->write(reply.body.mid(sent, reply.drip));
      sent += reply.drip;
    });
    return timer->every(1s);
  }
  socket->write(reply.body.left(reply.cut.value_or(reply.body.size())));
  if (reply.cut) socket->disconnectFromHost();
}
