#include "ui/cards/day_rhythm.h"

#include <cmath>

// How far the moment is from what it may stand for; none is too far. A dot lies over the bars and is small:
// who points at it means it.
static std::optional<qreal> distance(qreal moment, const QVariantMap& event) {
  const qreal at = event["at"].toReal();
  const QVariant end = event["end"];  // only what lasts has one
  if (!end.isNull()) {
    const qreal beside = std::max({at - moment, moment - end.toReal(), 0.});
    return beside <= 0.015 ? std::optional(beside) : std::nullopt;
  }
  const qreal beside = std::abs(moment - at);
  if (beside > 0.035) return {};
  return beside <= 0.01 ? beside - 1 : beside;
}

QString DayRhythm::labelAt(qreal moment, const QVariantList& events, const QString& nothing) {
  std::optional<qreal> nearest;
  QString label;
  for (const QVariant& event : events) {
    const auto away = distance(moment, event.toMap());
    if (!away || (nearest && *away >= *nearest)) continue;
    nearest = away;
    label = event.toMap()["label"].toString();
  }
  if (nearest) return label;
  const int minute = int(std::lround(std::clamp(moment, 0., 0.999) * 1440));  // 23:59 at the latest
  return QString("%1:%2 · %3")
      .arg(minute / 60, 2, 10, QChar('0'))
      .arg(minute % 60, 2, 10, QChar('0'))
      .arg(nothing);
}

qreal DayRhythm::latest(const QVariantList& events) {
  qreal latest = 0;
  for (const QVariant& event : events) latest = std::max(latest, event.toMap()["at"].toReal());
  return latest;
}
