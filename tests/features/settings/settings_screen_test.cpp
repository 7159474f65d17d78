/*
 * Checks that what is typed, picked and switched in the settings reaches the preferences file, is
 * kept when the disk refuses, and leaves alone what others wrote meanwhile. The tests fill the
 * file with put(), act on a bare SettingsScreenState or on the real screen in a window, and read
 * the file anew through onDisk(). A file meant as the starting point has to be put there before
 * the page is made. The private helpers open the screen, find its fields and play an input method.
 */
#include "features/settings/screens/settings_screen_state.h"

#include <QtTest>

#include "core/db/database.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/mother/providers/hospital_contact_provider.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/shell/screens/stage_onboarding_screen_state.h"
#include "support/full_disk.h"
#include "support/test_clock.h"
#include "support/test_notifications.h"
#include "support/test_window.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/dialogs/time_picker_state.h"

static QString path() { return Preferences::path(); }
// A file that cannot be opened counts as an empty object, so checking that a key is absent also
// passes when nothing was ever written.
static Json onDisk() {
  QFile file(path());
  return file.open(QFile::ReadOnly) ? parseJson(file.readAll()) : Json::object();
}
static QString textOnDisk(const char* key) { return onDisk().value(key, QString()); }
// The folder is made first because QFile creates none. Opening the file empties it, so keys that
// are not passed are gone afterwards.
static void put(const Json& preferences) {  // as another process would
  QDir().mkpath(QFileInfo(path()).path());
  QFile file(path());
  QVERIFY(file.open(QFile::WriteOnly) && file.write(writeJson(preferences).toUtf8()) > 0);
}

static constexpr auto notice = "设置未能保存，请重试";

class SettingsScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  void whatIsTypedIsOnTheDiskAtOnceButNeverHalfAWord() {
    TestWindow window("Item { property var screen }");
    // These 14 characters are already as much as the field takes, or more. A typed x must change
    // nothing, and the long name must not be cut either.
    put({{"baby_name", "一二三四五六七八九十十一十二"}, {"hospital_name", "市一医院"}});
    auto* page = open(window);
    auto* name = field(window, "宝宝姓名");
    QCOMPARE(name->property("text"), "一二三四五六七八九十十一十二");
    name->forceActiveFocus();
    // With the name still selected, the x would replace it instead of being added to it.
    QMetaObject::invokeMethod(name, "deselect");
    compose("", "x");
    QCOMPARE(textOnDisk("baby_name"), "一二三四五六七八九十十一十二");

    QMetaObject::invokeMethod(name, "selectAll");
    // Composing over a selection takes the old name out of the field before there is a new one.
    // The disk has to keep the old one until something is committed.
    compose("xiao", "");
    QCOMPARE(textOnDisk("baby_name"), "一二三四五六七八九十十一十二");
    compose("", "小");
    compose("bao", "");
    QCOMPARE(textOnDisk("baby_name"), "小");
    // The blank is trimmed on the disk but stays in the field, or a second word could not be typed
    // after it.
    compose("", "宝 ");
    QCOMPARE(textOnDisk("baby_name"), "小宝");
    QCOMPARE(page->name(), "小宝");
    QCOMPARE(name->property("text"), "小宝 ");

    auto* phone = field(window, "联系电话");
    field(window, "医院 / 产科名称")->forceActiveFocus();
    // Return moves on from the hospital's name to the phone number. The digits go there without a
    // click, and the name stays as it was.
    window.press(Qt::Key_Return);
    for (const char digit : {'1', '2', '0'}) {
      // The file is read after each key, so a save that waited for the end of typing would fail
      // here.
      QTest::keyClick(&window.view, digit);
      QVERIFY(textOnDisk("hospital_phone").endsWith(digit));
    }
    QCOMPARE(textOnDisk("hospital_name"), "市一医院");
    window.press(Qt::Key_Return);
    QVERIFY(!phone->hasActiveFocus());
  }

  void aDiskThatRefusesIsToldAndTriedAgain() {
    TestWindow window("Item { property var screen }");
    put({{"baby_name", "岚岚"}, {"baby_gender", "girl"}, {"reminder_enabled", true}});
    auto* page = open(window);
    auto* phone = field(window, "联系电话");
    {
      const FullDisk disk;
      phone->forceActiveFocus();
      compose("", "12");
      compose("", "0");
      QCOMPARE(window.app.navigator.snackBars()->text(), notice);
      // What is chosen rather than typed falls back at once: the page goes on showing what is
      // stored, not what was refused.
      page->setGender("boy");
      page->reminders->switchDaily(false);
      QCOMPARE(page->gender(), "girl");
      QVERIFY(page->reminders->daily() && read(hospitalContactProvider).phone.isEmpty());
      window.app.navigator.snackBars()->hide();
      QVERIFY(!window.app.navigator.snackBars()->shown());  // it is said once
      // The phone number is not stored yet, so leaving asks first. Going on with editing keeps the
      // text for the next attempt.
      window.back();
      QTRY_VERIFY(window.button("继续编辑"));
      window.click("继续编辑");
    }
    // The disk works again from here, but nothing has been tried yet: the number is still in the
    // field alone.
    QVERIFY(phone->property("text") == "120" && !onDisk().contains("hospital_phone"));
    // Moving to another field is what saves the number again. The refused gender is not tried
    // again and stays "girl".
    field(window, "宝宝姓名")->forceActiveFocus();
    QCOMPARE(textOnDisk("hospital_phone"), "120");
    QVERIFY(phone->property("text") == "120" && textOnDisk("baby_gender") == "girl");

    {
      // The name has the focus now, so the mark is typed there and cannot be saved. Going to the
      // background below has to write it.
      const FullDisk disk;
      compose("", "！");
    }
    AppLifecycle::instance().setForeground(false);  // the window closes
    AppLifecycle::instance().setForeground(true);
    QVERIFY(textOnDisk("baby_name").contains("！"));
  }

  void nothingCanBeEditedUntilItIsRead() {
    TestWindow window("Item { property var screen }");
    // Makes a folder where the file should be, so that reading fails although something is there.
    QDir().mkpath(path() + "/in the way");
    auto* page = open(window);
    QVERIFY(window.button("重新读取") && !field(window, "联系电话"));
    // With no fields to type in, the setter is called directly; it too has to refuse as long as
    // the file has not been read.
    page->setHospitalPhone("120");
    QCOMPARE(window.app.navigator.snackBars()->text(), notice);
    // The file can only be put there once the folder is gone. Reading again then brings the fields
    // with what it holds.
    QDir(path()).removeRecursively();
    put({{"hospital_name", "市一医院"}});
    window.click("重新读取");
    QCOMPARE(field(window, "医院 / 产科名称")->property("text"), "市一医院");
  }

  void aChangeLeavesTheOthersAsTheyAreNow() {
    TestApp app;
    // 99 is no hour, so the daily time falls back to 20:00.
    put({{"due_date", "2025-06-01"}, {"baby_name", "一"}, {"reminder_hour", 99}});
    SettingsScreenState page;
    QVERIFY(!page.reminders->anyOn() && page.reminders->dailyTime() == "20:00");
    const Json meanwhile{{"due_date", "2025-07-01T00:00:00.000"},
                         {"baby_name", "二"},
                         {"reminder_enabled", true},
                         {"reminder_hour", 7},
                         {"abnormal_enabled", true},
                         {"others", 1}};
    // The file changes under the open page, which still knows the due date, the name and the hours
    // from before.
    put(meanwhile);
    page.reminders->switchFewKicks(false);
    page.setGender("girl");
    Json expected = meanwhile;
    // One switch writes the whole group of reminder settings. What the file holds by now wins, so
    // reminder_hour stays 7 and is not put back to 20. What it lacks is filled in, such as 21 for
    // abnormal_hour, and "others" is left alone.
    expected.update({{"abnormal_enabled", false},
                     {"reminder_minute", 0},
                     {"smart_enabled", false},
                     {"abnormal_hour", 21},
                     {"pattern_enabled", false},
                     {"baby_gender", "girl"}});
    QCOMPARE(nlohmann::json(onDisk()).dump().c_str(),
             nlohmann::json(expected).dump().c_str());  // in any order
    // Saving also brings the page up to date: it shows the July date and the new name without
    // being opened again.
    QVERIFY(page.dueDate() == "2025/07/01" && page.name() == "二");
  }

  void weeksCountFromThisMoment_data() {
    QTest::addColumn<QString>("due");
    QTest::addColumn<QString>("weeks");
    QTest::newRow("none") << "" << "";
    QTest::newRow("no date") << "soon" << "";
    // The due date means its midnight, here 14 hours away. No whole day is left of the 280, which
    // makes 40 weeks. The next row is 7 days and 14 hours away: 273 / 7 = 39. Counting calendar
    // days instead would take off 8 and give 38.
    QTest::newRow("tomorrow") << "2025-03-02" << "40";
    QTest::newRow("in a week and a bit") << "2025-03-09" << "39";
    // The last two rows show the limits: more than a year ahead stays at 0, and almost a year
    // overdue stops at 42.
    QTest::newRow("too far") << "2026-03-09" << "0";
    QTest::newRow("long ago") << "2024-03-09" << "42";
  }
  void weeksCountFromThisMoment() {
    QFETCH(const QString, due);
    QFETCH(const QString, weeks);
    const TestClock clock("2025-03-01T10:00");
    TestApp app;
    put({{"due_date", due}});
    SettingsScreenState page;
    QCOMPARE(page.weeks(), weeks.isEmpty() ? "" : "当前约孕 " + weeks + " 周");
    QCOMPARE(page.subtitle(), weeks.isEmpty() ? "填写预产期后，会显示当前孕周。" : page.weeks());
    // The due date is still stored, but with the parenting stage and a birth date the weeks are no
    // longer shown.
    holderOf(careStageProvider).save(CareStage::parenting);
    holderOf(babyBirthDateProvider).save(QDate(2025, 2, 20));
    QCOMPARE(page.weeks(), "");
  }

  void lookingAtADateDoesNotChangeIt() {
    const TestClock clock("2025-03-01T10:00");
    TestApp app;
    put({{"due_date", "2024-12-24T00:00:00.000"}, {"baby_birth_date", "1999-05-01T00:00:00.000"}});
    // The page itself is not in the navigator, so a plain screen lies at the bottom and the picker
    // opened over it is the last route.
    app.navigator.push(std::make_unique<ScreenState>());
    SettingsScreenState page;
    // Confirms without touching the calendar. The picker therefore has to open on the stored day,
    // even one long past, and must not move it to a day it likes better.
    const auto confirm = [&] {
      qobject_cast<DatePickerState*>(app.navigator.routes().back()->screen())->confirm();
    };
    page.pickDueDate();
    confirm();
    // The date itself does not change and would show nothing. This key was not in the file before,
    // so its arrival tells that the save has gone through.
    QTRY_VERIFY(onDisk().contains("pattern_enabled"));
    page.pickBirthDate();
    confirm();
    // The birth date leaves no such sign, so the answer is simply given time to arrive.
    QTest::qWait(10);
    QVERIFY(page.dueDate() == "2024/12/24" && page.birthDate() == "1999/05/01");
    StageOnboardingScreenState onboarding;
    // After choose(false) the date asked for is the due date, and its picker must not move the
    // stored day either.
    onboarding.choose(false);
    onboarding.pickDate();
    confirm();
    QTest::qWait(10);
    QCOMPARE(onboarding.dateText(), "2024年12月24日");

    page.clearBirthDate();
    QCOMPARE(page.birthDate(), "");
    // Runs the action offered with the message, which brings the cleared date back.
    page.snackBars()->run();  // one click must not lose it
    QCOMPARE(page.birthDate(), "1999/05/01");

    // A date that could not be cleared has to stay on the page as well, with a message of its own.
    const FullDisk disk;
    page.clearBirthDate();
    QCOMPARE(page.snackBars()->text(), "清除失败，请重试");
    QCOMPARE(page.birthDate(), "1999/05/01");
  }

  void theCorrectedAgeIsOfferedForABabyThatCameEarly() {
    TestApp app;
    // Born on the due date is not early, so nothing is offered; one day before it, as saved below,
    // is enough.
    put({{"due_date", "2025-03-03"}, {"baby_birth_date", "2025-03-03"}});
    SettingsScreenState page;
    QVERIFY(!page.offersCorrectedAge());
    Preferences::instance().save("baby_birth_date", "2025-03-02");
    QVERIFY(page.offersCorrectedAge() && !page.correctedAge());
    {
      const FullDisk disk;
      // The switch has to stay off when it cannot be stored, so that the page does not show an age
      // setting that is lost on the next start.
      page.setCorrectedAge(true);
      QVERIFY(!page.correctedAge() && page.snackBars()->text() == notice);
    }
    page.setCorrectedAge(true);
    page.clearBirthDate();
    QVERIFY(page.offersCorrectedAge() && page.correctedAge());  // or nobody could turn it off
  }

  void theDueDateOfAnOlderBabyCanStillBeChosen() {
    const TestClock clock("2025-03-01T10:00");
    TestApp app;
    // The baby was born over ten months ago, and the due date lay two months later, in June 2024.
    // The picker has to reach back that far even though the stage is parenting.
    put({{"baby_birth_date", "2024-04-20"}, {"tandri_care_stage", "parenting"}});
    app.navigator.push(std::make_unique<ScreenState>());
    SettingsScreenState page;
    page.pickDueDate();
    auto* picker = qobject_cast<DatePickerState*>(app.navigator.routes().back()->screen());
    picker->calendar()->show(2024, 6);
    picker->calendar()->pick(20);
    picker->confirm();
    // Just the month is checked. Stored after the birth date, the due date makes the baby an early
    // one, and the corrected age is offered.
    QTRY_VERIFY(page.dueDate().startsWith("2024/06/") && page.offersCorrectedAge());
  }

  void whatIsRememberedAfterTheBirthIsSummedUp() {
    TestApp app;
    SettingsScreenState page;
    QVERIFY(page.followUps() == "未设置分娩日期" && page.plans() == "管理每日补充方案与定时提醒");
    // Without a date nothing is set, with a date the visits are shown on the page alone, and with
    // the switch as well the system reminds of them.
    Preferences::instance().save("postpartum_start_date", "2025-03-02");
    QCOMPARE(page.followUps(), "仅在页面内显示节点");
    Preferences::instance().save("postpartum_visit_reminder_enabled", true);
    QCOMPARE(page.followUps(), "已开启系统随访提醒");
    // Three plans, two of them with a reminder, and just those two are counted. The rows go
    // straight into the database, so the text is waited for.
    for (const bool reminder : {true, false, true})
      AppDatabase::instance().run(
          "INSERT INTO baby_supplement_plan (name, dose, unit, reminder) VALUES ('D', 1, 'ml', ?)", reminder);
    QTRY_COMPARE(page.plans(), "2 项计划已开启每日提醒");
  }

  void aMissingNumberIsAskedForWhereItBelongs() {
    // The window is low on purpose, so that having the focus is not enough: the check on y below
    // asks whether the field has also been brought into sight.
    TestWindow window("HospitalContactGroup { property var screen; width: 360 }", {400, 600});
    window.click("去设置联系电话");
    QTRY_VERIFY(field(window, "联系电话") && field(window, "联系电话")->hasActiveFocus());
    // Gives the scrolling time to settle before the position is measured.
    QTest::qWait(20);
    const qreal y = field(window, "联系电话")->mapToScene({0, 0}).y();
    QVERIFY(y > 50 && y < 560);
    QTest::keyClick(&window.view, '1');
    QCOMPARE(textOnDisk("hospital_phone"), "1");
  }

  void theKeyboardStaysWithTheBirthDate() {
    TestWindow window("Item { property var screen }");
    put({{"due_date", "2025-06-01"}});
    auto* page = open(window);
    // The date is set by keyboard: the button gets the focus as if by Tab, and Return opens the
    // picker.
    window.button("设置")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    QTRY_VERIFY(window.button("确定"));
    window.click("确定");
    QTRY_VERIFY(!page->birthDate().isEmpty());
    // The picker was opened from one button, but with a date set the focus belongs to another, the
    // one with the birth date.
    QTRY_COMPARE(window.view.activeFocusItem(), window.button("宝宝出生日期"));
    // One Tab further is the control that clears the date. Afterwards the focus has to be back on
    // the birth date, or the keyboard would have nowhere to go on from.
    window.press(Qt::Key_Tab);
    window.press(Qt::Key_Space);
    QVERIFY(page->birthDate().isEmpty());
    QCOMPARE(window.view.activeFocusItem(), window.button("宝宝出生日期"));
  }

  void remindersNeedThePlatformAndTheUser() {
    const TestClock clock("2025-03-08T12:00");
    TestApp app;
    TestNotifications system;
    system.allowed = false;
    system.remindWith(app);
    holderOf(careStageProvider).save(CareStage::pregnancy);
    // Three sessions, two short of the five that are needed before any busy hours are named.
    for (int i = 0; i < 3; ++i) store("2025-03-07T23:10");
    SettingsScreenState page;
    auto& reminders = *page.reminders;
    QVERIFY(reminders.available() && !reminders.hoursKnown());
    QCOMPARE(reminders.hours(), "记录满5次后自动分析（当前 3 次）");

    reminders.switchDaily(true);
    QTRY_COMPARE(page.snackBars()->text(), "请在系统设置中允许通知权限");
    // Without the permission the switch goes back to off, and nothing about it is written to the
    // file.
    QVERIFY(!reminders.daily() && !onDisk().contains("reminder_enabled"));
    page.snackBars()->clear();

    system.allowed = true;
    reminders.switchDaily(true);
    // At noon 20:00 is still ahead today, while 7:30, picked next, has passed and starts on the
    // 9th.
    QTRY_COMPARE(system.times(), QStringList{"0-03-08T20:00+"});
    app.navigator.push(std::make_unique<ScreenState>());
    reminders.pickDailyTime();
    // Closes the picker's route with a time, as its answer.
    app.navigator.routes().back()->close(QTime(7, 30));
    QTRY_COMPARE(system.times(), QStringList{"0-03-09T07:30+"});

    // These two make five. 23 o'clock has three sessions and 9 o'clock two, and the busier hour is
    // named first.
    for (int i = 0; i < 2; ++i) store("2025-03-08T09:10");
    holderOf(sessionsProvider).refresh();
    QCOMPARE(reminders.hours(), "23:00-24:00、9:00-10:00\n基于历史5条记录分析");
    reminders.enableBusyHours();
    QTRY_COMPARE(page.snackBars()->text(), "已开启宝宝活跃时段提醒");
    QVERIFY(reminders.busyHours());

    // Leaving pregnancy pauses the reminders but switches none off: kept() still lists the daily
    // one with its picked time and the one for busy hours.
    holderOf(careStageProvider).save(CareStage::parenting);
    holderOf(reminderServiceProvider).refreshKickReminders();
    QTRY_COMPARE(reminders.pause(), "胎动提醒已暂停");
    QCOMPARE(reminders.kept(), "每日固定提醒 · 07:30\n规律时间提醒");
  }

  void withoutAPlatformTheyCanOnlyBeSwitchedOff() {
    TestApp app;
    // Left on in the file, so the page starts with a reminder that this platform cannot deliver.
    put({{"smart_enabled", true}});
    SettingsScreenState page;
    page.reminders->switchDaily(true);
    QTRY_COMPARE(page.snackBars()->text(), "此平台暂不支持定时通知，计划仍可保存和查看。");
    // Switching off must work without the platform. It writes the whole group, which also stores
    // reminder_enabled as false after the refused attempt above.
    page.reminders->switchAfterSession(false);
    QVERIFY(!page.reminders->available() && !page.reminders->anyOn());
    QVERIFY(onDisk()["smart_enabled"] == false && onDisk()["reminder_enabled"] == false);
  }

  void timesAreWrittenAsTheDesktopDoes() {
    QCOMPARE(timeText({0, 5}, true), "00:05");
    // Five past midnight is 12:05 in the twelve-hour form, not 0:05, and is marked as morning.
    QCOMPARE(timeText({0, 5}, false), "上午12:05");
    AppText::setLanguage(AppLanguage::english);
    QCOMPARE(timeText({20, 30}, false), "8:30 PM");
  }

 private:
  // Writes to the database only; a test that has already read the sessions has to refresh their
  // provider afterwards.
  static void store(const char* start) {
    AppDatabase::insertSession({{"start_time", Instant::parse(start)}, {"kick_count", 10}});
  }

  // The navigator takes over the screen. The plain pointer is taken before that and is good as
  // long as the page stays open.
  static SettingsScreenState* open(TestWindow& window) {
    auto screen = std::make_unique<SettingsScreenState>();
    auto* page = screen.get();
    window.app.navigator.push(std::move(screen));
    // Either outcome will do, the fields or the button for reading again, so that a test with an
    // unreadable file can use this too.
    if (!QTest::qWaitFor([&] { return field(window, "联系电话") || window.button("重新读取"); }))
      qFatal("no page");
    return page;
  }
  // Looks for an item that has both the label and an inner input, and returns the input, since
  // that is what takes the focus and the text. The result is null while the fields are not shown,
  // which tests also check for.
  static QQuickItem* field(TestWindow& window, const QString& label) {
    auto* found = TestWindow::find(window.view.contentItem(), [&](QQuickItem* item) {
      return item->property("label") == label && item->property("input").isValid();
    });
    return found ? found->property("input").value<QQuickItem*>() : nullptr;
  }
  // The first text is the unfinished word and replaces the previous one; the second is entered for
  // good. The event goes to whatever has the focus, so a field has to be focused first.
  static void compose(const QString& preedit, const QString& commit) {
    QInputMethodEvent event(preedit, {});
    event.setCommitString(commit);
    QCoreApplication::sendEvent(QGuiApplication::focusObject(), &event);
  }
};

QTEST_MAIN(SettingsScreenTest)
#include "settings_screen_test.moc"
