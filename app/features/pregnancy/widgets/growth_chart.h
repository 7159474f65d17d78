#pragma once
#include <QQmlEngine>

#include "core/db/records.h"
#include "features/pregnancy/services/fetal_growth_service.h"

// What the growth chart shows of one measure, by weeks of pregnancy. Without points there is nothing to draw.
struct GrowthChart {
  Q_GADGET
  QML_VALUE_TYPE(growthChart)
  Q_PROPERTY(double xFrom MEMBER xFrom)
  Q_PROPERTY(double xTo MEMBER xTo)
  Q_PROPERTY(double yFrom MEMBER yFrom)
  Q_PROPERTY(double yTo MEMBER yTo)
  Q_PROPERTY(QVariantList leftLabels MEMBER leftLabels)
  Q_PROPERTY(QVariantList bottomLabels MEMBER bottomLabels)
  Q_PROPERTY(QVariantList points MEMBER points)
  Q_PROPERTY(QVariantList p10 MEMBER p10)
  Q_PROPERTY(QVariantList p50 MEMBER p50)
  Q_PROPERTY(QVariantList p90 MEMBER p90)

 public:
  static GrowthChart of(const Records<FetalGrowthRecord>& records, const FetalGrowthMetric& metric);

  double xFrom = 0, xTo = 0, yFrom = 0, yTo = 0;
  QVariantList leftLabels, bottomLabels;  // { at, text }
  QVariantList points;                    // { x, y, tip }
  QVariantList p10, p50, p90;             // { x, y }; only weights have a reference
};
