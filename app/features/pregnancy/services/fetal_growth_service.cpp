/*
 * Estimates a fetal weight from ultrasound sizes and places a weight among the reference values
 * for its gestational age. The two steps are independent: estimateWeight() yields grams, and
 * evaluateEfw() takes any weight, typed or estimated. The latter interpolates the weekly table,
 * derives a z-score from it and turns that into a percentile. The labels then put these results
 * into words. Nothing is stored, so equal input gives equal results.
 */
#include "features/pregnancy/services/fetal_growth_service.h"

#include <cmath>

#include "core/l10n/app_text.h"

// One row for every week from 16 to 42, ascending and without gaps. evaluateEfw() relies on both:
// it searches by halving, and its interpolation takes neighbouring rows to be one week apart.
static constexpr FetalWeightWeek weeks[]{
    {16, 100, 142, 202},    {17, 134, 181, 242},    {18, 180, 239, 318},    {19, 230, 300, 390},
    {20, 275, 330, 400},    {21, 330, 400, 480},    {22, 395, 475, 575},    {23, 470, 565, 685},
    {24, 555, 670, 810},    {25, 650, 785, 950},    {26, 760, 915, 1105},   {27, 875, 1055, 1275},
    {28, 1005, 1210, 1460}, {29, 1145, 1380, 1665}, {30, 1295, 1560, 1880}, {31, 1455, 1750, 2110},
    {32, 1620, 1955, 2355}, {33, 1795, 2165, 2605}, {34, 1975, 2380, 2865}, {35, 2155, 2595, 3125},
    {36, 2335, 2815, 3390}, {37, 2515, 3030, 3650}, {38, 2685, 3235, 3900}, {39, 2825, 3400, 4100},
    {40, 2950, 3550, 4300}, {41, 3050, 3650, 4450}, {42, 3120, 3720, 4550}};

static std::optional<FetalWeightEstimate> validatedEstimate(double log10Grams, const char* source) {
  const double grams = std::pow(10, log10Grams);
  // Written as a negation so that NaN is refused too, as every comparison with it is false. Both
  // limits are still accepted.
  if (!(grams >= 20 && grams <= 6500)) return {};
  return FetalWeightEstimate{grams, source};
}

std::optional<FetalWeightEstimate> FetalGrowthService::estimateWeight(std::optional<double> acMm,
                                                                      std::optional<double> bpdMm,
                                                                      std::optional<double> flMm,
                                                                      std::optional<double> hcMm) {
  // The formulas take centimetres. A missing, zero or negative size becomes 0, which means absent
  // below.
  const auto centimetres = [](std::optional<double> mm) { return mm.value_or(0) > 0 ? *mm / 10 : 0; };
  const double ac = centimetres(acMm), bpd = centimetres(bpdMm), fl = centimetres(flMm),
               hc = centimetres(hcMm);
  if (ac == 0 || fl == 0 || hc == 0) return {};
  // Only BPD may be absent. For AC 300, HC 300 and FL 60 mm the exponent is about 3.322, which
  // gives about 2100 g.
  if (bpd == 0)
    return validatedEstimate(1.326 - 0.00326 * ac * fl + 0.0107 * hc + 0.0438 * ac + 0.158 * fl, "hadlock3");
  return validatedEstimate(
      1.3596 - 0.00386 * ac * fl + 0.0064 * hc + 0.00061 * bpd * ac + 0.0424 * ac + 0.174 * fl, "hadlock4");
}

// Abramowitz and Stegun 7.1.26. Not std::erf: the same weight shall have the same percentile everywhere.
static double erf7126(double x) {
  // The approximation holds for x from 0 up. It is computed for the absolute value, and copysign()
  // restores the sign, since erf(-x) is -erf(x).
  const double t = 1 / (1 + 0.3275911 * std::abs(x));
  const double sum =
      ((((1.061405429 * t - 1.453152027) * t + 1.421413741) * t - 0.284496736) * t + 0.254829592) * t;
  return std::copysign(1 - sum * std::exp(-x * x), x);
}
// The normal distribution expressed through erf, with the square root of 2 as divisor. A z of 0
// gives about one half.
static double normalCdf(double z) { return (erf7126(z / 1.4142135623730951) + 1) / 2; }

std::optional<FetalGrowthReference> FetalGrowthService::evaluateEfw(std::optional<double> efwGrams,
                                                                    int gestationalAgeDays) {
  const double age = gestationalAgeDays / 7.0;
  // Ages from 112 to 294 days pass, both included. The check must precede the search: it ensures
  // that a row is found and that a row before it exists when one is needed.
  if (!efwGrams || age < weeks[0].week || age > std::end(weeks)[-1].week) return {};
  // The first row not below the age. For 178 days, 25 weeks and 3 days, that is week 26, with week
  // 25 below it; P50 becomes 785 + 130 * 3/7, about 841 g. For a full week both pointers meet and
  // the row is used unchanged.
  const auto* upper = std::ranges::lower_bound(weeks, age, {}, &FetalWeightWeek::week);
  const auto* lower = upper->week == age ? upper : upper - 1;
  const auto at = [&](double FetalWeightWeek::* column) {
    return lower->*column + (upper->*column - lower->*column) * (age - lower->week);
  };
  FetalGrowthReference reference{
      .p10 = at(&FetalWeightWeek::p10), .p50 = at(&FetalWeightWeek::p50), .p90 = at(&FetalWeightWeek::p90)};
  // In a normal distribution P10 and P90 lie about 2.563 standard deviations apart. At 40 weeks
  // that makes about 527 g, so 4000 g has a z-score of about 0.85 and lies near percentile 80. The
  // minimum of 1 keeps the division from a zero or tiny divisor.
  const double deviation = std::max((reference.p90 - reference.p10) / 2.563, 1.0);
  reference.zScore = (*efwGrams - reference.p50) / deviation;
  // Kept off 0 and 100, which no finite weight reaches in a normal distribution.
  reference.percentile = std::clamp(100 * normalCdf(reference.zScore), 0.1, 99.9);
  return reference;
}

std::vector<FetalWeightWeek> FetalGrowthService::referenceWindow(double firstWeek, double lastWeek) {
  std::vector<FetalWeightWeek> window;
  // Both ends belong to the window. It is empty if no row falls between them.
  std::ranges::copy_if(weeks, std::back_inserter(window),
                       [=](const auto& row) { return row.week >= firstWeek && row.week <= lastWeek; });
  return window;
}

QString FetalGrowthService::number(double value, int decimals) {
  // Written out in full, a huge value would be a very long row of digits; from 1e12 on three
  // significant digits are shown.
  return std::abs(value) < 1e12 ? QString::number(value, 'f', decimals) : QString::number(value, 'g', 3);
}

QString FetalWeightEstimate::sourceLabel() const {
  if (source == "hadlock4") return AppText::translate("Hadlock 4参数估算");
  if (source == "hadlock3") return AppText::translate("Hadlock 3参数估算");
  return AppText::translate("手动填写");
}

QString FetalGrowthReference::zScoreLabel() const {
  // Negative numbers bring their own sign, and exactly 0 gets none.
  return (zScore > 0 ? "+" : "") + QString::number(zScore, 'f', 2);
}
QString FetalGrowthReference::percentileLabel() const {
  // The ends are caught before rounding, so 99.4 reads ">99%" and not "99%".
  if (percentile < 1) return "<1%";
  if (percentile > 99) return ">99%";
  return QString::number(qRound(percentile)) + "%";
}
QString FetalGrowthReference::bandLabel() const {
  // The percentile is compared unrounded: 9.7 counts as below the band although its label reads
  // "10%". Exactly 10 and 90 lie within.
  if (percentile < 10) return AppText::translate("低于参考带，请结合产检报告咨询医生");
  if (percentile > 90) return AppText::translate("高于参考带，请结合产检报告咨询医生");
  return AppText::translate("位于参考带内，继续观察宝宝趋势");
}

// The growth page keeps pointers into this array and starts with its last entry, so the weight has
// to stay at the end. Being static, the entries keep their addresses.
const std::array<FetalGrowthMetric, 5>& FetalGrowthMetric::all() {
  // A femur has no least length: in some babies it grows hardly at all.
  static const std::array<FetalGrowthMetric, 5> metrics{
      {{"bpd", "BPD", "mm", &FetalGrowthRecord::bpdMm, 12, 200},
       {"hc", "HC", "mm", &FetalGrowthRecord::hcMm, 42, 500},
       {"ac", "AC", "mm", &FetalGrowthRecord::acMm, 45, 500},
       {"fl", "FL", "mm", &FetalGrowthRecord::flMm, 0, 150},
       {"efw", "EFW", "g", &FetalGrowthRecord::efwGrams, 20, 10000}}};
  return metrics;
}
