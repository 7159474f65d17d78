#pragma once
#include <QQmlEngine>

#include "features/parenting/models/measurement_series.h"

// What the trend card says of one metric within its window, and the curve where there is one.
struct MeasurementTrend {
  Q_GADGET
  QML_VALUE_TYPE(measurementTrend)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(int total MEMBER total)
  Q_PROPERTY(QString value MEMBER value)
  Q_PROPERTY(QString latest MEMBER latest)
  Q_PROPERTY(QString previous MEMBER previous)

  Q_PROPERTY(bool drawn MEMBER drawn)
  Q_PROPERTY(QVariantList points MEMBER points)
  Q_PROPERTY(double xTo MEMBER xTo)
  Q_PROPERTY(double yFrom MEMBER yFrom)
  Q_PROPERTY(double yTo MEMBER yTo)
  Q_PROPERTY(QVariantList leftLabels MEMBER leftLabels)
  Q_PROPERTY(QVariantList bottomLabels MEMBER bottomLabels)

 public:
  static MeasurementTrend of(const MeasurementSeries& series);
  bool operator==(const MeasurementTrend&) const = default;

  QString name;      // of the metric
  int total = 0;     // of its records, at any time
  QString value;     // the newest one in the window; empty without any
  QString latest;    // when it was measured
  QString previous;  // the one before it; empty without one

  bool drawn = false;   // there is time between the points
  QVariantList points;  // { x, y, tip }: x in days since the first one
  double xTo = 1, yFrom = 0, yTo = 1;
  QVariantList leftLabels, bottomLabels;  // { at, text }
};

QString measurementText(const BabyMeasurement& measurement);  // 3.45 kg
