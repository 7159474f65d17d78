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

  qint64 key() const { return id * 16 + int(kind); }  // each kind counts its own ids
};

// How a stored record reads in the timeline.
ParentingEvent eventOf(const BabyFeedingRecord& feeding);
ParentingEvent eventOf(const BabyDiaperRecord& diaper);
ParentingEvent eventOf(const BabySleepRecord& sleep);
ParentingEvent eventOf(const BabyMeasurement& measurement);
ParentingEvent eventOf(const BabyDailyRecord& daily);
ParentingEvent eventOf(const BabySleepCheckRecord& check);

QString spanText(const BabySleepRecord& sleep);  // 03/01 22:30 → 03/02 06:10
