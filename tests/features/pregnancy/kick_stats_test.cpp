/*
 * Checks the figures that KickStats draws from the stored sessions. Totals, bars and goal days
 * cover seven calendar days, while the time to the target and the strength look back two weeks.
 * The second test moves the clock over midnight and then adds a session, and expects one changed
 * signal for each.
 */
#include "features/pregnancy/widgets/kick_stats.h"

#include <QtTest>

#include "core/db/database.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// From ten kicks on, the target is reached 631 seconds after the start, so the mean of such
// sessions is 10分31秒.
static void store(const char* start, int kicks, std::optional<int> strength = {}) {
  const Instant at = *Instant::parse(start);
  AppDatabase::insertSession({{"start_time", at},
                              {"kick_count", kicks},
                              {"target_reached_at", kicks < 10 ? std::nullopt : std::optional(at + 631s)},
                              {"kick_strength", strength}});
}

static QStringList tips(KickStats& stats) {
  QStringList tips;
  for (const QVariant& day : stats.bars()) tips += day.toMap()["tip"].toString();
  return tips;
}

class KickStatsTest : public QObject {
  Q_OBJECT

 private slots:
  void nothingYet() {
    TestApp app;
    KickStats stats;
    QCOMPARE(stats.latest(), "胎动记录");
    // With no sessions the scale still needs a height, here 15.
    QVERIFY(stats.total() == 0 && stats.goalDays() == 0 && stats.daily() == "0.0" && stats.top() == 15);
    QCOMPARE(stats.timeToTarget(), "暂无数据");
    QCOMPARE(stats.strength(), "未记录");
    QCOMPARE(stats.activeHours(), "记录满 5 次后生成");
  }

  void sevenDaysUpToNow() {
    TestClock clock("2025-03-07T23:59");
    TestApp app;
    store("2025-02-28T23:59", 50, 5);  // eight days ago, but within the two weeks of the lower half
    store("2025-03-01T00:00", 4);
    store("2025-03-01T08:00", 5);
    store("2025-03-01T21:00", 1, 4);
    store("2025-03-07T09:30", 20);
    KickStats stats;
    QSignalSpy changes(&stats, &KickStats::changed);
    QCOMPARE(stats.latest(), "最近一次 03/07 09:30");
    // 4 + 5 + 1 + 20 = 30, and 30 / 7 rounds to 4.3. March 1 meets the goal by its sum of ten,
    // though none of its sessions does alone.
    QVERIFY(stats.total() == 30 && stats.goalDays() == 2 && stats.daily() == "4.3" && stats.top() == 24);
    QCOMPARE(tips(stats), QStringList({"10 次", "0 次", "0 次", "0 次", "0 次", "0 次", "20 次"}));
    QCOMPARE(stats.dates().first().toMap()["text"], "3/1");
    QCOMPARE(stats.timeToTarget(), "10分31秒");
    QCOMPARE(stats.strength(), "很有力");

    clock.pass(1min);  // a new day
    QTRY_COMPARE(changes.size(), 1);
    // The seven days are now March 2 to 8, so the ten kicks of March 1 have dropped out.
    QVERIFY(stats.total() == 20 && stats.goalDays() == 1);

    store("2025-03-08T00:00", 900);
    holderOf(sessionsProvider).refresh();
    QTRY_COMPARE(changes.size(), 2);
    QVERIFY(stats.total() == 920 && stats.grid().size() <= 13);
  }
};

QTEST_MAIN(KickStatsTest)
#include "kick_stats_test.moc"
