/*
 * Paints a rounded rectangle with a plain or graded fill, and tells CrispItem how small a picture
 * will do for it. A change of the border is passed on as the item's own, which marks the picture
 * as stale.
 */
#include "ui/looks/crisp_rectangle.h"

#include <QPainter>

CrispRectangle::CrispRectangle(QQuickItem* parent) : CrispItem(parent) {
  connect(&border, &CrispBorder::changed, this, &CrispRectangle::changed);
}

// From corner to corner. Soft colours lie few steps apart: mixing the pixels of two steps hides the bands.
static QImage gradient(const QSize& size, const QColor& from, const QColor& to) {
  static constexpr int order[4][4] = {{0, 8, 2, 10}, {12, 4, 14, 6}, {3, 11, 1, 9}, {15, 7, 13, 5}};
  const float width = float(size.width()), height = float(size.height());
  const float diagonal = width * width + height * height;
  QImage image(size, QImage::Format_RGB32);
  for (int y = 0; y < size.height(); ++y)
    for (int x = 0; x < size.width(); ++x) {
      const float way = (float(x) * width + float(y) * height) / diagonal;
      // The table spreads the rounding over 4 x 4 pixels: a value of 10.25 becomes 11 in four of
      // the sixteen and 10 in the others.
      const float mix = (float(order[y % 4][x % 4]) + 0.5f) / 16;
      const auto step = [&](int a, int b) { return int(float(a) + float(b - a) * way + mix); };
      reinterpret_cast<QRgb*>(image.scanLine(y))[x] =
          qRgb(step(from.red(), to.red()), step(from.green(), to.green()), step(from.blue(), to.blue()));
    }
  return image;
}

void CrispRectangle::paint(QPainter& painter, const QRectF& area) {
  QBrush fill(color);
  if (endColor.isValid()) {
    const QTransform pixels = painter.transform();
    fill = gradient(pixels.mapRect(area).size().toSize(), color, endColor);
    // The gradient was made in pixels of the picture, so the brush has to undo the painter's
    // scale.
    fill.setTransform(pixels.inverted());
  }
  const auto beyond = [this](Qt::Edge side) { return joined & side ? radius : 0; };
  // A joined side moves out by the radius: its round corners and its outline fall outside the
  // picture and are cut off.
  const QRectF whole = area.adjusted(-beyond(Qt::LeftEdge), -beyond(Qt::TopEdge), beyond(Qt::RightEdge),
                                     beyond(Qt::BottomEdge));
  paintRounded(painter, whole, radius, fill, border.color, border.width);
}

bool CrispRectangle::clear() const {
  return color.alpha() == 0 && !endColor.isValid() && (border.width <= 0 || border.color.alpha() == 0);
}

qreal CrispRectangle::rim() const {
  if (endColor.isValid()) return 0;
  // With radius 8 and border 1 this gives 9; at ratio 1.5 a picture of at most 29 x 29 pixels is
  // then enough for a card of any size.
  return std::max(border.width, std::min({radius, width() / 2, height() / 2})) + 1;
}
