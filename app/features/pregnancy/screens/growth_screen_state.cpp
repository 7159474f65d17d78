/*
 * Derives the growth page from one list of exams, the newest first. Each getter reads the list
 * through records() again and nothing derived is stored, so a changed exam shows as soon as the
 * page asks once more. The changed signal also runs update(), which hands the form its due date
 * and rebuilds the history. save() and remove() only alter the provider's records.
 */
#include "features/pregnancy/screens/growth_screen_state.h"

#include "core/runtime/failure.h"
#include "features/pregnancy/providers/growth_records_provider.h"
#include "features/profile/providers/due_date_provider.h"
#include "ui/lists/remove_record.h"

using Service = FetalGrowthService;

GrowthScreenState::GrowthScreenState() : LoadingScreenState(growthRecordsProvider) {
  connect(this, &ScreenState::changed, this, &GrowthScreenState::update);
  // The signal reports later changes only; this first call fills the form's due date and the
  // history.
  update();
}

bool GrowthScreenState::failed() { return watch(growthRecordsProvider).failed(); }
void GrowthScreenState::refresh() { holderOf(growthRecordsProvider).refresh(); }

Records<FetalGrowthRecord> GrowthScreenState::records() { return watch(growthRecordsProvider).valueOr({}); }

// ---- The newest exam

std::shared_ptr<const FetalGrowthRecord> GrowthScreenState::newest() { return records().value(0); }

// Empty when there is no exam, the exam has no weight, or its age lies outside the reference
// table. percentile() then shows a dash and band() nothing.
std::optional<FetalGrowthReference> GrowthScreenState::reference() {
  const auto exam = newest();
  return exam ? Service::evaluateEfw(exam->efwGrams, exam->gestationalAgeDays) : std::nullopt;
}

static QString shortDate(const FetalGrowthRecord& exam) { return exam.examDate.toString("MM/dd"); }
static QString weightOf(const FetalGrowthRecord& exam) {
  return exam.efwGrams ? Service::number(*exam.efwGrams) + "g" : "-";
}

QString GrowthScreenState::eyebrow() {
  const auto exam = newest();
  return exam ? AppText::translate("最近产检 {0}", {shortDate(*exam)}) : tr("产检数据");
}
// Three cases: no exam at all, an exam with a reference, and an exam that cannot be placed in the
// reference range.
QString GrowthScreenState::subtitle() {
  if (!newest()) return tr("保存产检数据后，这里会显示 EFW 百分位和 Z-score");
  const auto place = reference();
  return place ? place->bandLabel() : tr("填写 EFW，或填写 HC/AC/FL 后即可生成估重参考。");
}
QString GrowthScreenState::age() {
  const auto exam = newest();
  return exam ? exam->gestationalAgeLabel() : QString();
}
QString GrowthScreenState::weight() {
  const auto exam = newest();
  return exam ? weightOf(*exam) : QString();
}
bool GrowthScreenState::weightEstimated() {
  const auto exam = newest();
  return exam && exam->isEfwEstimated();
}
QString GrowthScreenState::percentile() {
  const auto place = reference();
  return place ? place->percentileLabel() : "-";
}
QString GrowthScreenState::band() {
  const auto place = reference();
  if (!place) return {};
  return AppText::translate("Z-score {0} · 参考带 P10 {1}g / P50 {2}g / P90 {3}g",
                            {place->zScoreLabel(), Service::number(place->p10), Service::number(place->p50),
                             Service::number(place->p90)});
}

// ---- The curve

QVariantList GrowthScreenState::metrics() const {
  QVariantList options;
  for (const auto& choice : FetalGrowthMetric::all())
    options += QVariantMap{{"value", choice.key}, {"label", choice.label}};
  return options;
}
void GrowthScreenState::setMetric(const QString& key) {
  // The key has to be one that metrics() handed out, since metricKey(), metricLabel() and chart()
  // dereference the pointer found here. The array is static, so the pointer stays valid.
  metric = std::ranges::find(FetalGrowthMetric::all(), key, &FetalGrowthMetric::key);
  emit changed();
}
GrowthChart GrowthScreenState::chart() { return GrowthChart::of(records(), *metric); }

// ---- All exams

static QVariantMap historyRow(const FetalGrowthRecord& exam) {
  // Each row is judged by the age at its own exam, not by today's. Without a reference the
  // percentile stays an empty text.
  const auto place = Service::evaluateEfw(exam.efwGrams, exam.gestationalAgeDays);
  const auto millimetres = [](std::optional<double> value) {
    return value ? Service::number(*value, 1) + "mm" : QString("-");
  };
  QString weight = "EFW " + weightOf(exam);
  if (exam.isEfwEstimated()) weight += AppText::translate(" · 自动估算");
  if (exam.note && !exam.note->isEmpty()) weight += " · " + *exam.note;
  return {{"id", *exam.id},
          {"title", shortDate(exam) + " · " + exam.gestationalAgeLabel()},
          {"percentile", place ? "P" + Service::number(place->percentile) : QString()},
          {"measures", QString("BPD\u00a0%1 · HC\u00a0%2 · AC\u00a0%3 · FL\u00a0%4")
                           .arg(millimetres(exam.bpdMm), millimetres(exam.hcMm), millimetres(exam.acMm),
                                millimetres(exam.flMm))},
          {"weight", weight}};
}

// Whatever has changed: exams, due date, language.
void GrowthScreenState::update() {
  nextExam.setDueDate(watch(dueDateProvider));
  std::vector<ListRows::Row> rows;
  // The closure copies the shared pointer, which keeps the exam alive after the list from
  // records() is gone. The id must be set, as it identifies the row.
  for (const auto& exam : records()) rows.push_back({*exam->id, [exam] { return historyRow(*exam); }});
  history.show(std::move(rows));
}

void GrowthScreenState::save() {
  try {
    // The form is cleared only after add() returned. If anything throws before that, the typed
    // values stay for another try.
    holderOf(growthRecordsProvider).add(nextExam.record());
    nextExam.clear();
    snackBars()->showAtOnce(tr("已保存这次生长记录"));
    emit saved();
  } catch (const std::exception& failure) {
    const QString unwritten = AppText::translate("保存失败：{0}", {tr("记录未能写入，请重试")});
    snackBars()->showAtOnce(messageOf(failure, unwritten));
  }
}

Job<> GrowthScreenState::remove(qint64 id) {
  // The id is held by value, so it outlives the wait for the user's answer.
  if (co_await confirmRemoval()) removeRecord(growthRecordsProvider, id, snackBars());
}
