/*
 * Converts the lists from QML into lines, bars and stops in fractions of the visible range, and
 * blends two such shapes for the animation. All positions go through chartFraction(), so the rest
 * needs no knowledge of the data's units.
 */
#include "ui/cards/chart_shape.h"

#include <cmath>

qreal chartFraction(qreal value, qreal from, qreal length) {
  // A range that is empty, reversed or not finite puts everything in the middle instead of
  // dividing by it.
  if (!(length > 0 && std::isfinite(length))) return 0.5;
  return std::clamp((value - from) / length, -100., 100.);  // dashes to a point far away would take for ever
}

// The tolerance keeps values on the border that rounding has pushed slightly outside.
static bool isSeen(qreal fraction) { return fraction > -1e-9 && fraction < 1 + 1e-9; }

static std::optional<QPointF> place(const QVariantMap& point, const QRectF& range) {
  const qreal x = point["x"].toReal(), y = point["y"].toReal();
  if (!std::isfinite(x) || !std::isfinite(y)) return {};
  return QPointF(chartFraction(x, range.x(), range.width()), chartFraction(y, range.y(), range.height()));
}

ChartShape ChartShape::of(const QVariantList& lines, const QVariantList& bars, const QRectF& range) {
  ChartShape shape;
  for (const QVariant& entry : lines) {
    const QVariantMap map = entry.toMap();
    ChartLine line{.color = map["color"].value<QColor>(),
                   .width = map.value("width", 3).toReal(),
                   .dots = map["dots"].toBool(),
                   .filled = map["filled"].toBool()};
    for (const QVariant& length : map["dashes"].toList()) line.dashes += length.toReal();
    for (const QVariant& value : map["points"].toList()) {
      const QVariantMap point = value.toMap();
      const auto at = place(point, range);
      if (!at) continue;
      // Points out of range stay in the line, so that it runs on to the border, but get no stop.
      line.points += *at;
      const QString tip = point["tip"].toString();
      if (!tip.isEmpty() && isSeen(at->x()) && isSeen(at->y())) shape.stops.push_back({*at, tip, line.color});
    }
    shape.lines.push_back(line);
  }
  for (const QVariant& value : bars) {
    const QVariantMap bar = value.toMap();
    const auto top = place(bar, range);
    if (!top || !isSeen(top->x())) continue;
    // A bar too high for the range ends at its top, where its stop can still be reached.
    const QPointF seen(top->x(), std::clamp(top->y(), 0., 1.));
    const QColor color = bar["color"].value<QColor>();
    shape.bars.push_back({seen, color});
    if (const QString tip = bar["tip"].toString(); !tip.isEmpty())
      shape.stops.push_back({seen, tip, color, true});
  }
  // Arrow keys follow this order; at the same x the lower stop comes first.
  std::ranges::sort(shape.stops, {},
                    [](const ChartStop& stop) { return std::pair(stop.at.x(), stop.at.y()); });
  return shape;
}

ChartShape ChartShape::since(const ChartShape& before, qreal progress) const {
  const auto between = [&](const QPointF& from, const QPointF& to) { return from + (to - from) * progress; };
  ChartShape shape{*this};
  // Lines are matched by index; one without a predecessor is at its final place from the start.
  for (size_t i = 0; i < std::min(lines.size(), before.lines.size()); ++i) {
    const QPolygonF& old = before.lines[i].points;
    if (old.isEmpty()) continue;
    QPolygonF& points = shape.lines[i].points;
    for (int j = 0; j < points.size(); ++j)  // new points come out of the last one
      points[j] = between(old[std::min(j, int(old.size()) - 1)], points[j]);
  }
  for (size_t i = 0; i < bars.size(); ++i) {
    QPointF& top = shape.bars[i].top;
    // Only the height moves, and new bars grow from the axis: halfway from 0.2 to 0.6 is 0.4, from
    // nothing 0.3.
    top = between({top.x(), i < before.bars.size() ? before.bars[i].top.y() : 0}, top);
  }
  return shape;
}
