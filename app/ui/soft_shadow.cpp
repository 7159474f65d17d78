/*
 * Draws the shadow of a small card into an image and stretches that as a nine-patch to the item's
 * size. A changed property or size just asks for an update; updatePaintNode() then works out the
 * small card and makes a new texture if its size, corners, reach or colour differ from those in
 * `shown`. Shadows that look alike share a cached image, but each makes its own texture from it.
 */
#include "ui/soft_shadow.h"

#include <QCache>
#include <QPainter>
#include <QQuickWindow>
#include <QSGNinePatchNode>
#include <cmath>

SoftShadow::SoftShadow(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &SoftShadow::changed, this, &QQuickItem::update);
}

void SoftShadow::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  update();
}

// One pass over the lines of an image; three of them, along and across, come close to a Gaussian.
static void smear(std::vector<float>& values, int lines, int length, int line, int step, int reach) {
  std::vector<float> sums(size_t(length) + 1);
  for (int l = 0; l < lines; ++l) {
    float* const first = values.data() + l * line;
    // Running totals, taken before the line is overwritten: each average below is then one
    // subtraction, however long the reach.
    for (int i = 0; i < length; ++i) sums[size_t(i) + 1] = sums[size_t(i)] + first[i * step];
    for (int i = 0; i < length; ++i) {
      const int from = std::max(0, i - reach), to = std::min(length, i + reach + 1);
      first[i * step] = (sums[size_t(to)] - sums[size_t(from)]) / float(2 * reach + 1);
    }
  }
}

// A blurred rounded rectangle with a margin of three times the reach.
static QImage shadowImage(QSize card, int radius, int reach, QRgb color) {
  // Each of the three passes carries the shape further by one reach, so the blur just fits into
  // this margin.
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
    // Along the rows neighbours lie one value apart; down the columns, in the next call, they lie
    // a whole width apart.
    smear(values, height, width, width, 1, reach);
    smear(values, width, height, 1, width, reach);
  }

  QImage image(width, height, QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // The blurred grey scales the colour's own alpha: 128 of 255 with an alpha of 100 gives 50.
      const int alpha = int(std::lround(float(qAlpha(color)) * values[size_t(y * width + x)] / 255));
      image.setPixel(x, y, qPremultiply(qRgba(qRed(color), qGreen(color), qBlue(color), alpha)));
    }
  return image;
}

QSGNode* SoftShadow::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  if (width() < 1 || height() < 1 || color.alpha() == 0) {
    delete old;
    shown.clear();
    return nullptr;
  }
  const qreal sigma = blur / 2;
  // Three averages over 2 * reach + 1 values have a variance of reach * (reach + 1); this solves
  // that for sigma squared. A blur of 18 gives a sigma of 9, a reach of 8.51 rounded to 9, and a
  // margin of 27.
  const int reach = int(std::lround((std::sqrt(4 * sigma * sigma + 1) - 1) / 2)), margin = 3 * reach;
  const int round = int(std::min({radius, width() / 2, height() / 2}));
  // Large enough to be stretched in its middle, but never larger than the card.
  const int stretchable = 2 * (margin + round) + 1;
  const QSize card(std::min(stretchable, int(width())), std::min(stretchable, int(height())));

  auto* node = static_cast<QSGNinePatchNode*>(old);
  if (!node) node = window()->createNinePatchNode();
  node->setDevicePixelRatio(1);  // without it OpenGL shows nothing
  const QList<int> look{card.width(), card.height(), round, reach, int(color.rgba())};
  if (!old || look != shown) {
    shown = look;
    static QCache<QList<int>, QImage> images(32);  // most cards look alike
    if (!images.contains(look))
      images.insert(look, new QImage(shadowImage(card, round, reach, color.rgba())));
    node->setTexture(window()->createTextureFromImage(*images[look]));
  }
  // Leaves one pixel in the middle to stretch, or two if the card's size is even. With a margin of
  // 27 and a card 99 wide the image has 153 columns: 76 on either side and 1 between.
  const int besideX = margin + (card.width() - 1) / 2, besideY = margin + (card.height() - 1) / 2;
  node->setPadding(besideX, besideY, besideX, besideY);
  node->setBounds(QRectF(-margin, drop - margin, width() + 2 * margin, height() + 2 * margin));
  node->update();
  return node;
}
