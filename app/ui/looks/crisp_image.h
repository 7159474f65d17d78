#pragma once
#include <QUrl>

#include "ui/looks/crisp_item.h"

// One of our own pictures, fitted into its place and scaled to whole pixels of the screen. With only a width
// or only a height given, the other follows from its proportions. Photos are too large for it.
class CrispImage : public CrispItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QUrl source READ source WRITE setSource NOTIFY changed)
  Q_PROPERTY(qreal radius MEMBER radius NOTIFY changed)
  Q_PROPERTY(bool halo MEMBER halo NOTIFY changed)  // a soft glow behind it

 public:
  using CrispItem::CrispItem;
  QUrl source() const { return url; }
  void setSource(const QUrl& source);

 protected:
  void paint(QPainter& painter, const QRectF& area) override;
  void componentComplete() override;
  void geometryChange(const QRectF& now, const QRectF& before) override;

 private:
  void followProportions();

  QUrl url;
  QImage image;
  qreal radius = 0;
  bool halo = false;
};
