#pragma once
#include <array>

#include "features/pregnancy/models/fetal_growth_record.h"

struct FetalWeightEstimate {
  double grams = 0;
  QString source;  // as in FetalGrowthRecord::efwSource

  QString sourceLabel() const;
};

// Where a weight lies among babies of the same age.
struct FetalGrowthReference {
  double p10 = 0, p50 = 0, p90 = 0;  // grams
  double zScore = 0;
  double percentile = 0;  // 0.1 to 99.9

  QString zScoreLabel() const;
  QString percentileLabel() const;
  QString bandLabel() const;
};

// One completed week of the reference table, in grams.
struct FetalWeightWeek {
  double week, p10, p50, p90;
};

class FetalGrowthService {
 public:
  // By Hadlock's formulas (1985), from millimetres. None without AC, FL and HC, or when no baby weighs that.
  static std::optional<FetalWeightEstimate> estimateWeight(std::optional<double> acMm,
                                                           std::optional<double> bpdMm,
                                                           std::optional<double> flMm,
                                                           std::optional<double> hcMm);
  // None outside 16+0 to 42+0 weeks.
  static std::optional<FetalGrowthReference> evaluateEfw(std::optional<double> efwGrams,
                                                         int gestationalAgeDays);
  static std::vector<FetalWeightWeek> referenceWindow(double firstWeek, double lastWeek);

  // As the user reads it: 1740, 80.0. A mistyped one stays short, too.
  static QString number(double value, int decimals = 0);
};

// What the growth chart can show.
struct FetalGrowthMetric {
  QString key;
  QString label;  // the same in every language
  QString unit;
  std::optional<double> FetalGrowthRecord::* value;
  double least;  // from 16 weeks on: what lies below was measured in centimetres or kilograms
  double most;

  static const std::array<FetalGrowthMetric, 5>& all();
};
