/*
 * Checks how ZoneHistory turns instants into wall clock text and back for a machine that moves
 * between zones. The helpers go through the one history of this machine, while TestClock sets the
 * time and the zone it sees. Text without a Z is read by the zone that was in force at that hour,
 * so the tests fly first and then read older times. Where local text would mislead, UTC with a Z
 * is expected instead.
 */
#include "core/time/zone_history.h"

#include <QtTest>

#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

static Instant at(const char* text) { return Instant::parse(text).value(); }
static QString stored(const char* utc) { return ZoneHistory::ofThisMachine().write({at(utc)}).front(); }
static QString moment(const char* text, std::optional<Instant> known = {}) {
  return ZoneHistory::ofThisMachine().read(text, known)->toString().chopped(8);
}

class ZoneHistoryTest : public QObject {
  Q_OBJECT

 private slots:
  void aJourneyMovesNothing() {
    const TestApp app;
    TestClock clock("2024-05-01T12:00", "Asia/Shanghai");
    // The result is dropped, but the call has to come before the flight: it lets the history meet
    // Shanghai.
    ZoneHistory::ofThisMachine();
    clock.jumpTo("2024-06-01T12:00");
    clock.travelTo("America/New_York");  // where it is midnight
    QCOMPARE(moment("2024-05-01T08:30:00.000"), "2024-05-01T00:30");
    QCOMPARE(moment("2024-05-01"), "2024-04-30T16:00");
    QCOMPARE(stored("2024-05-01T00:30:00.000123Z"), "2024-05-01T08:30:00.000123");

    // 11:30 in Shanghai; taken for New York time it would be 15:30Z, while now is 04:00Z.
    QCOMPARE(stored("2024-06-01T03:30Z"), "2024-06-01T03:30:00.000Z");  // not in eleven hours

    // These hours the clock shows twice.
    QCOMPARE(moment("2024-06-01T08:00"), "2024-06-01T00:00");
    QCOMPARE(moment("2024-06-01T08:00", at("2024-06-01T00:01Z")), "2024-06-01T00:00");
    clock.pass(9h);
    QCOMPARE(moment("2024-06-01T08:00"), "2024-06-01T12:00");
    QCOMPARE(moment("2024-06-01T08:00", at("2024-06-01T00:00Z")), "2024-06-01T00:00");
    QCOMPARE(moment("2024-06-01T08:00", at("2024-06-01T00:01Z")), "2024-06-01T12:00");
    QCOMPARE(stored("2024-06-01T00:00Z"), "2024-06-01T08:00:00.000");

    clock.jumpTo("2024-07-01T08:00");  // 20:00 in Shanghai
    clock.travelTo("Asia/Shanghai");
    QCOMPARE(moment("2024-05-01T08:30"), "2024-05-01T00:30");
    QCOMPARE(moment("2024-06-15T08:30"), "2024-06-15T12:30");
    QCOMPARE(moment("2024-07-01T07:59"), "2024-07-01T11:59");
    // Noon in New York would be 16:00Z, after the flight at 12:00Z; noon in Shanghai was 04:00Z,
    // before it. The present zone decides.
    QCOMPARE(moment("2024-07-01T12:00"), "2024-07-01T04:00");  // never on the clock: entered after the flight
    QCOMPARE(moment("2024-07-02T08:30"), "2024-07-02T00:30");
  }

  void theTimesOfOneRecordCanBeCompared() {
    const TestApp app;
    TestClock clock("2024-05-01T12:00", "Europe/Berlin");
    const auto write = [](const char* from, const char* to) {
      return ZoneHistory::ofThisMachine().write({at(from), at(to)});
    };
    using Texts = std::vector<QString>;
    QCOMPARE(write("2024-05-01T00:30Z", "2024-05-01T01:30Z"),
             (Texts{"2024-05-01T02:30:00.000", "2024-05-01T03:30:00.000"}));
    // The clocks go back between them.
    QCOMPARE(write("2023-10-29T00:50Z", "2023-10-29T01:10Z"),
             (Texts{"2023-10-29T00:50:00.000Z", "2023-10-29T01:10:00.000Z"}));
    // The machine flies west between them.
    clock.travelTo("America/New_York");
    QCOMPARE(write("2024-05-01T09:00Z", "2024-05-01T11:00Z"),
             (Texts{"2024-05-01T09:00:00.000Z", "2024-05-01T11:00:00.000Z"}));
  }
};

QTEST_GUILESS_MAIN(ZoneHistoryTest)
#include "zone_history_test.moc"
