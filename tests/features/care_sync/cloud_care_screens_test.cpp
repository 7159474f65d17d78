/*
 * Works the care record screens by clicks and keys against a simulated service, with a second
 * machine of the same family that has a database but no window. Tests put rows straight into
 * either database, upload from the window or through the other machine's sync service, and then
 * compare the texts on screen, the records in the cloud and the local rows. The counts in the
 * messages tell what a run did with each record: sent, deleted, unchanged or left for review.
 * Since runs are asynchronous, results are awaited with QTRY, and what must not happen is checked
 * after a point where it could have.
 */
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/test_account.h"
#include "cloud/test_device.h"
#include "core/runtime/app_lifecycle.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/care_sync/screens/cloud_care_records_screen_state.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"
#include "support/job_result.h"

using namespace std::chrono_literals;

// Two machines of a family: this one with its window, and another one.
struct Family : CloudWindow {
  const QString baby = begin();
  TestDevice machine{service};
  const CloudSession session = service.signIn(address);

  // The static helpers below take a database, so the same change can be made on this machine with
  // here() or on the other with there().
  SqliteDatabase& there() { return machine.opener()(); }
  static SqliteDatabase& here() { return AppDatabase::instance(); }

  static void feed(SqliteDatabase& database, const QString& note) {
    database.insert("baby_feeding_record", {{"feed_time", Instant::now()},
                                            {"type", "formula"},
                                            {"amount_ml", 120.0},
                                            {"duration_minutes", 15},
                                            {"note", note},
                                            {"created_at", Instant::now()}});
  }
  // Changes all rows at once, so it suits tests with a single feeding.
  static void note(SqliteDatabase& database, const QString& note) {
    database.run("UPDATE baby_feeding_record SET note = ?", note);
  }
  static QString noteIn(SqliteDatabase& database) {
    // Gives 'none' for an empty table as well, where MAX would be null.
    return database.read<QString>("SELECT COALESCE(MAX(note), 'none') FROM baby_feeding_record");
  }

  CloudCareSyncService other() {
    // Made anew for each use, but on the same session, baby and database, so what one run stored
    // is known to the next.
    return CloudCareSyncService(machine.signIn(session), baby, machine.opener());
  }
  void uploadThere() {
    auto service = other();
    resultOf(service.uploadAll());
  }
  QStringList notesInCloud() const {
    QStringList notes;
    for (const auto& [id, record] : service.state.careRecords) notes += record.payload["note"].get<QString>();
    // The records are kept by id, so the notes are sorted to compare in a fixed order.
    notes.sort();
    return notes;
  }
  void upload() {
    // The first button asks for confirmation and the second starts the run.
    click("上传本机照护记录");
    click("确认上传");
  }
  // Twenty records, sent six at a time. After two, the answers take until the clock has passed.
  void uploadSlowly() {
    for (int i = 0; i < 20; ++i) feed(here(), QString::number(i));
    for (int i = 0; i < 8; ++i) service.next("PUT /v1/care-records/").delay(i < 2 ? 0s : 5s);
    upload();
    // Two answers come at once and free two places, so six more requests follow the first six less
    // two: 2 answered and 6 waiting make 8. The service has stored all eight, though this machine
    // has heard of two.
    QTRY_COMPARE(service.state.careRecords.size(), 8U);
  }
  void comeBack() {
    // Following is tried when the app returns to the foreground, so it has to leave it first.
    AppLifecycle::instance().setForeground(false);
    AppLifecycle::instance().setForeground(true);
  }
};

class CloudCareScreensTest : public QObject {
  Q_OBJECT

 private slots:
  void uploadedByKeyboardAndFollowing() {
    const Warnings warnings;
    Family all;
    auto& window = all.window;
    holderOf(cloudCareAutoSyncProvider);
    Family::feed(Family::here(), "first");
    QTRY_VERIFY(window.button("上传本机照护记录"));
    // Focus is set by hand just this once; from here on each new button must take it by itself for
    // Return to work.
    window.button("上传本机照护记录")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    QTRY_VERIFY(window.button("确认上传"));
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("已检查 1 条记录，上传 1 条，删除云端 0 条，0 条未变化，0 条需核对"));
    QCOMPARE(all.notesInCloud(), QStringList{"first"});
    // Uploading once is not consent to go on: this feeding must stay here until following is
    // switched on.
    Family::feed(Family::here(), "kept here");
    all.comeBack();
    QTRY_VERIFY(window.button("开启同步"));
    QVERIFY(!read(cloudCareAutoSyncProvider));
    QCOMPARE(all.notesInCloud(), QStringList{"first"});

    window.press(Qt::Key_Return);
    QTRY_VERIFY(window.button("自动同步后续照护记录")->property("toggled").toBool());
    // The button that was pressed has gone with the offer, so the focus has to return to where the
    // run began.
    QCOMPARE(window.view.activeFocusItem(), window.button("上传本机照护记录"));
    all.comeBack();
    QTRY_COMPARE(all.notesInCloud(), (QStringList{"first", "kept here"}));

    // The next time it can be seen at once, and taken back.
    window.back();
    CloudSyncScreenState::open();
    // The switch is on, so this click turns it off. The feeding added afterwards must stay out of
    // the cloud, which keeps its two records.
    all.click("自动同步后续照护记录");
    Family::feed(Family::here(), "private");
    all.comeBack();
    QTRY_VERIFY(!read(cloudCareAutoSyncProvider));
    QCOMPARE(all.notesInCloud().size(), 2);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void whatIsSentAnyhowIsNotOffered() {
    Family all;
    // With this mode saved for the account and baby, the offer to follow would be pointless, so
    // the result must appear without it.
    holderOf(appModeProvider).save({.scope = all.store().scope.scope, .baby = all.baby});
    Family::feed(Family::here(), "first");
    QTRY_VERIFY(all.button("上传本机照护记录"));
    all.upload();
    QTRY_COMPARE(all.notesInCloud(), QStringList{"first"});
    QTRY_VERIFY(all.says("已检查 1 条记录，上传 1 条，删除云端 0 条，0 条未变化，0 条需核对"));
    // Lets waiting events run first, so an offer that comes just after the result would be seen.
    QTest::qWait(0);
    QVERIFY(!all.button("暂不开启"));
  }

  void followingGoesOnAfterARestoreOfTheService() {
    Family all;
    holderOf(cloudCareAutoSyncProvider);
    Family::feed(Family::here(), "first");
    QTRY_VERIFY(all.button("上传本机照护记录"));
    all.upload();
    all.click("开启同步");
    QTRY_VERIFY(all.button("自动同步后续照护记录")->property("toggled").toBool());
    // The state is handed back unchanged, so the records stay the same and the restore itself is
    // what the next run has to cope with.
    all.service.restore(all.service.state);
    Family::note(Family::here(), "later");
    all.comeBack();
    QTRY_COMPARE(all.notesInCloud(), QStringList{"later"});
    QTRY_VERIFY(!read(cloudCareAutoSyncProvider));
  }

  void anUploadIsStopped_data() {
    QTest::addColumn<std::function<void(Family&)>>("stop");
    const auto add = [](const char* name, std::function<void(Family&)> stop) { QTest::newRow(name) << stop; };
    add("by leaving", [](Family& all) { all.window.back(); });
    add("by pausing sync", [](Family& all) { all.click("云端同步"); });
    add("by signing out", [](Family&) { holderOf(cloudAccountProvider).logout(); });
  }
  void anUploadIsStopped() {
    QFETCH(std::function<void(Family&)>, stop);
    const Warnings warnings;
    Family all;
    all.uploadSlowly();
    QVERIFY(all.says("正在上传照护记录"));
    stop(all);
    // The six late answers come in after the stop. None may set off another request, so the twelve
    // records not yet sent stay here.
    all.clock.pass(5s);
    QTest::qWait(100);
    QCOMPARE(all.service.state.careRecords.size(), 8U);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void anUploadGoesOnWhereItWasStopped() {
    Family all;
    all.uploadSlowly();
    all.click("云端同步");
    all.clock.pass(5s);
    QTRY_VERIFY(all.says("同步已暂停，本机内容未删除。"));
    all.click("云端同步");
    all.click("同意并启用");
    all.settle();
    all.upload();
    // Only the two answered uploads were noted here. The six that were stored but not answered for
    // are sent again along with the twelve never sent, which makes 18.
    QTRY_VERIFY(all.says("已检查 20 条记录，上传 18 条，删除云端 0 条，2 条未变化，0 条需核对"));
  }

  void takenOverFromTheOtherMachine() {
    const Warnings warnings;
    Family all;
    Family::feed(all.there(), "夜里");
    all.there().insert("baby_sleep_record",
                       {{"start_time", Instant::now() - 2h}, {"end_time", Instant::now() - 1h}});
    all.uploadThere();
    // Nothing arrives by itself: what the other machine uploaded is not here until it is saved.
    QVERIFY(read(parentingDataProvider).valueOr({}).feedings.isEmpty());

    all.click("查看云端照护记录");
    QTRY_VERIFY(all.says("03:30 · 配方奶 · 120 ml · 15 分钟 · 夜里"));
    QVERIFY(all.says("01:30 · 结束于 02:30"));
    all.click("保存到本机");
    all.click("确认保存");
    QTRY_VERIFY(all.says("已保存 2 条，0 条未变化，0 条需人工核对"));
    // Two records were saved, but one is a sleep, so there is one feeding.
    QCOMPARE(read(parentingDataProvider).valueOr({}).feedings.size(), 1);

    // Nothing in the list takes the focus: the keys scroll from the buttons above it.
    all.window.view.resize(420, 400);
    all.button("刷新云端记录")->forceActiveFocus(Qt::TabFocusReason);
    auto* text = TestWindow::find(all.window.view.contentItem(), [](auto* item) {
      return item->property("text") == "日常的照护，都有记录。";
    });
    const qreal before = text->mapToScene({}).y();
    QVERIFY(QTest::qWaitFor([&] {
      all.window.press(Qt::Key_End);  // in vain until the page has its new height
      return text->mapToScene({}).y() < before;
    }));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void conflictsAreSettledAsSeen() {
    const Warnings warnings;
    Family all;
    auto& window = all.window;
    Family::feed(all.there(), "first");
    all.uploadThere();
    all.click("查看云端照护记录");
    all.click("保存到本机");  // once the list is there
    all.click("确认保存");
    QTRY_COMPARE(Family::noteIn(Family::here()), "first");
    window.back();

    // Both machines change the same first version. The other one uploads before this one, so the
    // upload from here finds a newer version and must leave the record for review.
    Family::note(all.there(), "there");
    all.uploadThere();
    Family::note(Family::here(), "here");
    all.upload();
    QTRY_VERIFY(all.says("已检查 1 条记录，上传 0 条，删除云端 0 条，0 条未变化，1 条需核对"));
    all.click("暂不开启");
    all.click("查看云端照护记录");
    QTRY_VERIFY(all.button("采用云端版本"));

    // The other machine has written again: nothing is replaced by what nobody has seen.
    Family::note(all.there(), "there, later");
    // The list on screen still shows version 2, while the cloud now has 3. Accepting must fail and
    // leave the local text alone until the list has been refreshed.
    all.uploadThere();
    all.click("采用云端版本");
    all.click("确认采用");
    QTRY_VERIFY(all.says("记录已变化或暂时无法核对，请刷新后重试"));
    QCOMPARE(Family::noteIn(Family::here()), "here");

    all.click("刷新云端记录");
    QTRY_VERIFY(all.says("云端 v3 · 03-01 03:30"));
    QVERIFY(!all.says("记录已变化或暂时无法核对，请刷新后重试"));
    all.button("采用云端版本")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    QTRY_VERIFY(window.button("确认采用"));
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("已采用核对后的云端版本"));
    QCOMPARE(Family::noteIn(Family::here()), "there, later");
    QTRY_VERIFY(!all.button("采用云端版本"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void whatTheCloudRefusesIsNamed() {
    Family all;
    // Longer than the 500 characters a note may have, so the cloud keeps nothing and the list must
    // give the reason.
    Family::feed(Family::here(), QString(600, 'x'));
    QTRY_VERIFY(all.button("上传本机照护记录"));
    all.upload();
    QTRY_VERIFY(all.says("已检查 1 条记录，上传 0 条，删除云端 0 条，0 条未变化，1 条需核对"));
    all.click("暂不开启");
    all.click("查看云端照护记录");
    QTRY_VERIFY(all.says("03-01 03:30 · 云端未保存：内容可能过长或超出范围，修改后会重新上传"));
    all.window.back();
    Family::note(Family::here(), "short");
    all.upload();
    QTRY_COMPARE(all.notesInCloud(), QStringList{"short"});
    // The successful upload must also clear the conflict that was stored for the refused one.
    QCOMPARE(Family::here().read<int>("SELECT COUNT(*) FROM cloud_care_conflict_v2"), 0);
  }

  // Only the user knows which of two sleeps at the same time is right.
  void aSleepInTheWayIsNamed() {
    Family all;
    // Taken once, so the overlap is exact: the sleep there ends two hours ago, and the one here
    // starts a minute before that.
    const Instant now = Instant::now();
    all.there().insert("baby_sleep_record", {{"start_time", now - 3h}, {"end_time", now - 2h}});
    all.uploadThere();
    const auto sleepHere = [&] {
      Family::here().insert("baby_sleep_record", {{"start_time", now - 2h - 1min}, {"end_time", now - 1h}});
    };
    sleepHere();
    all.click("查看云端照护记录");
    const auto save = [&] {
      all.click("保存到本机");
      all.click("确认保存");
    };
    save();
    QTRY_VERIFY(all.says("云端 v1 · 03-01 00:30 · 与本机另一次睡眠的时间重叠，请先更正那一次"));
    Family::here().execute("DELETE FROM baby_sleep_record");
    save();
    QTRY_VERIFY(all.says("已保存 1 条，0 条未变化，0 条需人工核对"));

    all.there().execute("UPDATE baby_sleep_record SET note = 'there'");
    all.uploadThere();
    // With now at 03:30, the saved sleep is cut to end at 01:00 and a second one is added from
    // 01:29. The two do not touch, but the cloud version of the first ends at 01:30 and would
    // overlap by a minute. Accepting it must therefore be refused, although the record itself is
    // in conflict and was seen.
    Family::here().run("UPDATE baby_sleep_record SET end_time = ?", now - 150min);
    sleepHere();
    all.click("刷新云端记录");
    QTRY_VERIFY(all.says("00:30 · 结束于 01:30 · there"));
    save();
    all.click("采用云端版本");
    all.click("确认采用");
    QTRY_VERIFY(all.says("与本机另一次睡眠的时间重叠，请先更正那一次"));
  }

  void aDeletionCanBeConfirmedAfterAChangeElsewhere() {
    Family all;
    Family::feed(Family::here(), "first");
    QTRY_VERIFY(all.button("上传本机照护记录"));
    all.upload();
    all.click("暂不开启");
    auto service = all.other();
    // The other machine needs the record first. Its change then makes a newer version, so the
    // deletion made here is based on an old one and has to be confirmed.
    resultOf(service.downloadChanges());
    Family::note(all.there(), "there");
    all.uploadThere();
    Family::here().execute("DELETE FROM baby_feeding_record");
    all.upload();
    QTRY_VERIFY(all.says("已检查 1 条记录，上传 0 条，删除云端 0 条，0 条未变化，1 条需核对"));
    all.click("暂不开启");
    all.click("查看云端照护记录");
    all.click("确认本机删除");
    all.click("确认删除");
    QTRY_VERIFY(all.says("已确认删除，下一次同步将提交删除请求"));
    // Confirming sends nothing yet; the upload that follows deletes the record in the cloud.
    all.window.back();
    all.upload();
    QTRY_VERIFY(all.says("已检查 1 条记录，上传 0 条，删除云端 1 条，0 条未变化，0 条需核对"));
  }

  void aCheckThatFailsIsToldWithoutTheListToo() {
    Family all;
    all.service.next("GET /v1/care-records").refuse(503, "server_error");
    all.click("查看云端照护记录");
    QTRY_VERIFY(all.says("暂时无法读取云端记录"));
    // The list could not be read, and no upload has given consent in this test. The reason for the
    // failed check must show even with no list under it.
    all.click("核对恢复历史");
    QTRY_VERIFY(all.says(CloudFailure("care_consent_required").message()));
  }

  void theServiceCameBackFromABackup() {
    const Warnings warnings;
    Family all;
    // Kept from before the first upload, so restoring it later takes the record out of the cloud
    // while it remains on this machine.
    const ServiceState backup = all.service.state;
    Family::feed(Family::here(), "here");
    QTRY_VERIFY(all.button("上传本机照护记录"));
    all.upload();
    all.click("暂不开启");
    all.service.restore(all.service.state);  // nothing is lost
    all.click("查看云端照护记录");
    all.click("核对恢复历史");
    QTRY_VERIFY(all.says("没有待核对的恢复历史"));

    all.service.restore(backup);
    all.click("刷新云端记录");
    QTRY_VERIFY(all.says("这个宝宝还没有云端照护记录"));
    all.click("核对恢复历史");
    QTRY_VERIFY(all.says("没有待核对的恢复历史"));
    all.window.back();
    all.upload();
    // The record must be sent again although this machine had already uploaded it once.
    QTRY_COMPARE(all.notesInCloud(), QStringList{"here"});  // once more
    QTRY_VERIFY(all.button("暂不开启"));                    // it has ended
    QCOMPARE(Warnings::all(), QStringList());
  }
};

QTEST_MAIN(CloudCareScreensTest)
#include "cloud_care_screens_test.moc"
