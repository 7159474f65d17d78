/*
 * Tests the one-tap actions for sleep, feeding and the nursing timer, and the undo offered after
 * them. A tap goes through careTapsProvider, which changes the records or the timer and leaves a
 * message whose action takes the step back. Time is part of the behaviour: a repeated tap within a
 * short while counts as the same one, so the tests move the clock between taps that are meant to
 * be separate.
 */
#include <QtTest>

#include "core/db/database_file.h"
#include "core/runtime/app_lifecycle.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "support/full_disk.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;
using enum FeedingType;

static CareTaps& taps() { return holderOf(careTapsProvider); }
static ParentingNotifier& records() { return holderOf(parentingDataProvider); }
// Returns a copy, so it has to be called again after each change.
static ParentingData data() { return read(parentingDataProvider).value.value(); }
static NursingTimerNotifier& timer() { return holderOf(nursingTimerProvider); }

static qint64 feed(const char* time, std::optional<double> amount = {}) {
  const BabyFeedingRecord feeding{
      .feedTime = Instant::parse(time).value(), .type = formula, .amountMl = amount, .note = "困了"};
  return records().save(ParentingKind::feeding, feeding.toMap());
}

struct Night {
  TestClock clock{"2025-03-01T03:00"};
  TestApp app;

  QString message() { return app.navigator.snackBars()->text(); }
  // An undo right after the tap is ignored, hence the second before it; the one after it keeps the
  // next tap from being taken for a repetition.
  void undo() {
    clock.pass(1s);
    app.navigator.snackBars()->run();
    clock.pass(1s);
  }
};

class CareTapsTest : public QObject {
  Q_OBJECT

 private slots:
  void aSleepBeginsAndEndsAndBothAreTakenBack() {
    Night night;
    taps().toggleSleep();
    taps().toggleSleep();  // the same tap
    QVERIFY(data().activeSleep());
    QCOMPARE(night.message(), "已开始记录睡眠 · 03:00");
    night.undo();
    QVERIFY(data().sleeps.isEmpty() && night.message().isEmpty());

    taps().toggleSleep();
    night.clock.pass(125min);
    taps().toggleSleep();
    taps().toggleSleep();
    QVERIFY(!data().activeSleep());
    QCOMPARE(night.message(), "已记录醒来 · 睡了 2 小时 5 分钟");
    auto edited = *data().sleeps[0];
    edited.note = "抱着睡";
    records().save(ParentingKind::sleep, edited.toMap());
    // Only the end of the sleep is taken back: it runs again, and the note added in between stays.
    night.undo();
    QCOMPARE(data().activeSleep()->note, "抱着睡");

    night.clock.pass(1min);
    taps().toggleSleep();
    records().remove(ParentingKind::sleep, *data().sleeps[0]->id);
    night.undo();
    // The sleep was deleted meanwhile, and undoing its end must not bring it back.
    QVERIFY(data().sleeps.isEmpty() && night.message().isEmpty());
  }

  void theTimesOfASleepAddUp() {
    Night night;
    // The taps fall at 03:00:40, 06:00:10, 06:00:15 and 06:00:25. The first sleep is stored in
    // whole minutes, 03:00 to 06:00; the second lies within a single minute and still must not
    // overlap the first or end where it starts.
    for (const auto pause : {40s, 2h + 59min + 30s, 5s, 10s}) {  // until it falls asleep, wakes up, and again
      night.clock.pass(pause);
      taps().toggleSleep();
    }
    // The reference to a member keeps the returned copy alive until the end of the test.
    const auto& sleeps = data().sleeps;
    QCOMPARE(sleeps[1]->startTime, Instant::parse("2025-03-01T03:00"));
    QCOMPARE(sleeps[1]->endTime, Instant::parse("2025-03-01T06:00"));
    QVERIFY(sleeps[0]->startTime >= *sleeps[1]->endTime && *sleeps[0]->endTime > sleeps[0]->startTime);
  }

  void afterAFlightWestSleepsAreCountedAtOnce() {
    TestClock clock("2025-03-01T19:00", "Europe/Berlin");
    const TestApp app;
    taps().toggleSleep();
    clock.pass(4h);
    taps().toggleSleep();
    clock.travelTo("America/New_York");  // where it is 17:00
    clock.pass(1h);
    taps().toggleSleep();
    QVERIFY(data().activeSleep());
    clock.pass(11h);
    taps().toggleSleep();
    QVERIFY(!data().activeSleep());
    // By the local clocks the sleeps overlap, 19:00 to 23:00 in Berlin and 18:00 to 05:00 in New
    // York, though an hour lies between them. Both are edited and saved again here.
    for (BabySleepRecord sleep : {*data().sleeps[0], *data().sleeps[1]}) {
      sleep.note = "在飞机上";
      records().save(ParentingKind::sleep, sleep.toMap());
    }
  }

  // The buttons in this one still say what was so before.
  void aTapDoesWhatWasSeenThoughAnotherWindowHasRecorded() {
    Night night;
    feed("2025-03-01T00:10", 90);
    taps().followRecords();
    // Writes through a connection of its own, past the providers, and then reports the return to
    // the app, as if another window had made the entry.
    const auto returnFromOther = [](const char* table, const ColumnMap& recorded) {
      SqliteDatabase(DatabaseFile::path()).insert(table, recorded);
      emit AppLifecycle::instance().resumed();
    };
    returnFromOther("baby_sleep_record", BabySleepRecord{.startTime = Instant::now() - 1min}.toMap());
    // The button still offered to begin a sleep, so the tap must not end the one begun elsewhere.
    // The next tap, a second later, does end it.
    taps().toggleSleep();
    QVERIFY(data().activeSleep());
    night.clock.pass(1s);
    taps().toggleSleep();
    QVERIFY(!data().activeSleep());

    night.clock.pass(1s);
    const BabyFeedingRecord feeding{.feedTime = Instant::now() - 1min, .type = breastLeft};
    returnFromOther("baby_feeding_record", feeding.toMap());
    taps().repeatLastFeeding();
    // The button showed the 90 ml bottle, so that is what gets repeated, not the newer feeding
    // from the other window.
    QCOMPARE(data().feedings[0]->amountMl, 90);
    records().remove(ParentingKind::feeding, *data().feedings[0]->id);
    // Lets the event loop run, so that the buttons catch up with the records.
    QTest::qWait(1);
    night.clock.pass(1s);
    taps().repeatLastFeeding();  // by now it says so
    QCOMPARE(data().feedings[0]->type, breastLeft);
  }

  void undoTakesBackWhatWasSavedAndNothingElse() {
    Night night;
    feed("2025-03-01T00:10", 90);
    taps().repeatLastFeeding();
    taps().repeatLastFeeding();
    QCOMPARE(data().feedings.size(), 2);
    QCOMPARE(data().feedings[0]->amountMl, 90);
    // Repeating takes over the amount but not the note, which belonged to the earlier feeding.
    QVERIFY(!data().feedings[0]->note);
    const qint64 saved = *data().feedings[0]->id;
    const qint64 later = feed("2025-03-01T03:30");
    night.undo();
    QCOMPARE(data().feedings.size(), 2);
    // The undo goes by the saved record and not by the newest, so the feeding entered later stays.
    QCOMPARE(data().feedings[0]->id, later);

    taps().repeatLastFeeding();
    // It lies behind the feeding of 03:30 and has an id of its own, not that of the one taken
    // back.
    QVERIFY(*data().feedings[1]->id != saved);
    records().remove(ParentingKind::feeding, *data().feedings[1]->id);
    night.undo();
    QCOMPARE(data().feedings.size(), 2);
  }

  void aSlowDoubleClickIsOneTapAndAnotherButtonAnother() {
    Night night;
    feed("2025-03-01T00:10");
    // Both clicks reach the same button 600 ms apart and must act once. A second toggle would end
    // the sleep or stop the side, and a second switch would lead back to the left.
    const auto twice = [&](const auto& tap) {
      for (int click = 0; click < 2; ++click) {
        tap();
        night.clock.pass(600ms);
      }
    };
    twice([] { taps().repeatLastFeeding(); });
    QCOMPARE(data().feedings.size(), 2);
    twice([] { taps().toggleSleep(); });
    QVERIFY(data().activeSleep());
    twice([] { taps().toggleNursingSide(breastLeft); });
    QCOMPARE(timer().value().activeSide, breastLeft);
    twice([] { taps().switchNursingSide(); });
    QCOMPARE(timer().value().activeSide, breastRight);
    twice([] { taps().toggleSleep(); });
    QVERIFY(!data().activeSleep());
  }

  // The offer can come up under the finger.
  void theSecondHalfOfADoubleTapDoesNotUndo() {
    Night night;
    feed("2025-03-01T00:10");
    taps().repeatLastFeeding();
    // No time has passed since the tap, so the undo does nothing and the offer stays for later.
    night.app.navigator.snackBars()->run();
    QCOMPARE(data().feedings.size(), 2);
    QCOMPARE(night.message(), "已保存喂养记录");
    night.undo();
    QCOMPARE(data().feedings.size(), 1);
  }

  void aCountedFeedingIsNotLostByATap_data() {
    QTest::addColumn<bool>("finished");
    QTest::addColumn<bool>("anotherBegins");
    QTest::newRow("finished") << true << false;
    QTest::newRow("discarded") << false << false;
    QTest::newRow("finished, then another one") << true << true;
    QTest::newRow("discarded, then another one") << false << true;
  }
  void aCountedFeedingIsNotLostByATap() {
    QFETCH(const bool, finished);
    QFETCH(const bool, anotherBegins);
    Night night;
    // The two calls at the same moment are one tap, so the right side goes on counting for the 10
    // minutes that follow.
    taps().toggleNursingSide(breastRight);
    taps().toggleNursingSide(breastRight);
    night.clock.pass(10min);
    taps().switchNursingSide();
    night.clock.pass(5min);
    const auto session = timer().value();
    QVERIFY(finished ? taps().finishNursing() : taps().cancelNursing());
    QVERIFY(!timer().value().hasSession());
    QCOMPARE(data().feedings.size(), finished ? 1 : 0);
    // The feeding is saved under the side used last, with the time of both together: 10 + 5
    // minutes.
    QCOMPARE(night.message(), finished ? "已保存亲喂左侧 · 15 分钟" : "已放弃这次计时");
    night.clock.pass(1s);
    if (anotherBegins) taps().toggleNursingSide(breastLeft);
    night.undo();
    QVERIFY(data().feedings.isEmpty());
    // If no other session has begun, the old one returns exactly as it was. Otherwise the running
    // one is kept, and the 600 seconds of the right side are added to it.
    QCOMPARE(timer().value() == session, !anotherBegins);
    QCOMPARE(timer().value().rightSecondsAt(Instant::now()), 600);
    QVERIFY(timer().value().running());
  }

  void aTimerThatCannotBeDiscardedRunsOn() {
    Night night;
    taps().toggleNursingSide(breastLeft);
    night.clock.pass(10min);
    const FullDisk disk;
    // Discarding has to be stored too; when that fails, the session must not vanish from the
    // screen.
    QVERIFY(!taps().cancelNursing());
    QCOMPARE(night.message(), "保存失败，请稍后重试");
    QVERIFY(timer().value().running());
  }

  void whatIsNotStoredIsSaid() {
    Night night;
    feed("2025-03-01T00:10");
    // Started on the timer itself, without going through the taps.
    timer().toggleSide(breastLeft);
    // Also reads the records while their tables still exist, so that the failures below come from
    // saving.
    QVERIFY(!data().activeSleep());
    for (const char* table : {"baby_sleep_record", "baby_feeding_record"})
      AppDatabase::instance().execute(std::string("DROP TABLE ") + table);
    taps().toggleSleep();
    QCOMPARE(night.message(), "睡眠记录保存失败，请重试");
    night.clock.pass(1s);
    taps().repeatLastFeeding();
    QCOMPARE(night.message(), "保存失败，请稍后重试");
    night.clock.pass(1s);
    QString reason;
    // With a callback the reason is handed to the caller, and the timer keeps running so that no
    // counted minutes are lost.
    QVERIFY(!taps().finishNursing([&](const QString& told) { reason = told; }));
    QCOMPARE(reason, "保存失败，请稍后重试");
    QVERIFY(timer().value().running());
  }
};

QTEST_MAIN(CareTapsTest)
#include "care_taps_test.moc"
