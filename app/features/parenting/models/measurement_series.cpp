/*
 * Picks one metric out of all measurements, keeps those within the window and sorts them by time.
 */
#include "features/parenting/models/measurement_series.h"

#include "core/json/json.h"

MeasurementSeries::MeasurementSeries(const Records<BabyMeasurement>& all, BabyMetric metric, Instant now,
                                     MeasurementWindow window)
    : metric(metric), window(window) {
  for (const auto& measurement : all) {
    if (measurement->metric != metric) continue;
    // Counted before the window is tested, so a total above 0 with no points means only older
    // measurements exist.
    ++total;
    if (containsTime(window, measurement->recordTime, now)) points += measurement;
  }
  // The id settles the order of equal times.
  std::ranges::sort(points, {},
                    [](const auto& point) { return std::pair(point->recordTime, point->id.value_or(0)); });
}

bool MeasurementSeries::hasTimeSpan() const {
  return !points.isEmpty() && points.last()->recordTime > points.first()->recordTime;
}

bool MeasurementSeries::containsTime(MeasurementWindow window, Instant time, Instant now) {
  if (window == MeasurementWindow::all) return true;
  // Today counts: on 30 March, days30 starts at 1 March.
  return time >= Instant(now.date().addDays(window == MeasurementWindow::days30 ? -29 : -89));
}

QString measurementNumber(double value) {
  const QString text = numberText(value);
  return text.endsWith(".0") ? text.chopped(2) : text;
}
