/*
 * Works out the days of pregnancy, of the baby and of the mother apart from one another, so
 * several can be set at once.
 */
#include "features/knowledge/models/stage_coordinate.h"

static constexpr int fullTerm = 280, lastPregnancyDay = 294;
static constexpr int lastCorrectedDay = 730, earliestBirth = 140;  // days old, days before the due date

StageCoordinate StageCoordinate::compute(std::optional<QDate> birth, std::optional<QDate> due, QDate today,
                                         std::optional<QDate> postpartumStart, bool useCorrectedAge) {
  StageCoordinate result;
  if (due) {
    // Past the due date daysTo is negative: 10 days after it gives 290.
    const qint64 day = fullTerm - today.daysTo(*due);
    if (day >= 0 && day <= lastPregnancyDay) result.pregnancyDay = int(day);
  }
  if (birth && birth <= today) {
    const int age = int(birth->daysTo(today));
    const qint64 early = due ? birth->daysTo(*due) : 0;
    result.corrected = useCorrectedAge && age <= lastCorrectedDay && early >= 1 && early <= earliestBirth;
    // Born 30 days early and now 20 days old, the baby stays at 0 instead of -10.
    result.babyDay = result.corrected ? std::max(0, age - int(early)) : age;
    result.postpartumDay = age;
  }
  if (postpartumStart && postpartumStart <= today) result.postpartumDay = int(postpartumStart->daysTo(today));
  return result;
}
