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
    node->setOwnsTexture(true);
    node->setFiltering(QSGTexture::Linear);
  }
  const auto kind =
      picture.hasAlphaChannel() ? QQuickWindow::TextureHasAlphaChannel : QQuickWindow::TextureIsOpaque;
  if (fresh || !old) node->setTexture(window->createTextureFromImage(picture, kind));
  return node;
}
