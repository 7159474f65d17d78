/*
 * Drives the notifiers for records, the birth date and the nursing timer against a TestApp, and
 * reads back what was shown, stored or refused. The helpers look up the notifier at each call, so
 * they also serve a Container made later in a test. The timer is kept in the preferences while it
 * runs, and finishing it turns both sides into one feeding among the records. A test that sets the
 * time makes its clock before the app.
 */
#include <QtTest>

#include "core/runtime/app_lifecycle.h"
#include "core/runtime/failure.h"
#include "core/runtime/preferences.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "support/full_disk.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;
using enum FeedingType;

static ParentingNotifier& records() { return holderOf(parentingDataProvider); }
static ParentingData data() { return read(parentingDataProvider).value.value(); }
static NursingTimerNotifier& timer() { return holderOf(nursingTimerProvider); }

static std::optional<Instant> at(const QString& time) { return Instant::parse(time); }

// With an id the row of that id is overwritten; without an end the sleep is still running.
static qint64 saveSleep(const QString& start, const QString& end = {}, std::optional<qint64> id = {}) {
  return records().save(
      ParentingKind::sleep,
      BabySleepRecord{.id = id, .startTime = at(start).value(), .endTime = at(end)}.toMap());
}

// An empty result means that the action was accepted. Exceptions other than UserFailure go on to
// the test.
static QString messageOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const UserFailure& failure) {
    return failure.message();
  }
  return {};
}

class ParentingProvidersTest : public QObject {
  Q_OBJECT

 private slots:
  void whatIsWrittenShowsInItsList() {
    const TestApp app;
    QVERIFY(data().feedings.isEmpty() && data().plans.isEmpty() && !data().activeSleep());
    const auto daily = [](ParentingKind kind, const char* time) {
      return records().save(
          kind, BabyDailyRecord{.recordTime = at(time).value(), .kind = kind, .title = "a"}.toMap());
    };
    const auto play = daily(ParentingKind::play, "2025-03-01T09:00"),
               care = daily(ParentingKind::care, "2025-03-01T08:00"),
               intake = daily(ParentingKind::intake, "2025-03-01T10:00");
    // The three kinds share one list, newest first, whatever the order of saving: 10:00, 09:00,
    // 08:00.
    QCOMPARE(data().dailies.size(), 3);
    QCOMPARE(data().dailies[0]->id, intake);
    QCOMPARE(data().dailies[2]->id, care);

    auto changed = *data().dailies[1];
    changed.title = "b";
    QCOMPARE(records().save(ParentingKind::play, changed.toMap()), play);
    QCOMPARE(data().dailies[1]->title, "b");
    records().remove(ParentingKind::play, play);
    // Removing twice does nothing more, but saving under the id of a removed row is refused and
    // does not make a new one.
    records().remove(ParentingKind::play, play);
    QCOMPARE(data().dailies.size(), 2);
    QCOMPARE(messageOf([&] { records().save(ParentingKind::play, changed.toMap()); }),
             "记录已不存在，请刷新后重试");
    QVERIFY_THROWS_EXCEPTION(DatabaseError,
                             records().save(ParentingKind::measurement, BabyMeasurement{.value = 0}.toMap()));
  }

  // Each row is tried against a sleep from 08:00 to 09:00, with the clock at 12:00. Touching that
  // sleep at either end is allowed, a single second inside it is not, and a sleep without an end
  // takes all the time after its start. 00:30Z is 08:30 in the zone of these tests.
  void sleepsMustBePossible_data() {
    QTest::addColumn<QString>("start");
    QTest::addColumn<QString>("end");
    QTest::addColumn<QString>("message");
    const char *times = "请核对入睡和醒来时间", *taken = "这段时间已有睡眠记录，请先修改原记录";
    QTest::newRow("starts later") << "2025-03-01T12:00:01" << "" << times;
    QTest::newRow("ends later") << "2025-03-01T11:00" << "2025-03-01T12:01" << times;
    QTest::newRow("no time at all") << "2025-03-01T11:00" << "2025-03-01T11:00" << times;
    QTest::newRow("ends at the start") << "2025-03-01T07:00" << "2025-03-01T08:00" << "";
    QTest::newRow("starts at the end") << "2025-03-01T09:00" << "" << "";
    QTest::newRow("starts before the end") << "2025-03-01T08:59:59" << "2025-03-01T10:00" << taken;
    QTest::newRow("around it") << "2025-03-01T07:00" << "2025-03-01T10:00" << taken;
    QTest::newRow("endless, from before it") << "2025-02-28T07:00" << "" << taken;
    QTest::newRow("in UTC") << "2025-03-01T00:30Z" << "2025-03-01T00:45Z" << taken;
  }
  void sleepsMustBePossible() {
    QFETCH(QString, start);
    QFETCH(QString, end);
    QFETCH(QString, message);
    const TestClock clock("2025-03-01T12:00");
    const TestApp app;
    saveSleep("2025-03-01T08:00", "2025-03-01T09:00");
    QCOMPARE(messageOf([&] { saveSleep(start, end); }), message);
    QCOMPARE(data().sleeps.size(), message.isEmpty() ? 2 : 1);
  }

  void theRunningSleepIsEndedAndResumed() {
    const TestClock clock("2025-03-01T12:00");
    const TestApp app;
    saveSleep("2025-02-28T08:00", "2025-02-28T09:00");
    const auto id = saveSleep("2025-02-28T22:00");
    QCOMPARE(data().activeSleep()->id, id);
    // The running sleep has no end yet and so blocks the whole morning after it.
    QVERIFY(!messageOf([] { saveSleep("2025-03-01T07:00", "2025-03-01T08:00"); }).isEmpty());
    saveSleep("2025-02-28T22:00", "2025-03-01T12:00", id);
    QVERIFY(!data().activeSleep());
    // Saving without an end must clear the stored one, or the sleep could not be resumed.
    saveSleep("2025-02-28T22:00", {}, id);
    QCOMPARE(data().activeSleep()->id, id);
  }

  // Before the others are read.
  void whatIsRecentIsAllThatTheFirstPageNeeds() {
    const TestClock clock("2025-03-01T12:00");
    const TestApp app;
    // The dates are years old and the third one saved is the newest, so the recent rows have to be
    // chosen by count and time, not by age or id.
    for (const char* time : {"2022-01-01T08:00", "2022-01-03T08:00", "2022-01-04T08:00", "2022-01-02T08:00"})
      records().save(ParentingKind::feeding, BabyFeedingRecord{.feedTime = at(time).value()}.toMap());
    for (int day = 1; day <= 4; ++day)
      saveSleep(QString("2025-01-0%1T20:00").arg(day), QString("2025-01-0%1T21:00").arg(day));
    const auto longOne = saveSleep("2025-02-01T08:00", "2025-03-01T07:00");
    const auto running = saveSleep("2025-03-01T11:00");
    // The sleep must still rank second among others stored in local form: 01:00Z is 09:00 on 28
    // February.
    saveSleep("2025-02-28T01:00Z", "2025-02-28T02:00Z", longOne);  // now in UTC

    const auto recent = read(recentParentingDataProvider).value.value();
    QCOMPARE(recent.feedings.size(), 3);
    QCOMPARE(recent.feedings[0]->id, 3);
    QCOMPARE(recent.activeSleep()->id, running);
    QCOMPARE(recent.sleeps[1]->id, longOne);
    QCOMPARE(data().feedings.size(), 4);
  }

  void theBirthDateIsADayThatHasCome() {
    // A minute before midnight today is accepted as a birth date, while tomorrow is still refused.
    const TestClock clock("2025-03-01T23:59");
    const TestApp app;
    holderOf(babyBirthDateProvider).save(QDate(2025, 3, 1));
    QCOMPARE(messageOf([] { holderOf(babyBirthDateProvider).save(QDate(2025, 3, 2)); }),
             "出生日期不能晚于今天");
    QCOMPARE(read(babyBirthDateProvider), QDate(2025, 3, 1));
    QCOMPARE(Preferences::instance().string("baby_birth_date"), "2025-03-01T00:00:00.000");
    holderOf(babyBirthDateProvider).save({});
    QVERIFY(!read(babyBirthDateProvider) && !Preferences::instance().contains("baby_birth_date"));
  }

  void aNursingOfBothSidesBecomesOneRecord() {
    TestClock clock("2025-03-01T10:00");
    const TestApp app;
    timer().toggleSide(breastLeft);
    // 450 seconds round to 8 minutes and 270 to 5, but the length is rounded from the sum: 720
    // seconds are 12 minutes, not 13.
    clock.pass(450s);
    timer().switchOtherSide();
    clock.pass(270s);
    const auto saved = timer().finishAndSave();
    QCOMPARE(saved->durationMinutes, 12);
    QCOMPARE(saved->note, "左侧 8 分钟 · 右侧 5 分钟");
    QCOMPARE(data().feedings.size(), 1);
    QCOMPARE(data().feedings[0]->toMap(), saved->toMap());
    // The record has room for one side and takes the last; its time is that of the first tap.
    QCOMPARE(saved->type, breastRight);
    QCOMPARE(saved->feedTime, at("2025-03-01T10:00"));

    // Finishing empties the session, so a second call has nothing to save, though the last side is
    // still remembered.
    QVERIFY(!timer().value().hasSession() && !timer().finishAndSave());
    QCOMPARE(timer().value().lastSide, breastRight);
  }

  void aPausedSideDoesNotCount() {
    TestClock clock("2025-03-01T10:00");
    const TestApp app;
    // The same side tapped twice is started and paused. With no time counted nothing is saved, and
    // the session begins at 11:00 with the next tap, not at 10:00.
    timer().toggleSide(breastRight);
    timer().toggleSide(breastRight);
    QVERIFY(!timer().finishAndSave());  // not even a second
    clock.pass(1h);
    timer().toggleSide(breastRight);
    QCOMPARE(timer().value().sessionStartedAt, at("2025-03-01T11:00"));
    clock.pass(20s);
    timer().toggleSide(breastRight);
    clock.pass(1h);
    QCOMPARE(timer().value().totalSecondsAt(Instant::now()), 20);
    QVERIFY(timer().value().hasSession() && !timer().value().running());
    timer().switchOtherSide();
    QCOMPARE(timer().value().activeSide, breastLeft);
    timer().cancel();
    QVERIFY(!timer().value().hasSession() && data().feedings.isEmpty());
  }

  void theTimerGoesOnWhileTheProgramIsClosed() {
    TestClock clock("2025-02-28T22:00");
    const TestApp app;
    timer().toggleSide(breastLeft);
    clock.pass(10min);
    timer().toggleSide(breastRight);
    clock.pass(10h);
    clock.travelTo("Europe/Berlin");

    // Stands for the program after a restart; reload() reads the preferences again from the disk.
    const Container restarted;
    Preferences::instance().reload();
    timer().switchOtherSide();  // at once, before anything has read the timer
    QCOMPARE(timer().value().leftSecondsAt(Instant::now()), 600);
    QCOMPARE(timer().value().rightSecondsAt(Instant::now()), 36000);
    // The start is kept as a moment: 22:00 before the journey is 14:00Z, whatever the zone is
    // later.
    QCOMPARE(timer().value().sessionStartedAt, at("2025-02-28T14:00Z"));
    // The clock falls back from 00:10Z to 23:00Z, before the running left side began. Its run then
    // counts as zero and is not taken from the 600 seconds.
    clock.jumpTo("2025-02-28T23:00Z");
    QCOMPARE(timer().value().leftSecondsAt(Instant::now()), 600);
  }

  void whatAnotherWindowHasEndedIsNotSavedAgain() {
    TestClock clock("2025-03-01T10:00");
    const TestApp app;
    timer().toggleSide(breastLeft);
    clock.pass(10min);
    // Stands for a second process that has emptied the preferences. The file is still open when
    // the timer looks, so the text has to be flushed. Going to the background does not read it
    // yet; coming back does.
    QFile preferences(Preferences::path());
    QVERIFY(preferences.open(QFile::WriteOnly) && preferences.write("{}") && preferences.flush());
    AppLifecycle::instance().setForeground(false);
    QVERIFY(timer().value().running());
    AppLifecycle::instance().setForeground(true);
    QVERIFY(!timer().finishAndSave() && data().feedings.isEmpty());
  }

  void whatTheDiskRefusedCountsUntilItIsWritten() {
    TestClock clock("2025-03-01T10:00");
    const TestApp app;
    // While this object exists, the preferences cannot be written.
    auto disk = std::make_optional<FullDisk>();
    const auto comeBack = [] {
      AppLifecycle::instance().setForeground(false);
      AppLifecycle::instance().setForeground(true);
    };
    // The failure is told, but the timer runs on in memory, and coming back must not replace it
    // with the older state on the disk.
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, timer().toggleSide(breastLeft));
    comeBack();
    QVERIFY(timer().value().running());
    disk.reset();
    comeBack();
    clock.pass(10min);

    disk.emplace();
    // The record reaches the database, but the emptied timer does not reach the preferences.
    // Neither coming back nor a new Container may revive the session, or the same feeding would be
    // saved twice.
    QVERIFY(timer().finishAndSave());
    comeBack();
    QVERIFY(!timer().finishAndSave());
    const Container restarted;  // the disk still says that it runs
    QVERIFY(!timer().value().hasSession() && timer().value().lastSide == breastLeft);
    QCOMPARE(data().feedings.size(), 1);
  }

  void unreadableRowsDoNotHideTheOthers() {
    const TestClock clock("2025-03-01T12:00");
    const TestApp app;
    // Each row has one value that cannot be read: a time, a metric, an hour. Rows are skipped one
    // by one, so the good sleep in the same table still shows.
    AppDatabase::instance().execute(R"(
      INSERT INTO baby_sleep_record (start_time) VALUES ('at night');
      INSERT INTO baby_measurement_record (record_time, metric, value) VALUES ('2025-03-01', 'shoes', 20);
      INSERT INTO baby_supplement_plan (name, dose, unit, hour, minute) VALUES ('D', 1, 'x', 'noon', 0))");
    saveSleep("2025-03-01T08:00", "2025-03-01T09:00");
    QCOMPARE(data().sleeps.size(), 1);
    QVERIFY(data().measurements.isEmpty() && data().plans.isEmpty());
  }

  void aFailedSaveKeepsTheTimerRunning() {
    TestClock clock("2025-03-01T10:00");
    const TestApp app;
    timer().toggleSide(breastLeft);
    // With its table renamed the save fails. The timer may be emptied only after the record is
    // stored, or the nursing would be lost.
    AppDatabase::instance().execute("ALTER TABLE baby_feeding_record RENAME TO away");
    QVERIFY_THROWS_EXCEPTION(DatabaseError, timer().finishAndSave());
    QVERIFY(timer().value().running());
  }

  void whatIsNoTimerIsIgnored_data() {
    QTest::addColumn<QString>("stored");
    // Neither text that is no JSON, an array, a word in place of a number nor a type that is no
    // breast side may stop the timer; it starts from its default state.
    for (const char* text : {"", "nursing", "[]", R"({"left_sec": "many"})", R"({"active_side": "bottle"})"})
      QTest::newRow(text) << text;
  }
  void whatIsNoTimerIsIgnored() {
    QFETCH(QString, stored);
    const TestApp app;
    QVERIFY(Preferences::instance().set("tandri_nursing_timer_v1", stored));
    QVERIFY(timer().value() == NursingTimerState());
  }

  void theOtherSideIsSuggested() {
    const auto feeding = [](FeedingType type) {
      return std::make_shared<const BabyFeedingRecord>(BabyFeedingRecord{.type = type});
    };
    // The list is taken as newest first. The bottle is passed over, so left was last and right is
    // due. Without feedings the timer's own last side decides, and left is suggested when nothing
    // is known.
    const Records<BabyFeedingRecord> feedings{feeding(bottle), feeding(breastLeft), feeding(breastRight)};
    const auto memory = resolveBreastSideMemory(feedings, {});
    QCOMPARE(memory.last, feedings[1]);
    QCOMPARE(memory.suggested, breastRight);
    QCOMPARE(resolveBreastSideMemory({}, {.lastSide = breastLeft}).suggested, breastRight);
    QCOMPARE(resolveBreastSideMemory({}, {}).suggested, breastLeft);
  }
};

QTEST_MAIN(ParentingProvidersTest)
#include "parenting_providers_test.moc"
