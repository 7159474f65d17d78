#include "features/cloud_journal/screens/cloud_workspace_screen_state.h"

#include <QtTest>

#include "cloud/cloud_window.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"

struct Memories : CloudWindow {
  Memories() {
    begin();
    open = new CloudWorkspaceScreenState(store().scope.scope);
    window.app.navigator.push(std::unique_ptr<ScreenState>(open));
  }
  // The id of an entry that another machine wrote.
  QString entry(const QString& body, const QString& day, const QString& milestone = {}) {
    const QString id = service.writeEntry(address, body).id;
    service.changeEntry(id, {{"event_date", day}, {"milestone", milestone}});
    return id;
  }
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
    all.open->browsing()->setSearch("2025-02");
    QCOMPARE(all.titles(), QStringList{"鸭子在公园"});

    all.entry("公园关门了", "2025-02-05");
    all.sync();
    QTRY_COMPARE(all.titles(), (QStringList{"公园关门了", "鸭子在公园"}));
    QCOMPARE(all.open->property("selected"), ducks);

    all.open->showAll();
    all.open->setFilter(CloudWorkspaceScreenState::Milestones);
    QCOMPARE(all.titles(), QStringList{"第一次看雪"});
    QCOMPARE(Warnings::all(), QStringList());
  }

  void aFailedSyncIsToldUntilOneGoesWell() {
    Memories all;
    const QString id = all.entry("鸭子在公园", "2025-02-03");
    all.sync();
    const auto known = *all.store().get(id);
    all.store().save(known.desired.edit({{"body", "鸭子"}}), known.localRevision);
    all.service.next("PUT /v1/journal/").refuse(503, "server_error");
    all.sync();
    QTRY_VERIFY(all.says("操作未完成，请稍后重试。"));
    holderOf(cloudSyncProvider).runUnseen(cloudSignIn(), QDeadlineTimer::Forever);
    QTRY_VERIFY(!all.says("操作未完成，请稍后重试。"));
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
  }

  // Its profile may come back; until then the words must not go from sight.
  void entriesOfABabyThatIsNotThere() {
    Memories all;
    const QString id = all.entry("一个人写的", "2025-02-03");
    all.sync();
    all.store().database().run("DELETE FROM cloud_baby");
    QTRY_COMPARE(all.open->orphans()->count(), 1);
    QVERIFY(all.says("待核对的本机记录"));
  }
};

QTEST_MAIN(CloudWorkspaceScreenTest)
#include "cloud_workspace_screen_test.moc"
