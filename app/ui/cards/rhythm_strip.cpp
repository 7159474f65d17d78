/*
 * Paints the strip in layers, each over the one before: the rounded track, the sleep bars, the
 * feed dots and last the cursor line. Moments are clamped as fractions and only then scaled to the
 * width. A change of theme is passed on as this item's own changed signal.
 */
#include "ui/cards/rhythm_strip.h"

#include <QPainter>
#include <QPainterPath>

#include "core/theme/kindova_theme.h"

RhythmStrip::RhythmStrip(QQuickItem* parent) : CrispItem(parent) {
  connect(&KindovaTheme::instance(), &KindovaTheme::changed, this, &RhythmStrip::changed);
}

void RhythmStrip::paint(QPainter& painter, const QRectF& area) {
  const TandriPalette& palette = *KindovaTheme::instance().palette();
  const auto across = [&](qreal moment) { return moment * area.width(); };
  const qreal middle = area.center().y();

  paintRounded(painter, area, 10, palette.muted, palette.border);
  QPainterPath track;
  track.addRoundedRect(area, 10, 10);
  // Without the clip, a bar that begins at 0 could show outside the track's larger corners.
  painter.setClipPath(track);

  const qreal gap = lineWidth(2);  // above and below the bars
  QColor outline = palette.secondary;
  outline.setAlpha(outlineAlpha);
  for (const QVariant& span : spans) {
    const qreal left = across(std::clamp(span.toMap()["start"].toReal(), 0., 1.));
    const qreal right = across(std::clamp(span.toMap()["end"].toReal(), 0., 1.));
    // Drops a bar that would be two units wide or less, and with it a span that ends before it
    // starts.
    if (right <= left + 2) continue;
    paintRounded(painter, QRectF(QPointF(left, gap), QPointF(right, area.height() - gap)), 6,
                 palette.secondarySoft, outline);
  }

  painter.setPen(Qt::NoPen);
  for (const qreal feed : feeds) {
    // Keeps the dots off the ends: at a width of 200, a feed at 0 is drawn at 6, which leaves room
    // for its radius of 4.6.
    const QPointF centre(across(std::clamp(feed, 0.03, 0.97)), middle);
    painter.setBrush(palette.card);  // the ring that parts it from a bar
    painter.drawEllipse(centre, 4.6, 4.6);
    painter.setBrush(palette.primary);
    painter.drawEllipse(centre, 3.3, 3.3);
  }

  if (cursor < 0) return;
  QColor line = palette.text;
  line.setAlpha(170);
  const qreal width = lineWidth(1.6), x = across(std::clamp(cursor, 0.01, 0.99));
  painter.fillRect(wholePixels(QRectF(x - width / 2, 0, width, area.height())), line);
}
