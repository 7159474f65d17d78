#pragma once
#include "core/db/records.h"
#include "features/parenting/models/parenting_record.h"

enum class MeasurementWindow { days30, days90, all };  // the last days, today included

// What was measured of one metric within a window of time, oldest first.
struct MeasurementSeries {
  MeasurementSeries(const Records<BabyMeasurement>& all, BabyMetric metric, Instant now,
                    MeasurementWindow window);

  BabyMetric metric;
  MeasurementWindow window;
  Records<BabyMeasurement> points;
  int total = 0;  // of this metric, at any time

  std::shared_ptr<const BabyMeasurement> latest() const { return points.isEmpty() ? nullptr : points.last(); }
  bool hasTimeSpan() const;
  static bool containsTime(MeasurementWindow window, Instant time, Instant now);
};

QString measurementNumber(double value);  // 3.5, 4
