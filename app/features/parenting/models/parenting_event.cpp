/*
 * Turns each kind of parenting record into one ParentingEvent with kind, id, time, title, details
 * and columns, so that different records can be handled alike. The eventOf overloads differ in how
 * they word the title and details. They take stored records only, since id.value() throws when
 * there is no id.
 */
#include "features/parenting/models/parenting_event.h"

#include "core/json/json.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/models/stool_words.h"

// Lets callers pass an empty string for whatever is absent: "90 ml", "" and a note become the two
// remaining parts with one separator.
static QString joined(QStringList parts) {
  parts.removeAll(QString());
  return parts.join(" · ");
}

static QString minutesText(std::optional<int> minutes) {
  return minutes ? AppText::translate("{0} 分钟", {*minutes}) : QString();
}

ParentingEvent eventOf(const BabyFeedingRecord& feeding) {
  return {ParentingKind::feeding,
          feeding.id.value(),
          feeding.feedTime,
          label(feeding.type),
          joined({feeding.amountMl ? numberText(*feeding.amountMl) + " ml" : QString(),
                  minutesText(feeding.durationMinutes), feeding.note.value_or(QString())}),
          feeding.toMap()};
}

ParentingEvent eventOf(const BabyDiaperRecord& diaper) {
  QStringList parts;
  for (const auto& words : {diaper.stoolColor, diaper.stoolTexture, diaper.stoolAmount})
    parts += stoolLabel(words.value_or(QString()));
  return {ParentingKind::diaper,
          diaper.id.value(),
          diaper.recordTime,
          label(diaper.type),
          joined(parts << diaper.note.value_or(QString())),
          diaper.toMap()};
}

// An open sleep has words in place of its end, as in "05/01 21:30 → 尚未醒来".
QString spanText(const BabySleepRecord& sleep) {
  const auto moment = [](Instant time) { return time.toString("MM/dd HH:mm"); };
  return moment(sleep.startTime) + " → " +
         (sleep.endTime ? moment(*sleep.endTime) : AppText::translate("尚未醒来"));
}

// A missing endTime marks a sleep still going on: the title says so and no duration is given.
ParentingEvent eventOf(const BabySleepRecord& sleep) {
  return {
      ParentingKind::sleep,
      sleep.id.value(),
      sleep.startTime,
      sleep.endTime ? AppText::translate("睡眠") : AppText::translate("正在睡眠"),
      joined({spanText(sleep), sleep.endTime ? durationLabel(*sleep.endTime - sleep.startTime) : QString(),
              sleep.note.value_or(QString())}),
      sleep.toMap()};
}

ParentingEvent eventOf(const BabyMeasurement& measurement) {
  return {ParentingKind::measurement,
          measurement.id.value(),
          measurement.recordTime,
          label(measurement.metric),
          joined({numberText(measurement.value) + ' ' + rangeOf(measurement.metric).unit,
                  measurement.note.value_or(QString())}),
          measurement.toMap()};
}

ParentingEvent eventOf(const BabyDailyRecord& daily) {
  // Kind and title come from the record itself here, as one type serves several kinds. The unit
  // appears only along with a dose.
  return {daily.kind,
          daily.id.value(),
          daily.recordTime,
          daily.title,
          joined({minutesText(daily.minutes),
                  daily.dose ? numberText(*daily.dose) + ' ' + daily.unit.value_or(QString()) : QString(),
                  daily.note.value_or(QString())}),
          daily.toMap()};
}

ParentingEvent eventOf(const BabySleepCheckRecord& check) {
  // summary() already holds the note, so it is not added again.
  return {ParentingKind::sleepCheck,          check.id.value(), check.recordTime,
          AppText::translate("安全睡眠检查"), check.summary(),  check.toMap()};
}
