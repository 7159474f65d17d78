/*
 * Shows a part of a photo with brightness and warmth applied. Changes of the photo, part, light,
 * size or screen request a polish, which shrinks the photo to the size it is seen at, adjusts the
 * result and asks for a repaint; the paint node then takes the picture and cuts the part out of
 * it.
 */
#include "features/journal/widgets/photo_editor_picture.h"

#include <QQuickWindow>

#include "features/journal/services/photo_editor_renderer.h"
#include "ui/media/picture_node.h"

PhotoEditorPicture::PhotoEditorPicture(QQuickItem* parent) : QQuickItem(parent) {
  setFlag(ItemHasContents);
  connect(this, &PhotoEditorPicture::changed, this, &QQuickItem::polish);
}

// The size of the whole photo at the scale of the part that is seen.
QSize PhotoEditorPicture::seenSize() const {
  const qreal ratio = window()->effectiveDevicePixelRatio();
  // An item 400 wide at ratio 2 that shows half of the photo's width needs it 1600 wide.
  return QSizeF(width() * ratio / part.width(), height() * ratio / part.height()).toSize();
}

// The scene graph takes four pixels for one of the screen: of a large photo it would leave most out.
void PhotoEditorPicture::updatePolish() {
  // An empty part would divide by zero in seenSize().
  if (!window() || photo.isNull() || part.isEmpty() || size().isEmpty()) return;
  const QSize seen = seenSize();
  // A new light or a shifted part of the same size reuses the fitted photo.
  if (seen != fittedTo || photo.cacheKey() != fittedFrom) {
    const bool smaller = !seen.isEmpty() && seen.width() < photo.width();
    fitted = smaller ? photo.scaled(seen, Qt::IgnoreAspectRatio, Qt::SmoothTransformation) : photo;
    fittedTo = seen;
    fittedFrom = photo.cacheKey();
  }
  adjusted =
      PhotoEditorRenderer::adjust(fitted, PhotoEditRecipe({.brightness = brightness, .warmth = warmth}));
  stale = true;
  update();
}

void PhotoEditorPicture::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  if (now.size() != before.size()) polish();
}

void PhotoEditorPicture::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemDevicePixelRatioHasChanged || change == ItemSceneChange) polish();
}

QSGNode* PhotoEditorPicture::updatePaintNode(QSGNode* old, UpdatePaintNodeData*) {
  // Clears the mark, so the picture is handed over as new just once.
  auto* const node = pictureNode(window(), old, adjusted, std::exchange(stale, false));
  if (!node) return nullptr;
  const QSizeF whole = adjusted.size();
  node->setSourceRect({part.x() * whole.width(), part.y() * whole.height(), part.width() * whole.width(),
                       part.height() * whole.height()});
  node->setRect(boundingRect());
  return node;
}
