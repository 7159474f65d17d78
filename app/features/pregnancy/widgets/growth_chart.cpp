#include "features/pregnancy/widgets/growth_chart.h"

#include <cmath>

using Service = FetalGrowthService;

struct Exam {
  double week, value;
  auto operator<=>(const Exam&) const = default;
};

static std::vector<Exam> examsOf(const Records<FetalGrowthRecord>& records, const FetalGrowthMetric& metric) {
  std::vector<Exam> exams;
  for (const auto& record : records)
    if (const auto value = (*record).*metric.value; value && std::isfinite(*value))
      exams.push_back({record->gestationalAgeDays / 7.0, *value});
  std::ranges::sort(exams);
  return exams;
}

// Wide enough that a mistyped value leaves about a dozen labels, too.
static double leftStep(double span, bool grams) {
  double step = grams ? (span <= 600    ? 100
                         : span <= 1600 ? 250
                                        : 500)
                      : (span <= 40    ? 5
                         : span <= 100 ? 10
                                       : 25);
  for (int i = 1; span / step > 12; ++i) step *= i % 3 ? 2 : 2.5;  // 500, 1000, 2000, 5000, …
  return step;
}

static QVariantList labels(double first, double last, double step, const QString& unit = {}) {
  QVariantList labels;
  const int count = int(std::floor((last - first) / step)) + 1;
  for (int i = 0; i < count; ++i)
    labels += QVariantMap{{"at", first + i * step}, {"text", Service::number(first + i * step) + unit}};
  return labels;
}

GrowthChart GrowthChart::of(const Records<FetalGrowthRecord>& records, const FetalGrowthMetric& metric) {
  GrowthChart chart;
  const auto exams = examsOf(records, metric);
  if (exams.empty()) return chart;
  const bool grams = metric.unit == "g";

  const double first = exams.front().week, last = exams.back().week;
  if (first == last) {
    chart.xFrom = first - 1;
    chart.xTo = last + 1;
  } else {  // from 10 to 42 weeks, or to an exam beyond
    chart.xFrom = std::min(first, std::max(10.0, first - 0.5));
    chart.xTo = std::max(last, std::min(42.0, last + 0.5));
  }

  double lowest = exams.front().value, highest = lowest;
  const auto include = [&](double value) {
    lowest = std::min(lowest, value);
    highest = std::max(highest, value);
  };
  for (const auto& exam : exams) {
    include(exam.value);
    chart.points +=
        QVariantMap{{"x", exam.week}, {"y", exam.value}, {"tip", Service::number(exam.value) + metric.unit}};
  }
  if (grams)
    for (const auto& row : Service::referenceWindow(std::floor(chart.xFrom), std::ceil(chart.xTo))) {
      include(row.p10);
      include(row.p90);
      chart.p10 += QVariantMap{{"x", row.week}, {"y", row.p10}};
      chart.p50 += QVariantMap{{"x", row.week}, {"y", row.p50}};
      chart.p90 += QVariantMap{{"x", row.week}, {"y", row.p90}};
    }

  // The last one only for a mistyped value so large that adding a few grams is nothing to it.
  const double pad = std::max({0.18 * (highest - lowest), grams ? 80.0 : 6.0, 0.01 * highest});
  chart.yFrom = std::min(lowest, std::max(0.0, lowest - pad));
  chart.yTo = std::min(highest + pad, std::numeric_limits<double>::max());

  const double step = leftStep(chart.yTo - chart.yFrom, grams);
  chart.leftLabels = labels(std::ceil(chart.yFrom / step) * step, chart.yTo, step);
  const double weeks = std::max(1.0, std::ceil((chart.xTo - chart.xFrom) / 4));
  chart.bottomLabels = labels(std::ceil(chart.xFrom), chart.xTo, weeks, "w");
  return chart;
}
