/*
 * Takes accounts through registration, sign-in, password reset, device sessions and deletion, with
 * the client talking to a simulated service. Setting joins the two and builds the requests. The
 * clock matters throughout: it decides when another code may be requested and when a session has
 * run out.
 */
#include <QtTest>

#include "cloud/service_transport.h"
#include "features/account/providers/cloud_providers.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// The account's requests as the service sees them.
class CloudAccountApiTest : public QObject {
  Q_OBJECT

  struct Setting {
    TestClock clock{"2025-03-01T08:30"};
    TestApp app;
    CloudService service;
    std::shared_ptr<CloudApi> api;

    Setting() {
      goOnline(service);
      api = read(cloudApiProvider);
    }

    static CloudWrite post(const QString& path, const Json& body) {
      return CloudWrite::make("POST", "/v1/auth/email/" + path, body);
    }
    // Requests a code first and then answers that challenge, so each use counts towards the limit
    // on codes, and the clock has to move on 60 seconds before the next. The default code is the
    // one the service accepts.
    CloudWrite confirmation(const QString& path, const QString& purpose, const QString& password,
                            const QString& code = "000000") {
      const auto sent =
          resultOf(api->requestEmailCode(post("code", {{"email", "a@b.example"}, {"purpose", purpose}})));
      return post(path, {{"email", "a@b.example"},
                         {"challenge_id", sent.challengeId},
                         {"code", code},
                         {"password", password}});
    }
    CloudWrite login(const QString& password) const {
      return post("login", {{"email", "a@b.example"}, {"password", password}});
    }
  };

 private slots:
  void anAccountIsRegisteredAndItsPasswordReset() {
    Setting all;
    CloudApi& api = *all.api;
    // A wrong code leaves the account unregistered; the registration further down still succeeds.
    QCOMPARE(codeOf(api.confirmEmail(all.confirmation("register", "register", "first password", "123456"))),
             "email_code_invalid");
    // The confirmation above has just requested a code, so a second request at the same moment
    // comes too soon.
    QCOMPARE(codeOf(api.requestEmailCode(
                 Setting::post("code", {{"email", "a@b.example"}, {"purpose", "register"}}))),
             "email_rate_limited");
    all.clock.pass(60s);
    // Kept in a variable because the repetition must be the same write, with the same idempotency
    // key, and not a new one.
    const auto registration = all.confirmation("register", "register", "first password");
    all.service.next("POST").loseReply();
    // The service has done its part, but the client cannot know that when the reply is lost.
    QCOMPARE(codeOf(api.confirmEmail(registration)), "network_unavailable");
    resultOf(api.confirmEmail(registration));  // the same request again: it is done
    const auto first = resultOf(api.emailSignIn(all.login("first password")));
    resultOf(api.verify(first));

    all.clock.pass(60s);
    resultOf(api.confirmEmail(all.confirmation("reset-password", "reset", "second password")));
    // The reset also ends sessions that were opened with the old password.
    QCOMPARE(codeOf(api.verify(first)), "session_expired");
    QCOMPARE(codeOf(api.emailSignIn(all.login("first password"))), "email_credentials_invalid");
    resultOf(api.emailSignIn(all.login("second password")));
    QCOMPARE(all.service.complaints(), QStringList());
  }

  void devicesAreListedAndSignedOut() {
    Setting all;
    CloudApi& api = *all.api;
    // Three sessions belong to one account and the fourth to another, so the list below must have
    // three devices.
    const auto mine = all.service.signIn("a@b.example", "Mine"), other = all.service.signIn("a@b.example"),
               third = all.service.signIn("a@b.example"), stranger = all.service.signIn("c@d.example");
    const auto devices = resultOf(api.deviceSessions(mine));
    QCOMPARE(devices.size(), 3u);
    for (const auto& device : devices) QCOMPARE(device.isCurrent, device.deviceName == "Mine");
    // Searches by the flag: the first device that is not the current one, then the one that is.
    const auto another = std::ranges::find(devices, false, &CloudDeviceSession::isCurrent);
    const auto current = std::ranges::find(devices, true, &CloudDeviceSession::isCurrent);
    // A session cannot revoke itself this way; logout is there for that.
    QCOMPARE(codeOf(api.revokeDeviceSession(mine, current->id)), "current_session_cannot_be_revoked");
    // For another account the session does not exist, even though its id is right.
    QCOMPARE(codeOf(api.revokeDeviceSession(stranger, another->id)), "session_not_found");
    resultOf(api.revokeDeviceSession(mine, another->id));
    // Of the three sessions one was just revoked and one is asking, which leaves one to count.
    QCOMPARE(resultOf(api.revokeOtherDeviceSessions(mine)), 1);
    resultOf(api.logout(mine));
    // Here mine ended by logout, and the two others by revocation.
    for (const auto& session : {mine, other, third}) QCOMPARE(codeOf(api.verify(session)), "session_expired");
    resultOf(api.verify(stranger));
  }

  void anAccountIsDeleted() {
    Setting all;
    CloudApi& api = *all.api;
    const auto session = all.service.signIn("a@b.example"), other = all.service.signIn("a@b.example");
    QCOMPARE(codeOf(api.accountDeletionStatus(session)), "account_deletion_not_requested");
    // The deletion needs the token from this preview along with the explicit confirmation.
    const auto preview = resultOf(api.accountDeletionPreview(session));
    const auto request = CloudWrite::make(
        "POST", "/v1/account/delete", {{"confirmation_token", preview.confirmationToken}, {"confirm", true}});
    QCOMPARE(resultOf(api.submitAccountDeletionReceipt(session, request)).state, "pending");
    // The session that asked for the deletion learns that it is pending, while the account's other
    // session has simply ended.
    QCOMPARE(codeOf(api.verify(session)), "account_deletion_pending");
    QCOMPARE(codeOf(api.verify(other)), "session_expired");
    // The password is right, so it is the pending deletion that prevents a new sign-in.
    QCOMPARE(codeOf(api.emailSignIn(all.login(CloudService::password))), "account_deletion_pending");
    QCOMPARE(resultOf(api.accountDeletionStatus(session)).state, "processing");
    all.clock.pass(31 * 24h);  // the session has expired meanwhile, but may still ask
    QVERIFY(resultOf(api.accountDeletionStatus(session)).completed());
  }
};

QTEST_MAIN(CloudAccountApiTest)
#include "cloud_account_api_test.moc"
