/*
 * Checks that a stored session is given only to the installation, service and region it belongs
 * to, and that a kill or a refused step never lets a half-finished change pass for a session. The
 * session lives in the keyring. The mark behind credential_cleanup_required is kept outside it, in
 * the preferences, and so cannot be set when the disk is full. save() and read() also take a
 * callback that says whether the caller is still current.
 */
#include "features/account/services/cloud_session_store.h"

#include <QtTest>

#include "core/cloud/cloud_id.h"
#include "core/runtime/preferences.h"
#include "support/full_disk.h"
#include "support/job_result.h"
#include "support/test_app.h"

using namespace std::chrono_literals;

static const CloudEndpoint endpoint = CloudEndpoint::validate("https://service.example", "eu");
static constexpr auto entryName = "tandri.cloud.session.v1";

// The expiry comes from the clock, so two calls with one letter share the token but can differ in
// the expiry.
static CloudSession sessionWith(QChar letter) {
  return {.accountId = "8f2b9c1e-0d3a-4e5f-9a6b-7c8d9e0f1a2b",
          .accessToken = QString(43, letter),
          .dataRegion = endpoint.region,
          .origin = endpoint.origin(),
          .expiresAt = Instant::now().toUtc() + 24h};
}

static CloudSessionStore& store() { return holderOf(cloudSessionStoreProvider); }
static bool always() { return true; }
static void save(const CloudSession& session) { resultOf(store().save(session, always)); }

// "session", "none" or the code of the failure.
static QString whatIsKept() {
  try {
    return resultOf(store().read(endpoint, always)) ? "session" : "none";
  } catch (const CloudFailure& failure) {
    return failure.code;
  }
}

class CloudSessionStoreTest : public QObject {
  Q_OBJECT

  // All that is left when the program is killed.
  struct Remains {
    std::map<QString, QString> keyring;
    QByteArray preferences;
  };
  static Remains remainsOf(const TestApp& app) {
    QFile file(Preferences::path());
    return {app.keyring.entries, file.open(QFile::ReadOnly) ? file.readAll() : QByteArray()};
  }
  static void bringBack(const Remains& remains, TestApp& app) {
    app.keyring.entries = remains.keyring;
    QFile file(Preferences::path());
    if (file.open(QFile::WriteOnly)) file.write(remains.preferences);
  }
  static QString afterRestart(const Remains& remains) {
    TestApp app;
    bringBack(remains, app);
    // Preferences is one object for the whole process, so it has to read the file that was just
    // put back.
    Preferences::instance().reload();
    return whatIsKept();
  }

 private slots:
  void killedAtAnyMoment_data() {
    QTest::addColumn<QString>("action");
    QTest::addColumn<bool>("fullDisk");
    QTest::addColumn<QString>("refused");
    QTest::addColumn<QStringList>("afterRestart");  // from each moment on
    const QString blocked = "credential_cleanup_required", failed = "secure_storage_failed";
    const auto add = [](const char* action, bool fullDisk, const char* refused, const QStringList& after) {
      QTest::addRow("%s%s %s", action, fullDisk ? ", disk full" : "", refused)
          << action << fullDisk << refused << after;
    };
    // Each list names what a restart finds, from the first moment to the last. A sign-in killed
    // halfway is blocked, not signed in.
    add("sign in", false, "", {"none", blocked, "session"});
    add("sign in", true, "", {"none"});
    add("sign in", false, "read", {"none", blocked, "none"});
    add("sign out", false, "", {blocked, "none"});
    // A sign-out normally blocks first and removes afterwards. Here the block cannot be written,
    // yet the removal still takes place, so a restart finds the session until then and nothing
    // from then on.
    add("sign out", true, "", {"session", "none"});
    add("sign out", false, "remove", {blocked});
    add("sign out", false, "read", {blocked});
    add("clear", false, "", {blocked, "none"});
    add("clear", true, "remove", {"session", "none"});
  }
  void killedAtAnyMoment() {
    QFETCH(QString, action);
    QFETCH(bool, fullDisk);
    QFETCH(QString, refused);
    std::vector<Remains> moments;
    {
      TestApp app;
      // Making the id needs disk space, so it must exist before the disk fills. Doing it here also
      // keeps that change out of the moments.
      cloudInstallationId();
      const auto session = sessionWith('a');
      if (action != "sign in") save(session);
      std::optional<FullDisk> disk;
      if (fullDisk) disk.emplace();
      const auto remember = [&] { moments.push_back(remainsOf(app)); };
      // Its end breaks the connection, so the restarts below do not add to the list while it is
      // being walked.
      QObject observer;
      connect(&Preferences::instance(), &Preferences::changed, &observer, remember);
      app.keyring.before = [&](auto&) { remember(); };
      app.keyring.refuse = [&](const QString& step) {
        // Every text starts with the empty string, so without the first test a row that refuses
        // nothing would refuse each step.
        return !refused.isEmpty() && step.startsWith(refused);
      };
      codeOf(action == "sign in"    ? store().save(session, always)
             : action == "sign out" ? store().clear(session)
                                    : store().clear());
      remember();
      // remember is destroyed before app, so the hook must not go on referring to it.
      app.keyring.before = [](auto&) {};
    }
    QStringList after;
    for (const Remains& remains : moments) {
      QVERIFY(!remains.preferences.contains(sessionWith('a').accessToken.toUtf8()));
      const QString now = afterRestart(remains);
      // Only changes count: none, none, session becomes none, session, while none, blocked, none
      // keeps all three.
      if (after.isEmpty() || after.last() != now) after += now;
    }
    QTEST(after, "afterRestart");
  }

  void onlyItsOwnSessionIsGiven_data() {
    QTest::addColumn<QString>("from");
    QTest::addColumn<QString>("to");
    QTest::newRow("another installation") << "installation_id\":\"" << "installation_id\":\"0";
    QTest::newRow("another service") << "service.example" << "other.example";
    QTest::newRow("another region") << "eu" << "us";
    QTest::newRow("expired") << "at\":\"20" << "at\":\"19";
    QTest::newRow("no session") << "access" << "no";
    QTest::newRow("no JSON") << "{" << "";
  }
  void onlyItsOwnSessionIsGiven() {
    QFETCH(QString, from);
    QFETCH(QString, to);
    TestApp app;
    save(sessionWith('a'));
    QCOMPARE(whatIsKept(), "session");
    QString& entry = app.keyring.entries.at(entryName);
    QVERIFY(entry.contains(from));
    entry.replace(from, to);
    // read() not only withholds such an entry but removes it.
    QCOMPARE(whatIsKept(), "none");
    QVERIFY(app.keyring.entries.empty());
  }

  void aNewerSignInStays() {
    TestApp app;
    const auto older = sessionWith('a'), newer = sessionWith('b');
    save(newer);
    resultOf(store().clear(older));
    QCOMPARE(whatIsKept(), "session");

    const auto signedIn = remainsOf(app);
    resultOf(store().clear());
    bringBack(signedIn, app);  // by the program that runs beside this one
    resultOf(store().clear(older));
    QCOMPARE(whatIsKept(), "session");

    // The expiry does not count when clear() compares sessions: with another one it still removes
    // the stored session.
    auto renewed = newer;
    renewed.expiresAt = Instant::now() + 48h;
    resultOf(store().clear(renewed));
    QCOMPARE(whatIsKept(), "none");
  }

  void aLockedKeyringIsNotEmpty() {
    TestApp app;
    save(sessionWith('a'));
    app.keyring.refuse = [](auto&) { return true; };
    QCOMPARE(whatIsKept(), "secure_storage_failed");
    app.keyring.refuse = [](auto&) { return false; };
    QCOMPARE(whatIsKept(), "session");

    const auto hidden = std::exchange(app.keyring.entries, {});  // some do that, and refuse nothing
    // An entry that cannot be seen is no proof of removal. clear() succeeds but leaves the block,
    // so the session is not given out when it reappears.
    resultOf(store().clear(sessionWith('a')));
    app.keyring.entries = hidden;
    QCOMPARE(whatIsKept(), "credential_cleanup_required");
  }

  void whoeverIsOvertakenChangesNothing() {
    TestApp app;
    save(sessionWith('a'));
    QCOMPARE(codeOf(store().read(endpoint, [] { return false; })), "session_changed");
    QCOMPARE(codeOf(store().save(sessionWith('b'), [] { return false; })), "session_changed");
    QCOMPARE(whatIsKept(), "session");

    bool current = true;  // until it has been written
    app.keyring.before = [&](const QString& step) { current = !step.startsWith("read"); };
    // The hook makes the guard false at a read step and true at the others. Being overtaken this
    // late gives secure_storage_failed, not session_changed, and the entry is gone: neither the
    // new session nor the one it replaced stays.
    QCOMPARE(codeOf(store().save(sessionWith('b'), [&] { return current; })), "secure_storage_failed");
    QVERIFY(app.keyring.entries.empty());
  }

  void oneAfterTheOther() {
    TestApp app;
    auto saving = store().save(sessionWith('a'), always);
    auto clearing = store().clear();
    auto reading = store().read(endpoint, always);
    // All three were started before one was waited for. Nothing is found because they run in the
    // order of their start, the read last.
    QCOMPARE(resultOf(std::move(reading)), std::nullopt);
    QVERIFY(saving.done() && clearing.done());
  }

  void theInstallationHasOneName() {
    TestApp app;
    {
      const FullDisk disk;
      // An id that cannot be stored is not handed out, since it would be lost at the next start.
      QVERIFY_THROWS_EXCEPTION(CloudFailure, cloudInstallationId());
    }
    const QString id = cloudInstallationId();
    QVERIFY(cloudID(id));
    QCOMPARE(cloudInstallationId(), id);
    // Uppercase with an extra letter is no valid id, and it is replaced by a new one, not
    // repaired.
    Preferences::instance().save("tandri_cloud_installation", id.toUpper() + "A");
    QVERIFY(cloudID(cloudInstallationId()) && cloudInstallationId() != id);
  }
};

QTEST_MAIN(CloudSessionStoreTest)
#include "cloud_session_store_test.moc"
