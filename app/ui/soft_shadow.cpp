#include "ui/soft_shadow.h"

#include <QPainter>
#include <QQuickWindow>
#include <QSGNinePatchNode>
#include <cmath>

SoftShadow::SoftShadow(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &SoftShadow::changed, this, [this] {
    stale = true;
    update();
  });
}

void SoftShadow::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  update();
}

// One pass over the lines of an image, forwards and backwards: three of them come close to a Gaussian.
static void smear(std::vector<float>& values, int side, int reach, int step, int line) {
  std::vector<float> sums(size_t(side) + 1);
  for (int l = 0; l < side; ++l) {
    float* const first = values.data() + l * line;
    for (int i = 0; i < side; ++i) sums[size_t(i) + 1] = sums[size_t(i)] + first[i * step];
    for (int i = 0; i < side; ++i) {
      const int from = std::max(0, i - reach), to = std::min(side, i + reach + 1);
      first[i * step] = (sums[size_t(to)] - sums[size_t(from)]) / float(2 * reach + 1);
    }
  }
}

// A blurred rounded square just large enough to be stretched in its middle.
static QImage shadowImage(int radius, int blur, const QColor& color) {
  const int margin = blur, side = 2 * (margin + radius + blur) + 1;
  QImage shape(side, side, QImage::Format_Grayscale8);
  shape.fill(Qt::black);
  QPainter painter(&shape);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(Qt::white);
  painter.drawRoundedRect(QRectF(margin, margin, side - 2 * margin, side - 2 * margin), radius, radius);
  painter.end();

  std::vector<float> values(size_t(side) * size_t(side));
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) values[size_t(y * side + x)] = shape.constScanLine(y)[x] / 255.f;
  const int reach = std::max(1, int(std::lround(blur / 2.0 * 0.94)) / 2);
  for (int pass = 0; pass < 3; ++pass) {
    smear(values, side, reach, 1, side);
    smear(values, side, reach, side, 1);
  }

  QImage image(side, side, QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < side; ++y)
    for (int x = 0; x < side; ++x) {
      QColor pixel = color;
      pixel.setAlphaF(color.alphaF() * values[size_t(y * side + x)]);
      reinterpret_cast<QRgb*>(image.scanLine(y))[x] = qPremultiply(pixel.rgba());
    }
  return image;
}

QSGNode* SoftShadow::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  if (width() <= 0 || height() <= 0 || color.alpha() == 0) {
    delete old;
    stale = true;
    return nullptr;
  }
  auto* node = static_cast<QSGNinePatchNode*>(old);
  if (!node) node = window()->createNinePatchNode();
  const int round = int(std::min({radius, width() / 2, height() / 2}));
  if (std::exchange(stale, false) || !old)
    node->setTexture(window()->createTextureFromImage(shadowImage(round, int(blur), color)));
  const qreal corner = 2 * blur + round;
  node->setPadding(corner, corner, corner, corner);
  node->setBounds(QRectF(-blur, drop - blur, width() + 2 * blur, height() + 2 * blur));
  node->update();
  return node;
}
