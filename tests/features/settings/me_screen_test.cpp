/*
 * Checks the tab by the texts it shows and the pages its rows open. MeTab builds a window, runs an
 * optional step of preparation, saves the stage, pushes the screen and waits until a button is
 * there. The tests then click labels, count routes and look for texts. Those about the cloud use
 * the preparation to go online, sign in and choose a workspace, so the tab finds all of it in
 * place when it is first shown.
 */
#include "features/settings/screens/me_screen_state.h"

#include <QStandardPaths>
#include <QtTest>

#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/journal/providers/journal_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "support/full_disk.h"
#include "support/test_window.h"

static constexpr QSize wide{900, 760};

// The tab in a window, above the window's own two pages.
struct MeTab : TestWindow {
  // The step runs after the base class has made its app and before the screen exists, so it can
  // use the providers and the tab starts from what it leaves behind.
  explicit MeTab(
      CareStage stage, std::function<void()> before = [] {})
      : TestWindow("Item { property var screen }", wide) {
    before();
    holderOf(careStageProvider).save(stage);
    app.navigator.push(std::make_unique<MeScreenState>());
    // Ends the whole program: a failed check would only leave the constructor, and the test would
    // go on clicking in a tab that is not there.
    if (!QTest::qWaitFor([this] { return button("回忆"); })) qFatal("no tab");
  }
  // The whole text has to match, so a label that is merely part of a longer sentence is not found.
  bool says(const QString& text) const {
    return find(view.contentItem(), [&](auto* item) { return item->property("text") == text; });
  }
};

class MeScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  void theBornBabysPregnancyCanBeReadAgain() {
    // This tab is a temporary and is gone at the end of the statement, so its app does not overlap
    // with the next one.
    QVERIFY(!MeTab(CareStage::pregnancy).button("孕期记录"));

    MeTab me(CareStage::parenting);
    me.click("孕期记录");
    for (const char* page : {"胎动记录", "孕期成长", "孕期妈妈照护"}) {
      QTRY_VERIFY(me.button(page));
      me.click(page);
      // The window's two pages, the tab and the pregnancy records make 4, and the page just opened
      // is the fifth.
      QCOMPARE(me.routes(), 5);
      me.back();
      QTRY_COMPARE(me.routes(), 4);
    }
  }

  void theFirstTabIsOnlyChangedWhenItCanBeStored() {
    MeTab me(CareStage::pregnancy);
    me.click("回忆");
    QCOMPARE(Preferences::instance().integer("tandri_home_destination"), 0);
    QCOMPARE(read(homeDestinationProvider).value, 0);

    // From here on saving fails. The click must then leave the earlier choice, 0, in force and
    // tell the user so.
    const FullDisk disk;
    me.click("今天");
    QTRY_VERIFY(me.says("设置未能保存，请重试"));
    QCOMPARE(read(homeDestinationProvider).value, 0);
  }

  void theAccountHasItsRowsInBothModes_data() {
    QTest::addColumn<bool>("cloud");
    QTest::addColumn<bool>("signedIn");
    QTest::addColumn<QStringList>("shown");
    QTest::addColumn<QStringList>("hidden");
    const QString signIn = "登录 / 注册账号", account = "账号与云同步", drafts = "草稿箱",
                  left = "未同步的本地草稿", on = "已开启自动云同步", paused = "自动云同步已暂停";
    // The four rows pair the stored mode with being signed in or not. The hidden texts matter as
    // much as the shown ones, since the two modes put different rows in the same place.
    QTest::newRow("local") << false << false << QStringList{signIn, drafts, "未登录 · 保存在这台设备"}
                           << QStringList{account, on, paused, left};
    QTest::newRow("local, signed in")
        << false << true << QStringList{account, drafts, "已登录 · 保存在这台设备", "开启自动云同步"}
        << QStringList{signIn, on, paused};
    QTest::newRow("cloud") << true << true << QStringList{on, account, left, "已登录 · 自动同步到云端"}
                           << QStringList{signIn, drafts, "本地回收站", "导出本地历史记录"};
    QTest::newRow("cloud, signed out")
        << true << false << QStringList{paused, account, "未登录 · 保存在这台设备", "本机"}
        << QStringList{signIn, on, "已云同步", "仅本机"};
  }
  void theAccountHasItsRowsInBothModes() {
    QFETCH(bool, cloud);
    QFETCH(bool, signedIn);
    QFETCH(QStringList, shown);
    QFETCH(QStringList, hidden);
    // Declared before the tab and so destroyed after it: the app may still reach the service while
    // it is taken down.
    CloudService service;
    service.signIn("a@b.example");
    MeTab me(CareStage::pregnancy, [&] {
      goOnline(service);
      auto& account = holderOf(cloudAccountProvider);
      // The account loads on its own time. It has to be there before the login, and the login has
      // to be over before the workspace is asked for.
      QTRY_VERIFY(!read(cloudAccountProvider).loading);
      if (signedIn) account.login("a@b.example", CloudService::password);
      QTRY_VERIFY(!read(cloudAccountProvider).value->busy);
      const auto store = read(cloudWorkspaceProvider);
      if (store) store->configure(true, true);
      // Without a workspace the mode is still saved with a scope, "another", and the tab has to
      // show the cloud as paused.
      if (cloud) holderOf(appModeProvider).save({store ? store->scope.scope : "another", "baby"});
      read(journalRepositoryProvider)->createDraft();
    });
    for (const QString& text : shown) QVERIFY2(me.says(text), qPrintable(text));
    for (const QString& text : hidden) QVERIFY2(!me.says(text), qPrintable(text));
    // The row carries one of two labels, and the list of shown texts tells which; both lead to the
    // same page.
    me.click(shown.contains("账号与云同步") ? "账号与云同步" : "登录 / 注册账号");
    QCOMPARE(me.app.navigator.routes().back()->name, "/cloud/account");
  }

  void aBuildWithoutACloudPromisesNone() {
    // Nothing has called goOnline() here, so the tab has to say that it saves on this device only.
    QVERIFY(MeTab(CareStage::pregnancy).says("当前版本仅本机保存，云端同步尚未配置。"));
  }

  void theCloudsExportsAreOfferedInItsWorkspace() {
    CloudService service;
    MeTab me(CareStage::pregnancy, [&] {
      goOnline(service);
      signIn(service);
      holderOf(appModeProvider).save({read(cloudWorkspaceProvider)->scope.scope, "baby"});
    });
    me.click("导出成长记录");
    QCOMPARE(me.app.navigator.routes().back()->name, "/cloud/exports");
    me.app.navigator.back();
    // The account stays signed in, but the mode now names a scope other than its workspace, and
    // the row has to go while the tab is open.
    holderOf(appModeProvider).save({"another", "baby"});
    QTRY_VERIFY(!me.says("导出成长记录"));
  }

  void theStageFollowsTheLanguage() {
    MeTab me(CareStage::pregnancy);
    QVERIFY(me.says("孕期"));
    // Changed while the tab is open, so the text has to renew itself without the screen being
    // built again.
    AppText::setLanguage(AppLanguage::english);
    QTRY_VERIFY(me.says("Pregnancy"));
    QVERIFY(!me.says("孕期"));
  }
};

QTEST_MAIN(MeScreenTest)
#include "me_screen_test.moc"
