/*
 * Draws a full track circle and, over it, a round-capped arc whose length follows progress.
 */
#include "ui/cards/radial_arc.h"

#include <QPainter>

static constexpr qreal thickness = 7.5;

void RadialArc::paint(QPainter& painter, const QRectF& area) {
  // The pen straddles its path, so half a thickness is kept free on each side: an area of 40 by 40
  // gives a radius of 16.25.
  const qreal radius = (std::min(area.width(), area.height()) - thickness) / 2;
  const QRectF square(area.center() - QPointF(radius, radius), QSizeF(2 * radius, 2 * radius));
  painter.setPen({trackColor, thickness});
  painter.drawEllipse(square);
  painter.setPen({color, thickness, Qt::SolidLine, Qt::RoundCap});
  // Qt counts angles in sixteenths of a degree, counterclockwise from three o'clock: progress 0.25
  // gives -1440, a quarter turn clockwise from the top.
  painter.drawArc(square, 90 * 16, int(std::lround(-360 * 16 * progress)));
}
