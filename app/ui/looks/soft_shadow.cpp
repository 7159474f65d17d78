/*
 * Paints the shadow as a blurred white shape on black, whose brightness becomes the alpha of the
 * colour. The reach of one blur pass, in pixels, sets the margin around the card, the rim and the
 * size of the image, so painted, rim and paint must keep to the same multiples of it. Finished
 * images are kept in a cache that all shadows share.
 */
#include "ui/looks/soft_shadow.h"

#include <QCache>
#include <QPainter>
#include <cmath>

// One pass over the lines of an image; three of them, along and across, come close to a Gaussian.
static void smear(std::vector<float>& values, int lines, int length, int line, int step, int reach) {
  // Each entry is the sum of all values before it, so a window costs one subtraction whatever its
  // reach. The sums are complete before the line is overwritten, which lets the blur work in
  // place.
  std::vector<float> sums(size_t(length) + 1);
  for (int l = 0; l < lines; ++l) {
    float* const first = values.data() + l * line;
    for (int i = 0; i < length; ++i) sums[size_t(i) + 1] = sums[size_t(i)] + first[i * step];
    for (int i = 0; i < length; ++i) {
      const int from = std::max(0, i - reach), to = std::min(length, i + reach + 1);
      // The divisor stays the full window at the ends too: what lies outside the image counts as
      // black.
      first[i * step] = (sums[size_t(to)] - sums[size_t(from)]) / float(2 * reach + 1);
    }
  }
}

// A blurred rounded rectangle with a margin of three times the reach.
static QImage shadowImage(QSize card, int radius, int reach, QRgb color) {
  // Each of the three passes carries light one reach further, so it just fits. With reach 6, a
  // card of 100 x 60 needs 136 x 96.
  const int margin = 3 * reach, width = card.width() + 2 * margin, height = card.height() + 2 * margin;
  QImage shape(width, height, QImage::Format_Grayscale8);
  shape.fill(Qt::black);
  QPainter painter(&shape);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(Qt::white);
  painter.drawRoundedRect(QRect({margin, margin}, card), radius, radius);
  painter.end();

  std::vector<float> values;
  values.reserve(size_t(width) * size_t(height));
  for (int y = 0; y < height; ++y)
    values.insert(values.end(), shape.constScanLine(y), shape.constScanLine(y) + width);
  for (int pass = 0; pass < 3; ++pass) {
    // First along the rows, whose pixels are 1 apart, then down the columns, whose pixels are a
    // full width apart.
    smear(values, height, width, width, 1, reach);
    smear(values, width, height, 1, width, reach);
  }

  QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const int alpha = int(std::lround(float(qAlpha(color)) * values[size_t(y * width + x)] / 255));
      image.setPixel(x, y, qPremultiply(qRgba(qRed(color), qGreen(color), qBlue(color), alpha)));
    }
  return image;
}

int SoftShadow::reach() const {
  const qreal sigma = blur / 2 * pixelRatio();
  // Three passes of 2 * reach + 1 pixels have the spread of a Gaussian with this sigma. Blur 18 at
  // ratio 1 gives sigma 9 and 8.51, so reach 9.
  return int(std::lround((std::sqrt(4 * sigma * sigma + 1) - 1) / 2));
}

QRectF SoftShadow::painted() const {
  const qreal margin = 3 * reach() / pixelRatio();
  return boundingRect().adjusted(-margin, drop - margin, margin, drop + margin);
}

// The blur reaches three times as far inwards from the card's edge as outwards, and the corners
// add their radius.
qreal SoftShadow::rim() const { return 6 * reach() / pixelRatio() + radius; }

void SoftShadow::paint(QPainter& painter, const QRectF& area) {
  const QSize pixels = (area.size() * pixelRatio()).toSize(), card = pixels - QSize(6, 6) * reach();
  const int round = int(std::min({radius * pixelRatio(), card.width() / 2., card.height() / 2.}));
  // The key must hold everything that shadowImage depends on, or one card would get the shadow of
  // another.
  const QList<int> look{card.width(), card.height(), round, reach(), int(color.rgba())};
  static QCache<QList<int>, QImage> images(32);  // most cards look alike
  if (!images.contains(look))
    images.insert(look, new QImage(shadowImage(card, round, reach(), color.rgba())));
  // The image is already in pixels of the screen; the painter's scale would enlarge it again.
  painter.resetTransform();
  painter.drawImage(0, 0, *images[look]);
}
