/*
 * Checks which kick reminders follow from sessions and settings, and how the reminder service
 * brings them, the supplement plans and the postpartum visits to the system. The first test calls
 * kickReminders() directly. Most others connect a TestNotifications through remindWith(), which
 * can hold a call at its gate, fail on demand, count calls and list what is scheduled. The service
 * works in jobs, so tests wait with resultOf() or the QTRY checks before they look at the result.
 */
#include <QtTest>

#include "core/l10n/app_text.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/reminders/services/kick_reminders.h"
#include "features/reminders/services/reminder_service.h"
#include "features/reminders/widgets/kick_reminder_status.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_clock.h"
#include "support/test_notifications.h"

using namespace std::chrono_literals;

static void set(const char* key, const Json& value) { QVERIFY(Preferences::instance().set(key, value)); }

// Every session gets the same number of kicks, and the order of the starts is kept; the rows below
// give the newest first.
static Records<KickSession> sessions(const QStringList& starts, int kicks = 1) {
  Records<KickSession> sessions;
  for (const auto& start : starts)
    sessions += std::make_shared<const KickSession>(
        KickSession{.startTime = Instant::parse(start).value(), .kickCount = kicks});
  return sessions;
}

class RemindersTest : public QObject {
  Q_OBJECT

 private slots:
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  void whichKickRemindersThereAre_data() {
    QTest::addColumn<QStringList>("starts");
    QTest::addColumn<int>("kicks");
    QTest::addColumn<QString>("now");
    QTest::addColumn<QString>("expected");
    const QStringList morning{"2025-03-08T09:10", "2025-03-08T09:00"};
    // Reminder 1 comes four hours after the newest start, 09:10, and so at 13:10. At 22:00, in the
    // next row, that has passed and it is dropped, while 0 and 2 move on to the next day.
    QTest::newRow("before them") << morning << 1 << "2025-03-08T12:00" << "0 08T20 1 08T13 2 08T21";
    QTest::newRow("after them") << morning << 1 << "2025-03-08T22:00" << "0 09T20 2 09T21";
    // Two sessions of 5 kicks make 10 for the day, and reminder 2 falls away; with 1 kick each it
    // stays.
    QTest::newRow("enough kicks") << morning << 5 << "2025-03-08T12:00" << "0 08T20 1 08T13";
    // Ten kicks in a session that starts exactly at midnight do not take reminder 2 away. Reminder
    // 1 would have been due at 04:00, which is over at 05:00.
    QTest::newRow("at midnight") << QStringList{"2025-03-08T00:00"} << 10 << "2025-03-08T05:00"
                                 << "0 08T20 2 08T21";
    QTest::newRow("no session") << QStringList{} << 0 << "2025-03-08T12:00" << "0 08T20 2 08T21";
    // Five sessions are enough to find busy hours. 9 o'clock occurs twice, at 09:00 and 09:59,
    // while 7 occurs once and is left out. At noon 20:00 is still ahead on the 8th, but 9:00 has
    // to wait for the 9th.
    QTest::newRow("busy hours") << QStringList{"2025-03-07T20:30", "2025-03-07T09:00", "2025-03-06T12:00Z",
                                               "2025-03-06T09:59", "2025-03-05T07:00"}
                                << 1 << "2025-03-08T12:00" << "0 08T20 2 08T21 10 08T20 11 09T09";
  }
  void whichKickRemindersThereAre() {
    QFETCH(QStringList, starts);
    QFETCH(int, kicks);
    QFETCH(QString, now);
    const TestClock clock("2025-03-08T12:00");
    const KickReminderSettings all{true, true, true, true, true, {20, 0}, 21};
    QStringList found;
    // mid(8, 5) cuts "2025-03-08T13:10" down to "08T13", so the rows name the day and the hour but
    // not the minute.
    for (const auto& reminder : kickReminders(all, sessions(starts, kicks), Instant::parse(now).value()))
      found += QString::number(reminder.id) + " " + reminder.time.toString().mid(8, 5);
    QTEST(found.join(" "), "expected");
  }

  void theyFollowWhatIsRecordedAndChosen() {
    const TestClock clock("2025-03-08T12:00");
    TestApp app;
    TestNotifications system;
    auto& reminders = system.remindWith(app);
    reminders.init();
    // Three phases that are easily confused: paused outside pregnancy, off in pregnancy with
    // nothing switched on, and scheduled once something is, even if no session gives it a time
    // yet.
    QTRY_COMPARE(reminders.value(), KickReminderPhase::paused);
    holderOf(careStageProvider).save(CareStage::pregnancy);
    QTRY_COMPARE(reminders.value(), KickReminderPhase::off);

    set("smart_enabled", true);
    reminders.refreshKickReminders();
    QTRY_COMPARE(reminders.value(), KickReminderPhase::scheduled);
    QCOMPARE(system.times(), QStringList());
    // The row goes into the database behind the provider's back, so the sessions are refreshed.
    // The service then follows by itself: 11:00 and four hours make 15:00.
    AppDatabase::insertSession({{"start_time", "2025-03-08T11:00"}});
    holderOf(sessionsProvider).refresh();
    QTRY_COMPARE(system.times(), QStringList{"1-03-08T15:00"});

    AppLifecycle::instance().setForeground(false);
    // Emptied as if the system had lost its schedule; coming back to the foreground has to fill it
    // again.
    system.scheduled.clear();
    AppLifecycle::instance().setForeground(true);
    QTRY_COMPARE(system.times(), QStringList{"1-03-08T15:00"});
    holderOf(careStageProvider).save(CareStage::parenting);
    QTRY_COMPARE(reminders.value(), KickReminderPhase::paused);
    QCOMPARE(system.times(), QStringList());
  }

  void oneRefreshAtATimeAndThenOnlyTheNewest() {
    TestApp app;
    TestNotifications system;
    auto& reminders = system.remindWith(app);
    // The gate holds the first refresh inside its first call to the system, so the other three
    // pile up behind it.
    system.gate.emplace();
    QList<Job<bool>> jobs;
    for (int i = 0; i < 4; ++i) jobs += reminders.refreshKickReminders();
    // Lets the event loop run, so that a second refresh begun too early would show in the number
    // of calls.
    QTest::qWait(1);
    QCOMPARE(system.calls, 1);
    system.gate->complete(true);
    QList<bool> answers;
    for (auto& job : jobs) answers += resultOf(std::move(job));
    // The first had already begun and runs to its end. The second and third give way to the
    // fourth, which runs after it.
    QCOMPARE(answers, (QList<bool>{true, false, false, true}));
    QCOMPARE(system.calls, 10);  // two times five that are cancelled
  }

  void aSettingChangedMeanwhileIsNotLost() {
    const TestClock clock("2025-03-08T12:00");
    TestApp app;
    TestNotifications system;
    auto& reminders = system.remindWith(app);
    set("tandri_care_stage", "pregnancy");
    set("reminder_enabled", true);
    // The refresh is held while the hour changes, and must not end with the hour it began with. At
    // noon 8:00 is over for the day, so the reminder starts on the 9th.
    system.gate.emplace();
    auto refreshed = reminders.refreshKickReminders();
    set("reminder_hour", 8);
    system.gate->complete(true);
    QVERIFY(resultOf(std::move(refreshed)));
    QCOMPARE(system.times(), QStringList{"0-03-09T08:00+"});
  }

  void aFailureShowsItselfAndIsTriedAgain() {
    TestApp app;
    TestNotifications system;
    auto& reminders = system.remindWith(app);
    KickReminderStatus notice;
    QVERIFY(!notice.failed());
    system.fails = true;
    QVERIFY(!resultOf(reminders.refreshKickReminders()));
    QVERIFY(notice.failed());
    QCOMPARE(system.calls, 10);  // all are cancelled once more
    system.fails = false;
    // The retry answers through no job here, so the notice is watched until the failure is gone.
    notice.retry();
    QTRY_VERIFY(!notice.failed());
  }

  void plansAndVisitsRemind() {
    const TestClock clock("2025-03-08T08:00");
    TestApp app;
    TestNotifications system;
    auto& reminders = system.remindWith(app);
    auto& records = holderOf(parentingDataProvider);
    const BabySupplementPlan plan{
        .name = "D3", .dose = 400, .unit = "IU", .reminder = true, .hour = 7, .minute = 30};
    QVERIFY(resultOf(records.savePlan(plan)));
    // A copy, since it is altered below; it keeps its id, so saving it changes the same plan and
    // adds no second one.
    auto stored = *records.value().value->plans.first();
    QVERIFY(stored.reminder);
    // It is 08:00, so the plan's 07:30 is over for today and the first reminder falls on the 9th.
    QCOMPARE(system.times(), QStringList{"1001-03-09T07:30+"});

    system.fails = true;
    stored.hour = 9;
    // The save answers false but still keeps the new hour. The plan's reminder is stored as off,
    // so that the plan does not promise one that could not be set.
    QVERIFY(!resultOf(records.savePlan(stored)));
    stored = *records.value().value->plans.first();
    QVERIFY(!stored.reminder && stored.hour == 9);
    system.fails = false;

    reminders.schedulePostpartumVisitReminders(QDate(2025, 2, 15));
    // The visits come 21 and 84 days after 15 February. The 07:30 entry from the first save is
    // still in the system and goes when the plan is removed.
    QTRY_COMPARE(system.times(), (QStringList{"20-03-08T09:00", "21-05-10T09:00", "1001-03-09T07:30+"}));
    reminders.cancelPostpartumVisitReminders();
    records.removePlan(*stored.id);
    QTRY_COMPARE(system.times(), QStringList());
    QTRY_VERIFY(records.value().value->plans.isEmpty());
  }

  // No TestNotifications is connected here. A refresh then counts as done, asking for permission
  // is answered with no, and a plan is saved with its reminder left on.
  void withoutNotificationsNothingIsInTheWay() {
    TestApp app;
    auto& reminders = holderOf(reminderServiceProvider);
    reminders.init();
    QCOMPARE(reminders.value(), KickReminderPhase::unavailable);
    QVERIFY(resultOf(reminders.refreshKickReminders()) && !resultOf(reminders.requestPermissions()));
    const BabySupplementPlan plan{.name = "D3", .dose = 400, .unit = "IU", .reminder = true};
    QVERIFY(resultOf(holderOf(parentingDataProvider).savePlan(plan)));
    QVERIFY(read(parentingDataProvider).value->plans.first()->reminder);
  }
};

QTEST_MAIN(RemindersTest)
#include "reminders_test.moc"
