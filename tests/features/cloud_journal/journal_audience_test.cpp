// Who reads an entry, seen by its author and by the family.
#include <QClipboard>
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/routes.h"
#include "cloud/synced_devices.h"
#include "core/runtime/app_lifecycle.h"
#include "features/cloud_journal/screens/cloud_conflict_screen_state.h"
#include "features/cloud_journal/screens/cloud_family_draft_screen_state.h"
#include "features/cloud_journal/screens/cloud_family_journal_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_sharing_screen_state.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "support/job_result.h"

using namespace std::chrono_literals;

// The window of somebody, and the machine of a relative; both belong to the family of a baby.
struct SharedHome : CloudWindow {
  // The role is that of the window's account. As "owner" it is the mother, and the relative is a
  // viewer; with any other role the relative is the mother. The order of the members is relied on
  // by the tests: 0 is the mother, 1 is the other of the two, 2 is the father. With "caregiver",
  // members[1] is therefore the window's account; by default it is the relative.
  explicit SharedHome(const char* role = "owner")
      : relative(service, "xiaoman@home.example"), me(accountOf(service.state, address).id) {
    store().configure(true, false);
    const QString mother = role == QString("owner") ? me : relative.session.accountId;
    const QString baby = newCloudID();
    service.state.babies[baby] = {
        .id = baby, .ownerId = mother, .name = "豆豆", .gender = "girl", .version = 1};
    const QString father = accountOf(service.state, "father@home.example").id;
    auto& members = (service.state.families[family.id] = {baby, {mother}, "我们家"}).members;
    members.emplace_back(mother == me ? relative.session.accountId : me, mother == me ? "viewer" : role);
    members.emplace_back(father, "caregiver");
    for (auto& member : members)
      member.displayName = member.accountId == me ? "我自己" : member.accountId == father ? "爸爸" : "小满";
    family.babyId = baby;
    sync();
    syncRelative();
  }

  // An empty outcome means that the pass went well. When a check fails here, only this helper is
  // left, and the calling test goes on.
  void syncRelative() {
    const SyncPass pass(relative);
    QTRY_VERIFY(pass.outcome);
    QCOMPARE(*pass.outcome, "");
  }
  // Changes the local store alone. Until the window syncs, the service still has the former
  // readers, which several tests use to build a conflict.
  void showOnlyToRelative(const QString& entry) const {
    const auto revision = store().get(entry)->localRevision;
    CloudSharingStore(store()).changeSharing(entry, revision, family, {relative.session.accountId});
  }
  QString sharedEntry() {  // with the whole family
    const QString id = service.writeEntry(address, "第一次笑出声").id;
    service.changeEntry(id, {{"family_id", family.id}});
    sync();
    return id;
  }
  // The relative must sync first, to send the change, and the window second, to fetch it. Without
  // a family the entry becomes private; with a family and no readers, the whole family may read
  // it. The relative's store must already hold the entry.
  void share(const QString& entry, const std::optional<CloudFamily>& with, const QStringList& readers = {}) {
    CloudSharingStore(*relative.store)
        .changeSharing(entry, relative.get(entry)->localRevision, with, readers);
    syncRelative();
    sync();
  }
  // The navigator owns the page, so the reference is good only until its route is closed.
  template<class State, class... Arguments>
  State& show(Arguments... arguments) {
    auto* screen = new State(store().scope.scope, arguments...);
    window.app.navigator.push(std::unique_ptr<ScreenState>(screen));
    return *screen;
  }
  // Refers into the service's own state and throws if the entry is not there. Ask again after a
  // sync instead of keeping the reference.
  const CloudJournal& stored(const QString& id) const { return service.state.entries.at(id).now(); }

  SyncedDevice relative;
  const QString me;
  CloudFamily family{newCloudID(), "我们家", {}, "owner", false};
};

// Needs a fixture named all in the calling scope. It waits for the text and names it on failure.
// Within a lambda, a failure ends the lambda, not the test.
#define SAYS(text) QTRY_VERIFY2(all.says(text), qPrintable(QString(text)))

class JournalAudienceTest : public QObject {
  Q_OBJECT

 private slots:
  // QtTest runs this before each test and each data row. The tests find texts and buttons by their
  // simplified Chinese wording.
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  // With one, with all, with nobody, while she reads it.
  void anEntryComesAndGoesUnderTheEyesOfAReader() {
    const Warnings warnings;
    SharedHome all("viewer");
    auto& journal = all.show<CloudFamilyJournalScreenState>(all.family.id);
    SAYS("还没有分享到这里的回忆");
    QVERIFY(!all.button("写家庭日记"));
    // The entry is written in the relative's name, and she fetches it before share() reads its
    // local revision.
    const QString id = all.service.writeEntry("xiaoman@home.example", "鸭子在公园").id;
    all.syncRelative();
    // The father alone may read it. The window's account is in the same family but must not see a
    // row.
    all.share(id, all.family, {accountOf(all.service.state, "father@home.example").id});
    QCOMPARE(journal.items()->count(), 0);

    all.share(id, all.family, {all.me});
    SAYS("指定 1 人");
    all.click("鸭子在公园");
    QTRY_COMPARE(journal.property("selected"), id);
    // The entry is still open while its readers change from one to all: the badge must follow, and
    // the page must not count it as gone.
    all.share(id, all.family);
    QTRY_COMPARE(journal.items()->data(journal.items()->index(0), Qt::UserRole).toMap()["badge"], "全家可见");
    QVERIFY(!journal.property("gone").toBool());
    // Taken back while it is being read: the words leave the open page as well as the list.
    all.share(id, {});
    SAYS("这篇回忆暂时无法查看");
    QCOMPARE(journal.items()->count(), 0);
    all.window.back();
    SAYS("还没有分享到这里的回忆");
    QCOMPARE(Warnings::all(), QStringList());
  }

  void itsAuthorChooses() {
    const Warnings warnings;
    SharedHome all;
    const QString id = all.service.writeEntry(SharedHome::address, "第一次笑出声").id;
    all.sync();
    // Saves the choice and confirms the expected question. It then waits until the page is closed
    // and the change has been sent, so that the caller can look at the service at once.
    const auto save = [&](const QString& question) {
      all.click("保存分享范围");
      SAYS(question.toUtf8().constData());
      all.click("确认");
      QTRY_VERIFY(!all.button("保存分享范围") && !all.says("分享范围"));
      all.settle();
    };

    all.show<CloudJournalSharingScreenState>(id);
    all.click("指定成员");
    // The author is not offered as a reader, and there is nothing to save before somebody is
    // chosen.
    QTRY_VERIFY(all.button("小满") && !all.button("我自己") && !all.button("保存分享范围"));
    // Coming back to the foreground makes the page read the family again, and this time the
    // request is lost. The members read earlier must stay open to choice.
    all.service.next("GET /v1/families/").loseRequest();
    for (const bool here : {false, true}) AppLifecycle::instance().setForeground(here);
    QTest::qWait(50);  // without a connection he goes on with those that are known
    all.click("小满");
    save("仅分享给选中的家人？");
    QCOMPARE(all.stored(id).readerIds, QStringList{all.relative.session.accountId});
    all.syncRelative();
    QVERIFY(all.relative.get(id));

    all.show<CloudJournalSharingScreenState>(id);
    all.click("全家可见");
    save("分享给 我们家？");
    QVERIFY(all.stored(id).familyId && all.stored(id).readerIds.isEmpty());

    all.show<CloudJournalSharingScreenState>(id);
    all.click("仅自己");
    save("改为仅自己可见？");
    QVERIFY(!all.stored(id).familyId);
    // Private again, the entry also disappears from the machine of the relative who had received
    // it.
    all.syncRelative();
    QVERIFY(!all.relative.get(id));
    QCOMPARE(Warnings::all(), QStringList());
  }

  // The page that says so stays open meanwhile.
  void theFamilyAnswersOnceItMayRead() {
    SharedHome all;
    const QString id = all.service.writeEntry(SharedHome::address, "第一次笑出声").id;
    all.sync();
    all.show<CloudJournalDetailScreenState>(id);
    // Shared in the store only. The open page must not offer reactions until the sync has brought
    // the change to the cloud.
    CloudSharingStore(all.store()).changeSharing(id, all.store().get(id)->localRevision, all.family, {});
    SAYS("同步至云端后，家人可在这里留下抱抱与小心意。");
    all.sync();
    QTRY_VERIFY(all.button("❤️ 抱抱"));
  }

  // On another machine, after the families were read here.
  void aFamilyThatWasFoundedElsewhereIsKnown() {
    for (const bool shared : {true, false}) {
      SharedHome all;
      const QString id = all.service.writeEntry(SharedHome::address, "第一次笑出声").id;
      all.sync();
      // The families are taken away and kept, so that the page finds none when it first reads
      // them. Put back later, they look as if they had been founded in the meantime.
      const auto founded = std::exchange(all.service.state.families, {});
      all.show<CloudJournalSharingScreenState>(id);
      SAYS("加入可发布日记的家庭后，可以在这里选择家人。");
      all.window.back();
      all.service.state.families = founded;
      // There are two ways to learn of the family: an entry arrives that names it, or the page for
      // sharing is opened again.
      if (shared) {
        all.service.changeEntry(id, {{"family_id", all.family.id}});
        all.sync();
        all.show<CloudJournalDetailScreenState>(id);
        SAYS("我们家 · 全家可见");
      } else {
        all.show<CloudJournalSharingScreenState>(id);
        QTRY_VERIFY(all.button("指定成员"));
      }
    }
  }

  // Another machine has changed the entry after the choice was made: it is not overwritten unseen.
  void theEntryHasChangedMeanwhile() {
    SharedHome all;
    const QString id = all.service.writeEntry(SharedHome::address, "第一次笑出声").id;
    all.sync();
    auto& page = all.show<CloudJournalSharingScreenState>(id);
    all.click("全家可见");
    // The choice is already made but not saved. The sync then brings a newer text under the open
    // page, so the choice rests on an entry that has changed.
    all.service.changeEntry(id, {{"body", "在另一台电脑上改的"}});
    all.sync();
    all.click("保存分享范围");
    all.click("确认");
    QTRY_VERIFY(page.property("stale").toBool());
    // The confirmed choice was refused, not sent. After the entry is read again, the choice has to
    // be made once more, and it then goes out with the newer text.
    QVERIFY(!all.stored(id).familyId);
    all.click("重新读取已保存范围");
    all.click("重新读取");
    QTRY_VERIFY(!page.property("stale").toBool());
    all.click("全家可见");
    all.click("保存分享范围");
    all.click("确认");
    QTRY_VERIFY(all.stored(id).familyId);
    QCOMPARE(all.stored(id).body, "在另一台电脑上改的");
  }

  // On one machine it is taken back from the family while its text is edited on the other.
  void takenBackHereAndEditedThere() {
    SharedHome all;
    // A second machine of the same account, with a store of its own.
    SyncedDevice laptop(all.service, SharedHome::address);
    const QString id = all.sharedEntry();
    const auto syncLaptop = [&] {
      const SyncPass pass(laptop);
      QTRY_VERIFY(pass.outcome);
    };
    syncLaptop();
    all.show<CloudJournalSharingScreenState>(id);
    all.click("仅自己");
    // The laptop sends its text after the choice was made here but before it is saved. This window
    // does not sync in between, so its page is not stale: the choice is saved locally, and the
    // clash shows only when it is sent.
    laptop.write("第一次笑出声，像小鸭子", id);
    syncLaptop();
    all.click("保存分享范围");
    all.click("确认");
    QTRY_VERIFY(!all.says("分享范围"));
    all.settle();
    QCOMPARE(all.store().get(id)->conflict, "version_conflict");

    // Whichever text the author takes, it is read by nobody else.
    all.show<CloudConflictScreenState>(id);
    SAYS("两份的可见范围不同。无论选哪一份，之后都是：仅自己。");
    all.click("采用合并内容");  // nothing is merged yet
    all.click("取消");
    // The cloud's version was still shared with the family. Its text is taken, but not its
    // audience: the entry must end up private.
    all.click("采用云端这份");
    all.click("确认");  // the text of this machine is lost by it
    QTRY_VERIFY(!all.stored(id).familyId);
    QCOMPARE(all.stored(id).body, "第一次笑出声，像小鸭子");
  }

  void whoComesBackToTheFamilyIsNamedAmongTheReaders() {
    SharedHome all;
    const QString relative = all.relative.session.accountId;
    const QString id = all.service.writeEntry(SharedHome::address, "第一次笑出声").id;
    all.service.changeEntry(id, {{"family_id", all.family.id}, {"reader_ids", {relative}}});
    all.sync();
    auto& members = all.service.state.families[all.family.id].members;
    // A copy, taken before the removal; members itself refers to the live list of the service.
    const auto whole = members;
    std::erase_if(members, [&](const auto& member) { return member.accountId == relative; });
    all.show<CloudJournalDetailScreenState>(id);
    // Without a member there is no name to show, so the first 8 characters of the account id stand
    // in for it.
    SAYS("我们家 · 已离开的成员 " + relative.left(8));
    members = whole;
    // Leaving and returning to the foreground makes the open page read the members again.
    AppLifecycle::instance().setForeground(false);
    AppLifecycle::instance().setForeground(true);
    SAYS("我们家 · 小满");
  }

  void nobodyIsNamedAsReaderOfWhatWasThrownAway() {
    SharedHome all;
    const QString id = all.sharedEntry();
    all.show<CloudJournalDetailScreenState>(id);
    SAYS("我们家 · 全家可见");
    all.click("移入回收站");
    all.click("确认");
    SAYS("回收站中的回忆");
    QVERIFY(!all.says("我们家 · 全家可见"));
    // The row in a list must agree with the page: in the trash, an entry counts as its author's
    // alone.
    QCOMPARE(cloudEntryRow(*all.store().get(id), all.store().status(), all.me)["badge"], "仅自己");
  }

  void whatIsBroughtBackIsItsAuthorsAlone() {
    SharedHome all;
    const QString id = all.sharedEntry();
    // Not sent yet. The deletion at the service then meets this unsent change, and the sync ends
    // in a conflict.
    all.showOnlyToRelative(id);
    all.service.changeEntry(id, {{"deleted_at", "2025-03-01T03:30:00.000Z"}});  // on the phone
    all.sync();
    auto& page = all.show<CloudConflictScreenState>(id);
    SAYS("两份的可见范围不同。无论选哪一份，之后都是：仅自己。");
    // With this set, taking this machine's version also lifts the deletion made on the phone. The
    // entry returns, but without the family that this version named.
    page.setRestores(true);
    all.click("采用本机这份");
    QTRY_VERIFY(!all.stored(id).deletedAt);
    QVERIFY(!all.stored(id).familyId);
  }

  // As many here as there, but others.
  void theReadersOfTwoVersionsAreNamed() {
    SharedHome all;
    const QString father = accountOf(all.service.state, "father@home.example").id;
    const QString id = all.sharedEntry();
    all.showOnlyToRelative(id);
    // One reader in each version: here the relative, there the father. The number of readers would
    // look the same, so the page must give the names.
    all.service.changeEntry(id, {{"reader_ids", {father}}});
    all.sync();
    all.show<CloudConflictScreenState>(id);
    SAYS("我们家 · 小满");
    SAYS("我们家 · 爸爸");
    SAYS("两份的可见范围不同。无论选哪一份，之后都是：仅自己。");
  }

  // It went into the trash after the backup from which the service comes back.
  void aBackupSharesWhatWasDeletedSince() {
    SharedHome all;
    const QString id = all.sharedEntry();
    // A full copy of the service, made while the entry was still shared with the whole family.
    const ServiceState backup = all.service.state;
    all.store().setDeleted(id, true, all.store().get(id)->localRevision);
    all.sync();
    // The service now holds the older, shared entry, while this machine knows it as deleted.
    // Following the cloud silently would show it to the family again, so the author is asked.
    all.service.restore(backup);
    all.sync();
    auto& page = all.show<CloudConflictScreenState>(id);
    SAYS("云端恢复后，能看到这篇回忆的人变多了，请选择保留哪一份。");
    QVERIFY(page.cloud()["caption"].toString().endsWith(" · 全家可见"));
  }

  // She does not own the baby: nothing but the trash is left, or she would be reminded of it for ever.
  void whatTheCloudDoesNotTakeIsPutAway_data() {
    QTest::addColumn<bool>("lost");
    QTest::newRow("its author may only read by now") << false;
    QTest::newRow("the cloud has lost it") << true;
  }
  void whatTheCloudDoesNotTakeIsPutAway() {
    QFETCH(bool, lost);
    SharedHome all("caregiver");
    // Taken before the entry exists, so that restoring it later makes the cloud forget the entry.
    const ServiceState backup = all.service.state;
    CloudDraftStore drafts(all.store());
    CloudFamily home = all.family;
    // The fixture describes its family with "owner"; the copy gets the role that the author really
    // has here.
    home.role = "caregiver";
    CloudDraft draft = drafts.openDraft(home.babyId, {.family = home});
    draft = drafts.saveDraft(draft, draft.journal.edit({{"body", "第一次笑出声"}}));
    const QString id = CloudPublicationStore(all.store()).publishDraft(draft).desired.id;
    // In one case the entry reaches the cloud and is lost there. In the other it has not been sent
    // when its author becomes a viewer; members[1] is the window's account here.
    if (lost) {
      all.sync();
      all.service.restore(backup);
    } else {
      all.service.state.families[home.id].members[1].role = "viewer";
    }
    all.sync();
    all.show<CloudJournalDetailScreenState>(id);
    // The entry waits for review (1), goes into the trash (0), is restored (1) and is thrown away
    // again. Each turn checks the count before it clicks, and the last one leaves the entry in the
    // trash.
    for (const int left : {1, 0, 1}) {
      QTRY_COMPARE(read(cloudWorkspaceCountsProvider).value->value().toReview, left);
      all.click(left ? "移入回收站" : "恢复记录");
      all.click("确认");
      all.settle();
    }
    QTRY_VERIFY(all.button("恢复记录"));
    QVERIFY(!all.button("永久删除云端副本"));  // there is none
  }

  void aReaderLeavesWhileChosen() {
    SharedHome all;
    const QString id = all.service.writeEntry(SharedHome::address, "第一次笑出声").id;
    all.sync();
    all.show<CloudJournalSharingScreenState>(id);
    all.click("指定成员");
    all.click("小满");
    auto& members = all.service.state.families[all.family.id].members;
    // The relative leaves at the service while ticked on the open page. Saving must notice it, and
    // the choice stays until the author unticks it.
    members.erase(members.begin() + 1);
    all.click("保存分享范围");
    SAYS("家庭成员或权限已变化，请重新核对可见范围。");
    SAYS("请取消勾选后再保存");
  }

  // The author was offline when the reader left: the entry must not be stuck.
  void aReaderLeavesBeforeItIsSent() {
    SharedHome all;
    const QString id = all.service.writeEntry(SharedHome::address, "第一次笑出声").id;
    all.sync();
    // The choice is valid when it is made and waits in the store. By the time it is sent, the
    // reader has left, and the service refuses it.
    all.showOnlyToRelative(id);
    auto& members = all.service.state.families[all.family.id].members;
    members.erase(members.begin() + 1);
    all.sync();
    // Blocked, not in conflict: there is no second version to choose from, so a new choice of
    // readers has to free the entry.
    QCOMPARE(all.store().get(id)->blocked, "invalid_reader_ids");
    auto& page = all.show<CloudJournalSharingScreenState>(id);
    SAYS("家庭成员或权限已变化，请重新核对可见范围。");
    // The same repair must be possible from the editor, which tells of the departed reader too.
    openCloudEditor(page, read(cloudWorkspaceProvider), {}, {.entryId = id});
    SAYS("写成长日记");
    all.click("指定成员");
    SAYS("请取消勾选后再保存");
    all.click("仅自己");
    all.click("保存可见范围");
    QTRY_VERIFY(!all.says("谁可以看"));
    all.click("保存日记");
    all.settle();
    QVERIFY(!all.store().get(id)->blocked);
    QVERIFY(!all.stored(id).familyId);
  }

  void aChoiceThatCannotBe_data() {
    QTest::addColumn<QString>("reader");
    QTest::addColumn<QString>("kind");
    QTest::addColumn<QString>("failure");
    QTest::newRow("nobody") << "" << "baby" << "journal_readers_required";
    QTest::newRow("who has left") << newCloudID() << "baby" << "journal_readers_changed";
    // The reader is unknown here as well, yet the failure is "read_only": the kind of the entry is
    // judged before its readers.
    QTest::newRow("the mother's") << newCloudID() << "mother" << "read_only";
  }
  void aChoiceThatCannotBe() {
    QFETCH(QString, reader);
    QFETCH(QString, kind);
    QFETCH(QString, failure);
    // With the window as "viewer", the relative is the mother. She is the author of the entry and
    // owns the baby, so the failures come from the choice alone.
    SharedHome all("viewer");
    const CloudJournal entry{
        .authorId = all.relative.session.accountId, .babyId = all.family.babyId, .kind = kind};
    const JournalAudienceSelection chosen{JournalAudienceMode::Selected, all.family.id,
                                          reader.isEmpty() ? QStringList() : QStringList{reader}};
    QCOMPARE(codeOf(resolveJournalAudience(*all.relative.cloud, entry, chosen)), failure);
    const auto asked = all.service.requests.size();
    // No mode is given, so the entry stays private although a family is named. It must succeed for
    // each row, even the mother's kind, and without a request.
    QCOMPARE(codeOf(resolveJournalAudience(*all.relative.cloud, entry, {.familyId = all.family.id})), "");
    QCOMPARE(all.service.requests.size(), asked);  // what stays private needs nobody's word
  }

  void aDraftIsGoneOnWith() {
    const Warnings warnings;
    SharedHome all("caregiver");
    CloudDraftStore drafts(all.store());
    const auto draft = drafts.openDraft(all.family.babyId, {.family = all.family});
    CloudJournal content = draft.journal;
    content.body = "写了一半";
    drafts.saveDraft(draft, content);
    all.show<CloudFamilyJournalScreenState>(all.family.id);
    all.click("我的草稿");
    QTRY_VERIFY(all.button("写家庭日记"));
    // The answer that the new entry waits for is held back, and the draft is opened meanwhile.
    // When it comes after 5 s, the editor must not cover the draft.
    all.service.next("GET /v1/families").delay(5s);
    all.click("写家庭日记");
    all.click("写了一半");
    SAYS("这篇草稿尚未发布，家人还看不到。继续编辑后，可在保存前确认可见范围。");
    all.clock.pass(5s);
    QTest::qWait(50);
    QVERIFY(!all.says("写成长日记"));  // it does not come up over what was opened meanwhile

    // A reference into the service's state: the two assignments change what the next check of the
    // role finds.
    auto& role = all.service.state.families[all.family.id].members[1].role;
    role = "viewer";
    all.click("继续编辑");
    SAYS("当前没有家庭发布权限。草稿仍保存在此设备。");
    all.click("复制文字副本");
    QVERIFY(QGuiApplication::clipboard()->text().contains("写了一半"));
    role = "caregiver";
    all.click("重新核对并继续");
    SAYS("写成长日记");
    // Saving ends the draft. The preview below the editor must say so and lead on to the entry
    // that came out of it.
    all.click("保存日记");
    SAYS("这份草稿已结束");
    all.click("查看保存的回忆");
    QTRY_VERIFY(!all.says("草稿预览"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void aRefreshBringsWhatWasJustShared() {
    SharedHome all;
    all.show<CloudFamilyJournalScreenState>(all.family.id);
    QTRY_VERIFY(all.button("刷新家庭回忆"));
    // No sync() is called here: the button has to fetch the entry by itself.
    const QString id = all.service.writeEntry(all.address, "第一次笑出声").id;
    all.service.changeEntry(id, {{"family_id", all.family.id}});
    all.click("刷新家庭回忆");
    SAYS("第一次笑出声");
  }

  void allIsShownAgainAndSaysSo() {
    SharedHome all;
    all.sharedEntry();
    auto& journal = all.show<CloudFamilyJournalScreenState>(all.family.id);
    journal.setAuthor(all.me);
    journal.setAudience(CloudFamilyJournalScreenState::WholeFamily);
    // Both filters must show in their labels before they are cleared, or the check after the click
    // would prove nothing.
    QTRY_VERIFY(all.says("我写的") && !all.says("全部范围"));
    all.click("清除筛选");
    QTRY_VERIFY(all.says("全部作者") && all.says("全部范围"));
  }

  void aDraftOutlivesItsFamily() {
    const Warnings warnings;
    SharedHome all;
    CloudDraftStore drafts(all.store());
    const auto draft = drafts.openDraft(all.family.babyId, {.family = all.family});
    CloudJournal content = draft.journal;
    content.body = "写了一半";
    drafts.saveDraft(draft, content);
    // The draft still names its family, but the service no longer has any.
    all.service.state.families.clear();
    all.show<CloudFamilyDraftScreenState>(content);
    all.click("继续编辑");
    SAYS("改为仅自己可见？");
    // Cancelling must leave the draft as it is and say why it cannot go on. The second attempt
    // asks the same question again.
    all.click("取消");
    SAYS("当前没有家庭发布权限。草稿仍保存在此设备。");
    all.click("重新核对并继续");
    all.click("确认");
    SAYS("写成长日记");
    all.click("保存日记");
    all.settle();
    QTRY_COMPARE(all.service.state.entries.size(), 1u);
    // The window's account owns the baby, so the entry may be kept private. It is sent without the
    // family that the draft was begun for.
    QCOMPARE(all.stored(draft.journal.id).familyId, std::nullopt);
    QCOMPARE(Warnings::all(), QStringList());
  }

  // For the baby of somebody else: it cannot be kept private, and whoever may only read by now learns it.
  void aCaregiverWritesForTheFamily() {
    const Warnings warnings;
    SharedHome all("caregiver");
    all.show<CloudFamilyJournalScreenState>(all.family.id);
    all.click("写家庭日记");
    SAYS("写成长日记");
    all.type("和外婆散步");
    all.click("全家可见");
    // A new family entry starts as visible to all. The baby belongs to the relative, so the choice
    // to keep it private is not offered.
    QTRY_VERIFY(all.button("指定成员") && !all.button("仅自己"));
    all.click("指定成员");
    all.click("爸爸");
    all.click("保存可见范围");
    SAYS("我们家 · 爸爸");
    all.click("保存日记");
    all.settle();
    QTRY_COMPARE(all.service.state.entries.size(), 1u);
    const auto& entry = all.service.state.entries.begin()->second.now();
    QCOMPARE(entry.body, "和外婆散步");
    QCOMPARE(entry.readerIds, QStringList{accountOf(all.service.state, "father@home.example").id});

    SAYS("分享的回忆");
    // The page still shows the button from the time when he could write. Clicking it checks the
    // role again, tells him, and takes the button away.
    all.service.state.families[all.family.id].members[1].role = "viewer";
    all.click("写家庭日记");
    SAYS("当前账户没有修改权限，本机未上传内容已保留。");
    QTRY_VERIFY(!all.button("写家庭日记"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void whoWasRemovedIsPromisedNothing() {
    const Warnings warnings;
    SharedHome all("caregiver");
    auto& journal = all.show<CloudFamilyJournalScreenState>(all.family.id);
    // Opens the editor over the journal, for a new entry when a family is given or for a stored
    // one when an id is. The body is set as a property, which replaces the text; type() would add
    // to it.
    const auto write = [&](const QString& words, const CloudDraftStore::Opening& opening) {
      openCloudEditor(journal, read(cloudWorkspaceProvider), all.family.babyId, opening);
      SAYS("写成长日记");
      static_cast<CloudJournalEditorScreenState&>(*all.window.app.navigator.routes().back()->screen())
          .setProperty("body", words);
      all.click("保存日记");
      all.settle();
    };
    write("和外婆散步", {.family = all.family});
    const QString id = all.store().entries().first()->desired.id;
    auto& page = all.show<CloudJournalDetailScreenState>(id);
    SAYS("已同步到云端");
    QVERIFY(page.property("babyKnown").toBool() && !page.property("ownBaby").toBool());

    auto& members = all.service.state.families[all.family.id].members;
    // Kept so that he can be let back in below.
    const auto before = members;
    std::erase_if(members, [&](const auto& one) { return one.accountId == all.me; });
    // The first change after the removal is refused by the service and leaves the entry blocked.
    // The next one is saved to a blocked entry and must not promise that it will be sent.
    write("和外婆散步，看鸭子", {.entryId = id});
    QVERIFY(all.store().get(id)->blocked);
    write("和外婆散步，看鸭子，吃草莓", {.entryId = id});
    SAYS("当前账户没有修改权限，本机未上传内容已保留。");
    QVERIFY(!all.says("已保存到回忆，等待云端同步。"));

    // What the cloud never got is sent once he is back and saves it again.
    write("外婆来了", {.family = all.family});
    const auto sent = [&] { return all.service.state.entries.size(); };
    QCOMPARE(sent(), 1u);
    members = before;
    // Only the entry that was never sent is saved again. The other is left out, so the count of 2
    // comes from this one alone.
    for (const auto& one : all.store().entries())
      if (one->desired.id != id) write("外婆来了", {.entryId = one->desired.id});
    QCOMPARE(sent(), 2u);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void theOwnerTakesAnEntryOutOfTheFamily() {
    SharedHome all;
    auto& members = all.service.state.families[all.family.id].members;
    members[1].role = "caregiver";
    const QString id = all.service.writeEntry("xiaoman@home.example", "小满写的").id;
    // Written by the relative, for the baby that the window's account owns, and shared with the
    // family.
    all.service.changeEntry(id, {{"baby_id", all.family.babyId}, {"family_id", all.family.id}});
    all.sync();
    all.show<CloudJournalSharingScreenState>(id);
    SAYS("家庭展示");
    // The owner of the baby is not the author: she may take the entry out of the family but not
    // choose its readers.
    QVERIFY(!all.button("全家可见"));
    all.click("撤回家庭展示");
    all.click("确认");
    // Once withdrawn, it leaves the owner's machine, but it is not deleted: the service and its
    // author keep it with its text.
    QTRY_VERIFY(!all.store().get(id));
    QVERIFY(!all.stored(id).familyId);
    all.syncRelative();
    QCOMPARE(all.relative.get(id)->desired.body, "小满写的");
  }
};

QTEST_MAIN(JournalAudienceTest)
#include "journal_audience_test.moc"
