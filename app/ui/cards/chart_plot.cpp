/*
 * Turns the properties of the chart into a shape in fractions of the plot, places that shape and
 * the texts in pixels, and paints the result. An edit only marks the shape as stale and asks for a
 * polish; updatePolish() then rebuilds the shape, and layOut() works out the area, the grid, the
 * marks and the labels, which paint() and the picking only read. The index `current` points into
 * the stops of the latest shape, so it lasts no longer than that shape. While the animation runs,
 * paint() draws a blend of the former and the new shape.
 */
#include "ui/cards/chart_plot.h"

#include <QFontMetricsF>
#include <QPainter>
#include <QPainterPath>

#include "core/theme/kindova_theme.h"

static constexpr qreal dotRadius = 4, dotRing = 2;

// The animation yields just a progress from 0 to 1, which paint() reads back. A change of the
// theme counts as an edit, since fonts and room may differ afterwards; it therefore drops the pick
// as well.
ChartPlot::ChartPlot(QQuickItem* parent) : CrispItem(parent) {
  change.setStartValue(0.);
  change.setEndValue(1.);
  connect(&change, &QVariantAnimation::valueChanged, this, &ChartPlot::changed);
  connect(&KindovaTheme::instance(), &KindovaTheme::changed, this, &ChartPlot::edited);
  connect(this, &ChartPlot::edited, this, [this] {
    stale = true;
    polish();
  });
}

void ChartPlot::geometryChange(const QRectF& now, const QRectF& old) {
  CrispItem::geometryChange(now, old);
  // A new size leaves `stale` alone: the shape is in fractions and stays right, so the pick and a
  // running animation survive and only the pixels are worked out again.
  if (now.size() != old.size()) polish();
}

void ChartPlot::itemChange(ItemChange what, const ItemChangeData& data) {
  CrispItem::itemChange(what, data);
  // Once stopped, paint() takes the final shape, so the chart is complete when it is shown again.
  if (what == ItemVisibleHasChanged && !data.boolValue) change.stop();
}

// Once a frame, however many properties have changed.
void ChartPlot::updatePolish() {
  if (std::exchange(stale, false)) {
    // The new shape is built before the old one moves to `before`, from which since() starts.
    before = std::exchange(shape, ChartShape::of(lines, bars, {xFrom, yFrom, xTo - xFrom, yTo - yFrom}));
    current = -1;
    change.stop();
    change.setDuration(std::min(150, KindovaTheme::instance().duration));
    // With no earlier lines or bars there is nothing to move from, so the first data appear at
    // once. So do changes while hidden or with a theme duration of 0.
    const bool first = before.lines.empty() && before.bars.empty();
    if (!first && isVisible() && change.duration() > 0) change.start();
  }
  // This has to come before the signals: whoever reads `area` or spot() in answer to them gets
  // places from the new layout.
  layOut();
  emit picked();
  emit changed();
}

// ---- Where everything stands

void ChartPlot::layOut() {
  const KindovaTheme& theme = KindovaTheme::instance();
  letter = 11 * theme.textFactor();
  font = QFont(theme.fontFamily());
  font.setHintingPreference(QFont::PreferNoHinting);
  font.setPointSizeF(KindovaTheme::points(letter));
  font.setWeight(QFont::Weight(410));

  // The font must be set by now, because widest() measures with it. A side without texts keeps
  // only the room for half a dot with its ring, 4 + 2 = 6 pixels, if there are lines. Above there
  // are at least 0.7 letters, for the upper half of a label at the very top: 7.7 pixels for a
  // letter of 11.
  const qreal left = widest(leftLabels), bottom = widest(bottomLabels), right = widest(marks);
  const qreal dot = shape.lines.empty() ? 0 : dotRadius + dotRing;
  area = QRectF(QPointF(left > 0 ? left + 8 : dot, std::max(dot, letter * 0.7)),
                QPointF(width() - (right > 0 ? right + 4 : dot),
                        height() - (bottom > 0 ? letter * 2 : std::max(dot, letter * 0.7))));
  labels.clear();
  // The three methods append to the same `labels` and convert with onArea(), so the list is
  // cleared and the area settled before them.
  placeLeftLabels();
  placeBottomLabels();
  placeMarks();
}

// Gives 0 if there are no texts or all are blank, which layOut() takes as no room needed.
qreal ChartPlot::widest(const QVariantList& texts) const {
  const QFontMetricsF metrics(font);
  qreal width = 0;
  for (const QVariant& entry : texts)
    width = std::max(width, metrics.horizontalAdvance(entry.toMap()["text"].toString().trimmed()));
  return std::ceil(width);
}

QPointF ChartPlot::onArea(const QPointF& fraction) const {
  // Fractions grow upwards and pixels downwards: with a bottom of 210 and a height of 200, a
  // fraction of 0.25 lies at 210 - 50 = 160.
  return {area.left() + fraction.x() * area.width(), area.bottom() - fraction.y() * area.height()};
}

qreal ChartPlot::shownBarWidth() const {
  // A bar takes at most 70 % of its even share: 15 bars on 300 pixels get 14 each, even if 22 are
  // wanted. The 1 avoids a division by zero without bars.
  return std::min(barWidth, 0.7 * area.width() / qreal(std::max<size_t>(1, shape.bars.size())));
}

// A text of an axis and the room that it takes along it.
struct Place {
  qreal from, length;
  QString text;
};

// Every second, third … label, so many that none touches the next. The last one always stays.
static std::vector<Place> apart(std::vector<Place> places, qreal gap) {
  // Walks from the last place backwards and tries a larger step after each collision. Places at 0,
  // 10, 20, 30 and 40 with length 12 and gap 4 collide at step 1, as 30 + 16 > 40; step 2 keeps
  // 40, 20 and 0. It ends at the latest when the step leaves a single place.
  std::ranges::sort(places, {}, &Place::from);
  for (size_t step = 1;; ++step) {
    std::vector<Place> kept;
    bool free = true;
    for (size_t i = 0; i < places.size() && free; i += step) {
      const Place& place = places[places.size() - 1 - i];
      free = kept.empty() || place.from + place.length + gap <= kept.back().from;
      kept.push_back(place);
    }
    if (free) return kept;
  }
}

void ChartPlot::placeLeftLabels() {
  const QFontMetricsF metrics(font);
  rows.clear();
  std::vector<Place> places;
  for (const QVariant& entry : std::as_const(leftLabels)) {
    const QVariantMap label = entry.toMap();
    const qreal at = chartFraction(label["at"].toReal(), yFrom, yTo - yFrom);
    // Written as a negation so that a NaN is skipped too.
    if (!(at >= 0 && at <= 1)) continue;
    // The grid line stays even if the label has no text or apart() drops it.
    rows.push_back(onArea({0, at}).y());
    if (const QString text = label["text"].toString(); !text.isEmpty())
      places.push_back({rows.back() - letter / 2, letter, text});
  }
  // Places are sorted by pixels from the top, so the label that is sure to stay is the lowest one.
  for (const Place& place : apart(places, letter * 0.4)) {
    const qreal x = area.left() - 8 - metrics.horizontalAdvance(place.text);
    labels.push_back(
        {{x, place.from + letter * 0.87}, place.text, KindovaTheme::instance().palette()->textMuted});
  }
}

void ChartPlot::placeBottomLabels() {
  const QFontMetricsF metrics(font);
  columns.clear();
  std::vector<Place> places;
  for (const QVariant& entry : std::as_const(bottomLabels)) {
    const QVariantMap label = entry.toMap();
    const qreal at = chartFraction(label["at"].toReal(), xFrom, xTo - xFrom);
    if (!(at >= 0 && at <= 1)) continue;
    columns.push_back(onArea({at, 0}).x());
    const QString text = label["text"].toString();
    const qreal length = metrics.horizontalAdvance(text);
    // Centred below its column but kept within the item: a text of 40 at column 295 of 300 begins
    // at 260, not 275. The inner maximum keeps the bounds in order when the text is wider than the
    // item.
    const qreal from = std::clamp(columns.back() - length / 2, 0., std::max(0., width() - length));
    if (!text.isEmpty()) places.push_back({from, length, text});
  }
  for (const Place& place : apart(places, letter * 0.6))
    labels.push_back(
        {{place.from, height() - letter * 0.35}, place.text, KindovaTheme::instance().palette()->textMuted});
}

// The texts stand at the right of the plot, where no bar or line runs through them.
void ChartPlot::placeMarks() {
  const QFontMetricsF metrics(font);
  markLines.clear();
  for (const QVariant& entry : std::as_const(marks)) {
    const QVariantMap map = entry.toMap();
    const qreal at = chartFraction(map["at"].toReal(), yFrom, yTo - yFrom);
    if (!(at >= 0 && at <= 1)) continue;
    Mark mark{onArea({0, at}).y(), map["color"].value<QColor>(), {}};
    for (const QVariant& length : map["dashes"].toList()) mark.dashes += length.toReal();
    markLines.push_back(mark);
    const QString text = map["text"].toString().trimmed();
    // The text goes above its line unless that is too near the top. With a letter of 11, a mark at
    // 30 has its baseline at 23.4; one at 15 would have it at 8.4, so it moves below, to 29.3.
    const qreal above = mark.y - letter * 0.6, below = mark.y + letter * 1.3;
    labels.push_back(
        {{width() - metrics.horizontalAdvance(text), above > letter ? above : below}, text, mark.color});
  }
}

// ---- What is looked at

ChartSpot ChartPlot::spot() const {
  // `current` can be written from QML, so any number may be in it.
  if (current < 0 || current >= count()) return {};
  const ChartStop& stop = shape.stops[size_t(current)];
  return {onArea(stop.at), stop.tip, stop.color, stop.onBar ? shownBarWidth() : 0};
}

void ChartPlot::pickNear(const QPointF& position) {
  const auto distance = [&](const ChartStop& stop) {
    const QPointF way = onArea(stop.at) - position;
    // Compares the way across first and the height only on a tie. Rounding makes ties of stops in
    // nearly the same column: 2.9 and 3.2 pixels both count as 3, and the one nearer in height
    // wins.
    return std::pair(std::round(std::abs(way.x())), std::abs(way.y()));
  };
  const auto nearest = std::ranges::min_element(shape.stops, {}, distance);
  const int found = nearest == shape.stops.end() ? -1 : int(nearest - shape.stops.begin());
  if (std::exchange(current, found) != found) emit picked();
}

bool ChartPlot::pickByKey(int key) {
  const int last = count() - 1;
  if (last < 0) return false;
  // Stays -1 for Escape, which clears the pick. Without a pick, Left begins at the last stop and
  // Right at the first, since -1 + 1 = 0; Escape then means nothing and returns false.
  int next = -1;
  if (key == Qt::Key_Left)
    next = current < 0 ? last : std::max(0, current - 1);
  else if (key == Qt::Key_Right)
    next = std::min(last, current + 1);
  else if (key == Qt::Key_Home)
    next = 0;
  else if (key == Qt::Key_End)
    next = last;
  else if (key != Qt::Key_Escape || current < 0)
    return false;
  current = next;
  emit picked();
  return true;
}

// ---- Painting

void ChartPlot::paint(QPainter& painter, const QRectF&) {
  const bool moving = change.state() == QVariantAnimation::Running;
  const ChartShape seen = moving ? shape.since(before, change.currentValue().toReal()) : shape;

  paintGrid(painter);
  painter.save();
  // Cuts off the part of the bars that paintBar() draws below the axis. The clip ends before the
  // marks, which run beyond the area to the edge of the item.
  painter.setClipRect(wholePixels(area));
  for (const ChartBar& bar : seen.bars) paintBar(painter, bar);
  painter.restore();
  paintMarks(painter);
  for (const bool dots : {false, true})  // what was measured lies over the curves to compare it with
    for (const ChartLine& line : seen.lines)
      if (line.dots == dots) paintLine(painter, line);

  painter.setFont(font);
  for (const Label& label : labels) {
    painter.setPen(label.color);
    painter.drawText(label.start, label.text);
  }
}

void ChartPlot::paintGrid(QPainter& painter) const {
  const QColor color = KindovaTheme::instance().palette()->border;
  // With marks the grid runs on to the edge of the item, as their lines do.
  const qreal line = lineWidth(1), right = markLines.empty() ? area.right() : width();
  for (const qreal y : rows)
    painter.fillRect(wholePixels({area.left(), y - line / 2, right - area.left(), line}), color);
  if (!verticalGrid) return;
  for (const qreal x : columns)
    painter.fillRect(wholePixels({x - line / 2, area.top(), line, area.height()}), color);
}

void ChartPlot::paintBar(QPainter& painter, const ChartBar& bar) const {
  const qreal width = shownBarWidth();
  const QPointF top = onArea(bar.top);
  if (top.y() >= area.bottom()) return;
  const qreal radius = std::min(8., width / 2);
  // What reaches below the axis is cut off: only the upper corners are round.
  paintRounded(painter, {top.x() - width / 2, top.y(), width, area.bottom() - top.y() + 2 * radius}, radius,
               bar.color, {}, 0);
}

static QPen penFor(const QColor& color, qreal width, const QList<qreal>& dashes) {
  QPen pen(color, width, Qt::SolidLine, dashes.isEmpty() ? Qt::RoundCap : Qt::FlatCap, Qt::RoundJoin);
  if (dashes.size() < 2) return pen;
  QList<qreal> pattern;
  // QPen counts dashes in widths of the pen, hence the division: 6 and 3 pixels at a width of 3
  // become 2 and 1. Flat caps keep the gaps open, which round ones would partly fill.
  for (const qreal length : dashes) pattern += std::max(0.5, length) / width;
  pen.setDashPattern(pattern);
  return pen;
}

// Of many points above one pixel only the lowest and the highest are seen.
static QPolygonF thinned(const QPolygonF& points) {
  QPolygonF seen;
  for (auto first = points.begin(), next = first; first != points.end(); first = next) {
    next = std::find_if(first, points.end(),
                        [&](auto& point) { return std::floor(point.x()) != std::floor(first->x()); });
    if (next - first < 3) {
      std::copy(first, next, std::back_inserter(seen));
      continue;
    }
    const auto [low, high] = std::minmax_element(first, next, [](auto& a, auto& b) { return a.y() < b.y(); });
    // Both go in the order in which they came, so the line does not run backwards: heights 5, 9,
    // 2, 6 within one pixel leave 9, then 2.
    seen << *std::min(low, high) << *std::max(low, high);
  }
  return seen;
}

// QPainter needs twenty times as long for a long line as for its pieces.
static std::vector<QPolygonF> pieces(const QPolygonF& points) {
  std::vector<QPolygonF> pieces;
  // Neighbours share a point, so the line has no gap: 120 points give 0–50, 50–100 and 100–119. A
  // single point gives no piece; paintDots() shows it.
  for (int i = 0; i + 1 < points.size(); i += 50) pieces.push_back(points.mid(i, 51));
  return pieces;
}

void ChartPlot::paintLine(QPainter& painter, const ChartLine& line) const {
  QPolygonF points;
  for (const QPointF& point : line.points) points += onArea(point);
  points = thinned(points);

  painter.save();
  // A line with dots may reach over the border by half its width, so that it is not cut to half
  // its thickness there.
  const qreal rim = line.dots ? line.width / 2 : 0;
  painter.setClipRect(wholePixels(area.adjusted(-rim, -rim, rim, rim)));
  if (line.filled) {
    QColor soft = line.color;
    soft.setAlphaF(0.1F);
    painter.setPen(Qt::NoPen);
    painter.setBrush(soft);
    for (QPolygonF piece : pieces(points)) {
      // Closes the piece along the axis. `piece` is a copy, so the outline drawn afterwards lacks
      // these two corners.
      piece << QPointF(piece.last().x(), area.bottom()) << QPointF(piece.first().x(), area.bottom());
      painter.drawPolygon(piece);
    }
  }
  painter.setPen(penFor(line.color, line.width, line.dashes));
  if (line.dashes.isEmpty())
    for (const QPolygonF& piece : pieces(points)) painter.drawPolyline(piece);
  else
    painter.drawPolyline(points);  // in pieces the dashes would begin again
  // The clip has to go before the dots, which may stand out over the border of the area.
  painter.restore();
  paintDots(painter, line);
}

void ChartPlot::paintDots(QPainter& painter, const ChartLine& line) const {
  // Dots need 12 pixels each on average: on 300 pixels, more than 25 points go without. A single
  // point always gets its dot if it is in range, as no line would show it.
  const bool crowded = line.points.size() > area.width() / (3 * dotRadius);
  if (line.points.size() != 1 && (!line.dots || crowded)) return;
  // The pen is centred on a radius of 5, so the ring covers 4 to 6 pixels and leaves a dot of 4.
  painter.setPen({KindovaTheme::instance().palette()->card, dotRing});
  painter.setBrush(line.color);
  const QRectF unit(0, 0, 1, 1);
  for (const QPointF& point : line.points)
    if (unit.contains(point))
      painter.drawEllipse(onArea(point), dotRadius + dotRing / 2, dotRadius + dotRing / 2);
}

void ChartPlot::paintMarks(QPainter& painter) const {
  const qreal line = lineWidth(1.5);
  for (const Mark& mark : markLines) {
    // A pen is centred on its line, so this takes the middle of the strip from wholePixels().
    const qreal y = wholePixels({0, mark.y - line / 2, 1, line}).center().y();
    painter.setPen(penFor(mark.color, line, mark.dashes));
    painter.drawLine(QPointF(area.left(), y), QPointF(width(), y));
  }
}
