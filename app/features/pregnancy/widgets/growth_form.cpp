#include "features/pregnancy/widgets/growth_form.h"

#include <QLocale>
#include <QRegularExpression>
#include <cmath>

#include "core/l10n/app_text.h"
#include "core/runtime/failure.h"
#include "core/time/today.h"
#include "features/pregnancy/services/fetal_growth_service.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/fields/typed_number.h"

using Measure = std::optional<double>;

// 0 for an empty text, NaN for one that is no number. A comma may part the thousands, as in 1，750; 80,5 is
// refused, or it would be stored as 805.
static double numberIn(QString text) {
  static const QRegularExpression partsThousands("[,，](?=[0-9]{3}(?![0-9]))");
  if (text.trimmed().isEmpty()) return 0;
  return typedNumber(text.remove(partsThousands)).value_or(std::numeric_limits<double>::quiet_NaN());
}

static Measure measure(const QString& text) {
  const double value = numberIn(text);
  return value > 0 ? Measure(value) : std::nullopt;
}

bool GrowthForm::isMeasure(const QString& text) { return !std::isnan(numberIn(text)); }

GrowthForm::GrowthForm() : examDate(read(todayProvider)) {
  QJSEngine::setObjectOwnership(this, QJSEngine::CppOwnership);
  connect(&AppText::instance(), &AppText::languageChanged, this, &GrowthForm::changed);
  // The program may stay open for weeks. What has been begun keeps its date.
  listen(this, todayProvider, [this](QDate before, QDate now) {
    if (now == before || dateChosen || begun()) return;
    givenAge = age();  // that of the last exam was typed for its day only
    setExamDate(now);
  });
}

QString GrowthForm::examDateText() const { return QLocale().toString(examDate, tr("yyyy年MM月dd日")); }

QString GrowthForm::estimate() const {
  if (!efw.trimmed().isEmpty() || !isMeasure(bpd)) return {};
  const auto estimate =
      FetalGrowthService::estimateWeight(measure(ac), measure(bpd), measure(fl), measure(hc));
  if (!estimate) return {};
  return AppText::translate("将保存为 {0}g · {1}",
                            {FetalGrowthService::number(estimate->grams), estimate->sourceLabel()});
}

bool GrowthForm::begun() const {
  return age() != untouchedAge || !(bpd + hc + ac + fl + efw + note).isEmpty();
}

Job<> GrowthForm::pickExamDate() {
  const auto picked = co_await showTandriDatePicker(
      {{2020, 1, 1}, examDate, read(todayProvider).addDays(1), [] { return tr("选择检查日期"); }});
  if (!picked) co_return;
  dateChosen = true;
  setExamDate(*picked);
}

void GrowthForm::setExamDate(QDate date) {
  examDate = date;
  fillAge();
  emit changed();
}

// An age that the user has typed stays.
void GrowthForm::setDueDate(std::optional<QDate> date) {
  if (date == std::exchange(dueDate, date) || age() != givenAge) return;
  fillAge();
  emit changed();
}

void GrowthForm::fillAge() {
  const qint64 known = dueDate ? 280 - examDate.daysTo(*dueDate) : 0;
  if (known >= 70 && known <= 294) {
    weeks = QString::number(known / 7);
    days = QString::number(known % 7);
  } else if (age() == givenAge) {  // that of another day or due date
    weeks.clear();
    days = "0";
  } else {
    return;
  }
  givenAge = untouchedAge = age();
}

void GrowthForm::refuse(const char* field, const QString& reason) {
  emit refused(field);
  throw UserFailure(reason);
}

FetalGrowthRecord GrowthForm::record() {
  bool weeksRead = false, daysRead = true;
  const int fullWeeks = weeks.trimmed().toInt(&weeksRead);
  const int moreDays = days.trimmed().isEmpty() ? 0 : days.trimmed().toInt(&daysRead);
  const bool weeksFit = weeksRead && fullWeeks >= 10 && fullWeeks <= 42;
  if (!weeksFit || !daysRead || moreDays < 0 || moreDays > 6)
    refuse(weeksFit ? "days" : "weeks", tr("请填写 10-42 周之间的孕周，天数为 0-6 天"));
  for (const auto& metric : FetalGrowthMetric::all()) {
    const QByteArray field = metric.key.toLatin1();
    const double value = numberIn(property(field).toString());
    if (std::isnan(value)) refuse(field, tr("请输入大于 0 的数值"));
    if (value > metric.most || (value > 0 && value < metric.least && fullWeeks >= 16))
      refuse(field, AppText::translate("请核对数值与单位 {0}", {metric.unit}));
  }

  FetalGrowthRecord record{.examDate = Instant(examDate),
                           .gestationalAgeDays = fullWeeks * 7 + moreDays,
                           .bpdMm = measure(bpd),
                           .hcMm = measure(hc),
                           .acMm = measure(ac),
                           .flMm = measure(fl),
                           .efwGrams = measure(efw),
                           .efwSource = "manual",
                           .createdAt = Instant::now()};
  if (!record.efwGrams) {
    const auto estimate =
        FetalGrowthService::estimateWeight(record.acMm, record.bpdMm, record.flMm, record.hcMm);
    record.efwSource = estimate ? estimate->source : "none";
    if (estimate) record.efwGrams = estimate->grams;
  }
  if (!record.bpdMm && !record.hcMm && !record.acMm && !record.flMm && !record.efwGrams)
    refuse("bpd", tr("至少填写一项检查数据，或填写 HC/AC/FL 后自动估重"));
  if (const QString text = note.trimmed(); !text.isEmpty()) record.note = text;
  return record;
}

void GrowthForm::clear() {
  for (QString* text : {&bpd, &hc, &ac, &fl, &efw, &note}) text->clear();
  untouchedAge = age();
  dateChosen = false;
  emit changed();
}
