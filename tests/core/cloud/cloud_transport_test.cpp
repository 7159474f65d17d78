/*
 * Sends requests through the cloud transport to a server with its own certificate in the same
 * process, and checks what each comes to: status and body, or a failure code. A test builds a
 * Setting, plans the answers with service.next, asks, and lets the event loop run until the Asker
 * has a result. A Road can be put in between as a relay that holds the traffic back, loses it
 * silently or plays the proxy. Tests about time make a TestClock before the Setting and move it by
 * hand, with short real waits in which the sockets can work. Without a planned answer the service
 * replies 404, which several tests take as proof that the way is open.
 */
#include <QTcpServer>
#include <QtTest>

#include "cloud/service_server.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// Asks for one thing, and keeps what came of it: "200 {…}", or the code of the failure.
class Asker : public QObject {
 public:
  // The request is taken by value because the coroutine goes on after the caller's argument may be
  // gone. Callers drop the Job and watch result instead.
  Job<> ask(CloudRequest request) {
    auto answer = holderOf(cloudTransportProvider).send(std::move(request));
    try {
      const auto response = co_await std::move(answer);
      // The cut applies to the body alone: "200 " is followed by up to 40 characters, so {"a":"
      // and 34 letters remain of a long text.
      result = QString::number(response.status) + ' ' + writeJson(response.body).left(40);
    } catch (const CloudFailure& failure) {
      // Another kind of exception would leave result empty, and whoever waits for it would run out
      // of time.
      result = failure.code;
    }
  }

  // Empty for as long as nothing has come, which is what the waiting loops test; so it has to be
  // cleared before the next request.
  QString result;
};

// Leads to the service until it breaks: then nothing comes through the connections that were made, and nobody
// says so. Also as the proxy of a company, which wants to know where each connection goes.
class Road : public QTcpServer {
 public:
  explicit Road(quint16 service, bool proxy = false) : service(service), proxy(proxy) {
    listen(QHostAddress::LocalHost);
  }
  // Each connection has two entries in ends, so first * 2 skips the first pairs: breakDown(1)
  // spares the oldest connection. disconnect() is that of QObject: it cuts the signals, not the
  // line, so both sockets stay open and neither side learns of it.
  void breakDown(int first = 0) {
    for (QTcpSocket* end : ends.mid(first * 2)) end->disconnect();
  }
  // Does not reset closed; a caller does that first, or what arrives afterwards is held again.
  void open() {
    for (const auto& pass : std::exchange(held, {})) pass();
  }

  bool closed = false;  // nothing goes to the service for now
  // The first line of each CONNECT, in the order they came; stays empty unless proxy is set.
  QByteArrayList goals;

 private:
  void incomingConnection(qintptr handle) override {
    auto* const in = new QTcpSocket(this);
    auto* const out = new QTcpSocket(this);
    in->setSocketDescriptor(handle);
    // Connects in the background. QTcpSocket keeps what is written meanwhile, so pass need not
    // wait for the connection.
    out->connectToHost("localhost", service);
    const auto pass = [=] { out->write(in->readAll()); };
    // entered belongs to one connection, since each gets its own lambda: true from the start on a
    // plain road, and on a proxy once the CONNECT has been answered.
    const auto enter = [=, this, entered = !proxy]() mutable {
      // Nothing is read here, so the bytes gather in the socket. The first held pass takes them
      // all, and later ones for the same connection may find none.
      if (closed) return held.push_back(pass);
      if (entered) return pass();
      // The head may come in pieces, so it is only looked at until its blank line is there. Then
      // it is read away, and what follows belongs to the service.
      const QByteArray head = in->peek(in->bytesAvailable());
      if (!head.endsWith("\r\n\r\n")) return;
      goals += in->readAll().split('\r').first();
      in->write("HTTP/1.1 200 Connected\r\n\r\n");
      entered = true;
    };
    connect(in, &QTcpSocket::readyRead, out, enter);
    connect(out, &QTcpSocket::readyRead, in, [=] { in->write(out->readAll()); });
    ends << in << out;
  }

  const quint16 service;
  const bool proxy;
  QList<QTcpSocket*> ends;
  std::vector<std::function<void()>> held;
};

class CloudTransportTest : public QObject {
  Q_OBJECT

  // The service, the program and the road between them.
  struct Setting {
    // Made in this order and destroyed in reverse: server is given service and so must come after
    // it, and app outlasts them all.
    TestApp app;
    CloudService service;
    ServiceServer server{service};
    Asker asker;

    CloudRequest request(const QByteArray& method = "GET", const QByteArray& body = {}) const {
      return {.method = method, .address = server.origin().resolved(QUrl("/v1/thing")), .body = body};
    }
    QString resultOf(CloudRequest request) {
      // An old result would end the wait below at once.
      asker.result.clear();
      asker.ask(std::move(request));
      // On failure QTRY_VERIFY returns without a value, which only a void function allows. The
      // lambda takes that return, and the caller gets the empty result.
      [&] { QTRY_VERIFY(!asker.result.isEmpty()); }();
      return asker.result;
    }
  };
  static ServiceReply reply(const QByteArray& body, int status = 200) {
    return {.status = status, .body = body};
  }

 private slots:
  void whatTheServiceSaysIsHeard_data() {
    QTest::addColumn<ServiceReply>("reply");
    QTest::addColumn<QString>("result");
    // {"a":""} is 8 bytes long, so with this text the body has exactly mostBytes. The rows with
    // the key "ab" are one byte over.
    const QByteArray large(CloudResponse::mostBytes - 8, 'a');
    const auto add = [](
                         const char* name, ServiceReply reply, const char* result,
                         std::function<void(ServiceReply&)> change = [](ServiceReply&) {}) {
      change(reply);
      QTest::newRow(name) << reply << result;
    };
    add("answer", reply(R"({"a":5.0})"), R"(200 {"a":5.0})");
    add("refusal", reply(R"({"error":"no"})", 400), R"(400 {"error":"no"})");
    add("conflict", reply(R"({"error":"no"})", 409), R"(409 {"error":"no"})");
    add("no session", reply(R"({"error":"no"})", 401), R"(401 {"error":"no"})",
        [](auto& it) { it.headers["WWW-Authenticate"] = "Bearer"; });
    add("service out of order", reply(R"({"error":"no"})", 503), R"(503 {"error":"no"})");
    add("as much as may be", reply("{\"a\":\"" + large + "\"}"),
        "200 {\"a\":\"aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa");
    add("more", reply("{\"ab\":\"" + large + "\"}"), "invalid_response");
    // The body comes in drips here, so the refusal cannot wait for the last byte.
    add("more, announced", reply("{\"ab\":\"" + large + "\"}"), "invalid_response",
        [](auto& it) { it.drip = 1; });
    // qCompress puts four bytes of length before the zlib stream; without them it is what HTTP
    // calls deflate.
    const auto packed = [](ServiceReply& it) {
      it.body = qCompress(it.body).mid(4);
      it.headers["Content-Encoding"] = "deflate";
    };
    QByteArray varied = large;  // packed, it still comes in many pieces
    // Seeded by default, so the bytes are the same in each run. The first 40 letters stay "a"
    // because the expected result shows the beginning of the text.
    std::mt19937 random;
    std::generate(varied.begin() + 40, varied.end(), [&] { return char('a' + random() % 16); });
    add("packed, as much as may be", reply("{\"a\":\"" + varied + "\"}"),
        "200 {\"a\":\"aaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaaa", packed);
    // Equal letters pack into very little, so the limit has to be applied to the unpacked bytes.
    add("packed, more", reply("{\"ab\":\"" + large + "\"}"), "invalid_response", packed);
    add("packed, far more", reply("{\"a\":\"" + large.repeated(30) + "\"}"), "invalid_response", packed);
    add("no object", reply("[]"), "invalid_response");
    add("no JSON", reply("{"), "invalid_response");
    // The byte 0xFF never occurs in UTF-8.
    add("no text", reply("{\"a\":\"\xff\"}"), "invalid_response");
    add("a page", reply("{}"), "invalid_response",
        [](auto& page) { page.headers["Content-Type"] = "text/html"; });
    add("too fast for the proxy", ServiceReply::ofProxy(429), "rate_limited");
    add("with its alphabet", reply("{}"), "200 {}",
        [](auto& page) { page.headers["Content-Type"] = "application/json; charset=utf-8"; });
    // The target is on the same service, and still the redirect is not followed.
    add("redirect", reply("{}", 302), "redirect_refused",
        [](auto& it) { it.headers["Location"] = "/v1/other"; });
    add("packed", reply(R"({"a":5.0})"), R"(200 {"a":5.0})", packed);
    add("packed wrongly", reply(R"({"a":5.0})"), "invalid_response",
        [](auto& it) { it.headers["Content-Encoding"] = "gzip"; });
    add("half of it", reply(R"({"a":"long enough"})"), "network_unavailable", [](auto& it) { it.cut = 9; });
    add("nothing", reply("{}"), "network_unavailable", [](auto& it) { it.lost = true; });
  }
  void whatTheServiceSaysIsHeard() {
    QFETCH(ServiceReply, reply);
    QFETCH(QString, result);
    Setting all;
    all.service.next("GET").answer(reply);
    // Without a second loss, a repeated GET would meet the 404 that stands for nothing planned,
    // and the row would see that instead of the failure.
    if (reply.lost) all.service.next("GET").answer(reply);  // reading may be tried again
    QCOMPARE(all.resultOf(all.request()), result);
  }

  void aWriteIsSentOnce_data() {
    QTest::addColumn<QByteArray>("body");
    QTest::newRow("text") << QByteArray(R"({"a":"岚"})");
    QTest::newRow("empty") << QByteArray();
  }
  void aWriteIsSentOnce() {
    QFETCH(QByteArray, body);
    Setting all;
    const Warnings warnings;
    // The POST then goes out on a connection that was used before. When such a one breaks, an HTTP
    // client is tempted to send again, which could carry out a write twice.
    QCOMPARE(all.resultOf(all.request()), R"(404 {"error":"not_found"})");  // the connection stays open
    all.service.next("POST").loseReply();
    QCOMPARE(all.resultOf(all.request("POST", body)), "network_unavailable");
    // Gives a wrongful repeat the time to arrive; the two requests counted below are the GET and a
    // single POST.
    QTest::qWait(50);
    QCOMPARE(all.service.requests.size(), 2u);
    QCOMPARE(all.service.requests[1].body, body);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void nothingIsRemembered() {
    Setting all;
    ServiceReply cookie = reply("{}");
    cookie.headers["Set-Cookie"] = "a=b; Path=/";
    all.service.next("GET").answer(cookie);
    all.resultOf(all.request());
    // No answer is planned for this one: what counts is what it sends, not what it gets.
    all.resultOf(all.request());
    const auto headers = all.service.requests[1].headers;
    QVERIFY(!headers.contains("cookie"));
  }

  void whatTheAskerKnowsIsNotReadAgain() {
    Setting all;
    const QByteArray known = R"({"a":1})";
    auto request = all.request();
    // Gets the raw bytes. If it says yes, the body stays an empty object and the status is still
    // reported, hence "200 {}".
    request.isKnown = [known](const QByteArray& bytes) { return bytes == known; };
    for (const QByteArray& body : {known, QByteArray(R"({"a":2})")}) {
      all.service.next("GET").answer(reply(body));
      QCOMPARE(all.resultOf(request), body == known ? "200 {}" : R"(200 {"a":2})");
    }
  }

  void theServiceSaysWhatTimeItIs() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    ServiceReply dated = reply("{}");
    // The test clock runs eight hours ahead of GMT, so this is 05:00 on the 10th. The program
    // believes it is 08:00 and is thus 3 hours ahead.
    dated.headers["Date"] = "Sun, 09 Mar 2025 21:00:00 GMT";
    all.service.next("GET").answer(dated);
    all.resultOf(all.request());
    QVERIFY(holderOf(cloudTransportProvider).ahead == 3h);
  }

  void twentySecondsAreForAllOfIt() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    all.service.next("GET").drip();
    all.asker.ask(all.request());
    // The clock may move only when the request has arrived, or the seconds would pass while the
    // connection is still being made.
    QTRY_COMPARE(all.service.requests.size(), 1u);
    // Bytes keep dripping in, yet they do not start the time anew: after 19 seconds there is no
    // result, and the twentieth brings the timeout.
    for (int second = 0; second < 19; ++second) {
      clock.pass(1s);
      QTest::qWait(2);
    }
    QCOMPARE(all.asker.result, "");
    clock.pass(1s);
    QTRY_COMPARE(all.asker.result, "timeout");
  }

  void aSlowLineBringsALongAnswerAllTheSame() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    // 16,000 bytes a second need about 25 seconds for this body, more than the 20 at which a mere
    // trickle ends. Data that comes at such a rate has to win more time.
    all.service.next("GET").answer(reply("{\"a\":\"" + QByteArray(400'000, 'v') + "\"}")).drip(16'000);
    all.asker.ask(all.request());
    QTRY_COMPARE(all.service.requests.size(), 1u);
    for (int second = 0; second < 30 && all.asker.result.isEmpty(); ++second) {
      clock.pass(1s);
      QTest::qWait(20);
    }
    QTRY_VERIFY(all.asker.result.startsWith("200"));
  }

  void afterADeadConnectionComesANewOne() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    Road road(all.server.serverPort());
    auto request = all.request();
    request.address.setPort(road.serverPort());
    // Two requests at once need two connections, and both stay open afterwards. After a breakdown
    // both are dead, so giving up just the one that timed out would lead the next request into the
    // other.
    const auto askTwiceAtOnce = [&] {
      Asker other;
      other.ask(request);
      all.resultOf(request);
      // other must not go out of scope while its coroutine still writes to it.
      QTRY_VERIFY(!other.result.isEmpty());
    };
    askTwiceAtOnce();
    road.breakDown();
    all.asker.result.clear();
    all.asker.ask(request);
    // Lets the request go out into the dead connection before its time runs.
    QTest::qWait(50);
    clock.pass(20s);
    QTRY_COMPARE(all.asker.result, "timeout");
    QVERIFY(all.resultOf(request).startsWith("404"));

    askTwiceAtOnce();
    road.breakDown();
    // No request times out first this time. The jump alone must make the old connections be
    // dropped; otherwise this request would hang, as nobody moves the clock on.
    clock.jumpTo("2025-03-10T09:00");  // the machine slept
    QVERIFY(all.resultOf(request).startsWith("404"));
  }

  void behindAProxyItGoesThroughThat() {
    Setting all;
    const Road road(all.server.serverPort(), true);
    qputenv("https_proxy", "http://localhost:" + QByteArray::number(road.serverPort()));
    auto request = all.request();
    // Nobody has to resolve this name: it travels in the CONNECT line, and Road leads to the local
    // service whatever the goal.
    request.address = QUrl("https://cloud.test/v1/thing");
    const QString result = all.resultOf(request);
    const QString here = all.resultOf(all.request());
    // Comes before the checks, since a failed one leaves the test at once and the variable would
    // stay for the tests after it.
    qunsetenv("https_proxy");
    QVERIFY2(result.startsWith("404"), qPrintable(result));
    QVERIFY2(here.startsWith("404"), qPrintable(here));
    // One entry, although two requests were made: the one to the local address went past the
    // proxy.
    QCOMPARE(road.goals, QByteArrayList{"CONNECT cloud.test:443 HTTP/1.1"});
  }

  void aFileComesPieceByPiece_data() {
    QTest::addColumn<ServiceReply>("reply");
    QTest::addColumn<QString>("result");
    const auto add = [](
                         const char* name, const char* result,
                         std::function<void(ServiceReply&)> change = [](ServiceReply&) {}) {
      // Size, type and Cache-Control are what the test below demands in request.file, so they
      // change together; most rows spoil one of them.
      ServiceReply reply{.headers = {{"Content-Type", "video/mp4"}, {"Cache-Control", "no-store"}},
                         .body = QByteArray(5'000'000, 'v')};
      change(reply);
      QTest::newRow(name) << reply << result;
    };
    add("all of it", "200 {}");
    add("refused", R"(403 {"error":"no"})",
        [](auto& it) { it = {.status = 403, .body = R"({"error":"no"})"}; });
    add("one byte less", "invalid_response", [](auto& it) { it.body.chop(1); });
    add("a part of it", "invalid_response", [](auto& it) { it.status = 206; });
    add("another type", "invalid_response", [](auto& it) { it.headers["Content-Type"] = "image/png"; });
    add("to be kept", "invalid_response", [](auto& it) { it.headers["Cache-Control"] = "public"; });
    add("broken off", "network_unavailable", [](auto& it) { it.cut = 4'000'000; });
  }
  void aFileComesPieceByPiece() {
    QFETCH(ServiceReply, reply);
    QFETCH(QString, result);
    Setting all;
    qint64 taken = 0, largest = 0;
    CloudRequest request = all.request();
    request.file = {.bytes = 5'000'000,
                    .type = "video/mp4",
                    .take =
                        [&](const QByteArray& piece) {
                          taken += piece.size();
                          largest = std::max<qint64>(largest, piece.size());
                        },
                    .headers = {{"Cache-Control", "no-store"}}};
    all.service.next("GET").answer(reply);
    QCOMPARE(all.resultOf(request), result);
    // A refused reply must not hand over a single piece. For the row that is one byte short this
    // means that the length is checked before the content is passed on.
    if (reply.cut)  // what lay in the buffers may be lost
      QVERIFY(taken > 3'000'000 && taken <= *reply.cut);
    else
      QCOMPARE(taken, result == "200 {}" ? 5'000'000 : 0);
    // Shows that the 5 MB are not gathered first and handed over in one go.
    QVERIFY(largest < 1'000'000);

    request.file->take = [](const QByteArray&) { throw CloudFailure("local_storage_failed"); };
    all.service.next("GET").answer(reply);
    // Where nothing was taken the reply is refused before take is called, so a failure thrown in
    // it could not show.
    if (taken) QCOMPARE(all.resultOf(request), "local_storage_failed");

    int pieces = 0;
    // A copy of until shares its state with the request, so cancelling from within take ends the
    // transfer. Just one piece may come: none follows once it is cancelled.
    request.file->take = [&, until = request.until](const QByteArray&) {
      ++pieces;
      until.cancel();
    };
    all.service.next("GET").answer(reply);
    if (taken) QCOMPARE(all.resultOf(request), "cancelled");
    QCOMPARE(pieces, taken ? 1 : 0);
  }

  void aSlowFileArrivesAllTheSame() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    qint64 taken = 0;
    CloudRequest request = all.request();
    request.file = {
        .bytes = 60, .type = "video/mp4", .take = [&](const QByteArray& it) { taken += it.size(); }};
    all.service.next("GET")
        .answer({.headers = {{"Content-Type", "video/mp4"}, {"Date", "Mon, 10 Mar 2025 00:00:00 GMT"}},
                 .body = QByteArray(60, 'v')})
        .drip();
    all.asker.ask(request);
    QTRY_COMPARE(all.service.requests.size(), 1u);
    // One byte a second for a minute, three times what an ordinary answer gets: a file may take as
    // long as it keeps coming.
    for (int second = 1; second <= 60; ++second) {
      clock.pass(1s);
      QTRY_COMPARE(taken, second);
    }
    QTRY_COMPARE(all.asker.result, "200 {}");
    // The header named 08:00, the time of the start, and the clock now shows 08:01. Compared only
    // at the end, the difference would be 60 seconds.
    QVERIFY(holderOf(cloudTransportProvider).ahead < 10s);  // it said the time a minute ago
  }

  // The toolkit opens six connections: one more has to wait for as long as the others take.
  void nobodyIsLateWhoWaitsInLine() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    CloudRequest request = all.request();
    request.file = {.bytes = 30, .type = "video/mp4", .take = [](const QByteArray&) {}};
    std::array<Asker, 7> askers;
    for (auto& asker : askers) {
      all.service.next("GET")
          .answer({.headers = {{"Content-Type", "video/mp4"}}, .body = QByteArray(30, 'v')})
          .drip();
      asker.ask(request);
    }
    // Six requests arrive at once and take 30 seconds for their 30 bytes; the seventh is sent
    // after that and needs 30 more. Its wait is longer than the 20 seconds of a timeout, so
    // waiting in line must not count.
    for (size_t come : {6, 7}) {
      QTRY_COMPARE(all.service.requests.size(), come);
      for (int second = 0; second < 30; ++second) {
        clock.pass(1s);
        QTest::qWait(5);
      }
    }
    for (const auto& asker : askers) QTRY_COMPARE(asker.result, "200 {}");
  }

  void aSlowLineTakesALongBodyAllTheSame() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    Road road(all.server.serverPort());
    auto request = all.request("POST", QByteArray(4 * 1024 * 1024, 'v'));
    request.address.setPort(road.serverPort());
    auto greeting = request;
    greeting.body.clear();
    // Opens the connection while the road still leads both ways; the handshake could not be
    // finished once it is closed.
    all.resultOf(greeting);
    road.closed = true;  // all of it lies in the buffers of the system
    all.asker.result.clear();
    all.asker.ask(request);
    QTest::qWait(300);
    clock.pass(40s);
    QTest::qWait(10);
    // 40 seconds without a sign from the service are no timeout here: the time allowed has to grow
    // with the 4 MiB to be sent.
    QCOMPARE(all.asker.result, "");
    road.closed = false;
    road.open();
    // Real seconds, not those of the test clock, as all of the body now has to pass the relay.
    QTRY_VERIFY_WITH_TIMEOUT(all.asker.result.startsWith("404"), 30'000);
  }

  void aLongFileKeepsNoOtherConnectionAlive() {
    TestClock clock("2025-03-10T08:00");
    Setting all;
    Road road(all.server.serverPort());
    CloudRequest request = all.request();
    request.address.setPort(road.serverPort());
    CloudRequest video = request;
    video.file = {.bytes = 60, .type = "video/mp4", .take = [](const QByteArray&) {}};
    all.service.next("GET")
        .answer({.headers = {{"Content-Type", "video/mp4"}}, .body = QByteArray(60, 'v')})
        .drip();
    Asker other;
    // The video goes first and so has the oldest connection, the one that breakDown(1) spares.
    other.ask(video);
    QTRY_COMPARE(all.service.requests.size(), 1u);
    QVERIFY(all.resultOf(request).startsWith("404"));
    road.breakDown(1);
    // The video brings a byte each second meanwhile. That must not pass for a sign of life of the
    // dead connection beside it.
    for (int second = 0; second < 30; ++second) {
      clock.pass(1s);
      QTest::qWait(5);
    }
    all.asker.result.clear();
    all.asker.ask(request);
    QTRY_VERIFY(all.asker.result.startsWith("404"));
    // 30 of the 60 bytes are there, so the video is still under way: dropping the dead connection
    // must not have ended it.
    QCOMPARE(other.result, "");
  }

  void whoeverAskedCanEndIt() {
    Setting all;
    all.service.next("GET").drip();
    const auto request = all.request();
    all.asker.ask(request);
    QTRY_COMPARE(all.service.requests.size(), 1u);
    request.until.cancel();
    QTRY_COMPARE(all.asker.result, "cancelled");
    // The same request stays cancelled, so asking again ends at once and not with a 404.
    QCOMPARE(all.resultOf(request), "cancelled");
  }

  void aStrangerIsNotBelieved() {
    Setting all;
    const ServiceServer later(all.service);  // from now on only its certificate is trusted
    QCOMPARE(all.resultOf(all.request()), "network_unavailable");
    // The connection fails at the certificate, before any part of the request is sent.
    QVERIFY(all.service.requests.empty());
  }

  void theProgramEndsMeanwhile() {
    // On the heap, so that the test can destroy everything while a request is still under way.
    auto all = std::make_unique<Setting>();
    all->service.next("GET").drip();
    all->asker.ask(all->request());
    QTRY_COMPARE(all->service.requests.size(), 1u);
    all.reset();
    // Lets the event loop deliver what was left over. Nothing is compared: an access to the
    // destroyed objects would show as a crash.
    QTest::qWait(10);
  }
};

QTEST_MAIN(CloudTransportTest)
#include "cloud_transport_test.moc"
