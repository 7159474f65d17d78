/*
 * Checks the growth curve in two ways: as plain values computed by MeasurementTrend from a list of
 * measurements, and through the screen that shows them. The helpers build weights from pairs of
 * time and value, listed oldest first, and turn axis labels into one text. The trend is given the
 * present time, so a test that uses it fixes the clock first. The last test plays the part of the
 * editor itself, to see how the screen reacts to its result.
 */
#include "features/parenting/screens/parenting_growth_screen_state.h"

#include <QtTest>

#include "features/parenting/providers/parenting_data_provider.h"
#include "support/test_clock.h"
#include "support/test_window.h"

using Values = QList<std::pair<const char*, double>>;

static Instant at(const char* text) { return Instant::parse(text).value(); }

// The ids count up from 1 in the order given, so of two weights with the same time the later in
// the list has the higher id.
static Records<BabyMeasurement> weights(const Values& values) {
  Records<BabyMeasurement> records;
  for (const auto& [time, value] : values)
    records += std::make_shared<BabyMeasurement>(
        BabyMeasurement{.id = records.size() + 1, .recordTime = at(time), .value = value});
  return records;
}
static MeasurementTrend trend(const Values& values, MeasurementWindow window = MeasurementWindow::all) {
  return MeasurementTrend::of({weights(values), BabyMetric::weight, Instant::now(), window});
}
static QString texts(const QVariantList& labels) {
  QStringList texts;
  for (const auto& label : labels) texts += label.toMap()["text"].toString();
  return texts.join(' ');
}

class ParentingGrowthScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void theCurveShowsWhatWasMeasured() {
    const TestClock clock("2026-04-10T12:00", "Europe/Berlin");
    // The clocks in Berlin go forward on March 29, so two days at noon are 47 hours apart. The x
    // axis is in days of elapsed time and ends at 47 / 24, not at 2.
    auto seen = trend({{"2026-03-28T12:00", 3.2}, {"2026-03-30T12:00", 3.6}});  // 47 hours apart
    QCOMPARE(seen.value, "3.6 kg");
    QCOMPARE(seen.latest, "最近一次 · 2026/03/30 12:00");
    QCOMPARE(seen.previous, "上次记录 3.2 kg · 03/28 12:00");
    QCOMPARE(seen.xTo, 47 / 24.);
    // The margin is a fifth of the span on both sides: 0.4 kg gives 0.08, thus 3.12 to 3.68. The
    // labels keep to the measured range.
    QVERIFY(qFuzzyCompare(seen.yFrom, 3.12) && qFuzzyCompare(seen.yTo, 3.68));
    QCOMPARE(texts(seen.leftLabels), "3.2 3.3 3.4 3.5 3.6");
    QCOMPARE(texts(seen.bottomLabels), "03/28 03/30");
    QCOMPARE(seen.points[0].toMap()["tip"], "03/28 12:00:00\n3.2 kg");

    // Equal values have no span, so the margin is 2% of the value: 0.07 around 3.5. Within one day
    // the bottom labels are times, as the dates would be the same.
    seen = trend({{"2026-04-01T08:00", 3.5}, {"2026-04-01T20:00", 3.5}});
    QVERIFY(qFuzzyCompare(seen.yFrom, 3.43) && qFuzzyCompare(seen.yTo, 3.57));
    QCOMPARE(texts(seen.bottomLabels), "08:00 20:00");
    // When the years differ, the labels include them, in the order of the current language.
    const auto overNewYear = [] {
      return texts(trend({{"2025-12-31T08:00", 3}, {"2026-01-01T08:00", 4}}).bottomLabels);
    };
    QCOMPARE(overNewYear(), "25/12/31 26/01/01");
    AppText::setLanguage(AppLanguage::english);
    const QString english = overNewYear();
    // Put back before the comparison, since QCOMPARE returns from the function on failure and
    // would leave English set for the tests that follow.
    AppText::setLanguage(AppLanguage::simplified);
    QCOMPARE(english, "12/31/25 01/01/26");
  }

  // A line needs two different moments. One record, or two at the same moment, still give a value,
  // and of the two the later entry counts.
  void withoutTimeBetweenThemThereIsNoCurve() {
    const TestClock clock("2026-04-10T12:00");
    QCOMPARE(trend({}).value, "");
    auto seen = trend({{"2026-04-01T08:00", 4}});
    QVERIFY(!seen.drawn && seen.previous.isEmpty());
    QCOMPARE(seen.value, "4 kg");
    seen = trend({{"2026-04-01T08:00", 4}, {"2026-04-01T08:00", 5}});
    QVERIFY(!seen.drawn);
    QCOMPARE(seen.value, "5 kg");
    // The record is older than 30 days, so there is no value, but the total still counts it.
    seen = trend({{"2026-01-01T08:00", 4}}, MeasurementWindow::days30);
    QCOMPARE(std::pair(seen.value, seen.total), std::pair(QString(), 1));
  }

  void anyWeightHasReadableLabels() {
    const TestClock clock("2026-04-10T12:00");
    // Covers equal values, a tiny span and a very wide one. There must be between one and eight
    // labels, and the axis must include both values.
    for (const auto& [low, high] :
         {std::pair(0.1, 0.1), {3.5, 3.51}, {3.5, 35.}, {0.1, 100.}, {36.5, 39.8}}) {
      const auto seen = trend({{"2026-04-01T08:00", low}, {"2026-04-02T08:00", high}});
      QVERIFY(seen.leftLabels.size() >= 1 && seen.leftLabels.size() <= 8);
      QVERIFY(seen.yFrom <= low && seen.yTo >= high);
    }
  }

  void theCardShowsTheChosenMetric() {
    TestWindow w("Item { property var screen }", {400, 780});
    holderOf(parentingDataProvider)
        .save(ParentingKind::measurement, BabyMeasurement{.recordTime = Instant::now(), .value = 5}.toMap());
    w.app.navigator.push(std::make_unique<ParentingGrowthScreenState>());
    // There is a weight but no length, so the button for recording a first length appears with
    // that metric and goes away again with weight.
    w.click("身长");
    QTRY_VERIFY(w.button("记录身长"));
    w.click("体重");
    QTRY_VERIFY(!w.button("记录身长"));
  }

  void whatWasSavedIsShown() {
    TestClock clock("2026-04-10T12:00");
    TestApp app;
    // The screen under test is not a route itself. This one lies at the bottom, and the editor
    // comes on top of it.
    app.navigator.push(std::make_unique<ScreenState>());
    auto& data = holderOf(parentingDataProvider);
    const auto save = [&](const char* time, BabyMetric metric, double value) {
      return data.save(ParentingKind::measurement,
                       BabyMeasurement{.recordTime = at(time), .metric = metric, .value = value}.toMap());
    };
    save("2026-04-10T09:00", BabyMetric::weight, 5);
    ParentingGrowthScreenState screen;
    screen.showWindow(int(MeasurementWindow::days30));
    QCOMPARE(screen.history()->count(), 1);

    screen.addMeasurement();
    const qint64 id = save("2026-01-01T09:00", BabyMetric::length, 50);
    // Closes the open editor with the result it would give after saving. The record itself was
    // saved just above, so the screen can find it.
    app.navigator.routes().back()->screen()->close(QVariant::fromValue(
        ParentingEditorResult{ParentingKind::measurement, at("2026-01-01T09:00"), BabyMetric::length}));
    QTRY_COMPARE(screen.snackBars()->text(), "已保存身长记录");
    // The new record is a length from January, outside the 30 days and of another metric than the
    // one shown. The screen switches both so that it can be seen.
    QCOMPARE(screen.shownWindow(), int(MeasurementWindow::all));
    QCOMPARE(screen.trend().value, "50 cm");

    data.remove(ParentingKind::measurement, id);
    screen.changeMeasurement(id);
    QTRY_COMPARE(screen.snackBars()->text(), "记录已变化，请刷新后重试。");
    // The list is empty although the weight still exists, since the screen is showing lengths.
    QTRY_COMPARE(screen.history()->count(), 0);
  }
};

QTEST_MAIN(ParentingGrowthScreenTest)
#include "parenting_growth_screen_test.moc"
