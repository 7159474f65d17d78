/*
 * Shows one metric of the baby's measurements within a window of time, as a trend and a list, next
 * to the milestones. The choices and the edits only set metric or window and emit changed(), which
 * the constructor has tied to readRecords(); that alone rebuilds the trend and both lists. The
 * editor's result comes back the same way, so that what was just saved is in view.
 */
#include "features/parenting/screens/parenting_growth_screen_state.h"

#include "core/time/today.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/services/parenting_insights.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"

// The first reading is made by hand, since nothing has been emitted yet that would start it.
ParentingGrowthScreenState::ParentingGrowthScreenState() : ParentingScreenState(parentingDataProvider) {
  connect(this, &ScreenState::changed, this, &ParentingGrowthScreenState::readRecords);
  readRecords();
}

QString ParentingGrowthScreenState::age() {
  return withCorrectedAge(babyAgeLabel(watch(babyBirthDateProvider), watch(todayProvider)));
}

// ---- What was measured

QVariantList ParentingGrowthScreenState::metrics() const {
  // The number of an option is cast to BabyMetric here and again in showMetric(), so the enum has
  // to count from 0 without gaps.
  QVariantList options;
  for (int value = 0; value < int(wordsOf<BabyMetric>.size()); ++value)
    options += QVariantMap{{"value", value}, {"label", label(BabyMetric(value))}};
  return options;
}
QVariantList ParentingGrowthScreenState::windows() const {
  QVariantList options;  // in the order of MeasurementWindow
  // The size before the option is added is its value: 0, 1 and 2. Another order here would choose
  // another window in showWindow().
  for (const QString& name : {tr("近 30 天"), tr("近 90 天"), tr("全部")})
    options += QVariantMap{{"value", options.size()}, {"label", name}};
  return options;
}
void ParentingGrowthScreenState::showMetric(int next) {
  metric = BabyMetric(next);
  emit changed();
}
void ParentingGrowthScreenState::showWindow(int next) {
  window = MeasurementWindow(next);
  emit changed();
}

// A note of blanks only counts as none, and leaves the time without an empty line below it.
static QVariantMap historyRow(const BabyMeasurement& measurement) {
  const QString time = measurement.recordTime.toString("yyyy/MM/dd HH:mm");
  const QString note = measurement.note.value_or(QString());
  return {{"id", *measurement.id},
          {"title", measurementText(measurement)},
          {"details", note.trimmed().isEmpty() ? time : time + "\n" + note}};
}

// Whatever has changed: the records, the choices, the minute, the language.
void ParentingGrowthScreenState::readRecords() {
  // One copy serves the trend and both lists, so that they show the same state of the records.
  const ParentingData records = data();
  const MeasurementSeries series(records.measurements, metric, Instant::now(), window);
  // This runs on each change, even when just the minute has moved on; the comparison keeps an
  // equal trend from being drawn again.
  if (auto trend = MeasurementTrend::of(series); trend != shownTrend) {
    shownTrend = std::move(trend);
    emit trendChanged();
  }
  std::vector<ListRows::Row> rows;
  // The list runs against the order of the series.
  for (const auto& point : std::views::reverse(series.points))
    rows.push_back({*point->id, [point] { return historyRow(*point); }});
  historyRows.show(std::move(rows));
  momentRows.show(rowsOf(ParentingInsights::ofKind(records, ParentingKind::milestone)));
}

Job<> ParentingGrowthScreenState::addMeasurement() { return editMeasurement({}); }

Job<> ParentingGrowthScreenState::changeMeasurement(qint64 id) {
  // A record that is no longer found opens nothing.
  if (const auto event = find(ParentingKind::measurement, id)) co_await editMeasurement(event);
}

// What was saved is shown, also where the choices so far would hide it.
Job<> ParentingGrowthScreenState::editMeasurement(std::optional<ParentingEvent> event) {
  // The metric shown is what a new measurement starts with; for a stored one the editor takes the
  // metric of the record instead.
  const auto result =
      co_await openParentingEditor(ParentingKind::measurement, {.event = event, .metric = metric});
  if (!result) co_return;
  // The user may have switched the metric in the editor, so the page follows the result. With the
  // 30 days chosen, a measurement dated 60 days ago would be saved and yet not be seen, which is
  // why the window opens to all. A deletion leaves the window alone, as there is nothing to show.
  metric = result->metric.value_or(metric);
  if (!result->deleted && !MeasurementSeries::containsTime(window, result->time, Instant::now()))
    window = MeasurementWindow::all;
  emit changed();
  snackBars()->showAtOnce(result->deleted ? tr("测量记录已删除")
                                          : AppText::translate("已保存{0}记录", {label(metric)}));
}

// ---- Moments

QStringList ParentingGrowthScreenState::firsts() const {
  return {tr("第一次微笑"), tr("第一次翻身"), tr("第一次坐稳"), tr("第一次叫妈妈")};
}

// Without a title the name stays blank for the user to fill in. Nothing is done with the result
// here: writeParentingRecord() itself tells how it ended.
void ParentingGrowthScreenState::addMoment(const QString& title) {
  ParentingEditorStart start;
  if (!title.isEmpty()) start.title = title;
  writeParentingRecord(ParentingKind::milestone, start);
}

void ParentingGrowthScreenState::openMemories() { shellTabProvider.set(2); }
