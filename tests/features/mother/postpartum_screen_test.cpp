/*
 * Follows the postpartum page from a start date to the day shown, the planned visits and their
 * reminders. The page's state object reads and writes shared providers, so a date saved elsewhere
 * shows up in it and two pages see the same values. A test answers the date picker by closing the
 * topmost route with a date. Outcomes arrive later as snack bar messages, which the tests wait for
 * before looking at the rest.
 */
#include "features/mother/screens/postpartum_screen_state.h"

#include <QtTest>

#include "core/runtime/preferences.h"
#include "features/profile/providers/postpartum_provider.h"
#include "support/full_disk.h"
#include "support/test_clock.h"
#include "support/test_notifications.h"
#include "support/test_window.h"

using namespace std::chrono_literals;

static QStringList dues(PostpartumScreenState& page) {
  QStringList texts;
  for (const auto& visit : page.visits()) texts += visit.toMap()["due"].toString();
  return texts;
}

class PostpartumScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void daysAreCalendarDays() {
    TestClock clock("2025-03-29T23:59", "Europe/Berlin");  // the night in which the clocks go forward
    TestApp app;
    PostpartumScreenState page;
    QVERIFY(page.day() == "未设置" && page.date().isEmpty() && page.visits().isEmpty());
    const auto born = [](int year, int month, int day) {
      holderOf(postpartumStartDateProvider).save({year, month, day});
    };
    born(2025, 3, 9);
    // The start itself is day 1, so 20 days later it is day 21.
    QCOMPARE(page.day(), "第 21 天");
    // The visits are due 21 and 84 days after the start: 03/30 and 06/01.
    QCOMPARE(dues(page), (QStringList{"还剩 1 天", "还剩 64 天"}));
    QCOMPARE(page.visits()[0].toMap()["title"], "3 周内联系医生/产科 · 03/30");
    clock.pass(1min);
    QCOMPARE(page.day(), "第 22 天");
    QCOMPARE(dues(page)[0], "今天");
    // This day has 23 hours, so it is now midnight on the 31st and the first visit is overdue.
    clock.pass(23h);
    QCOMPARE(dues(page)[0], "建议尽快安排");
    // A start still to come is shown as day 1, and a very old one stops at 999.
    born(2025, 5, 1);
    QCOMPARE(page.day(), "第 1 天");
    born(2020, 5, 1);
    QCOMPARE(page.day(), "第 999 天");
  }

  void remindersFollowTheDate() {
    const TestClock clock("2025-03-08T12:00");
    TestApp app;
    TestNotifications system;
    system.remindWith(app);
    holderOf(postpartumStartDateProvider).save({2025, 3, 1});
    app.navigator.push(std::make_unique<ScreenState>());
    PostpartumScreenState page;
    system.allowed = false;
    page.remind(true);
    QTRY_COMPARE(page.snackBars()->text(), "没有通知权限，暂时只显示页面内提醒");
    // The switch stays off unless the reminders could really be scheduled; the same holds for the
    // failure below.
    QVERIFY(!page.reminds());

    system.allowed = system.fails = true;
    page.remind(true);
    QTRY_COMPARE(page.snackBars()->text(), "设置未能保存，请重试");
    QVERIFY(!page.reminds());

    system.fails = false;
    page.remind(true);
    QTRY_COMPARE(page.snackBars()->text(), "已开启产后随访提醒");
    QVERIFY(page.reminds());
    // Both visits are announced at nine in the morning, 21 and 84 days after March 1st.
    QCOMPARE(system.times(), (QStringList{"20-03-22T09:00", "21-05-24T09:00"}));
    // Opens the picker as a new route. A new date moves the reminders already scheduled by a day
    // as well.
    page.pickDate();
    app.navigator.routes().back()->close(QDate(2025, 3, 2));
    QTRY_COMPARE(system.times(), (QStringList{"20-03-23T09:00", "21-05-25T09:00"}));

    holderOf(reminderServiceProvider).init();  // as the program does
    auto left = std::make_unique<PostpartumScreenState>();
    left->clearDate();
    QTRY_COMPARE(page.snackBars()->text(), "已清除产后日期和随访提醒");
    QVERIFY(system.scheduled.empty() && !page.reminds() && page.date().isEmpty());
    // The page that offered the undo is gone, so its action must not rely on that page.
    left.reset();
    page.snackBars()->run();  // one click must not lose it, also for who has gone back meanwhile
    QTRY_COMPARE(system.times(), (QStringList{"20-03-23T09:00", "21-05-25T09:00"}));
    QVERIFY(page.reminds() && page.date() == "2025/03/02");
  }

  void whatTheDiskRefusesIsSaidAndNotShown() {
    const TestClock clock("2025-03-08T12:00");
    TestApp app;
    holderOf(postpartumStartDateProvider).save({2025, 3, 1});
    app.navigator.push(std::make_unique<ScreenState>());
    PostpartumScreenState page;
    page.remind(true);
    // No notifications are set up in this test, so the page answers as on a platform without them.
    QTRY_COMPARE(page.snackBars()->text(), "此平台暂不支持定时通知，计划仍可保存和查看。");

    // From here to the end of the test saving fails.
    const FullDisk disk;
    page.snackBars()->clear();
    page.pickDate();
    app.navigator.routes().back()->close(QDate(2025, 3, 5));
    QTRY_COMPARE(page.snackBars()->text(), "设置未能保存，请重试");
    QCOMPARE(page.date(), "2025/03/01");
    // The next failure has the same words; without clearing, the check would pass on the old
    // message.
    page.snackBars()->clear();
    page.clearDate();
    QTRY_COMPARE(page.snackBars()->text(), "设置未能保存，请重试");
    QCOMPARE(page.date(), "2025/03/01");
  }
};

QTEST_MAIN(PostpartumScreenTest)
#include "postpartum_screen_test.moc"
