/*
 * Follows the cloud account through sign-in, sign-out, deletion and expiry, and checks that its
 * state agrees with the keyring, the preferences and the service. Program stands for one run of
 * the application; built from a Moment, it is the next run after a kill. The helpers go through
 * global providers, so once a second Program is made they speak to that one, even while the first
 * still exists. Calls on account() return before the work is done, and settledAccount() or
 * message() waits for its end. Faults are set before the call that should meet them.
 */
#include <QtTest>
#include <random>

#include "cloud/routes.h"
#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "core/l10n/app_text.h"
#include "core/runtime/preferences.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_keyring.h"

using namespace std::chrono_literals;

// What a killed program leaves, here and on the service.
struct Moment {
  QByteArray preferences;
  std::map<QString, QString> secrets;
  ServiceState service;
};

// The program from its start on, perhaps after it was killed.
struct Program {
  // The app comes first among the members, so it is there when the path of the preferences is
  // asked for, and the keyring starts with the secrets that were kept. The file is written and
  // reloaded before anybody reads the account, or the start would miss it.
  explicit Program(const Moment& before = {}) : keyring(before.secrets) {
    if (!before.preferences.isEmpty()) {
      QFile file(Preferences::path());
      if (!file.open(QFile::WriteOnly) || file.write(before.preferences) < 0) qFatal("no preferences");
      file.close();
      Preferences::instance().reload();
      service.state = before.service;
    }
    goOnline(service);
  }
  // A check that fails in a destructor could not stop the test, so a complaint of the service ends
  // the run. This covers whatever test makes a Program.
  ~Program() {
    if (!service.complaints().isEmpty()) qFatal("%s", qUtf8Printable(service.complaints().join('\n')));
  }

  Moment now() const {
    QFile file(Preferences::path());
    return {file.open(QFile::ReadOnly) ? file.readAll() : QByteArray(), keyring.entries, service.state};
  }

  // Each moment at which the program could be killed until the account is at rest.
  std::vector<Moment> momentsOf(std::function<void()> action) {
    std::vector<Moment> moments{now()};
    size_t asked = service.requests.size();
    action();
    // One round of the event loop at a time, so that states between two steps can be seen. The
    // comparison comes before the loop ends, so a change in the last round still gets its copy.
    // The account must have settled beforehand, as value is read without a check, and the action
    // has to make it busy at once, or the loop does not run.
    while (read(cloudAccountProvider).value->busy) {
      QCoreApplication::processEvents();
      const Moment next = now();
      const bool other =
          next.preferences != moments.back().preferences || next.secrets != moments.back().secrets;
      if (std::exchange(asked, service.requests.size()) != asked || other) moments.push_back(next);
    }
    return moments;
  }

  const TestApp app;
  CloudService service;
  TestKeyring keyring;
};

static CloudAccountNotifier& account() { return holderOf(cloudAccountProvider); }
// The state holds a function and not a text, so the words are made anew at this call, in the
// language then set. Without one the result is an empty string.
static QString message() {
  const auto state = settledAccount();
  return state.message ? state.message() : QString();
}

// Needs somebody signed in, as the session is taken without a check. Returns while the deletion is
// still under way, so callers wait with settledAccount().
static void deleteAccount() {
  const auto session = *settledAccount().session;
  account().deleteAccount(resultOf(read(cloudApiProvider)->accountDeletionPreview(session)));
}

static std::vector<QByteArray> keysOf(const CloudService& service, const QString& path) {
  std::vector<QByteArray> keys;
  for (const auto& request : service.requests)
    if (request.path == path) keys.push_back(request.headers.at("idempotency-key"));
  return keys;
}

// Looks for the plain UTF-8 bytes, in hidden files too. A file that cannot be opened counts as a
// hit, so it does not let a check pass unread.
static bool isOnDisk(const Program& program, const QString& secret) {
  QDirIterator files(program.app.folder.path(), QDir::Files | QDir::Hidden, QDirIterator::Subdirectories);
  while (files.hasNext()) {
    QFile file(files.next());
    if (!file.open(QFile::ReadOnly) || file.readAll().contains(secret.toUtf8())) return true;
  }
  return false;
}

class CloudAccountTest : public QObject {
  Q_OBJECT

 private slots:
  void aSessionOutlivesTheProgram() {
    Program program;
    QVERIFY(!settledAccount().session);
    accountOf(program.service.state, "mei@example.com");
    account().login(" Mei@Example.com ", CloudService::password);
    QVERIFY(settledAccount().verified);
    QVERIFY(!isOnDisk(program, settledAccount().session->accessToken));
    QVERIFY(!isOnDisk(program, CloudService::password));
    // From here on account() means next, not program, and the keyring and sessions looked at below
    // are those of next. A restored session is usable, but unverified until verify has asked the
    // service.
    const Program next(program.now());
    QVERIFY(settledAccount().usable() && !settledAccount().verified);
    account().verify();
    QVERIFY(settledAccount().verified);
    account().logout();
    QCOMPARE(message(), "已退出登录。本机记录未删除。");
    AppText::setLanguage(AppLanguage::english);
    QCOMPARE(message(), "You're signed out. Your records on this device weren't deleted.");
    AppText::setLanguage(AppLanguage::simplified);
    QVERIFY(next.service.state.sessions.empty());
    QVERIFY(next.keyring.entries.empty());
  }

  // The same request again, as long as nobody knows what became of it.
  void aLostAnswerCostsNoSecondSession() {
    Program program;
    program.service.next("POST /v1/auth/email/login").loseReply();
    QVERIFY(!signIn(program.service).session);
    program.service.next("POST /v1/auth/email/login").refuse(503, "server_error");
    QVERIFY(!signIn(program.service).session);
    QVERIFY(signIn(program.service).usable());
    QCOMPARE(program.service.state.sessions.size(), 1u);
    account().logout();
    settledAccount();

    account().login("mei@example.com", "not her password");
    QCOMPARE(message(), "邮箱或密码不正确，请检查后重试。");
    account().login("mei@example.com", "not her password");
    settledAccount();
    const auto keys = keysOf(program.service, "/v1/auth/email/login");
    // A lost reply and a 503 leave open what became of the sign-in, so the first three requests
    // share a key and end in one session. A wrong password is a plain answer: the fourth and fifth
    // take new keys, even for the same input.
    QVERIFY(keys[0] == keys[1] && keys[1] == keys[2] && keys[2] != keys[3] && keys[3] != keys[4]);
  }

  void whatFailsLaterLeavesNoSession() {
    Program program;
    // The login itself succeeds, and the question that follows it gets no reply. The session
    // already opened must then be ended on the service too.
    program.service.next("GET /v1/me").loseReply();
    QVERIFY(!signIn(program.service).locked);
    QVERIFY(program.service.state.sessions.empty());

    // Now the session cannot be written. It is ended on the service, and the keyring counts as
    // holding leftovers until clearCredentials gets through.
    program.keyring.refuse = [](const QString& step) { return step.startsWith("write"); };
    QVERIFY(signIn(program.service).credentialResidue);
    QVERIFY(program.service.state.sessions.empty());
    program.keyring.refuse = [](auto&) { return false; };
    account().clearCredentials();
    QCOMPARE(message(), "登录凭证已清除，本机记录未删除。");
    QVERIFY(signIn(program.service).usable());

    program.service.next("POST /v1/auth/logout").loseReply();
    account().logout();
    QVERIFY(message().startsWith("已退出本机。"));
    QVERIFY(program.keyring.entries.empty());
  }

  void theServiceHearsOfASignOutBeforeTheKeyringHasAnswered() {
    Program program;
    signIn(program.service);
    std::optional<size_t> left;
    // value_or keeps the count of the first keyring step. It has to be 0: the session was over
    // before the keyring was asked, so a slow keyring cannot hold up the sign-out.
    program.keyring.before = [&](auto&) { left = left.value_or(program.service.state.sessions.size()); };
    account().logout();
    QCOMPARE(message(), "已退出登录。本机记录未删除。");
    QVERIFY(left == 0u);
  }

  void anOvertakenSignInEndsItsSession() {
    Program program;
    settledAccount();
    accountOf(program.service.state, "mei@example.com");
    account().login("mei@example.com", CloudService::password);
    // Waits until the service has opened the session, then changes the endpoint under the sign-in.
    // Nobody can use that session any more, so it has to be ended where it was opened.
    QTRY_COMPARE(program.service.state.sessions.size(), 1u);
    cloudEndpointProvider.set({});
    QVERIFY(!settledAccount().session);
    QTRY_COMPARE(program.service.state.sessions.size(), 0u);
    QVERIFY(!settledAccount().session);
    QVERIFY(program.keyring.entries.empty());
  }

  void aKillAtAnyMomentLeavesAWayOn_data() {
    QTest::addColumn<std::function<void(Program&)>>("action");
    QTest::addColumn<bool>("signedIn");
    const auto add = [](const char* name, bool signedIn, std::function<void(Program&)> action) {
      QTest::newRow(name) << action << signedIn;
    };
    add("sign-in", false, [](auto&) { account().login("mei@example.com", CloudService::password); });
    add("sign-out", true, [](auto&) { account().logout(); });
    add("rejection", true, [](Program& program) {
      program.service.state.sessions.clear();
      account().verify();
    });
  }
  void aKillAtAnyMomentLeavesAWayOn() {
    QFETCH(std::function<void(Program&)>, action);
    QFETCH(bool, signedIn);
    std::vector<Moment> moments;
    {
      // Signing in also makes the account on the service. For the sign-in case the session is
      // given up again, and the account stays.
      Program program;
      signIn(program.service);
      if (!signedIn) account().logout();
      settledAccount();
      moments = program.momentsOf([&] { action(program); });
      QCOMPARE(settledAccount().usable(), !signedIn);
    }
    int changes = 0;
    bool was = signedIn;
    for (const Moment& moment : moments) {
      Program program(moment);
      const bool is = settledAccount().session.has_value();
      // Counts how often the presence of a session flips from one copy to the next, beginning with
      // signedIn. For a sign-out, true, true, false gives one change; true, false, true, false
      // would give three, a session that came back.
      changes += std::exchange(was, is) != is;
      if (is) account().verify();
      if (settledAccount().credentialResidue) account().clearCredentials();
      settledAccount();
      QVERIFY(is && settledAccount().usable() || signIn(program.service).usable());
    }
    QCOMPARE(was, !signedIn);
    QCOMPARE(changes, 1);  // what was to go never comes back
  }

  void aDeletionIsAskedForOnce_data() {
    QTest::addColumn<bool>("lost");
    QTest::newRow("answered") << false;
    QTest::newRow("answer lost") << true;
  }
  void aDeletionIsAskedForOnce() {
    QFETCH(bool, lost);
    std::vector<Moment> moments;
    {
      Program program;
      signIn(program.service);
      if (lost) program.service.next("POST /v1/account/delete").loseReply();
      const auto preview =
          resultOf(read(cloudApiProvider)->accountDeletionPreview(*settledAccount().session));
      moments = program.momentsOf([&] { account().deleteAccount(preview); });
      QVERIFY(settledAccount().locked && !settledAccount().session);
      QVERIFY(message().startsWith(lost ? "注销结果尚未确认。" : "注销申请已记录"));
    }
    bool asked = false;
    for (const Moment& moment : moments) {
      Program program(moment);
      const bool locked = settledAccount().locked;
      // Once one copy is locked, the later ones must be too: no kill may lose a deletion that was
      // asked for.
      QVERIFY(locked || !asked);
      asked = locked;
      if (!locked) continue;
      QVERIFY(!settledAccount().session);
      QVERIFY(!signIn(program.service).session);
      QCOMPARE(message(), CloudFailure("deletion_receipt_pending").message());
      // With true, since the kill may have come before the request went out. The two queries after
      // it take the deletion to its end, and the lock has to hold until the second is answered.
      account().checkDeletion(true);
      for (int i = 0; i < 2; ++i) {
        QVERIFY(settledAccount().locked);
        account().checkDeletion();
      }
      QVERIFY(!settledAccount().locked);
      QVERIFY(message().startsWith("云端账户删除已完成"));
      QVERIFY(signIn(program.service, "lin@example.com").usable());
    }
    QVERIFY(asked);
  }

  void aClockThatIsAheadStopsNoDeletion() {
    Program program;
    signIn(program.service);
    holderOf(cloudTransportProvider).ahead = 9h;
    program.service.next("GET /v1/account/deletion-preview").change([](Json& reply) {
      // Ten minutes ahead by the service, but 8 hours 50 minutes ago by the machine. The
      // difference in the transport has to be reckoned in, or the preview would count as expired.
      reply["expires_at"] = (Instant::now() - 9h + 10min).toUtc().toString();
    });
    deleteAccount();
    settledAccount();
    QVERIFY(message().startsWith("注销申请已记录"));
  }

  void aRequestOutOfReachIsKept() {
    Program program;
    signIn(program.service);
    deleteAccount();
    settledAccount();
    // Neither a 410 nor a lost request shows that the deletion is done, so the lock stays and a
    // later query can still succeed.
    program.service.next("GET /v1/account/deletion").refuse(410, "gone");
    account().checkDeletion();
    QVERIFY(message().startsWith("原注销申请暂时无法由此凭据核对"));
    QVERIFY(settledAccount().locked);
    program.service.next("GET /v1/account/deletion").loseRequest();
    account().checkDeletion();
    QVERIFY(message().startsWith("注销结果尚未确认，原申请保留。\n"));
    account().checkDeletion();
    QVERIFY(message().startsWith("线上内容已清理"));
  }

  void whoeverHasNeverSignedInIsAskedForNothing() {
    Program program;
    int questions = 0;
    // Counts keyring steps: a start without an earlier sign-in has to leave the keyring alone, and
    // the preferences and the service as well.
    program.keyring.before = [&](auto&) { ++questions; };
    const auto before = program.now().preferences;
    QVERIFY(!settledAccount().locked);
    QVERIFY(!resultOf(holderOf(cloudDeletionReceiptProvider).settled()));
    QCOMPARE(questions, 0);
    QCOMPARE(program.now().preferences, before);
    QVERIFY(program.service.requests.empty());
  }

  void aKeyringCanBeUnlockedLate() {
    Program first;
    signIn(first.service);
    Program program(first.now());
    // Set before the account is first read, so this start meets a locked keyring. Failing to read
    // is not the same as having no session: readAgain brings the session back later.
    program.keyring.refuse = [](auto&) { return true; };
    QVERIFY(settledAccount().credentialResidue);
    account().readAgain();
    QVERIFY(settledAccount().credentialResidue);
    program.keyring.refuse = [](auto&) { return false; };
    account().readAgain();
    QVERIFY(settledAccount().usable());

    program.keyring.refuse = [](auto&) { return true; };
    // A locked keyring cannot give the session up. It is still there after unlocking, so neither
    // readAgain nor the next start may take it for a sign-in, and clearCredentials has to remove
    // it.
    account().logout();
    QVERIFY(settledAccount().credentialResidue);
    program.keyring.refuse = [](auto&) { return false; };
    account().readAgain();
    QVERIFY(!settledAccount().usable());
    const Program next(program.now());
    QVERIFY(settledAccount().credentialResidue);
    account().clearCredentials();
    QVERIFY(!settledAccount().locked);
    QVERIFY(next.keyring.entries.empty());
  }

  void aSessionEndsWhenItsTimeHasCome() {
    TestClock clock("2025-03-10T08:00");
    Program program;
    signIn(program.service);
    clock.pass(29 * 24h);
    QVERIFY(settledAccount().usable());
    const Program next(program.now());
    QVERIFY(settledAccount().usable());
    // After 29 days the session still held, after 30 it is over. The clock alone decides: the new
    // run has sent no request.
    clock.pass(24h);
    QCOMPARE(message(), "登录已过期，请重新登录。");
    QVERIFY(!settledAccount().session);
    QVERIFY(next.keyring.entries.empty());
    QVERIFY(next.service.requests.empty());
  }

  void onlyTheSessionInForceCanBeRejected() {
    Program program;
    const CloudSession earlier = *signIn(program.service).session;
    account().logout();
    const CloudSession session = *signIn(program.service).session;
    // A late rejection of the former session must not end the one that replaced it.
    account().rejectSession(earlier, CloudFailure("session_expired"));
    QVERIFY(settledAccount().usable());

    program.service.state.sessions.clear();
    account().verify();
    QVERIFY(!settledAccount().session);
    QVERIFY(program.keyring.entries.empty());
  }

  // They share the keyring and the preferences, and each has its own session in memory.
  void aSignInOfAnotherProgramCountsHereToo_data() {
    QTest::addColumn<bool>("signedOut");
    QTest::newRow("who has signed out here") << true;
    QTest::newRow("whose session was ended there") << false;
  }
  void aSignInOfAnotherProgramCountsHereToo() {
    QFETCH(bool, signedOut);
    Program program;
    const CloudSession newest = *signIn(program.service).session;
    const Moment there = program.now();
    account().logout();
    account().resume();
    QVERIFY(!settledAccount().session);
    if (!signedOut) signIn(program.service);

    // Puts back the state just after the first sign-in, as if another program had made it: newest
    // is alive there, and a session opened here since is unknown. The file changes under the
    // running program, so resume has to read it afresh.
    program.service.state = there.service;
    program.keyring.entries = there.secrets;
    QFile preferences(Preferences::path());
    QVERIFY(preferences.open(QFile::WriteOnly) && preferences.write(there.preferences) > 0);
    preferences.close();
    account().resume();
    const auto follows = [&] {
      const auto now = settledAccount();
      return now.verified && now.session->sameCredential(newest);
    };
    QTRY_VERIFY(follows());
  }

  void whoeverAsksIsAnsweredWhileTheSessionIsBeingVerified() {
    TestClock clock("2025-03-10T08:00");
    Program program;
    signIn(program.service);
    const auto asked = [&] {
      return std::ranges::count(program.service.requests, "/v1/me", &ServiceRequest::path);
    };
    const auto begun = asked();
    program.service.next("GET /v1/me").delay(5s);
    account().resume();
    // Waits until the request of resume is out, so that the delay falls on that one. verify then
    // has to join it: the count stays the same and one answer serves both.
    QTRY_COMPARE(asked(), begun + 1);
    account().verify();
    QVERIFY(read(cloudAccountProvider).value->busy);
    clock.pass(5s);
    QVERIFY(settledAccount().verified);
    QCOMPARE(asked(), begun + 1);

    program.service.next("GET /v1/me").delay(5s);
    account().resume();
    QTRY_COMPARE(asked(), begun + 2);
    // The pending question is now about a session that is gone. verify must not wait for its
    // answer, but settle before the five seconds are over.
    account().logout();
    signIn(program.service);
    account().verify();  // of another session
    QVERIFY(settledAccount().verified);
    clock.pass(5s);
  }

  // Whatever is done and fails, in whatever order: what the account says is what the next start will find.
  void aStorm_data() {
    QTest::addColumn<unsigned>("seed");
    for (unsigned seed = 1; seed <= 6; ++seed) QTest::addRow("%u", seed) << seed;
  }
  void aStorm() {
    QFETCH(const unsigned, seed);
    TestClock clock("2025-03-10T08:00");
    Program program;
    std::mt19937 random(seed);
    accountOf(program.service.state, "mei@example.com");
    // Sign-ins and clock steps are listed twice, which makes them twice as likely. The seed fixes
    // the random numbers, so a failing row can be run again.
    const std::vector<std::function<void()>> actions{
        [] { account().login("mei@example.com", CloudService::password); },
        [] { account().login("mei@example.com", CloudService::password); },
        [] { account().login("mei@example.com", "not her password"); },
        [] { account().logout(); },
        [] { account().verify(); },
        [] { account().resume(); },
        [] { account().clearCredentials(); },
        [] { account().readAgain(); },
        [&] { program.service.state.sessions.clear(); },
        [&] { program.keyring.refuse = [&](auto&) { return random() % 4 == 0; }; },
        [&] { program.keyring.refuse = [](auto&) { return false; }; },
        [&] { clock.pass(std::chrono::seconds(random() % 25)); },
        [&] { clock.pass(std::chrono::seconds(random() % 25)); },
    };
    const auto rest = [&] {
      // loading is asked first, as there may be no value until it is over. The clock has to move
      // as well, or delayed answers would not arrive.
      while (read(cloudAccountProvider).loading || read(cloudAccountProvider).value->busy) {
        for (int i = 0; i < 20; ++i) QCoreApplication::processEvents();
        clock.pass(1s);
      }
    };
    program.service.storm(seed);
    for (int step = 0; step < 300; ++step) {
      actions[random() % actions.size()]();
      for (auto turns = random() % 12; turns > 0; --turns) QCoreApplication::processEvents();
      if (step % 10) continue;
      rest();
      const auto state = *read(cloudAccountProvider).value;
      const bool blocked = Preferences::instance().boolean("tandri_cloud_session_blocked").value_or(false);
      const auto kept = program.keyring.entries.find("tandri.cloud.session.v1");
      // What the next start would find: an entry in the keyring that the preferences do not block.
      // A usable account needs it, with its own token inside. One that is not usable must have
      // none, unless it reports leftovers; then nothing is claimed.
      const bool comesBack = kept != program.keyring.entries.end() && !blocked;
      if (state.usable())
        QVERIFY(comesBack && kept->second.contains(state.session->accessToken));
      else if (!state.credentialResidue)
        QVERIFY(!comesBack);
    }
    program.service.calm();
    program.keyring.refuse = [](auto&) { return false; };
    rest();
    account().clearCredentials();
    rest();
    account().logout();
    rest();
    signIn(program.service);  // may still get the answer to an earlier request, with a session that has ended
    QVERIFY(signIn(program.service).usable());
    clock.pass(20s);  // nothing is on its way any more
  }

  void theDevicesAreThoseOfTheAccount() {
    Program program;
    const auto devices = [] { return read(cloudDeviceSessionsProvider); };
    program.service.signIn("mei@example.com", "Laptop");
    QVERIFY(devices().valueOr({}).empty());
    signIn(program.service);
    QVERIFY(devices().loading && !devices().value);
    QTRY_COMPARE(devices().valueOr({}).size(), 2u);
    account().logout();  // while nobody looks
    signIn(program.service, "lin@example.com");
    // Nobody read the provider between the two accounts, so it has to notice the change itself and
    // not hand out the two devices of the first account.
    QVERIFY(devices().loading && !devices().value);
    QTRY_COMPARE(devices().valueOr({}).size(), 1u);
  }
};

QTEST_MAIN(CloudAccountTest)
#include "cloud_account_test.moc"
