#pragma once
#include "core/db/column_map.h"

// One ultrasound exam.
struct FetalGrowthRecord {
  std::optional<qint64> id;  // none before it is stored
  Instant examDate;
  int gestationalAgeDays = 0;
  std::optional<double> bpdMm, hcMm, acMm, flMm;
  std::optional<double> efwGrams;
  QString efwSource = "none";  // "manual", "hadlock4" or "hadlock3" (from so many measures), "none"
  std::optional<QString> note;
  Instant createdAt;

  static FetalGrowthRecord fromMap(const Columns& row);
  ColumnMap toMap() const;

  bool isEfwEstimated() const { return efwSource == "hadlock4" || efwSource == "hadlock3"; }
  QString gestationalAgeLabel() const;
};
