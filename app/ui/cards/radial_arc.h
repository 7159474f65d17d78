#pragma once
#include "ui/looks/crisp_item.h"

// A ring that fills clockwise from the top.
class RadialArc : public CrispItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(qreal progress MEMBER progress NOTIFY changed)  // 0 to 1
  Q_PROPERTY(QColor trackColor MEMBER trackColor NOTIFY changed)
  Q_PROPERTY(QColor color MEMBER color NOTIFY changed)

 protected:
  void paint(QPainter& painter, const QRectF& area) override;

 private:
  qreal progress = 0;
  QColor trackColor, color;
};
