#pragma once
#include <QQuickItem>

class QPainter;

// An item painted in whole pixels of the screen: its lines and edges are sharp at every scale factor, also
// while a page scrolls. It is painted again only when its size or one of its properties has changed.
class CrispItem : public QQuickItem {
  Q_OBJECT

 public:
  explicit CrispItem(QQuickItem* parent = nullptr);

 signals:
  void changed();

 protected:
  virtual void paint(QPainter& painter, const QRectF& area) = 0;
  virtual bool clear() const { return false; }               // nothing of it would be seen
  virtual QRectF painted() const { return boundingRect(); }  // may reach beyond the item

  // How far from its edges the picture varies: what lies within is stretched from one pixel, so that a large
  // card needs no large picture. 0 if it varies everywhere.
  virtual qreal rim() const { return 0; }

  qreal pixelRatio() const;
  qreal lineWidth(qreal designed) const;  // in whole pixels; a hairline never gets heavier than designed
  QRectF wholePixels(const QRectF& area) const;
  void paintRounded(QPainter& painter, const QRectF& area, qreal radius, const QBrush& fill,
                    const QColor& outline, qreal outlineWidth = 1) const;  // the outline lies inside

  QSGNode* updatePaintNode(QSGNode* old, UpdatePaintNodeData*) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;

 private:
  QImage picture(const QSize& pixels);

  bool stale = true;
};
