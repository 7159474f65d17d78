#pragma once
#include "features/parenting/models/baby_care_record.h"
#include "features/parenting/models/parenting_record.h"

// One entry of the timeline in which all records of the baby stand together.
struct ParentingEvent {
  ParentingKind kind = ParentingKind::care;
  qint64 id = 0;
  Instant time;  // of a sleep, its start
  QString title, detail;
  ColumnMap values;  // of the record, for its editor
};

// How a stored record reads in the timeline.
ParentingEvent eventOf(const BabyFeedingRecord& feeding);
ParentingEvent eventOf(const BabyDiaperRecord& diaper);
ParentingEvent eventOf(const BabySleepRecord& sleep);
ParentingEvent eventOf(const BabyMeasurement& measurement);
ParentingEvent eventOf(const BabyDailyRecord& daily);
ParentingEvent eventOf(const BabySleepCheckRecord& check);
