/*
 * Takes an account through one sign-in and sign-out against scripted replies: the login, a check
 * of /v1/me that leaves the session verified, then the logout.
 */
#include <QtTest>

#include "cloud/service_transport.h"
#include "features/account_sync/providers/cloud_account_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_keyring.h"

using namespace std::chrono_literals;

static CloudAccountNotifier& account() { return holderOf(cloudAccountProvider); }
static CloudAccountState state() { return read(cloudAccountProvider).value.value_or(CloudAccountState()); }
// message may be unset, so it is tested before it is called.
static QString message() { return state().message ? state().message() : QString(); }

static ServiceReply json(const Json& body) { return {.body = writeJson(body).toUtf8()}; }

class CloudAccountTest : public QObject {
  Q_OBJECT

 private slots:
  void signsInAndOut() {
    CloudService service;
    const TestApp app;
    const TestKeyring keyring;
    goOnline(service);
    cloudEndpointProvider.set(CloudEndpoint::validate("https://service.example", "tandri-staging"));
    const QString id = newCloudID();
    // The replies are in place before login() asks for them. They share one id and the region of
    // the endpoint, so /v1/me confirms the account that signed in.
    service.next("POST /v1/auth/email/login")
        .answer(json({{"account_id", id},
                      {"access_token", QString(43, 'a')},
                      {"data_region", "tandri-staging"},
                      {"expires_at", (Instant::now() + 24h * 30).toUtc().toString()}}));
    service.next("GET /v1/me").answer(json({{"account_id", id}, {"data_region", "tandri-staging"}}));
    service.next("POST /v1/auth/logout").answer(json(Json::object()));
    read(cloudAccountProvider);
    // The first read starts the provider, and login() waits until that has settled.
    QTRY_VERIFY(!read(cloudAccountProvider).loading);
    account().login(" Mei@Example.com", " secret ");
    // busy is set before login() returns, so the wait below cannot end before the sign-in has
    // begun.
    QVERIFY(state().busy);
    QTRY_VERIFY(!state().busy);
    QCOMPARE(message(), "");
    QVERIFY(state().verified && state().usable());
    account().logout();
    QTRY_VERIFY(!state().busy);
    // Says that the user is signed out and that the records on this device were not deleted.
    QCOMPARE(message(), "已退出登录。本机记录未删除。");
  }
};

QTEST_MAIN(CloudAccountTest)
#include "cloud_account_test.moc"
