/*
 * Drives the page of the cloud journal in a whole window against a simulated service. Most tests
 * write entries at the service, as another machine would, call sync() to bring them into the local
 * store, and then compare the rows of the page. Others work on the local store or its database
 * directly and expect the open page to follow. What appears after asynchronous work is awaited
 * with the QTRY macros, while a search, a filter or another baby takes effect at once and is
 * compared directly.
 */
#include "features/cloud_journal/screens/cloud_workspace_screen_state.h"

#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/routes.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"

using namespace std::chrono_literals;

struct Memories : CloudWindow {
  // begin() has to come first, because the page is built with the scope of the store. The
  // navigator owns the page; open only points to it and is valid as long as its route is there.
  Memories() {
    begin();
    open = new CloudWorkspaceScreenState(store().scope.scope);
    window.app.navigator.push(std::unique_ptr<ScreenState>(open));
  }
  // The id of an entry that another machine wrote.
  QString entry(const QString& body, const QString& day, const QString& milestone = {}) {
    // This changes the service alone: the page shows the entry after the next sync().
    const QString id = service.writeEntry(address, body).id;
    service.changeEntry(id, {{"event_date", day}, {"milestone", milestone}});
    return id;
  }
  // The titles in the order of the rows, newest event first. An entry with a milestone goes by
  // that instead of its body: "下雪了" is listed as "第一次看雪".
  QStringList titles() {
    QStringList all;
    auto& rows = *open->items();
    for (int i = 0; i < rows.count(); ++i)
      all += rows.data(rows.index(i), Qt::UserRole).toMap()["title"].toString();
    return all;
  }

  CloudWorkspaceScreenState* open;
};

class CloudWorkspaceScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void whatIsReadAndSearchedOutlivesASync() {
    const Warnings warnings;
    Memories all;
    const QString ducks = all.entry("鸭子在公园", "2025-02-03");
    all.entry("下雪了", "2025-01-20", "第一次看雪");
    all.sync();
    QTRY_COMPARE(all.titles(), (QStringList{"鸭子在公园", "第一次看雪"}));

    all.click("鸭子在公园");
    QTRY_COMPARE(all.open->property("selected"), ducks);
    // The search also looks at dates: 2025-02-03 stays and 2025-01-20 goes.
    all.open->browsing()->setSearch("2025-02");
    QCOMPARE(all.titles(), QStringList{"鸭子在公园"});

    // Dated 2025-02-05, it matches the search that is still set and comes above the selected
    // entry. The selection must follow the id, not the row.
    all.entry("公园关门了", "2025-02-05");
    all.sync();
    QTRY_COMPARE(all.titles(), (QStringList{"公园关门了", "鸭子在公园"}));
    QCOMPARE(all.open->property("selected"), ducks);

    // The search has to go first: with "2025-02" still set, the milestone of 2025-01-20 would stay
    // hidden.
    all.open->showAll();
    all.open->setFilter(CloudWorkspaceScreenState::Milestones);
    QCOMPARE(all.titles(), QStringList{"第一次看雪"});
    QCOMPARE(Warnings::all(), QStringList());
  }

  void aFamilyThatCouldNotBeReadComesWithTheNextSync() {
    CloudWindow all;
    const QString baby = all.begin(), me = accountOf(all.service.state, CloudWindow::address).id;
    // The family and the refusal must be in place before the page opens, as that is when the
    // families are read. This is why the page is not opened by the fixture here.
    all.service.state.families[newCloudID()] = {baby, {me}, "我们家"};
    all.service.next("GET /v1/families").refuse(503, "server_error");
    all.window.app.navigator.push(std::make_unique<CloudWorkspaceScreenState>(all.store().scope.scope));
    QTRY_VERIFY(read(cloudFamilyDataProvider).failed());
    all.sync();
    QTRY_VERIFY(all.says("我们家"));
  }

  void aFailedSyncIsToldUntilOneGoesWell() {
    Memories all;
    const QString id = all.entry("鸭子在公园", "2025-02-03");
    all.sync();
    const auto known = *all.store().get(id);
    // The local edit gives the sync something to send; without it there would be no PUT to refuse.
    all.store().save(known.desired.edit({{"body", "鸭子"}}), known.localRevision);
    all.service.next("PUT /v1/journal/").refuse(503, "server_error");
    all.sync();
    QTRY_VERIFY(all.says("操作未完成，请稍后重试。"));
    // A pass that nobody asked for must clear the message as well.
    holderOf(cloudSyncProvider).runUnseen(cloudSignIn(), QDeadlineTimer::Forever);
    QTRY_VERIFY(!all.says("操作未完成，请稍后重试。"));
  }

  void eachBabyHasItsOwnPage() {
    Memories all;
    const QString first = all.open->property("baby").toString();
    const QString second = CloudBabyStore(all.store()).createBaby({.name = "小宝", .gender = "boy"}).baby.id;
    // The second baby was created on this device. It is sent first, so that the service knows it
    // when an entry is given to it.
    all.sync();
    const QString snow = all.entry("小宝看雪", "2025-01-20", "第一次看雪");
    all.service.changeEntry(snow, {{"baby_id", second}});
    all.service.changeEntry(all.entry("豆豆看雪", "2025-03-01"), {{"baby_id", first}});
    all.sync();
    all.open->setBaby(first);
    QTRY_COMPARE(all.titles(), QStringList{"豆豆看雪"});
    // The entry of 2025-03-01 counts for this month; that of the other baby, from 2025-01-20,
    // gives 0 further down.
    QCOMPARE(all.open->property("thisMonth"), 1);

    // Nothing about the first baby fits. The other baby's entry could match these words, so its
    // row alone would not show that setBaby() dropped the search; "narrowed" does.
    all.open->browsing()->setSearch("小宝　2025");
    QCOMPARE(all.titles(), QStringList());
    all.open->setBaby(second);  // with nothing looked for
    QCOMPARE(all.titles(), QStringList{"第一次看雪"});
    QCOMPARE(all.open->property("babyName"), "小宝");
    QCOMPARE(all.open->property("thisMonth"), 0);
    QCOMPARE(all.open->property("milestones"), 1);
    QVERIFY(!all.open->property("narrowed").toBool());

    // The wall opens at the month of the baby's entry, January, although the current month has
    // none.
    all.open->setView(CloudWorkspaceScreenState::Wall);
    QCOMPARE(all.open->calendar()->property("month"), "2025-01");
    QCOMPARE(all.open->calendar()->property("daysKept"), 1);
  }

  // What was copied from this device is finished, and waits for its photos; what somebody writes is a draft.
  void draftsSayWhatTheyWaitFor() {
    Memories all;
    CloudDraftStore drafts(all.store());
    const auto draft = drafts.openDraft(all.open->property("baby").toString());
    drafts.saveDraft(draft,
                     draft.journal.edit({{"body", "公园\n\n![](media:1)"}}, CloudJournal::Source::Draft));
    all.open->setSection(CloudWorkspaceScreenState::Drafts);
    // The row is read anew at each call, so that the waiting checks below see its changes.
    const auto details = [&] {
      const auto& rows = *all.open->items();
      return rows.data(rows.index(0), Qt::UserRole).toMap()["details"].toString();
    };
    QTRY_VERIFY(details().endsWith("本机草稿"));
    // Written straight into the table, without a sync or reopening the page: the open list must
    // notice the photo that waits for this draft.
    all.store().database().insert("cloud_import_media", {{"scope", all.store().scope.scope},
                                                         {"target_id", draft.journal.id},
                                                         {"position", 0},
                                                         {"task_id", newCloudID()},
                                                         {"snapshot", R"({"kind":"photo"})"},
                                                         {"backup_path", ""}});
    QTRY_VERIFY(details().endsWith("照片或视频还没有上传"));
  }

  void draftsAreGoneOnWith() {
    Memories all;
    CloudDraftStore drafts(all.store());
    const auto draft = drafts.openDraft(all.open->property("baby").toString());
    CloudJournal content = draft.journal;
    content.body = "写了一半";
    drafts.saveDraft(draft, content);
    all.click("草稿");
    QTRY_COMPARE(all.titles(), QStringList{"写了一半"});
    all.click("写了一半");
    QTRY_VERIFY(all.says("写成长日记"));
    all.type("，接着写");
    // Nothing is clicked to save. Once 400 ms have passed on the window's clock, the typed words
    // must be in the stored draft, after those that were there.
    all.clock.pass(400ms);
    QCOMPARE(all.store().drafts().first()->journal.body, "写了一半，接着写");
  }

  // Its profile may come back; until then the words must not go from sight.
  void entriesOfABabyThatIsNotThere() {
    Memories all;
    const QString id = all.entry("一个人写的", "2025-02-03");
    all.sync();
    // Only the profile is deleted; the entry stays in the store and must move to the orphans.
    all.store().database().run("DELETE FROM cloud_baby");
    QTRY_COMPARE(all.open->orphans()->count(), 1);
    QVERIFY(all.says("待核对的本机记录"));
  }
};

QTEST_MAIN(CloudWorkspaceScreenTest)
#include "cloud_workspace_screen_test.moc"
