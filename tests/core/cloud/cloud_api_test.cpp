/*
 * Checks the client's own rules at the border to the service: how a request is dressed, what is
 * refused before it is sent, and how replies and refusals are judged. Tables hold one request each
 * as a function from a Setting to the failure it ends with, so a single test body can run very
 * different calls. The service answers with what a test has prepared for it, and Setting gathers
 * the codes with which the client gave up a session.
 */
#include <QtTest>

#include "cloud/service_transport.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"

// Serves as the id of the account, the entry, the challenge and the device alike, since these
// tests look at the form of ids and at whether they agree.
static const QString id = "8f2b9c1e-0d3a-4e5f-9a6b-7c8d9e0f1a2b";

// The client and a service that answers what a test tells it to.
struct Setting {
  TestClock clock{"2025-03-01T10:00"};
  TestApp app;
  CloudService service;
  std::shared_ptr<CloudApi> api;
  std::shared_ptr<CloudSignIn> cloud;
  // The sign-in asks for this through the function it is given below, so a test can end the
  // sign-in while a request is under way.
  bool wanted = true;
  QStringList rejected;  // the codes for which a session was given up

  Setting() {
    goOnline(service);
    api = std::make_shared<CloudApi>(CloudEndpoint::validate("https://service.example", "eu"),
                                     holderOf(cloudTransportProvider), CloudApi::Options());
    QObject::connect(api.get(), &CloudApi::sessionRejected,
                     [this](const auto&, const CloudFailure& failure) { rejected += failure.code; });
    cloud = std::make_shared<CloudSignIn>(api, session(), [this] { return wanted; });
  }

  // Matches the endpoint above in origin and region and is valid for an hour. Tests that need a
  // bad session change a copy in one respect.
  static CloudSession session() {
    return {.accountId = id,
            .accessToken = QString(43, 'a'),
            .dataRegion = "eu",
            .origin = "https://service.example",
            .expiresAt = Instant::now() + std::chrono::hours(1)};
  }

  // The code of the failure, with the status if there is one; else "".
  template<class T>
  QString failureOf(Job<T> job) {
    // Other exceptions than CloudFailure are not caught, so they are not mistaken for an expected
    // refusal.
    try {
      resultOf(std::move(job));
    } catch (const CloudFailure& failure) {
      return failure.code + (failure.status ? ' ' + QString::number(*failure.status) : "");
    }
    return "";
  }
};

// One request of each kind, and what comes of it.
using Ask = std::function<QString(Setting&)>;
// QTest keeps the columns of a table as QVariant, which needs to know the type.
Q_DECLARE_METATYPE(Ask)

static CloudWrite post(const char* path) { return CloudWrite::make("POST", path, Json::object()); }

class CloudApiTest : public QObject {
  Q_OBJECT

 private slots:
  void aRequestIsDressed() {
    Setting all;
    all.service.next("POST").answer({.body = R"({"a":5.0})"});
    const auto write = CloudWrite::make("POST", "/v1/a", {{"b", "岚"}});
    // The number must come back as 5.0; a client that turned it into 5 would change the content.
    QCOMPARE(writeJson(resultOf(all.api->write(all.session(), write))), R"({"a":5.0})");
    const auto& sent = all.service.requests.at(0);
    // The character goes out as it is, not as an escape sequence.
    QCOMPARE(sent.body, R"({"b":"岚"})");
    QCOMPARE(sent.headers.at("authorization"), "Bearer " + QByteArray(43, 'a'));
    // The key comes from the write itself, so sending the same write again repeats the key.
    QCOMPARE(sent.headers.at("idempotency-key"), write.key);
    QCOMPARE(sent.headers.at("accept"), "application/json");
    QCOMPARE(sent.headers.at("content-type"), "application/json");
  }

  void aRefusalBecomesAFailure_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QByteArray>("body");
    QTest::addColumn<QString>("failure");
    QTest::addColumn<bool>("rejects");
    const auto add = [](int status, const QByteArray& body, const char* failure, bool rejects = false) {
      QTest::newRow(qPrintable(QString::number(status) + body.left(40)))
          << status << body << failure << rejects;
    };
    add(404, R"({"error":"not_found"})", "not_found 404");
    // A code counts only in its strict form. Capitals, hyphens, a line break at the end or 65
    // letters turn it into server_error, with the status kept.
    add(409, R"({"error":"Not_found"})", "server_error 409");
    add(409, R"({"error":"not-found"})", "server_error 409");
    // In the raw string this is the JSON escape for a line break, so the code really ends with
    // one. A pattern closed with a plain $ would let it through.
    add(409, R"({"error":"not_found\n"})", "server_error 409");
    add(409, "{\"error\":\"" + QByteArray(65, 'a') + "\"}", "server_error 409");
    add(500, R"({"error":5})", "server_error 500");
    // A 401 gives up the session even without a code, whereas a 403 does so for identity_mismatch
    // but not for read_only.
    add(401, R"({})", "server_error 401", true);
    add(403, R"({"error":"identity_mismatch"})", "identity_mismatch 403", true);
    add(403, R"({"error":"read_only"})", "read_only 403");
    // A redirect is not followed, and its failure carries no status.
    add(302, "{}", "redirect_refused");
    // Valid JSON, but a list where an object is expected.
    add(200, "[]", "invalid_response");
  }
  void aRefusalBecomesAFailure() {
    QFETCH(int, status);
    QFETCH(QByteArray, body);
    QFETCH(QString, failure);
    QFETCH(bool, rejects);
    Setting all;
    // The signed-in round comes first and may give up a session once. The round without a session
    // must add nothing, so the count stays at 1 or 0 after both.
    for (const bool signedIn : {true, false}) {
      all.service.next("GET").answer({.status = status, .body = body});
      CloudCall call{.method = "GET", .path = "/v1/a"};
      if (signedIn) call.session = all.session();
      QCOMPARE(all.failureOf(all.api->request(call)), failure);
      QCOMPARE(all.rejected.size(), rejects ? 1 : 0);
    }
  }

  void whatIsWrongIsNotSent_data() {
    QTest::addColumn<Ask>("ask");
    QTest::addColumn<QString>("failure");
    QTest::addColumn<bool>("rejects");
    const auto add = [](const char* name, const char* failure, Ask ask, bool rejects = false) {
      QTest::newRow(name) << ask << failure << rejects;
    };
    // Makes a request out of a change to a valid session, so each row shows just what is wrong
    // with it.
    const auto with = [](auto change) {
      return [change](Setting& all) {
        auto session = all.session();
        change(session);
        return all.failureOf(all.api->verify(session));
      };
    };
    // The expiry equals the present moment, and that already counts as expired.
    add("expired", "session_expired", with([](auto& it) { it.expiresAt = Instant::now(); }), true);
    add("other service", "region_mismatch", with([](auto& it) { it.origin = "https://b.example"; }), true);
    add("other region", "region_mismatch", with([](auto& it) { it.dataRegion = "us"; }), true);
    add("deleting write", "invalid_request", [](auto& all) {
      return all.failureOf(all.api->write(all.session(), CloudWrite::make("DELETE", "/v1/a", {})));
    });
    // Built member by member because make would not leave the key empty.
    add("write without key", "invalid_request", [](auto& all) {
      return all.failureOf(all.api->write(all.session(), CloudWrite{"POST", "/v1/a", "{}", ""}));
    });
    add("path", "invalid_request",
        [](auto& all) { return all.failureOf(all.api->write(all.session(), post("/v1/../a"))); });
    // The mode for asking about a deletion is refused for an ordinary path, even with a valid
    // session.
    add("after a deletion", "invalid_request", [](auto& all) {
      return all.failureOf(all.api->request(
          {.method = "GET", .path = "/v1/me", .session = all.session(), .deletionReceiptOnly = true}));
    });
    // The methods for signing in accept a write for their own path and no other, although these
    // two are well formed.
    add("code elsewhere", "invalid_request",
        [](auto& all) { return all.failureOf(all.api->requestEmailCode(post("/v1/auth/email/login"))); });
    add("sign-in elsewhere", "invalid_request",
        [](auto& all) { return all.failureOf(all.api->emailSignIn(post("/v1/auth/email/code"))); });
    // The path is right, but the body lacks the token and the confirmation.
    add("unconfirmed deletion", "invalid_request", [](auto& all) {
      return all.failureOf(all.api->submitAccountDeletionReceipt(all.session(), post("/v1/account/delete")));
    });
    // Ids are lower case; the same one in capitals is refused.
    add("device without id", "invalid_request",
        [](auto& all) { return all.failureOf(all.api->revokeDeviceSession(all.session(), id.toUpper())); });
    // The operation named and the path of the write must agree: this write puts the entry in the
    // trash, but is settled as a save.
    add("settling another operation", "invalid_request", [](auto& all) {
      const auto trash = CloudWrite::make("POST", "/v1/journal/" + id + "/trash", {});
      return all.failureOf(settleJournalWrite(*all.cloud, id, "save", trash));
    });
    // The snapshot has 3 entries in total, so a page from 4 on cannot exist.
    add("beyond the snapshot", "invalid_request",
        [](auto& all) { return all.failureOf(snapshotPage(*all.cloud, {.accountId = id, .total = 3}, 4)); });
    add("unknown reaction", "invalid_request",
        [](auto& all) { return all.failureOf(setJournalReaction(*all.cloud, id, "like")); });
  }
  void whatIsWrongIsNotSent() {
    QFETCH(Ask, ask);
    QFETCH(bool, rejects);
    Setting all;
    // Compares with the column "failure" of the current row.
    QTEST(ask(all), "failure");
    QCOMPARE(all.rejected.size(), rejects ? 1 : 0);
    // The point of the table: the refusal came from the client, before anything reached the
    // service.
    QVERIFY(all.service.requests.empty());
  }

  void repliesAreChecked_data() {
    QTest::addColumn<Ask>("ask");
    QTest::addColumn<QByteArray>("reply");
    QTest::addColumn<QString>("failure");
    const auto add = [](const char* name, const Ask& ask, const QByteArray& reply, const char* failure = "") {
      QTest::newRow(name) << ask << reply << failure;
    };
    const auto with = [](const Json& members) { return writeJson(members).toUtf8(); };
    const Ask verify = [](auto& all) { return all.failureOf(all.api->verify(all.session())); };
    const QByteArray me = with({{"account_id", id}, {"data_region", "eu"}});
    add("me", verify, me);
    add("another account", verify, R"({"account_id":"a","data_region":"eu"})", "identity_mismatch");
    // The account is wrong here too, yet the missing region is what is reported, so the region is
    // judged before the account.
    add("another region", verify, R"({"account_id":"a"})", "region_mismatch");

    const Ask code = [](auto& all) {
      return all.failureOf(all.api->requestEmailCode(post("/v1/auth/email/code")));
    };
    const QByteArray challenge = with({{"data_region", "eu"},
                                       {"challenge_id", id},
                                       {"expires_at", "2025-03-01T02:10:00Z"},
                                       {"retry_after_seconds", 60}});
    // Takes the reply by value and replaces all occurrences, so the good reply stays as it is for
    // the following rows.
    const auto but = [](QByteArray reply, const char* before, const char* now) {
      return reply.replace(before, now);
    };
    add("code", code, challenge);
    // A wait of 30 seconds is shorter than the client accepts; 60 passes.
    add("code, too soon", code, but(challenge, "60", "30"), "invalid_response");
    // The test clock's 10:00, eight hours ahead of UTC, is 02:00 UTC, so the changed expiry is no
    // longer in the future.
    add("code, expired", code, but(challenge, "02:10", "02:00"), "invalid_response");
    // A time without a zone could mean different moments, so it is refused, not guessed.
    add("code, no zone", code, but(challenge, "00Z", "00"), "invalid_response");
    add("code, other region", code, but(challenge, "eu", "us"), "region_mismatch");

    // Gives the origin on success, to show that the session takes it from the endpoint and not
    // from the "x" in the reply. Failures come without their status here.
    const Ask signIn = [](auto& all) -> QString {
      auto job = all.api->emailSignIn(post("/v1/auth/email/login"));
      try {
        return resultOf(std::move(job)).origin;
      } catch (const CloudFailure& failure) {
        return failure.code;
      }
    };
    const QByteArray session = with({{"account_id", id},
                                     {"access_token", QString(43, 'a')},
                                     {"data_region", "eu"},
                                     {"origin", "x"},
                                     {"expires_at", "2025-04-01T00:00:00Z"}});
    add("sign-in", signIn, session, "https://service.example");
    // Replaces 14 groups of three and leaves one letter over, so the token shrinks from 43 to 29
    // characters.
    add("sign-in, short token", signIn, but(session, "aaa", "aa"), "invalid_response");
    // Midnight UTC on the first of March lies before the test clock's time.
    add("sign-in, expired", signIn, but(session, "04-01", "03-01"), "session_expired");
    add("sign-in, other region", signIn, but(session, "eu", "us"), "region_mismatch");

    const Ask confirm = [](auto& all) {
      return all.failureOf(all.api->confirmEmail(post("/v1/auth/email/register")));
    };
    add("registered", confirm, R"({"completed":true})");
    // A successful status is not enough; the reply must say that it is completed.
    add("not registered", confirm, R"({"completed":false})", "invalid_response");

    const Ask devices = [](auto& all) { return all.failureOf(all.api->deviceSessions(all.session())); };
    const QByteArray device = with({{"id", id},
                                    {"device_id", ""},
                                    {"device_name", ""},
                                    {"platform", ""},
                                    {"app_version", ""},
                                    {"created_at", "2025-01-01T00:00:00Z"},
                                    {"last_seen_at", "2025-01-01T00:00:00Z"},
                                    {"expires_at", "2026-01-01T00:00:00Z"},
                                    {"is_current", true}});
    add("no devices", devices, R"({"sessions":[]})");
    add("one device", devices, "{\"sessions\":[" + device + "]}");
    // The same id twice, both times as the current device: the whole list is refused.
    add("this device twice", devices, "{\"sessions\":[" + device + ',' + device + "]}", "invalid_response");

    const Ask babies = [](auto& all) { return all.failureOf(all.api->babies(all.session())); };
    add("no babies", babies, R"({"babies":[]})");
    add("a number among the babies", babies, R"({"babies":[5]})", "invalid_response");
    add("babies missing", babies, "{}", "invalid_response");

    // Made once and shared by the rows, because the reply has to name the key and digest of the
    // very write that is settled.
    const CloudWrite save = CloudWrite::make("PUT", "/v1/journal/" + id, Json::object());
    const Ask settle = [save](auto& all) {
      return all.failureOf(settleJournalWrite(*all.cloud, id, "save", save));
    };
    const QByteArray cancelled = with({{"account_id", id},
                                       {"entry_id", id},
                                       {"key", save.key},
                                       {"request_hash", save.digest()},
                                       {"state", "cancelled"},
                                       {"entry", nullptr}});
    add("cancelled", settle, cancelled);
    // The quotes keep "entry_id" out of the replacement. A cancelled write has no entry, but the
    // reply must say so with a null.
    add("cancelled, no word of the entry", settle, but(cancelled, "\"entry\"", "\"e\""), "invalid_response");
    // Swaps the key for another well-formed id, so it is the disagreement that is refused, not the
    // form.
    add("another request cancelled", settle, but(cancelled, save.key.toUtf8(), id.toUtf8()),
        "invalid_response");
    // A committed write must come with its entry, and here that is still null.
    add("committed without its entry", settle, but(cancelled, "cancelled", "committed"), "invalid_response");

    const Ask status = [](auto& all) { return all.failureOf(all.cloud->restoreGeneration()); };
    const QByteArray generation =
        with({{"account_id", id}, {"data_region", "eu"}, {"restore_generation", 1}, {"change_watermark", 0}});
    add("generation", status, generation);
    // Generations start at 1, so 0 is no valid answer, while a watermark of 0 is.
    add("no generation", status, but(generation, "1,", "0,"), "invalid_response");
    // A foreign region is reported as invalid_response here, unlike in the replies about the
    // account above.
    add("generation elsewhere", status, but(generation, "eu", "us"), "invalid_response");

    const Ask others = [](auto& all) {
      return all.failureOf(all.api->revokeOtherDeviceSessions(all.session()));
    };
    add("others signed out", others, R"({"revoked_count":0})");
    // No other session to sign out is a normal result, but a negative count is not.
    add("fewer than none", others, R"({"revoked_count":-1})", "invalid_response");
  }
  void repliesAreChecked() {
    QFETCH(Ask, ask);
    QFETCH(QByteArray, reply);
    Setting all;
    all.service.next("").answer({.body = reply});
    QTEST(ask(all), "failure");
  }

  void noAnswerCountsOnceTheSignInIsOver_data() {
    QTest::addColumn<int>("status");
    QTest::addColumn<QByteArray>("reply");
    QTest::addColumn<QString>("failure");
    // Once the sign-in is over, success and an ordinary refusal both become session_changed. The
    // 401 keeps its own code, since it tells why the sign-in ended.
    QTest::newRow("done") << 200 << QByteArray("{}") << "session_changed";
    QTest::newRow("refused") << 409 << QByteArray(R"({"error":"version_conflict"})") << "session_changed";
    QTest::newRow("why it is over") << 401 << QByteArray(R"({"error":"session_expired"})")
                                    << "session_expired 401";
  }
  void noAnswerCountsOnceTheSignInIsOver() {
    QFETCH(int, status);
    QFETCH(QByteArray, reply);
    Setting all;
    // The sign-in ends while the request is under way, after it was sent and before its reply is
    // judged.
    all.service.next("POST").answer({.status = status, .body = reply}).during([&] { all.wanted = false; });
    QTEST(all.failureOf(all.cloud->write(post("/v1/a"))), "failure");
  }

  void anEndedSessionMayAskAboutItsDeletion() {
    Setting all;
    auto session = all.session();
    // Elsewhere an expired session is stopped before sending; this question must still go out,
    // hence the single request below.
    session.expiresAt = Instant::now();
    all.service.next("GET").answer({.status = 401, .body = R"({"error":"session_expired"})"});
    QCOMPARE(all.failureOf(all.api->accountDeletionStatus(session)), "session_expired 401");
    QCOMPARE(all.service.requests.size(), 1u);
    // The 401 does not give up the session here, unlike for other requests.
    QCOMPARE(all.rejected, QStringList());
  }

  void eachRevocationIsARequestOfItsOwn() {
    Setting all;
    // Two identical calls must carry different keys. With a shared key the service could take the
    // second for a repetition of the first.
    for (int i = 0; i < 2; ++i) {
      all.service.next("POST").answer({.body = R"({"revoked":true})"});
      QCOMPARE(all.failureOf(all.api->revokeDeviceSession(all.session(), id)), "");
    }
    const auto& sent = all.service.requests;
    QCOMPARE(sent[0].path, "/v1/auth/sessions/" + id + "/revoke");
    QVERIFY(sent[0].headers.at("idempotency-key") != sent[1].headers.at("idempotency-key"));
  }
};

QTEST_MAIN(CloudApiTest)
#include "cloud_api_test.moc"
