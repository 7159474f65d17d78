/*
 * Joins the date and what is known of the day into one quoted line. The care stage chooses the
 * facts: those of the pregnancy when it is known to be that, those of the baby otherwise, even
 * while the stage is not loaded. Facts that are absent or zero are left out, so the line may hold
 * just the date.
 */
#include "features/journal/services/daily_memory_stamp.h"

#include "core/json/json.h"
#include "core/l10n/app_text.h"
#include "features/journal/models/journal_entry.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/services/parenting_insights.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/due_date_provider.h"

static QStringList ofPregnancy(QDate day) {
  QStringList parts;
  if (const auto dueDate = read(dueDateProvider)) {
    // Counts back from the due date as day 280: ten days before it gives 270, which is 38 weeks
    // and 4 days. Up to 14 days past it still count.
    const auto pregnant = 280 - day.daysTo(*dueDate);
    if (pregnant >= 0 && pregnant <= 294)
      parts += AppText::translate("孕 {0} 周 {1} 天", {pregnant / 7, pregnant % 7});
  }
  int kicks = 0;
  for (const auto& session : read(sessionsProvider).valueOr({}))
    if (session->startTime.date() == day) kicks += session->kickCount;
  if (kicks > 0) parts += AppText::translate("记录胎动 {0} 次", {kicks});
  return parts;
}

// A day that is over counts up to its last minute.
static Instant endOf(QDate day) {
  // Read once, so that midnight cannot fall between the comparison and the result.
  const Instant now = Instant::now();
  return day == now.date() ? now : Instant(day, QTime(23, 59));
}

static QStringList ofBaby(QDate day) {
  QStringList parts;
  // One is added to the age, so 59 days read as day 60.
  if (const auto birth = read(babyBirthDateProvider); birth && *birth <= day)
    parts += AppText::translate("出生第 {0} 天", {babyAgeDays(*birth, day) + 1});
  const auto known = read(parentingDataProvider).value;
  if (!known) return parts;

  if (const auto feedings =
          ParentingInsights::onDay(known->feedings, &BabyFeedingRecord::feedTime, day).size())
    parts += AppText::translate("喂养 {0} 次", {feedings});
  if (const auto sleep = ParentingInsights::sleepDuration(*known, day, endOf(day));
      sleep >= std::chrono::minutes(1))
    parts += AppText::translate("睡眠") + " " + durationShortLabel(sleep);
  // Takes the first weight in the list that is not later than the day, so the order of the list
  // decides which one is shown.
  for (const auto& measurement : known->measurements) {
    if (measurement->metric != BabyMetric::weight || measurement->recordTime.date() > day) continue;
    parts += AppText::translate("体重") + " " + numberText(measurement->value) + " kg";
    break;
  }
  return parts;
}

QString composeDailyMemoryStamp(QDate day) {
  const bool pregnant = read(careStageProvider).value.value_or(std::nullopt) == CareStage::pregnancy;
  const QStringList parts = QStringList(journalDate(day)) + (pregnant ? ofPregnancy(day) : ofBaby(day));
  return "> " + AppText::translate("时光印记") + " · " + parts.join(" · ");
}
