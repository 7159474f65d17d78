/*
 * Loads a picture, derives the item's implicit size from its proportions, and draws it scaled to
 * the pixels of the screen. A new source takes effect at once; a new size works the implicit size
 * out again. CrispItem calls paint when it needs a new picture and stretches nothing here, as rim
 * stays 0.
 */
#include "ui/looks/crisp_image.h"

#include <QtQuick/private/qquickitem_p.h>
#include <QPainter>
#include <QQmlFile>

void CrispImage::setSource(const QUrl& source) {
  if (source == url) return;
  url = source;
  image = source.isEmpty() ? QImage() : QImage(QQmlFile::urlToLocalFileOrQrc(source));
  if (image.isNull() && !source.isEmpty()) qWarning("no picture: %s", qPrintable(source.toString()));
  followProportions();
  image.convertTo(QImage::Format_ARGB32_Premultiplied);  // in a palette of few colours it would scale badly
  emit changed();
}

void CrispImage::componentComplete() {
  CrispItem::componentComplete();
  // A size asked for earlier is held back until now, because before this point it is not settled
  // whether a width or height was given.
  followProportions();
}

void CrispImage::geometryChange(const QRectF& now, const QRectF& before) {
  CrispItem::geometryChange(now, before);
  if (now.size() != before.size()) followProportions();
}

void CrispImage::followProportions() {
  const auto* item = QQuickItemPrivate::get(this);
  if (image.isNull() || !isComponentComplete()) return;
  // A picture of 96 x 48 asks for 48 x 24. With only a width of 60 given it asks for 60 x 30.
  QSizeF wanted = image.size() / 2;  // drawn for screens of twice the density
  if (item->widthValid() && !item->heightValid())
    wanted = QSizeF(image.size()) * width() / image.width();
  else if (item->heightValid() && !item->widthValid())
    wanted = QSizeF(image.size()) * height() / image.height();
  setImplicitSize(wanted.width(), wanted.height());
}

static void paintHalo(QPainter& painter, const QRectF& area) {
  QRadialGradient glow(area.center(), std::min(area.width(), area.height()) / 2);
  glow.setColorAt(0, QColor::fromRgba(0x28FFF7EA));
  glow.setColorAt(0.56, QColor::fromRgba(0x0DFFF7EA));
  glow.setColorAt(1, QColor::fromRgba(0x00FFF7EA));
  painter.fillRect(area, glow);
}

void CrispImage::paint(QPainter& painter, const QRectF& area) {
  if (halo) paintHalo(painter, area);
  if (image.isNull()) return;

  const qreal ratio = painter.transform().m11();
  const QSize pixels = image.size().scaled((area.size() * ratio).toSize(), Qt::KeepAspectRatio);
  const QSizeF place = QSizeF(pixels) / ratio;
  // Rounded down to a whole pixel of the screen: at ratio 1.5, 101 pixels in a place of 150 start
  // at pixel 24, not 24.5, which would blur them.
  const QPointF corner(std::floor((area.width() - place.width()) / 2 * ratio) / ratio,
                       std::floor((area.height() - place.height()) / 2 * ratio) / ratio);
  // A brush lets the rounded corners cut the picture. Its transform undoes the painter's scale, so
  // that one pixel of the scaled image covers one of the screen.
  QBrush brush(image.scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
  brush.setTransform(QTransform::fromTranslate(corner.x(), corner.y()).scale(1 / ratio, 1 / ratio));
  painter.setPen(Qt::NoPen);
  painter.setBrush(brush);
  painter.drawRoundedRect(QRectF(corner, place), radius, radius);
}
