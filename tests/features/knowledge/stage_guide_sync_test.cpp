/*
 * Checks how stage guides get from the service into the local store and stay there. CloudService
 * plays the service: it records each request, and a test can spoil or delay the next reply before
 * it is asked for. Reading the provider through guides() starts a fetch, check() asks by hand and
 * comeBack() returns the app to the foreground, and the tests compare the number of guides, the
 * stored revision and the requests sent.
 */
#include <QtTest>

#include "cloud/service_server.h"
#include "cloud/service_transport.h"
#include "core/db/database.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_providers.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/shell/screens/stage_onboarding_screen_state.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// Reading has a side effect: it makes the provider load, so some tests call this and drop the
// result. Guides that are still loading or failed to load count as 0.
static qsizetype guides(const QString& language = "en") {
  return read(stageGuidesProvider(language)).valueOr({}).size();
}

// What a check by hand comes to.
static bool check() {
  // The coroutine needs an object to leave its answer in while the event loop runs. A check that
  // fails and one that does not end within the wait both give false.
  struct : QObject {
    Job<> ask() { result = co_await holderOf(stageGuidesProvider("en")).check(); }
    std::optional<bool> result;
  } user;
  user.ask();
  return QTest::qWaitFor([&] { return user.result.has_value(); }) && *user.result;
}

// The app is sent to the background first, so that the second call is a real change to the
// foreground.
static void comeBack() {
  AppLifecycle::instance().setForeground(false);
  AppLifecycle::instance().setForeground(true);
}

// At least one request must have been sent, as the last one is read without a check.
static QString queryOf(const CloudService& service) { return service.requests.back().query.toString(); }

class StageGuideSyncTest : public QObject {
  Q_OBJECT

 private slots:
  void guidesAreFetchedOnceAndKept() {
    CloudService service;
    const TestApp app;
    goOnline(service);
    QCOMPARE(guides(), 0);
    QTRY_COMPARE(guides(), 6);
    QCOMPARE(queryOf(service), "locale=en");
    QCOMPARE(service.requests[0].headers, (CloudHeaders{{"accept", "application/json"}}));
    // Each language is fetched and kept by itself, so having the English guides does not spare
    // this request.
    QCOMPARE(guides("zh-Hant"), 0);
    QTRY_COMPARE(guides("zh-Hant"), 6);

    // A new container starts with fresh providers while the database stays, as after a restart. It
    // has to be put online again, and its request names the stored revision 1.
    const Container restarted;
    goOnline(service);
    QCOMPARE(guides(), 6);  // at once
    QCOMPARE(queryOf(service), "locale=en&since_revision=1");
    service.state.catalogRevision = 2;
    service.state.guides["en"].erase(0);
    QVERIFY(check());
    QCOMPARE(guides(), 5);
    QCOMPARE(KnowledgeRepository::cachedRevision("en"), 2);
  }

  void onAFirstStartTheyComeBeforeTheHome() {
    CloudService service;
    const TestApp app;
    goOnline(service);
    // Creating the state of the onboarding page is enough to start the fetch; nothing is shown or
    // tapped.
    const StageOnboardingScreenState asking;
    QTRY_COMPARE(KnowledgeRepository::loadCached(AppText::languageTag()).size(), 6);
  }

  // Qt Test takes the rows for the slot of the same name from here. Each row holds a function that
  // spoils the next reply, and it captures by value because it runs after this slot has returned.
  void theLastGoodGuidesStay_data() {
    QTest::addColumn<std::function<void(NextRequest&)>>("happens");
    const auto add = [](const char* name, std::function<void(NextRequest&)> happens) {
      QTest::newRow(name) << happens;
    };
    const auto change = [](const char* key, Json value) {
      return [=](NextRequest& next) { next.change([=](Json& reply) { reply[key] = value; }); };
    };
    add("no answer", [](auto& next) { next.loseReply(); });
    add("half a body", [](auto& next) { next.cut(1000); });
    // The filling alone is as long as the largest allowed body, so together with the rest of the
    // reply it goes over the limit.
    add("4 MB", change("filling", QString(CloudResponse::mostBytes, 'a')));
    add("redirect", [](auto& next) { next.answer({.status = 302}); });
    add("out of order", [](auto& next) { next.refuse(503, "server_error"); });
    add("no revision", change("catalog_revision", "12"));
    // A revision has to be an integer: text is refused, and so is 12.0 although its value is
    // whole.
    add("a broken revision", change("catalog_revision", 12.0));
    add("no list", change("articles", "none"));
    // One empty label in the fourth guide turns down the whole reply, so six old guides stay and
    // not five new ones.
    add("one broken guide", [](auto& next) {
      next.change([](Json& reply) { reply["articles"][3]["checklist"][0]["label"] = ""; });
    });
  }
  void theLastGoodGuidesStay() {
    QFETCH(std::function<void(NextRequest&)>, happens);
    CloudService service;
    const TestApp app;
    goOnline(service);
    guides();
    QTRY_COMPARE(guides(), 6);
    // The service moves on to revision 2 so that an accepted reply would show: the stored revision
    // would no longer be 1.
    service.state.catalogRevision = 2;
    happens(service.next("GET /v1/knowledge/bundle"));
    QVERIFY(!check());
    QCOMPARE(guides(), 6);
    QCOMPARE(KnowledgeRepository::cachedRevision("en"), 1);
  }

  void anOfflineStartIsMadeUpForOnReturn() {
    TestClock clock("2025-03-10T08:00");
    CloudService service;
    const TestApp app;
    goOnline(service);
    // The first two requests get no reply: the one at the start and the one after a minute. The
    // third is answered.
    for (int i = 0; i < 2; ++i) service.next("GET").loseReply();
    guides();
    QTest::qWait(1);
    // After 59 seconds a return asks for nothing, and at 60 it sends the second request. Coming
    // back again at once adds none.
    clock.pass(59s);
    comeBack();
    QCOMPARE(service.requests.size(), 1u);
    clock.pass(1s);
    comeBack();
    comeBack();
    QCOMPARE(service.requests.size(), 2u);
    QTest::qWait(1);
    clock.pass(1min);
    comeBack();
    QTRY_COMPARE(guides(), 6);
    clock.pass(1h);
    comeBack();
    QCOMPARE(service.requests.size(), 3u);  // what is there is not asked for again
  }

  void aCheckDoesNotWaitForAnOlderOne() {
    TestClock clock("2025-03-10T08:00");
    CloudService service;
    const TestApp app;
    goOnline(service);
    // The first fetch would take an hour, far longer than check() waits, so the check can only
    // succeed with a request of its own.
    service.next("GET").delay(1h);
    guides();
    QVERIFY(check());
    QCOMPARE(guides(), 6);
  }

  void withoutAServiceTheStoredGuidesShow() {
    const TestApp app;
    KnowledgeRepository::store("en", 1, {StageGuide{.slug = "a", .stage = "pregnancy"}});
    QCOMPARE(guides(), 1);
    QVERIFY(!check());
  }

  void theyComeOverTheNetwork() {
    const TestApp app;
    CloudService service;
    const ServiceServer server(service);
    // The endpoint is set by hand to a local server in front of the same CloudService, so the
    // requests go through a real connection.
    cloudEndpointProvider.set(CloudEndpoint::validate(server.origin().toString(), "eu"));
    QCOMPARE(guides(), 0);
    QTRY_COMPARE(guides(), 6);
  }
};

QTEST_MAIN(StageGuideSyncTest)
#include "stage_guide_sync_test.moc"
