#include "ui/cards/day_rhythm.h"

#include <cmath>

static bool isNear(qreal moment, const QVariantMap& event) {
  const qreal at = event["at"].toReal();
  const QVariant end = event["end"];  // only what lasts has one
  if (end.isNull()) return std::abs(moment - at) <= 0.035;
  return at - 0.015 <= moment && moment <= end.toReal() + 0.015;
}

QString DayRhythm::labelAt(qreal moment, const QVariantList& events, const QString& nothing) {
  for (const QVariant& event : events)
    if (isNear(moment, event.toMap())) return event.toMap()["label"].toString();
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
