#pragma once
#include <QColor>
#include <QQuickItem>

// The soft shadow of a rounded card of this item's size. It reaches beyond the item and costs one small
// texture, whatever the card's size; it needs no shaders.
class SoftShadow : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(qreal radius MEMBER radius NOTIFY changed)
  Q_PROPERTY(qreal blur MEMBER blur NOTIFY changed)
  Q_PROPERTY(qreal drop MEMBER drop NOTIFY changed)  // how far it lies below the card
  Q_PROPERTY(QColor color MEMBER color NOTIFY changed)

 public:
  explicit SoftShadow(QQuickItem* parent = nullptr);

 signals:
  void changed();

 protected:
  QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;

 private:
  qreal radius = 22, blur = 18, drop = 5;
  QColor color;
  QList<int> shown;  // what the texture was made for
};
