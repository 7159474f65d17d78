/*
 * Keeps one scene graph node for a picture, reusing the node of the last frame, and works out the
 * area that the picture fills.
 */
#include "ui/media/picture_node.h"

#include <QQuickWindow>

QSGImageNode* pictureNode(QQuickWindow* window, QSGNode* old, const QImage& picture, bool fresh) {
  if (picture.isNull()) {
    delete old;
    return nullptr;
  }
  auto* node = static_cast<QSGImageNode*>(old);
  if (!node) {
    node = window->createImageNode();
    // The node frees its texture when it gets another or is deleted.
    node->setOwnsTexture(true);
    node->setFiltering(QSGTexture::Linear);
  }
  const auto kind =
      picture.hasAlphaChannel() ? QQuickWindow::TextureHasAlphaChannel : QQuickWindow::TextureIsOpaque;
  if (fresh || !old) node->setTexture(window->createTextureFromImage(picture, kind));
  return node;
}

QRectF pictureArea(const QRectF& item, const QImage& picture, bool whole) {
  if (!whole) return {QPointF(), item.size()};
  const QSizeF size = QSizeF(picture.size()).scaled(item.size(), Qt::KeepAspectRatio);
  // A picture of 400 x 200 in an item of 300 x 300 is 300 x 150 and starts at 0, 75.
  const QSizeF beside = (item.size() - size) / 2;
  return {QPointF(beside.width(), beside.height()), size};
}
