/*
 * Turns an ultrasound exam into a database row and back, and words its gestational age. Both
 * directions name the same columns, so a new field has to be added to each.
 */
#include "features/pregnancy/models/fetal_growth_record.h"

#include "core/l10n/app_text.h"

FetalGrowthRecord FetalGrowthRecord::fromMap(const Columns& row) {
  // Measures that were not taken stay empty instead of becoming zero. A null efw_source reads as
  // "none", so such a row does not count as estimated.
  return {
      .id = row.get<qint64>("id"),
      .examDate = row.get<Instant>("exam_date"),
      .gestationalAgeDays = row.get<int>("gestational_age_days"),
      .bpdMm = row.get<std::optional<double>>("bpd_mm"),
      .hcMm = row.get<std::optional<double>>("hc_mm"),
      .acMm = row.get<std::optional<double>>("ac_mm"),
      .flMm = row.get<std::optional<double>>("fl_mm"),
      .efwGrams = row.get<std::optional<double>>("efw_grams"),
      .efwSource = row.get<std::optional<QString>>("efw_source").value_or("none"),
      .note = row.get<std::optional<QString>>("note"),
      .createdAt = row.get<Instant>("created_at"),
  };
}

ColumnMap FetalGrowthRecord::toMap() const {
  // The id is handed over apart from the columns, and is empty for an exam not yet stored.
  return ColumnMap(id, {{"exam_date", examDate},
                        {"gestational_age_days", gestationalAgeDays},
                        {"bpd_mm", bpdMm},
                        {"hc_mm", hcMm},
                        {"ac_mm", acMm},
                        {"fl_mm", flMm},
                        {"efw_grams", efwGrams},
                        {"efw_source", efwSource},
                        {"note", note},
                        {"created_at", createdAt}});
}

QString FetalGrowthRecord::gestationalAgeLabel() const {
  // The age is kept in days: 157 gives 22 weeks and 3 days.
  return AppText::translate("{0}周+{1}天", {gestationalAgeDays / 7, gestationalAgeDays % 7});
}
