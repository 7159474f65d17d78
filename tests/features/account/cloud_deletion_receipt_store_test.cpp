/*
 * Runs the deletion receipt store against the keyring of TestApp and looks at what its entry
 * holds. prepare() stores the deletion request together with its session, accept() records the
 * status that came back, and read() finds the receipt again for its endpoint. A receipt stays open
 * until a completed status is accepted, and until then no other request can take its place. The
 * damage tests edit the stored text itself, so they depend on how the JSON is spelled.
 */
#include "features/account/services/cloud_deletion_receipt_store.h"

#include <QtTest>

#include "support/job_result.h"
#include "support/test_app.h"

using namespace std::chrono_literals;

static const CloudEndpoint endpoint = CloudEndpoint::validate("https://service.example", "eu");
static constexpr auto accountId = "8f2b9c1e-0d3a-4e5f-9a6b-7c8d9e0f1a2b";
static constexpr auto entryName = "tandri.cloud.deletion-receipt.v1";

static CloudDeletionReceiptStore& store() { return holderOf(cloudDeletionReceiptStoreProvider); }

class CloudDeletionReceiptStoreTest : public QObject {
  Q_OBJECT

  const CloudSession session{.accountId = accountId,
                             .accessToken = QString(43, 'a'),
                             .dataRegion = endpoint.region,
                             .origin = endpoint.origin(),
                             .expiresAt = *Instant::parse("2030-01-01T00:00:00Z")};
  // The token is a run of one letter, like the session's access token, so a search for four in a
  // row shows whether either is still in the entry.
  const CloudWrite request = CloudWrite::make(
      "POST", "/v1/account/delete", {{"confirmation_token", std::string(32, 't')}, {"confirm", true}});

  // deviceCleanupVerified and externalCopiesRecallable stay false even for completed, so a receipt
  // counts as completed without them.
  static CloudDeletionStatus status(const char* state) {
    const bool done = state == QString("completed");
    const Instant time = *Instant::parse("2025-03-10T08:00:00Z");
    return {.accountId = accountId,
            .state = state,
            .requestedAt = time,
            .purgeAfter = time,
            .completedAt = done ? std::optional(time) : std::nullopt,
            .liveDataCleanedAt = done ? std::optional(time) : std::nullopt,
            .providerRevocationVerified = done,
            .backupCleanupVerified = done,
            .deviceCleanupVerified = false,
            .externalCopiesRecallable = false};
  }

 private slots:
  void oneRequestUntilItIsDone() {
    TestApp app;
    QCOMPARE(
        codeOf(store().prepare(session, CloudWrite::make("POST", "/v1/account/delete", {{"confirm", true}}))),
        "deletion_receipt_invalid");
    QVERIFY(!resultOf(store().read(endpoint)));

    const auto prepared = resultOf(store().prepare(session, request));
    QVERIFY(resultOf(store().read(endpoint))->request == request);
    QVERIFY(!resultOf(store().read(CloudEndpoint::validate("https://other.example", "eu"))));
    // The same request may be prepared twice. With a new key the same body is another request, and
    // that is refused while the first is open.
    QVERIFY(resultOf(store().prepare(session, request)).request == request);
    auto again = request;
    again.key = newCloudID();
    QCOMPARE(codeOf(store().prepare(session, again)), "deletion_receipt_pending");

    QVERIFY(!resultOf(store().accept(prepared, status("pending"))).completed());
    QVERIFY(resultOf(store().read(endpoint))->restrictedSession == session);
    // accept() compares the request with the stored one: a completed status for another key is
    // refused, and the receipt stays open for its own.
    auto other = prepared;
    other.request = again;
    QCOMPARE(codeOf(store().accept(other, status("completed"))), "session_changed");

    QVERIFY(resultOf(store().accept(prepared, status("completed"))).completed());
    // Once completed, the receipt sheds both tokens but can still be read, and prepare() takes a
    // new request again.
    const QString& entry = app.keyring.entries.at(entryName);
    QVERIFY(!entry.contains("aaaa") && !entry.contains("tttt"));
    QVERIFY(resultOf(store().read(endpoint))->completed());
    QVERIFY(!resultOf(store().prepare(session, again)).completed());
  }

  void aDamagedReceiptIsKept_data() {
    QTest::addColumn<bool>("completed");
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::newRow("another version") << false << R"("version":1)" << R"("version":2)";
    QTest::newRow("the session of another region") << false << R"("region":"eu")" << R"("region":"us")";
    QTest::newRow("another request") << false << "/v1/account/delete" << "/v1/account/other";
    QTest::newRow("no status") << false << R"("request":)" << R"("status":1,"request":)";
    // The key alone makes a completed receipt invalid, even with null as its value.
    QTest::newRow("done, and yet there is a request")
        << true << R"("status":)" << R"("request":null,"status":)";
    QTest::newRow("no JSON") << true << "{" << "";
  }
  void aDamagedReceiptIsKept() {
    QFETCH(bool, completed);
    QFETCH(QString, from);
    QFETCH(QString, to);
    TestApp app;
    const auto prepared = resultOf(store().prepare(session, request));
    if (completed) resultOf(store().accept(prepared, status("completed")));
    QString& entry = app.keyring.entries.at(entryName);
    QVERIFY(entry.contains(from));
    const QString damaged = entry.replace(from, to);
    // Damage is reported, not taken for an absent receipt, and neither call may overwrite or
    // remove the entry.
    QCOMPARE(codeOf(store().read(endpoint)), "deletion_receipt_invalid");
    QCOMPARE(codeOf(store().prepare(session, request)), "deletion_receipt_invalid");
    QCOMPARE(app.keyring.entries.at(entryName), damaged);
  }

  void thatOfAnotherInstallationGoes() {
    TestApp app;
    resultOf(store().prepare(session, request));
    // The foreign id goes in front and the real one moves to a key named was, so the JSON stays
    // valid. Such a receipt counts as absent, and reading it removes the entry.
    app.keyring.entries.at(entryName).replace(
        R"("installation_id":")", R"("installation_id":"8f2b9c1e-0d3a-4e5f-9a6b-7c8d9e0f1a2b","was":")");
    QVERIFY(!resultOf(store().read(endpoint)));
    QVERIFY(app.keyring.entries.empty());
  }
};

QTEST_MAIN(CloudDeletionReceiptStoreTest)
#include "cloud_deletion_receipt_store_test.moc"
