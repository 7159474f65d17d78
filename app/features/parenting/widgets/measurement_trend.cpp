/*
 * Prepares the texts and the chart of one measurement series. `of` fills in the latest and the
 * previous value, and `draw` adds points, ranges and axis labels when the series covers some time.
 * Horizontal positions are days since the first point.
 */
#include "features/parenting/widgets/measurement_trend.h"

#include <cmath>

QString measurementText(const BabyMeasurement& measurement) {
  return measurementNumber(measurement.value) + " " + rangeOf(measurement.metric).unit;
}

// Round values, at most two decimals long, with some five steps between them.
static QVariantList valueLabels(double from, double to) {
  // From 3 to 4.5 `least` is 0.25. The step begins at 0.1, grows to 0.2 and then 0.5, which is
  // enough, and the labels are 3, 3.5, 4 and 4.5.
  const double least = (to - from) / 6;
  double step = std::max(0.01, std::pow(10, std::floor(std::log10(least))));
  for (const double factor : {2., 2.5, 2.})  // 1, 2, 5, 10
    if (step < least) step *= factor;
  QVariantList labels;
  // Multiplying anew each time keeps rounding errors from adding up.
  for (double i = std::ceil(from / step); i * step <= to; ++i)
    labels += QVariantMap{{"at", i * step}, {"text", measurementNumber(std::round(i * step * 100) / 100)}};
  return labels;
}

// The shortest form that still tells both ends apart: the time within a day, the date within a
// year, otherwise with the year.
static QString axisForm(Instant first, Instant last) {
  if (first.date() == last.date()) return "HH:mm";
  return first.date().year() == last.date().year() ? "MM/dd" : AppText::translate("yy/MM/dd");
}

// Expects at least one point, with the oldest first.
static void draw(MeasurementTrend& trend, const Records<BabyMeasurement>& points) {
  const Instant first = points.first()->recordTime, last = points.last()->recordTime;
  const auto daysTo = [&](Instant time) { return double((time - first).count()) / 86'400'000'000; };
  double low = points.first()->value, high = low;
  for (const auto& point : points) {
    low = std::min(low, point->value);
    high = std::max(high, point->value);
    trend.points +=
        QVariantMap{{"x", daysTo(point->recordTime)},
                    {"y", point->value},
                    {"tip", point->recordTime.toString("MM/dd HH:mm:ss") + "\n" + measurementText(*point)}};
  }
  // Room above and below. Values from 3 to 4 get 0.8 and reach from 2.2 to 4.8. Equal values of 50
  // get 1, as the range would otherwise have no height.
  const double pad = std::max(0.2 * (high - low), 0.02 * high);
  trend.drawn = true;
  trend.xTo = daysTo(last);
  // The padding must not take the axis below zero.
  trend.yFrom = std::max(0., low - pad);
  trend.yTo = high + pad;
  trend.leftLabels = valueLabels(trend.yFrom, trend.yTo);
  const QString form = axisForm(first, last);
  trend.bottomLabels = {QVariantMap{{"at", 0}, {"text", first.toString(form)}},
                        QVariantMap{{"at", trend.xTo}, {"text", last.toString(form)}}};
}

MeasurementTrend MeasurementTrend::of(const MeasurementSeries& series) {
  MeasurementTrend trend{.name = label(series.metric), .total = series.total};
  const auto latest = series.latest();
  // An empty series keeps just its name and total.
  if (!latest) return trend;
  trend.value = measurementText(*latest);
  trend.latest = AppText::translate("最近一次 · {0}", {latest->recordTime.toString("yyyy/MM/dd HH:mm")});
  // The last point is the latest, so the one before it is the previous record.
  if (series.points.size() > 1) {
    const auto& before = *series.points.at(series.points.size() - 2);
    trend.previous = AppText::translate("上次记录 {0} {1} · {2}",
                                        {measurementNumber(before.value), rangeOf(before.metric).unit,
                                         before.recordTime.toString("MM/dd HH:mm")});
  }
  // Without a time span the texts remain, but there is no chart.
  if (series.hasTimeSpan()) draw(trend, series.points);
  return trend;
}
