#include "ui/crisp_rectangle.h"

#include <QPainter>

CrispRectangle::CrispRectangle(QQuickItem* parent) : CrispItem(parent) {
  connect(&border, &CrispBorder::changed, this, &CrispRectangle::changed);
}

void CrispRectangle::paint(QPainter& painter, const QRectF& area) {
  const qreal round = std::min({radius, area.width() / 2, area.height() / 2});
  QLinearGradient fill(area.topLeft(), area.bottomRight());
  fill.setColorAt(0, color);
  fill.setColorAt(1, endColor);
  painter.setPen(Qt::NoPen);
  painter.setBrush(endColor.isValid() ? QBrush(fill) : QBrush(color));
  painter.drawRoundedRect(area, round, round);
  if (border.width <= 0 || border.color.alpha() == 0) return;

  const qreal line = lineWidth(border.width), inset = line / 2;
  painter.setPen({border.color, line});
  painter.setBrush(Qt::NoBrush);
  painter.drawRoundedRect(area.adjusted(inset, inset, -inset, -inset), round - inset, round - inset);
}
