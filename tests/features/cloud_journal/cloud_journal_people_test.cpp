// An entry among people: what the family leaves on it, and how it is erased for all.
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/routes.h"
#include "cloud/test_account.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_journal/providers/cloud_erasure_provider.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_journal/widgets/cloud_journal_reactions.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"

using namespace std::chrono_literals;

// Everything is arranged at the service first and then fetched by one sync(), so the store starts
// with an entry already shared with a family of two: the window's account and the grandmother. The
// reactions widget knows its family but not its entry, so a test can prepare the service's answers
// before it calls setEntry().
struct Shared : CloudWindow {
  Shared() {
    store().configure(true, false);
    entry = service.writeEntry(address, "一起看雪").id;
    const QString family = newCloudID(), me = accountOf(service.state, address).id;
    service.state.families[family] = {service.state.babies.begin()->first,
                                      {me, accountOf(service.state, "grandma@home.example").id}};
    service.changeEntry(entry, {{"family_id", family}});
    sync();
    reactions.setFamily(family);
  }
  QString own() const { return reactions.property("own").toString(); }

  QString entry;
  CloudJournalReactions reactions;
};

// Asks for the preview, and then for the erasure; its outcome is the code of the failure.
struct Erasing : QObject {
  // The id is taken by value so that it lives in the coroutine while the awaited calls run.
  // during() is called between preview and erasure, which lets a test change the conditions after
  // the preview was granted. Without a failure, outcome stays empty.
  Job<> erase(QString id) {
    try {
      const auto cloud = cloudSignIn();
      const auto preview = co_await journalErasurePreview(*cloud, id);
      during();
      co_await holderOf(cloudErasuresProvider).erase(preview);
    } catch (const CloudFailure& failure) {
      outcome = failure.code;
    }
  }
  std::function<void()> during = [] {};
  QString outcome;
};

class CloudJournalPeopleTest : public QObject {
  Q_OBJECT

 private slots:
  void heartsAreGivenAndTakenBack() {
    Shared all;
    // The first reading of the hearts is held back for 5 s of the window's clock, so the hug is
    // given while it is still under way. Its late answer must not take the hug away; the short
    // wait below gives it time to arrive.
    all.service.next("GET /v1/journal/" + all.entry.toUtf8() + "/reactions").delay(5s);
    all.reactions.setEntry(all.entry);
    all.reactions.react("hug");
    QTRY_COMPARE(all.own(), "hug");
    all.clock.pass(5s);
    QTest::qWait(20);
    QCOMPARE(all.own(), "hug");
    // The same reaction a second time takes it back.
    all.reactions.react("hug");
    QTRY_COMPARE(all.own(), "");

    holderOf(cloudAccountProvider).logout();
    signIn(all.service, Shared::address);  // the page was left open
    all.reactions.react("love");
    QTRY_COMPARE(all.own(), "love");
    // The service carries out the request and only the reply is lost, so falling back to "love"
    // would be wrong.
    all.service.next("PUT").loseReply();
    all.reactions.react("hug");
    QTRY_COMPARE(all.own(), "hug");  // the family sees it
  }

  void aRefreshBringsTheHeartsOfOthers() {
    Shared all;
    all.reactions.setEntry(all.entry);
    // The first reading must be over, or it could bring the grandmother's heart itself and the
    // sync would prove nothing.
    QTRY_VERIFY(!all.reactions.property("loading").toBool());
    const QString grandma = accountOf(all.service.state, "grandma@home.example").id;
    all.service.state.reactions[all.entry][grandma] = "hug";
    holderOf(cloudSyncProvider).run();
    QTRY_VERIFY(all.reactions.property("names").toString().endsWith("❤️"));
  }

  void erasedHereAndInTheCloud_data() {
    QTest::addColumn<bool>("answered");
    QTest::newRow("answered") << true;
    QTest::newRow("the answer is lost") << false;
  }
  void erasedHereAndInTheCloud() {
    QFETCH(bool, answered);
    Shared all;
    // The entry is in the trash, here and in the cloud, before its page is opened to erase it.
    all.store().setDeleted(all.entry, true, all.store().get(all.entry)->localRevision);
    all.sync();
    all.window.app.navigator.push(
        std::make_unique<CloudJournalDetailScreenState>(all.store().scope.scope, all.entry));
    if (!answered) all.service.next("POST /v1/journal/" + all.entry.toUtf8() + "/erase").loseReply();
    all.click("永久删除云端副本");
    all.click("继续");
    all.click("永久删除");
    QTRY_VERIFY(!all.store().get(all.entry));
    QVERIFY(all.service.state.entries.empty());
    // Another pass must not bring the entry back.
    all.sync();
    QVERIFY(!all.store().get(all.entry));
  }

  // What the service has erased must not be reported as a failure.
  void nothingIsSentWhileThatCannotBeFinished_data() {
    QTest::addColumn<bool>("enabled");
    QTest::addColumn<QString>("outcome");
    QTest::newRow("sync is off") << false << "sync_paused";
    QTest::newRow("a pass runs") << true << "busy";
  }
  void nothingIsSentWhileThatCannotBeFinished() {
    QFETCH(bool, enabled);
    QFETCH(QString, outcome);
    Shared all;
    std::optional<CloudSyncLease> other;
    Erasing erasing;
    // Both rows pass the preview and fail at the erasure: with false, sync is switched off in
    // between; with true, it stays on but somebody else holds the lease. The entry must still be
    // at the service.
    erasing.during = [&] {
      all.store().configure(enabled, false);
      if (enabled) other = all.store().acquire();
    };
    erasing.erase(all.entry);
    QTRY_COMPARE(erasing.outcome, outcome);
    QCOMPARE(all.service.state.entries.size(), 1u);
    if (other) all.store().release(*other);
  }
};

QTEST_MAIN(CloudJournalPeopleTest)
#include "cloud_journal_people_test.moc"
