#pragma once
#include "ui/looks/crisp_item.h"

// The soft shadow of a rounded card of this item's size. It reaches beyond the item and needs no shaders.
class SoftShadow : public CrispItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(qreal radius MEMBER radius NOTIFY changed)
  Q_PROPERTY(qreal blur MEMBER blur NOTIFY changed)
  Q_PROPERTY(qreal drop MEMBER drop NOTIFY changed)  // how far it lies below the card
  Q_PROPERTY(QColor color MEMBER color NOTIFY changed)

 public:
  using CrispItem::CrispItem;

 protected:
  void paint(QPainter& painter, const QRectF& area) override;
  bool clear() const override { return color.alpha() == 0; }
  QRectF painted() const override;
  qreal rim() const override;

 private:
  int reach() const;  // of one pass of the blur, in pixels

  qreal radius = 22, blur = 18, drop = 5;
  QColor color;
};
