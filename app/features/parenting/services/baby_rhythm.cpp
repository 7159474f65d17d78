/*
 * Turns one day's sleeps and feeds into numbers from 0 to 1 for drawing, with a label for each.
 * Sleeps are cut at both midnights first, then placed by the clock; a feed is a single point.
 */
#include "features/parenting/services/baby_rhythm.h"

#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/services/parenting_insights.h"

// Seconds are dropped: 06:30 is 390 of 1440 minutes, about 0.27.
static double fractionOf(QTime time) { return (time.hour() * 60 + time.minute()) / 1440.; }

QVariantMap babyRhythm(const ParentingData& data, QDate day, Instant now) {
  const Instant midnight(day), nextMidnight(day.addDays(1));
  QVariantList spans, feeds, events;
  for (const auto& sleep : ParentingInsights::sleepsOn(data, day, now)) {
    // A sleep from 22:00 to 06:00 gives 0.92 to 1 on its first day and 0 to 0.25 on the second.
    // The next midnight needs its own case, as its clock time would give 0.
    const Instant start = std::max(sleep->startTime, midnight);
    const Instant end = std::min(sleep->endTime.value_or(now), nextMidnight);
    const double from = start == midnight ? 0 : fractionOf(start.time());
    // In the hour that comes twice, a sleep may end before it began.
    const double to = std::max(from, end == nextMidnight ? 1 : fractionOf(end.time()));
    spans += QVariantMap{{"start", from}, {"end", to}};
    const QString began = start.toString("HH:mm");
    // The duration is the time that really passed within the day, not the difference of the two
    // clock times.
    const QString text = sleep->endTime
                             ? began + "–" + end.toString("HH:mm") + " · " + AppText::translate("睡眠") +
                                   " " + durationShortLabel(end - start)
                             : began + " → " + AppText::translate("正在睡眠");
    events += QVariantMap{{"at", from}, {"end", to}, {"label", text}};
  }
  for (const auto& feeding : ParentingInsights::onDay(data.feedings, &BabyFeedingRecord::feedTime, day)) {
    const double at = fractionOf(feeding->feedTime.time());
    feeds += at;
    events +=
        QVariantMap{{"at", at}, {"label", feeding->feedTime.toString("HH:mm") + " · " + feeding->summary()}};
  }
  return {{"spans", spans}, {"feeds", feeds}, {"events", events}};
}
