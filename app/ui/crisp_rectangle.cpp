/*
 * Fills a rounded rectangle with one colour or, when endColor is valid, with a gradient from the
 * top left to the bottom right.
 */
#include "ui/crisp_rectangle.h"

#include <QPainter>

CrispRectangle::CrispRectangle(QQuickItem* parent) : CrispItem(parent) {
  connect(&border, &CrispBorder::changed, this, &CrispRectangle::changed);
}

void CrispRectangle::paint(QPainter& painter, const QRectF& area) {
  QLinearGradient gradient(area.topLeft(), area.bottomRight());
  gradient.setColorAt(0, color);
  gradient.setColorAt(1, endColor);
  paintRounded(painter, area, radius, endColor.isValid() ? QBrush(gradient) : color, border.color,
               border.width);
}

// A valid endColor counts as something to paint, whatever its alpha.
bool CrispRectangle::clear() const {
  return color.alpha() == 0 && !endColor.isValid() && (border.width <= 0 || border.color.alpha() == 0);
}

// Takes the wider of the border and the corner, which is capped at half the shorter side, plus
// one: radius 8 and border 1 at 100 by 40 give 9.
qreal CrispRectangle::rim() const {
  if (endColor.isValid()) return 0;
  return std::max(border.width, std::min({radius, width() / 2, height() / 2})) + 1;
}
