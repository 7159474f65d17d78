/*
 * Drives the page that compares the settings of this machine with those in the cloud, against a
 * simulated service. Family signs in, syncs once and then changes both sides, so each test begins
 * with a conflict already found. One test settles conflicts in both directions with the keyboard
 * alone, the other empties the stored app mode while the page is open. Preferences and providers
 * are shared by the whole program, so Family prepares them before a page is opened.
 */
#include "features/care_sync/screens/cloud_preferences_screen_state.h"

#include <QtTest>

#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "core/runtime/preferences.h"
#include "features/care_sync/providers/cloud_preferences_provider.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"
#include "support/job_result.h"
#include "support/test_window.h"

// A program that is used in the cloud, whose settings were changed here and on another machine.
struct Family {
  Family() {
    goOnline(service);
    const QString accountId = signIn(service).session->accountId;
    const QString babyId = newCloudID();
    service.state.babies[babyId] = {.id = babyId, .ownerId = accountId, .name = "豆豆", .version = 1};
    const auto store = read(cloudWorkspaceProvider);
    store->configure(true, false);
    store->observeRestoreGeneration(1);
    holderOf(appModeProvider).save({.scope = store->scope.scope, .baby = babyId});
    Preferences::instance().save({{"hospital_name", "市一医院"}, {"tandri_home_destination", 1}});
    // This first sync puts the care record into the service; changeBoth() reaches it through
    // careRecords.begin() and needs it to exist.
    sync();
    changeBoth();
  }
  // Edits the service's record directly and raises its version, as a write from another machine
  // would. The empty hospital_phone was never set here either, and the page must not count that as
  // a difference.
  void changeBoth() {
    CloudCareRecord& record = service.state.careRecords.begin()->second;
    ++record.version;
    record.payload["hospital_name"] = "妇幼医院";
    record.payload["hospital_phone"] = "";
    record.payload["tandri_home_destination"] = 0;
    Preferences::instance().save("hospital_name", "县医院");
    if (sync() != "preferences_conflict") qFatal("no conflict");
  }
  QString sync() { return codeOf(read(cloudPreferencesSyncProvider)->run()); }

  CloudPreferencesScreenState* open() {
    auto screen = std::make_unique<CloudPreferencesScreenState>();
    auto* page = screen.get();
    window.app.navigator.push(std::move(screen));
    return page;
  }
  bool says(const QString& text) const {
    return TestWindow::find(window.view.contentItem(), [&](QQuickItem* item) {
      return item->isVisible() && item->property("text") == text;
    });
  }
  void tabTo(const QString& text) {
    // Twenty steps are the limit, so a button that Tab cannot reach fails the comparison below
    // instead of looping forever.
    for (int i = 0; i < 20 && window.view.activeFocusItem() != window.button(text); ++i)
      window.press(Qt::Key_Tab);
    QCOMPARE(window.view.activeFocusItem(), window.button(text));
  }

  CloudService service;
  TestWindow window{"Item { property var screen }", {400, 1600}};
};

class CloudPreferencesScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void byKeyboardAlone() {
    const Warnings warnings;
    Family family;
    auto& window = family.window;
    const auto* page = family.open();
    QTRY_VERIFY(family.says("云端 · 妇幼医院") && family.says("本机 · 县医院"));
    QVERIFY(family.says("云端 · 回忆") && !family.says("医院电话") && !family.says("本机 · 未设置"));
    family.tabTo("查看全部");
    window.press(Qt::Key_Space);
    QTRY_VERIFY(family.says("本机 · 未设置"));
    QCOMPARE(window.view.activeFocusItem(), window.button("只看差异"));

    // The settings change while the page is open. It has to show the new value, and the choice
    // made next must send 县二医院, not the 县医院 of the first conflict.
    Preferences::instance().save("hospital_name", "县二医院");
    QTRY_VERIFY(family.says("本机 · 县二医院"));
    family.tabTo("保留本机这份并同步");
    window.press(Qt::Key_Return);
    QVERIFY(page->working());
    QTRY_VERIFY(family.says("设置已整理好"));
    QCOMPARE(family.service.state.careRecords.begin()->second.payload.at("hospital_name"), "县二医院");

    family.changeBoth();
    QCOMPARE(read(homeDestinationProvider).value, 1);
    QTRY_VERIFY(family.says("云端 · 妇幼医院"));
    // The reply to the next read is lost, so the choice fails: a message appears and the local
    // settings stay.
    family.service.next("GET /v1/care-records/").loseReply();
    family.tabTo("使用云端这份");
    window.press(Qt::Key_Return);
    QTRY_VERIFY(!page->working());
    QVERIFY(!page->snackBars()->text().isEmpty() && family.says("本机 · 县医院"));
    // No Tab comes before this key, so it works only if the focus has stayed on the button after
    // the failure.
    window.press(Qt::Key_Return);
    QTRY_VERIFY(family.says("设置已整理好"));
    QCOMPARE(Preferences::instance().string("hospital_name"), "妇幼医院");
    QCOMPARE(read(homeDestinationProvider).value, 0);
    window.back();
    QTRY_COMPARE(window.routes(), 2);
    QCOMPARE(family.service.complaints(), QStringList());
    QCOMPARE(Warnings::all(), QStringList());
  }

  void onlyTheAccountOfThisProgramSeesThem() {
    Family family;
    // Taken while the account space is still open, since the provider gives nothing afterwards.
    // Whoever still holds the object must get a failure from run().
    const auto sync = read(cloudPreferencesSyncProvider);
    CloudSyncScreenState::open();
    QTRY_VERIFY(family.window.button("档案与照护设置同步"));
    family.window.click("档案与照护设置同步");
    QTRY_VERIFY(family.says("核对两份设置"));
    holderOf(appModeProvider).save({});
    QTRY_VERIFY(family.says("此账户空间已锁定。请返回账户页，确认当前登录状态。"));
    QVERIFY(!read(cloudPreferencesSyncProvider));
    QCOMPARE(codeOf(sync->run()), "session_changed");
  }
};

QTEST_MAIN(CloudPreferencesScreenTest)
#include "cloud_preferences_screen_test.moc"
