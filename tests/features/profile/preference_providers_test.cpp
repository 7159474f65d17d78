/*
 * Checks what the profile's providers read from the preferences and save there, and how the baby's
 * birth date and the mother's postpartum start date move together. Each test makes a TestApp
 * first, saves through a provider's holder or writes straight into Preferences, and then asks
 * read() what is in force. The two dates are checked from both sides, because saving one can
 * change the other. That makes the order of the saves within a test part of what it checks.
 */
#include <QtTest>

#include "core/runtime/preferences.h"
#include "core/time/instant.h"
#include "features/mother/providers/hospital_contact_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "features/profile/providers/due_date_provider.h"
#include "features/profile/providers/postpartum_provider.h"
#include "support/full_disk.h"
#include "support/test_app.h"

class PreferenceProvidersTest : public QObject {
  Q_OBJECT

 private slots:
  void datesAreReadFromWhateverNamesADay_data() {
    QTest::addColumn<QString>("stored");
    QTest::addColumn<QDate>("date");
    QTest::newRow("day") << "2025-03-04" << QDate(2025, 3, 4);
    QTest::newRow("midnight") << "2025-03-04T00:00:00.000" << QDate(2025, 3, 4);
    QTest::newRow("no date") << "soon" << QDate();
  }
  void datesAreReadFromWhateverNamesADay() {
    QFETCH(QString, stored);
    QFETCH(QDate, date);
    const TestApp app;
    QCOMPARE(read(dueDateProvider), std::nullopt);
    QVERIFY(Preferences::instance().set("due_date", stored));
    // The provider has already answered once with nothing, so its value is dropped here to make
    // the next read look at the stored text.
    invalidate(dueDateProvider);
    QCOMPARE(read(dueDateProvider).value_or(QDate()), date);
  }

  void savedValuesAreInForceAndStayAfterARestart() {
    const TestApp app;
    QVERIFY(read(babyProfileProvider) == BabyProfile() && read(hospitalContactProvider) == HospitalContact());
    // The blanks around the texts are meant: they are trimmed on saving, so " 120 " is read back
    // as "120".
    holderOf(babyProfileProvider).save({" 岚岚 ", BabyGender::girl});
    holderOf(hospitalContactProvider).save({" 市一医院 ", " 120 "});
    holderOf(postpartumStartDateProvider).save(QDate(2025, 3, 4));
    holderOf(postpartumVisitReminderProvider).save(true);
    QCOMPARE(Preferences::instance().string("postpartum_start_date"), "2025-03-04T00:00:00.000");

    // A failed check leaves only the lambda. The test is still marked as failed, but the lines
    // after the call run on.
    const auto expect = [] {
      QVERIFY(read(babyProfileProvider) == BabyProfile({"岚岚", BabyGender::girl}));
      QVERIFY(read(hospitalContactProvider) == HospitalContact({"市一医院", "120"}));
      QCOMPARE(read(postpartumStartDateProvider), QDate(2025, 3, 4));
      QVERIFY(read(postpartumVisitReminderProvider));
    };
    expect();
    // A new container and a reload play the restart, so the values have to come back from the
    // store and not from what was held in memory.
    const Container restarted;
    Preferences::instance().reload();
    expect();

    holderOf(postpartumStartDateProvider).clear();
    QVERIFY(!read(postpartumStartDateProvider) && !Preferences::instance().contains("postpartum_start_date"));
  }

  void theMothersDateGoesAlongWithTheBabysOnlyWhereBothAreOne() {
    const TestApp app;
    const QDate birth(2025, 3, 4);
    // When both dates are 4 March, moving the baby's to 6 March takes hers along. When hers is 3
    // March, the same move leaves it at 3 March.
    for (const QDate delivery : {birth, birth.addDays(-1)}) {
      holderOf(babyBirthDateProvider).save(birth);
      // Written past her provider, because saving through its holder can move the baby's date as
      // well.
      Preferences::instance().save("postpartum_start_date", Instant(delivery).toString());
      holderOf(babyBirthDateProvider).save(birth.addDays(2));
      QCOMPARE(read(postpartumStartDateProvider), delivery == birth ? birth.addDays(2) : delivery);
    }
    holderOf(postpartumStartDateProvider).save(birth.addDays(2));
    // Both are 6 March here. Taking the baby's away leaves hers standing, and the next date given
    // for the baby still replaces it.
    holderOf(babyBirthDateProvider).save({});
    QCOMPARE(read(postpartumStartDateProvider), birth.addDays(2));
    holderOf(babyBirthDateProvider).save(birth);
    QCOMPARE(read(postpartumStartDateProvider), birth);

    holderOf(babyBirthDateProvider).save({});
    holderOf(postpartumStartDateProvider).clear();  // she wants none
    holderOf(babyBirthDateProvider).save(birth);
    QVERIFY(!read(postpartumStartDateProvider));
    holderOf(postpartumStartDateProvider).save(birth);

    holderOf(careStageProvider).save(CareStage::pregnancy);  // the parenting had begun too early
    // Back in pregnancy, hers follows the baby's even into nothing, unlike above: no date clears
    // it, and 4 March sets it again.
    for (const std::optional<QDate> day : {std::optional<QDate>(), std::optional(birth)}) {
      holderOf(babyBirthDateProvider).save(day);
      QCOMPARE(read(postpartumStartDateProvider), day);
    }
  }

  void theBabysDateGoesAlongWithTheMothersOnlyWhereBothAreOne() {
    const TestApp app;
    const QDate birth(2025, 3, 4);
    holderOf(babyBirthDateProvider).save(birth);
    // Hers on 3 March leaves the baby's at 4 March, then both are 4 March, then correcting hers to
    // 5 March takes the baby's along. That is what max(days, 0) spells out.
    for (const int days : {-1, 0, 1}) {  // hers set for the first time, then to the same day, then corrected
      holderOf(postpartumStartDateProvider).save(birth.addDays(days));
      QCOMPARE(read(babyBirthDateProvider), birth.addDays(std::max(days, 0)));
    }
    // Both were 5 March before this, so being equal is not enough: a jump of a year is not taken
    // for a correction.
    holderOf(postpartumStartDateProvider).save(birth.addYears(1));  // she has given birth once more
    QCOMPARE(read(babyBirthDateProvider), birth.addDays(1));
    holderOf(postpartumStartDateProvider).clear();
    QCOMPARE(read(babyBirthDateProvider), birth.addDays(1));
    holderOf(postpartumStartDateProvider).save(birth);  // as the calendar proposes it then
    QCOMPARE(read(babyBirthDateProvider), birth.addDays(1));
  }

  void aFailedSaveReachesTheCallerAndChangesNothing() {
    const TestApp app;
    // Made after the app, so that the app can set itself up before saves begin to fail.
    const FullDisk disk;
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, holderOf(postpartumVisitReminderProvider).save(true));
    QVERIFY(!read(postpartumVisitReminderProvider));
  }
};

QTEST_MAIN(PreferenceProvidersTest)
#include "preference_providers_test.moc"
