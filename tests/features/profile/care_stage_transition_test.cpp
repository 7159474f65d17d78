/*
 * Checks the change from one care stage to another, which writes several preferences that belong
 * together. The change compares a snapshot with what is stored, writes key by key, and takes back
 * its earlier writes when a later one cannot be made. Its last argument is a callback, which the
 * tests use to let another writer in or to fill the disk at a chosen step. Failures arrive as
 * UserFailure, and the message tells whether all was undone or a part may remain.
 */
#include <QtTest>

#include "core/runtime/preferences.h"
#include "core/time/instant.h"
#include "features/profile/services/care_stage_transition.h"
#include "support/full_disk.h"
#include "support/test_app.h"

using Store = CareStageTransitionStore;
using Snapshot = CareStageTransitionSnapshot;

// The callback for tests in which nothing interferes.
static bool always() { return true; }
static Json stored(const char* key) { return Preferences::instance().value(key); }

// The message of the failure that the change ends in, or nothing.
template<class Change>
static QString failureOf(Change change) {
  // Only UserFailure is caught, so another kind of exception still makes the test fail.
  try {
    change();
  } catch (const UserFailure& failure) {
    return failure.message();
  }
  return {};
}

class CareStageTransitionTest : public QObject {
  Q_OBJECT

  const QDate today = Instant::now().date();

 private slots:
  void onboardingWritesWhatDiffers() {
    TestApp app;
    QVERIFY(Preferences::instance().set("baby_name", "豆豆"));
    QVERIFY(Preferences::instance().set("due_date", "2026-05-01T13:00:00.000"));
    const auto snapshot = Snapshot::take();
    // The name differs from the stored one only by spaces and the date only by its time of day, so
    // neither is written. The 13:00 that is still there below proves it.
    Store::completeOnboarding(snapshot, CareStage::pregnancy, QDate(2026, 5, 1), " 豆豆 ", false, always);
    QCOMPARE(stored("tandri_care_stage"), "pregnancy");
    QCOMPARE(stored("baby_name"), "豆豆");
    QCOMPARE(stored("due_date"), "2026-05-01T13:00:00.000");
    // Even a fresh snapshot does not help: after a first onboarding a second one is refused.
    QCOMPARE(failureOf([&] {
               Store::completeOnboarding(Snapshot::take(), CareStage::parenting, {}, "", false, always);
             }),
             "档案或日期已变化，请返回后重新确认。");
  }

  void skippingWritesOnlyTheStage() {
    TestApp app;
    // Tomorrow as a date and a name of 99 letters are passed on purpose. Skipping ignores both, so
    // they cause no failure and are not stored.
    Store::completeOnboarding(Snapshot::take(), CareStage::parenting, today.addDays(1), QString(99, 'x'),
                              true, always);
    QCOMPARE(stored("tandri_care_stage"), "parenting");
    QVERIFY(stored("baby_name").is_null() && stored("baby_birth_date").is_null());
  }

  void whatCannotBeIsRefusedBeforeAnythingIsWritten() {
    TestApp app;
    const auto snapshot = Snapshot::take();
    const QString baby = QString::fromUtf8("👶");
    QCOMPARE(failureOf([&] { Store::complete(snapshot, today.addDays(1), true, always); }),
             "出生日期不能晚于今天");
    QCOMPARE(failureOf([&] {
               Store::completeOnboarding(snapshot, CareStage::pregnancy, {}, baby.repeated(61), false,
                                         always);
             }),
             "宝宝小名过长，请缩短后重试。");
    // Neither refusal has left a stage behind, so the same snapshot still serves for the call
    // below.
    QVERIFY(stored("tandri_care_stage").is_null());
    // One 👶 takes two UTF-16 units, so sixty of them make a QString of size 120, which is
    // accepted; sixty-one are refused.
    Store::completeOnboarding(snapshot, CareStage::pregnancy, {}, baby.repeated(60), false, always);
  }

  void theMothersDateIsSetOnlyWhereNothingSpeaksAgainstIt_data() {
    QTest::addColumn<bool>("useForMother");
    QTest::addColumn<bool>("reminder");
    QTest::addColumn<QString>("before");
    QTest::addColumn<QString>("after");
    const QString day = Instant(QDate(2026, 1, 2)).toString(), other = "2025-12-31T00:00:00.000";
    QTest::newRow("wanted") << true << false << "" << day;
    QTest::newRow("not wanted") << false << false << "" << "";
    // With the visit reminder on and no date stored, the mother's date stays empty even when it is
    // asked for.
    QTest::newRow("visits without a date") << true << true << "" << "";
    QTest::newRow("already stored") << true << false << other << other;
    QTest::newRow("the baby's, which is corrected") << true << false << "2026-01-01" << day;
  }
  void theMothersDateIsSetOnlyWhereNothingSpeaksAgainstIt() {
    QFETCH(const bool, useForMother);
    QFETCH(const bool, reminder);
    QFETCH(const QString, before);
    QFETCH(const QString, after);
    TestApp app;
    if (reminder) QVERIFY(Preferences::instance().set("postpartum_visit_reminder_enabled", true));
    // The old birth date for each case. A mother's date equal to it is moved along to January 2,
    // while a different one is kept.
    Preferences::instance().save("baby_birth_date", "2026-01-01");
    if (!before.isEmpty()) QVERIFY(Preferences::instance().set("postpartum_start_date", before));
    Store::complete(Snapshot::take(), QDate(2026, 1, 2), useForMother, always);
    QCOMPARE(Preferences::instance().string("postpartum_start_date").value_or(QString()), after);
    QCOMPARE(stored("tandri_care_stage"), "parenting");
  }

  // `current` is asked before every write: there another writer steps in.
  void aChangeThatIsDisturbedIsTakenBack_data() {
    QTest::addColumn<int>("call");
    QTest::addColumn<QString>("key");
    QTest::addColumn<QString>("message");
    // The first question is followed by the comparison with the snapshot and the second by the
    // first write, that of baby_birth_date. The third therefore falls between two writes.
    QTest::newRow("before the first write") << 1 << "baby_gender" << "档案或日期已变化，请返回后重新确认。";
    QTest::newRow("between the writes") << 3 << "baby_gender" << "设置未能保存，请重试";
    // The key written first now holds the value of another writer. It is not overwritten to undo
    // the change, so the message speaks of a partial save.
    QTest::newRow("on a key just written") << 3 << "baby_birth_date"
                                           << "部分设置可能已保存，请返回档案核对后再继续。";
  }
  void aChangeThatIsDisturbedIsTakenBack() {
    QFETCH(const int, call);
    QFETCH(const QString, key);
    QFETCH(const QString, message);
    TestApp app;
    QVERIFY(Preferences::instance().set("tandri_care_stage", "pregnancy"));
    int calls = 0;
    // Returns true each time. The short circuit lets set() run only at the chosen call.
    const auto disturb = [&] { return ++calls != call || Preferences::instance().set(key, "other") || true; };
    QCOMPARE(failureOf([&] { Store::complete(Snapshot::take(), today, true, disturb); }), message);
    QCOMPARE(stored("tandri_care_stage"), "pregnancy");
    QVERIFY(stored("postpartum_start_date").is_null());
    if (key != "baby_birth_date") QVERIFY(stored("baby_birth_date").is_null());
    // What the other writer stored survives in all three cases.
    QCOMPARE(Preferences::instance().string(key), "other");
  }

  void aWriteThatFailsTakesBackThoseBeforeIt_data() {
    QTest::addColumn<int>("breaks");  // at which question for `current`; the first is followed by no write
    QTest::addColumn<int>("recovers");
    QTest::addColumn<QString>("message");
    // Question 3 fills the disk for the second write. Question 4 frees it again, in time for the
    // first write to be taken back.
    QTest::newRow("the second") << 3 << 4 << "设置未能保存，请重试";
    // The first write already fails, so there is nothing to take back. The calls count from 1, so
    // a 0 means that the disk stays full.
    QTest::newRow("all") << 2 << 0 << "设置未能保存，请重试";
    // Here the first write succeeds, but on the full disk it cannot be taken back.
    QTest::newRow("all but the first") << 3 << 0 << "部分设置可能已保存，请返回档案核对后再继续。";
  }
  void aWriteThatFailsTakesBackThoseBeforeIt() {
    QFETCH(const int, breaks);
    QFETCH(const int, recovers);
    QFETCH(const QString, message);
    TestApp app;
    QVERIFY(Preferences::instance().set("tandri_care_stage", "pregnancy"));
    // An optional lets the callback begin and end the shortage at will. If the disk is still full
    // at the end, it is released here before the app is destroyed.
    std::optional<FullDisk> disk;
    int calls = 0;
    const auto current = [&] {
      ++calls;
      if (calls == breaks) disk.emplace();
      if (calls == recovers) disk.reset();
      return true;
    };
    QCOMPARE(failureOf([&] { Store::complete(Snapshot::take(), today, true, current); }), message);
    QCOMPARE(stored("tandri_care_stage"), "pregnancy");
    QVERIFY(stored("postpartum_start_date").is_null());
    // The birth date is absent exactly when the message says that nothing was saved, and still
    // there when it warns of a partial save.
    QCOMPARE(stored("baby_birth_date").is_null(), message == "设置未能保存，请重试");
  }
};

QTEST_MAIN(CareStageTransitionTest)
#include "care_stage_transition_test.moc"
