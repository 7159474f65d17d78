/*
 * Checks how database rows become model objects and back: what KickSession derives when columns
 * are missing or contradict each other, and that FetalGrowthRecord loses nothing on the way. The
 * rows are built by hand, so no database is opened.
 */
#include <QtTest>

#include "features/pregnancy/models/fetal_growth_record.h"
#include "features/pregnancy/models/session.h"

using namespace std::chrono_literals;

class PregnancyModelsTest : public QObject {
  Q_OBJECT

 private slots:
  void anOldSessionHasItsTenthKickAtItsEnd() {
    ColumnMap row = {{"id", 1}, {"start_time", "2025-03-01T08:00"}, {"kick_count", 12}};
    auto session = KickSession::fromMap(row);
    QVERIFY(session.targetDuration() == 0s && !session.elapsed());
    QVERIFY(session.mode == "ten" && session.hiccupCount == 0);
    // With twelve kicks and no stored target time, the end stands in for the tenth kick, which
    // gives one hour. With nine kicks it does not.
    row.set("end_time", "2025-03-01T09:00");
    QVERIFY(KickSession::fromMap(row).targetDuration() == 1h);
    row.set("kick_count", 9);
    QVERIFY(!KickSession::fromMap(row).targetReachedAt);
    // A stored target time goes before the end and is used even with nine kicks.
    row.set("target_reached_at", "2025-03-01T08:20");
    QVERIFY(KickSession::fromMap(row).targetDuration() == 20min);
    row.set("target_reached_at", "2025-03-01T07:20");  // the clock was set back
    QVERIFY(KickSession::fromMap(row).targetDuration() == 0s);
    // Text in a number column is refused, not converted.
    row.set("kick_count", "9");
    QVERIFY_THROWS_EXCEPTION(DatabaseError, KickSession::fromMap(row));
  }

  void aGrowthRecordIsWrittenBackAsItWasRead() {
    ColumnMap row = {{"id", 7},
                     {"exam_date", "2025-03-01T00:00:00.000"},
                     {"gestational_age_days", 200},
                     {"bpd_mm", 71.5},
                     {"hc_mm", {}},
                     {"ac_mm", {}},
                     {"fl_mm", {}},
                     {"efw_grams", 3000.0},
                     {"efw_source", "hadlock4"},
                     {"note", "岚"},
                     {"created_at", "2025-03-01T00:31:00.000001Z"}};
    auto record = FetalGrowthRecord::fromMap(row);
    // Equality covers the empty columns too, and the exact text of both times.
    QVERIFY(record.toMap() == row);
    QVERIFY(record.isEfwEstimated());
    // 200 = 28 * 7 + 4.
    QCOMPARE(record.gestationalAgeLabel(), "28周+4天");
    // Without an id the map has no such column at all, and exam_date moves to the front.
    record.id.reset();
    QVERIFY(record.toMap().begin()->first == "exam_date");
    // A whole number is accepted where the model holds a floating-point one.
    row.set("efw_grams", 3000);
    QCOMPARE(FetalGrowthRecord::fromMap(row).efwGrams, 3000.0);
  }
};

QTEST_GUILESS_MAIN(PregnancyModelsTest)
#include "pregnancy_models_test.moc"
