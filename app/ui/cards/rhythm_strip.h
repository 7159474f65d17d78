#pragma once
#include "ui/looks/crisp_item.h"

// One day as a strip: sleep as bars, feeds as dots and, while the day is looked through, a line at the
// cursor. Moments are fractions of the day.
class RhythmStrip : public CrispItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QVariantList spans MEMBER spans NOTIFY changed)  // of sleep: { start, end }
  Q_PROPERTY(QList<qreal> feeds MEMBER feeds NOTIFY changed)
  Q_PROPERTY(qreal cursor MEMBER cursor NOTIFY changed)            // negative: none
  Q_PROPERTY(int outlineAlpha MEMBER outlineAlpha NOTIFY changed)  // of the bars, up to 255

 public:
  explicit RhythmStrip(QQuickItem* parent = nullptr);

 protected:
  void paint(QPainter& painter, const QRectF& area) override;

 private:
  QVariantList spans;
  QList<qreal> feeds;
  qreal cursor = -1;
  int outlineAlpha = 110;
};
