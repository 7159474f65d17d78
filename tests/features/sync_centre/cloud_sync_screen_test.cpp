/*
 * Works the sync screens against a cloud service that the test holds in its hands: CloudWindow
 * joins the window, the local store and the service's state. A test changes the store, the service
 * or both, lets sync() bring them together, and then settles on screen what is left open. The
 * result is read from the service's state, since only that shows that a choice has really been
 * sent. A conflict needs both sides to change after a sync they had in common.
 */
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

#include <QtTest>

#include "cloud/cloud_window.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"

static constexpr auto address = CloudWindow::address;

// As on this machine.
static void edit(CloudSyncStore& store, const QString& id, const QString& body) {
  Transaction transaction(store.database());
  const auto entry = store.get(id).value();
  store.save(entry.desired.edit({{"body", body}}), entry.localRevision);
  transaction.commit();
}

// Of an entry "看鸭子" that is "在公园看鸭子" here, and has changed in the cloud too. Gives its id.
static QString conflict(CloudWindow& all, const Json& inCloud) {
  all.begin();
  const QString id = all.service.writeEntry(address, "看鸭子").id;
  all.sync();
  edit(all.store(), id, "在公园看鸭子");
  all.service.changeEntry(id, inCloud);
  all.sync();
  return id;
}

class CloudSyncScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void switchedOnWithABabyByKeyboard() {
    // Collects from before the window is made until the last line, which expects no warning at
    // all.
    const Warnings warnings;
    CloudWindow all;
    auto& window = all.window;
    CloudSyncScreenState::open();
    QTRY_VERIFY(all.says("云端同步已暂停"));
    QVERIFY(!window.button("立即同步")->isEnabled());

    window.button("云端同步")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Space);
    QTRY_VERIFY(window.button("同意并启用"));
    // The switch alone turns nothing on; the store is enabled only after the consent.
    QVERIFY(!all.store().status().enabled);
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("云端同步已开启"));
    all.settle();

    all.click("新增云端宝宝");
    QTRY_VERIFY(all.isAt("宝宝昵称"));
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("请填写宝宝昵称"));
    all.type("豆豆");
    QVERIFY(!all.says("请填写宝宝昵称"));
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("本人档案"));
    QCOMPARE(all.service.state.babies.size(), 1U);
    QCOMPARE(Warnings::all(), QStringList());
  }

  // The whole journal waits for a baby that was refused.
  void refusedBabyIsMended() {
    CloudWindow all;
    // Set up by hand and without begin(), as that would already put a baby into the cloud, where
    // this one must be missing.
    all.store().configure(true, false);
    all.service.next("POST /v1/babies").refuse(400, "invalid_baby");
    const QString id = CloudBabyStore(all.store()).createBaby({.name = "豆", .gender = "girl"}).baby.id;
    all.sync();
    QVERIFY(all.service.state.babies.empty());
    CloudSyncScreenState::open();
    all.click("豆");
    all.click("修改档案");
    QTRY_VERIFY(all.isAt("宝宝昵称"));
    // Typing has to replace the old name: added to it, the result would be "豆豆豆".
    all.type("豆豆");  // in place of what is there
    all.click("保存档案");
    QTRY_COMPARE(all.service.state.babies.size(), 1U);
    QCOMPARE(all.service.state.babies.at(id).name, "豆豆");
    QTRY_VERIFY(!all.window.button("重试档案上传"));
  }

  void twoChangesOfABaby() {
    CloudWindow all;
    const QString id = all.begin();
    CloudBaby& there = all.service.state.babies.at(id);
    there.name = "小豆";
    // The local change is still based on the version before, so the service answers it with a
    // version conflict.
    ++there.version;
    CloudBabyStore(all.store()).editBaby(all.babies().at(0).baby, {.name = "大豆", .gender = "girl"});
    all.sync();
    QCOMPARE(all.babies().at(0).error, "version_conflict");

    all.click("大豆");
    all.click("读取云端档案");
    QTRY_VERIFY(all.says("小豆"));
    all.click("提交本机这份");
    all.click("确认");
    QTRY_COMPARE(all.service.state.babies.at(id).name, "大豆");
    QTRY_VERIFY(!all.window.button("提交本机这份"));
  }

  void aBabyThatIsChangedWhileItsProfileIsOpen() {
    CloudWindow all;
    CloudBaby& there = all.service.state.babies.at(all.begin());
    all.click(there.name);
    all.click("修改档案");
    QTRY_VERIFY(all.isAt("宝宝昵称"));
    all.type("大豆");
    there.name = "小豆";
    there.birthDate = "2025-02-01";
    ++there.version;
    all.sync();
    // The first click brings up the notice, and the second must not pass for the consent it asks
    // for. Only a later save sends the name, and the birth date from the cloud stays, as it was
    // not edited here.
    all.window.doubleClick("保存档案");
    QTRY_VERIFY(all.says("这份档案刚刚在别处改过，那里的昵称是“小豆”。再次保存，就会采用这里的内容。"));
    QCOMPARE(there.name, "小豆");
    all.click("保存档案");
    QTRY_COMPARE(there.name, "大豆");
    QCOMPARE(there.birthDate, "2025-02-01");
  }

  void twoChangesOfAnEntryAreMerged() {
    const Warnings warnings;
    CloudWindow all;
    auto& window = all.window;
    const QString id = conflict(all, {{"body", "看鸭子和鹅"}});

    QTRY_VERIFY(window.button("冲突 1 条"));
    window.button("冲突 1 条")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);  // leads to the entry
    window.press(Qt::Key_Return);
    all.click("对照两份修改");
    QTRY_VERIFY(all.field("合并后的正文"));
    all.field("合并后的正文")->forceActiveFocus();
    window.press(Qt::Key_End);
    all.type("和");
    const size_t routes = window.routes();
    // Leaving and taking the cloud's text would both lose the typed "和", so both ask first. To go
    // on editing must leave the number of routes as it was.
    window.back();
    all.click("继续编辑");
    QTRY_COMPARE(window.routes(), routes);
    all.click("采用云端这份");  // which would give up what was typed
    all.click("继续编辑");

    all.field("合并后的正文")->forceActiveFocus();
    window.press(Qt::Key_End);
    // The field began with the local text, so "在公园看鸭子", "和" and "鹅" make up the body expected in
    // the cloud.
    all.type("鹅");
    all.click("采用合并内容");
    QTRY_COMPARE(all.service.state.entries.at(id).now().body, "在公园看鸭子和鹅");
    QTRY_VERIFY(all.says("已同步到云端"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void whoComesForAReviewStandsBeforeIt() {
    CloudWindow all;
    const QString id = conflict(all, {{"body", "看鸭子和鹅"}});
    CloudSyncScreenState::open(true);
    const auto focused = [&] { return all.window.view.activeFocusItem()->property("text").toString(); };
    // The entry in conflict has the focus without a Tab or click, so Return alone opens it.
    QTRY_VERIFY(focused().contains("在公园看鸭子"));
    all.window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("对照两份修改"));
    QVERIFY2(!all.window.button("查看同步状态"), "it would lead in a circle");
  }

  void restoringNeedsAConfirmation() {
    CloudWindow all;
    const QString id = conflict(all, {{"deleted_at", "2025-03-01T03:00:00.000Z"}});
    all.click("在公园看鸭子");
    all.click("对照两份修改");
    QTRY_VERIFY(all.window.button("采用本机这份"));
    // Either choice would bring back an entry that was deleted in the cloud, so both buttons wait
    // for the confirmation.
    QVERIFY(!all.window.button("采用本机这份")->isEnabled());
    QVERIFY(!all.window.button("采用合并内容")->isEnabled());
    all.click("我确认恢复云端已删除的记录");
    all.click("采用本机这份");
    QTRY_COMPARE(all.service.state.entries.at(id).now().body, "在公园看鸭子");
    QVERIFY(!all.service.state.entries.at(id).now().deletedAt);
  }

  void lockedForAnotherAccount() {
    CloudWindow all;
    // Pushed by hand instead of through open(), to give the screen a scope that is not that of the
    // account in use.
    all.window.app.navigator.push(std::make_unique<CloudSyncScreenState>("the scope of somebody else"));
    QTRY_VERIFY(all.says("此账户空间已锁定。请返回账户页，确认当前登录状态。"));
    QVERIFY(!all.says("同步中心"));
  }
};

QTEST_MAIN(CloudSyncScreenTest)
#include "cloud_sync_screen_test.moc"
