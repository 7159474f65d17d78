#pragma once
#include <QColor>
#include <QPolygonF>
#include <QVariant>
#include <vector>

struct ChartLine {
  QPolygonF points;
  QColor color;
  qreal width = 3;
  QList<qreal> dashes;  // on, off, … in pixels
  bool dots = false;
  bool filled = false;  // softly, down to the axis
};

struct ChartBar {
  QPointF top;
  QColor color;
};

// What pointer and arrow keys can reach.
struct ChartStop {
  QPointF at;
  QString tip;
  QColor color;
  bool onBar = false;
};

// What a chart shows, in fractions of its plot: (0, 0) is at the bottom left, (1, 1) at the top right.
struct ChartShape {
  std::vector<ChartLine> lines;
  std::vector<ChartBar> bars;
  std::vector<ChartStop> stops;  // from left to right

  // `range` is the part of the data that is seen. Numbers that are not finite are left out.
  static ChartShape of(const QVariantList& lines, const QVariantList& bars, const QRectF& range);

  // On the way from an earlier shape to this one.
  ChartShape since(const ChartShape& before, qreal progress) const;
};

// Where a value lies between two others; in the middle, if these are one.
qreal chartFraction(qreal value, qreal from, qreal length);
