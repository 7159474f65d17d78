#include "ui/looks/crisp_item.h"

#include <QPainter>
#include <QQuickWindow>
#include <QSGImageNode>

CrispItem::CrispItem(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &CrispItem::changed, this, [this] {
    stale = true;
    update();
  });
}

void CrispItem::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  update();
}

void CrispItem::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemDevicePixelRatioHasChanged) emit changed();
}

qreal CrispItem::pixelRatio() const { return window()->effectiveDevicePixelRatio(); }

qreal CrispItem::lineWidth(qreal designed) const {
  const qreal pixels = designed * pixelRatio();
  return std::max(1., designed > 1 ? std::round(pixels) : std::floor(pixels)) / pixelRatio();
}

QRectF CrispItem::wholePixels(const QRectF& area) const {
  const QRectF pixels(area.topLeft() * pixelRatio(), area.bottomRight() * pixelRatio());
  return {pixels.topLeft().toPoint().toPointF() / pixelRatio(),
          pixels.bottomRight().toPoint().toPointF() / pixelRatio()};
}

void CrispItem::paintRounded(QPainter& painter, const QRectF& area, qreal radius, const QBrush& fill,
                             const QColor& outline, qreal outlineWidth) const {
  const QRectF whole = wholePixels(area);
  const qreal round = std::min({radius, whole.width() / 2, whole.height() / 2});
  painter.setPen(Qt::NoPen);
  painter.setBrush(fill);
  painter.drawRoundedRect(whole, round, round);
  if (outlineWidth <= 0 || outline.alpha() == 0) return;

  const qreal line = lineWidth(outlineWidth), inset = line / 2;
  painter.setPen({outline, line});
  painter.setBrush(Qt::NoBrush);
  painter.drawRoundedRect(whole.adjusted(inset, inset, -inset, -inset), round - inset, round - inset);
}

QImage CrispItem::picture(const QSize& pixels) {
  QImage image(pixels, QImage::Format_ARGB32_Premultiplied);
  image.fill(Qt::transparent);
  QPainter painter(&image);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.scale(pixelRatio(), pixelRatio());
  paint(painter, QRectF(QPointF(), QSizeF(pixels) / pixelRatio()));
  return image;
}

// A part of one side of the picture, and where it lies on the item.
struct Piece {
  int source, sourceLength, target, targetLength;
};

static std::vector<Piece> pieces(int picture, int item) {
  if (picture == item) return {{0, item, 0, item}};
  const int rim = picture / 2;
  return {{0, rim, 0, rim}, {rim, 1, rim, item - 2 * rim}, {rim + 1, rim, item - rim, rim}};
}

// Exactly between two pixels of the screen the renderer would take either by chance. To the other side
// Qt 6.8 leaves out the first line of some parts.
static constexpr qreal aside = -0.02;

// The software renderer places a part that is added later by its parent, if that is a transform.
struct PictureNode : QSGTransformNode {
  std::unique_ptr<QSGTexture> texture;
};

QSGNode* CrispItem::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  const QRectF area = painted();
  const QSize whole = (area.size() * pixelRatio()).toSize();
  if (whole.isEmpty() || clear()) {
    delete old;
    return nullptr;
  }
  const int needed = rim() > 0 ? 2 * int(std::ceil(rim() * pixelRatio())) + 1 : INT_MAX;
  const QSize pixels = whole.boundedTo({needed, needed});

  auto* node = static_cast<PictureNode*>(old);
  if (!node) node = new PictureNode;
  std::unique_ptr<QSGTexture> before;  // in use until each part has the new one
  if (std::exchange(stale, false) || !node->texture || node->texture->textureSize() != pixels) {
    before = std::move(node->texture);
    node->texture.reset(window()->createTextureFromImage(picture(pixels)));
  }

  const auto rows = pieces(pixels.height(), whole.height()), columns = pieces(pixels.width(), whole.width());
  while (node->childCount() > int(rows.size() * columns.size())) delete node->lastChild();
  auto* next = static_cast<QSGImageNode*>(node->firstChild());
  for (const Piece& row : rows)
    for (const Piece& column : columns) {
      QSGImageNode* const part = next ? next : window()->createImageNode();
      part->setTexture(node->texture.get());
      part->setFiltering(QSGTexture::Nearest);  // so that pixels of the picture become pixels of the screen
      part->setSourceRect(column.source, row.source, column.sourceLength, row.sourceLength);
      part->setRect({area.topLeft() + QPointF(column.target + aside, row.target + aside) / pixelRatio(),
                     QSizeF(column.targetLength, row.targetLength) / pixelRatio()});
      if (next)
        next = static_cast<QSGImageNode*>(next->nextSibling());
      else
        node->appendChildNode(part);  // the software renderer reads it at once: it must be complete
    }
  return node;
}
