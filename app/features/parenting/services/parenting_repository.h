#pragma once
#include "core/db/records.h"
#include "features/parenting/models/baby_care_record.h"
#include "features/parenting/models/parenting_record.h"

// All records of the baby, newest first, and the supplement plans.
struct ParentingData {
  Records<BabyFeedingRecord> feedings;
  Records<BabyDiaperRecord> diapers;
  Records<BabySleepCheckRecord> sleepChecks;
  Records<BabySleepRecord> sleeps;
  Records<BabyMeasurement> measurements;
  Records<BabyDailyRecord> dailies;
  Records<BabySupplementPlan> plans;

  std::shared_ptr<const BabySleepRecord> activeSleep() const;  // none while the baby is awake
};

// Reads and writes the baby's tables. What no screen may get around is checked here; it fails with a
// UserFailure, and nothing is written.
class ParentingRepository {
 public:
  ParentingData load();
  bool loadAhead();                       // a part of it; false: the rest takes no time
  ParentingData loadRecent(QDate since);  // see RecentRecordsNotifier

  // A record without id is new. Both give the id.
  static qint64 save(ParentingKind kind, const ColumnMap& record);
  static qint64 savePlan(const BabySupplementPlan& plan);

  // Nothing happens when it is already gone.
  static void remove(ParentingKind kind, qint64 id);
  static void removePlan(qint64 id);

  static Records<BabySupplementPlan> plans();
  static bool hasFeeding(Instant feedTime);  // at exactly this moment

 private:
  TableRecords<BabyFeedingRecord> feedings{"baby_feeding_record", &BabyFeedingRecord::feedTime, "feed_time"};
  TableRecords<BabyDiaperRecord> diapers{"baby_diaper_record", &BabyDiaperRecord::recordTime, "record_time"};
  TableRecords<BabySleepCheckRecord> sleepChecks{"baby_sleep_check_record", &BabySleepCheckRecord::recordTime,
                                                 "record_time"};
  TableRecords<BabySleepRecord> sleeps{"baby_sleep_record", &BabySleepRecord::startTime,
                                       "ifnull(end_time, '9')"};  // the one that still goes on is the last
  TableRecords<BabyMeasurement> measurements{"baby_measurement_record", &BabyMeasurement::recordTime,
                                             "record_time"};
  TableRecords<BabyDailyRecord> dailies{"baby_daily_record", &BabyDailyRecord::recordTime, "record_time"};
};
