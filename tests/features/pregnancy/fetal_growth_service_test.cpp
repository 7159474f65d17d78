/*
 * Checks the arithmetic behind fetal weights: the estimate from body measures, the place of a
 * weight among others of the same age, the rounding of numbers and the weeks of the reference
 * table. The estimate picks its formula by the measures that are present and gives nothing for an
 * implausible result. The evaluation takes grams and an age in days and returns a reference whose
 * labels are tested as the user reads them. No function here needs a clock, an app or a window, so
 * a core application is enough.
 */
#include "features/pregnancy/services/fetal_growth_service.h"

#include <QtTest>

// Rounds to the nearest multiple of unit, so a result is compared only as closely as the expected
// value is known: with unit 10, 1733 becomes 1730.
static double rounded(double value, double unit) { return std::round(value / unit) * unit; }

class FetalGrowthServiceTest : public QObject {
  Q_OBJECT

 private slots:
  void weighsByTheMeasuresThereAre() {
    // The arguments are AC, BPD, FL and HC, in that order. A BPD of 0 counts as missing and leads
    // to the formula with three measures.
    const auto four = FetalGrowthService::estimateWeight(270, 80, 60, 290);
    const auto three = FetalGrowthService::estimateWeight(270, 0, 60, 290);
    QVERIFY(four && three);
    QCOMPARE(four->source, "hadlock4");
    QCOMPARE(three->source, "hadlock3");
    QCOMPARE(rounded(four->grams, 10), 1740.0);
    QCOMPARE(rounded(three->grams, 10), 1730.0);
    QCOMPARE(rounded(four->grams - three->grams, 0.1), 6.6);

    // BPD may be missing, but AC, FL and HC may not. A negative HC counts as missing too.
    QVERIFY(!FetalGrowthService::estimateWeight(270, 80, {}, {}));
    QVERIFY(!FetalGrowthService::estimateWeight(270, 80, 60, -290));
    QVERIFY(!FetalGrowthService::estimateWeight(270, 80, 60, {}));
  }

  void noEstimateThatNoBabyWeighs() {
    QVERIFY(!FetalGrowthService::estimateWeight(1000, 80, 1000, 290));  // below 20 g
    QVERIFY(FetalGrowthService::estimateWeight(430, {}, 70, 350));
    QVERIFY(!FetalGrowthService::estimateWeight(430, 300, 70, 350));  // too heavy: not by three measures then
    // Sizes as large as 1e300 take the formula out of the range of a double, which must end in no
    // estimate, not in infinity or NaN.
    QVERIFY(!FetalGrowthService::estimateWeight(1e300, 80, 60, 290));
    QVERIFY(!FetalGrowthService::estimateWeight(1e300, 1e300, 1e300, 1e300));
  }

  void placesAWeightAmongBabiesOfItsAge_data() {
    QTest::addColumn<int>("days");
    QTest::addColumn<double>("grams");
    QTest::addColumn<QList<double>>("band");
    QTest::addColumn<QStringList>("labels");
    const QString inside = "位于参考带内，继续观察宝宝趋势";
    const QString above = "高于参考带，请结合产检报告咨询医生";
    const QString below = "低于参考带，请结合产检报告咨询医生";
    const auto row = [](const char* name, int days, double grams, const QList<double>& band,
                        const QStringList& labels) {
      QTest::newRow(name) << days << grams << band << labels;
    };
    row("whole week", 196, 1210, {1005, 1210, 1460}, {"0.00", "50%", inside});
    // 213 days lie 3/7 of the way from week 30 to week 31, so the three limits are interpolated.
    row("between weeks", 213, 2000, {1364, 1641, 1979}, {"+1.49", "93%", above});
    row("first day", 112, 142, {100, 142, 202}, {"0.00", "50%", inside});
    // The spread is (P90 - P10) / 2.563, here (4550 - 3120) / 2.563 = 558 g. The weight is 1.18 of
    // these below P50, about 3062 g. That is under the P10 of 3120 g, yet the label says inside,
    // because it goes by the percentile, 12.
    row("last day", 294, 3720 - 1.18 * 1430 / 2.563, {3120, 3720, 4550}, {"-1.18", "12%", inside});
    row("very small", 280, 20, {2950, 3550, 4300}, {"-6.70", "<1%", below});
    row("very large", 280, 6500, {2950, 3550, 4300}, {"+5.60", ">99%", above});
    // An empty first label skips the z-score check, as the number would be absurdly long.
    // Percentile and band must still hold.
    row("mistyped", 280, 1e300, {2950, 3550, 4300}, {"", ">99%", above});
  }
  void placesAWeightAmongBabiesOfItsAge() {
    QFETCH(const int, days);
    QFETCH(const double, grams);
    QFETCH(const QStringList, labels);
    const auto reference = FetalGrowthService::evaluateEfw(grams, days);
    QVERIFY(reference);
    QTEST(QList<double>({rounded(reference->p10, 1), rounded(reference->p50, 1), rounded(reference->p90, 1)}),
          "band");
    if (!labels[0].isEmpty()) QCOMPARE(reference->zScoreLabel(), labels[0]);
    QCOMPARE(reference->percentileLabel(), labels[1]);
    QCOMPARE(reference->bandLabel(), labels[2]);
  }

  void noReferenceOutsideItsWeeks() {
    // The reference runs from 112 to 294 days, weeks 16 to 42; these are the days just outside. A
    // missing weight has no place either.
    QVERIFY(!FetalGrowthService::evaluateEfw(142, 111));
    QVERIFY(!FetalGrowthService::evaluateEfw(3720, 295));
    QVERIFY(!FetalGrowthService::evaluateEfw({}, 200));
  }

  void theLimitsBelongToTheBand() {
    FetalGrowthReference reference{.percentile = 10};
    const QString inside = "位于参考带内，继续观察宝宝趋势";
    QCOMPARE(reference.bandLabel(), inside);
    reference.percentile = 90;
    QCOMPARE(reference.bandLabel(), inside);
    // "<1%" and ">99%" are only for values beyond these two; 1 and 99 themselves print plainly.
    reference.percentile = 1;
    QCOMPARE(reference.percentileLabel(), "1%");
    reference.percentile = 99;
    QCOMPARE(reference.percentileLabel(), "99%");
  }

  void numbersAreRoundedAsOneReadsThem() {
    // Halves go up, not to the even neighbour, which would make 2.5 a 2. 80.25 is exact in binary,
    // so it is a true half as well.
    QCOMPARE(FetalGrowthService::number(2.5), "3");
    QCOMPARE(FetalGrowthService::number(3.5), "4");
    QCOMPARE(FetalGrowthService::number(80.25, 1), "80.3");
    QCOMPARE(FetalGrowthService::number(80, 1), "80.0");
    // A huge number turns to exponent form instead of some 300 digits, which keeps labels short.
    QCOMPARE(FetalGrowthService::number(1e300), "1e+300");
  }

  void theWindowHoldsBothItsEnds() {
    const auto window = FetalGrowthService::referenceWindow(27, 31);
    QCOMPARE(window.size(), size_t(5));
    QCOMPARE(window.front().week, 27.0);
    QCOMPARE(window.back().p90, 2110.0);
    QVERIFY(FetalGrowthService::referenceWindow(43, 50).empty());
    // The table has one entry per week, so a window wider than the table is cut to weeks 16 to 42,
    // which makes 27.
    QCOMPARE(FetalGrowthService::referenceWindow(0, 99).size(), size_t(27));
  }
};

QTEST_GUILESS_MAIN(FetalGrowthServiceTest)
#include "fetal_growth_service_test.moc"
