/*
 * Tests reading, writing and comparing Instants, today's date, and timers. Most tests run under a
 * TestClock, which sets the time and zone by hand and moves on only when told. Texts without an
 * offset are read in the zone of that clock, so it has to be made before they are parsed. An
 * Instant may be in local or UTC form, and both count as equal when they name the same moment.
 */
#include <QtTest>

#include "core/runtime/app_lifecycle.h"
#include "core/time/instant.h"
#include "core/time/today.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// For valid texts only, since the result is taken without a check.
static Instant at(const char* text) { return Instant::parse(text).value(); }

class TimeTest : public QObject {
  Q_OBJECT

 private slots:
  void textsAreReadAndWrittenBack_data() {
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("written");
    const auto row = [](const char* text, const char* written) { QTest::newRow(text) << text << written; };
    row("2025-03-01T08:30:00.000", "2025-03-01T08:30:00.000");
    row("2025-03-01T08:30:00.123456", "2025-03-01T08:30:00.123456");
    row("2025-03-01T08:30:00.000001Z", "2025-03-01T08:30:00.000001Z");
    row("2025-03-01T08:30:00+08:00", "2025-03-01T00:30:00.000Z");
    // The offset is taken off to get UTC: 08:30 plus 3:30 is 12:00.
    row("2025-03-01T08:30:00-0330", "2025-03-01T12:00:00.000Z");
    row("2025-03-01T08:30:00.1", "2025-03-01T08:30:00.100");
    // Digits beyond the microseconds are cut off, not rounded.
    row("2025-03-01T08:30:00.123456789", "2025-03-01T08:30:00.123456");
    row("2025-03-01 08:30", "2025-03-01T08:30:00.000");
    row("2025-03-01", "2025-03-01T00:00:00.000");
    row("1899-12-31T23:59:59.999999Z", "1899-12-31T23:59:59.999999Z");
    // Days and hours that are too large run on: February 30 is March 2, and its 24:00 is the start
    // of March 3.
    row("2025-02-30T24:00", "2025-03-03T00:00:00.000");
    // An empty result means that the text must be refused. Among these is a digit of another
    // script, which doesn't pass for an ASCII one.
    for (const char* text :
         {"", "2025", "2025-3-1", "20250301", "2025-03-01T", "2025-03-01T08:30:0", "2025-03-01Z",
          "2025-03-01T08:30:00.Z", "2025-03-01T08:30:00Zx", "2025-03-01\n", "2025-03-0١", "岚栖-03-01"})
      row(text, "");
  }
  void textsAreReadAndWrittenBack() {
    QFETCH(QString, text);
    QFETCH(QString, written);
    const TestClock clock("2025-03-01", "Asia/Shanghai");
    // The reader for QString and the one for UTF-8 bytes must agree.
    for (const auto& instant : {Instant::parse(text), Instant::parse(text.toUtf8())})
      QCOMPARE(instant ? instant->toString() : "", written);
  }

  void localTimesFollowTheZone() {
    TestClock clock("2025-03-01", "America/New_York");
    QCOMPARE(at("2025-03-09T01:59:59.999999") + 1us, at("2025-03-09T03:00"));  // the clocks go forward
    // 02:30 is skipped on this day, so it is read as an hour later.
    QCOMPARE(at("2025-03-09T02:30"), at("2025-03-09T03:30"));
    QCOMPARE(at("2025-11-02T01:30"), at("2025-11-02T05:30Z"));  // and back: the first of two
    // Both moments are 01:30 on the local clock, so the local text must hold enough to tell the
    // second from the first.
    for (const char* time : {"2025-11-02T05:30Z", "2025-11-02T06:30Z"})
      QCOMPARE(at(qPrintable(at(time).toLocal().toString())), at(time));
    QCOMPARE(at("2025-11-03") - at("2025-11-02"), 25h);

    // 04:30 UTC is 23:30 of the day before in New York but 12:30 in Shanghai, so the date depends
    // on the zone at the time of asking.
    const Instant late = at("2025-03-01T04:30:00.5Z");
    QCOMPARE(late.date(), QDate(2025, 2, 28));
    QCOMPARE(late.time(), QTime(23, 30, 0, 500));
    clock.travelTo("Asia/Shanghai");
    QCOMPARE(late.date(), QDate(2025, 3, 1));
    QCOMPARE(Instant(late.date(), late.time()), late);
  }

  void oneMomentInTwoFormsIsTheSame() {
    const TestClock clock("2025-03-01T08:00:00.000001");
    const Instant now = Instant::now(), utc = at("2025-03-01T00:00:00.000001Z");
    QVERIFY(now == utc && !now.isUtc() && utc.isUtc());
    QCOMPARE(utc.toLocal().toString(), now.toString());
    QCOMPARE(now.toUtc().toString(), utc.toString());
    QVERIFY(at("2025-03-01T00:00:00.000002Z") > now);
  }

  void everyZoneAgreesWithQt() {
    for (const char* zone :
         {"Asia/Shanghai", "America/Sao_Paulo", "Australia/Lord_Howe", "Africa/Casablanca"}) {
      const TestClock clock("2025-01-01", zone);
      for (QDate day(1985, 1, 1); day.year() < 2026; day = day.addDays(1)) {
        // The time compared is noon, well away from the hours at which clocks are usually changed.
        const auto midnight = QDateTime(day, QTime(12, 0));
        if (Instant(day, QTime(12, 0)).sinceEpoch() !=
            std::chrono::milliseconds(midnight.toMSecsSinceEpoch()))
          QFAIL(qPrintable(midnight.toString() + zone));
      }
    }
  }

  void theDayChangesAtMidnightAfterSleepAndWithTheZone() {
    TestClock clock("2025-03-01T23:58:30");
    TestApp app;
    QList<QDate> days;
    listen(&app.navigator, todayProvider, [&](QDate, QDate now) { days += now; });
    QCOMPARE(read(todayProvider), QDate(2025, 3, 1));
    // Midnight is 90 seconds away, so this stops one millisecond short of it.
    clock.pass(89999ms);
    QCOMPARE(days, QList<QDate>());
    clock.pass(1ms);
    QCOMPARE(days, QList<QDate>{QDate(2025, 3, 2)});
    // A jump, as after sleep, is noticed within the next minute that passes.
    clock.jumpTo("2025-03-05T07:00");
    clock.pass(1min);
    QCOMPARE(days.last(), QDate(2025, 3, 5));
    // 07:01 on the 5th in the old zone is 18:01 on the 4th in New York, so the day goes back.
    clock.travelTo("America/New_York");
    clock.pass(1min);
    QCOMPARE(days.last(), QDate(2025, 3, 4));
    clock.jumpTo("2025-03-06T07:00");
    // Coming back to the foreground looks at the date at once, without any time passing.
    AppLifecycle::instance().setForeground(false);
    AppLifecycle::instance().setForeground(true);
    QCOMPARE(days.last(), QDate(2025, 3, 6));
    QCOMPARE(days.size(), 4);
  }

  void timersFollowTheClock() {
    TestClock clock("2025-03-01");
    Timer second, once;
    QStringList fired;
    connect(&second, &Timer::timeout, this, [&] { fired += "second"; });
    // Cuts the text down to seconds and fraction, "02.500", which shows that the clock stood at
    // the moment the timer was due and not at the end of the pass.
    connect(&once, &Timer::timeout, this, [&] { fired += Instant::now().toString().mid(17); });
    second.every(1s);
    once.once(2500ms);
    clock.pass(3s);
    QCOMPARE(fired, (QStringList{"second", "second", "02.500", "second"}));
    second.stop();
    clock.pass(1h);
    // The stopped timer stays silent, and the one set by once() doesn't repeat.
    QCOMPARE(fired.size(), 4);
  }

  void theRealClockRuns() {
    Timer timer;
    const QSignalSpy fired(&timer, &Timer::timeout);
    timer.every(1ms);
    QTRY_VERIFY(fired.size() > 1);
    // There is no TestClock here, so the time must agree with the system's to within a second.
    QVERIFY(qAbs(Instant::now().sinceEpoch() / 1ms - QDateTime::currentMSecsSinceEpoch()) < 1000);
  }

  void aListOfRecordsIsReadInNoTime() {
    // Measures and reports the time taken; no limit is checked.
    QBENCHMARK { Instant::parse("2025-03-01T08:30:00.123456"); }
  }
};

QTEST_MAIN(TimeTest)
#include "time_test.moc"
