/*
 * Keeps the feedings, diapers and sleep checks, with one notifier and one provider for each table.
 * A notifier only tells its base class three things: the table's name, the query that reads it and
 * the member that holds a record's time. They must all belong to the same record type.
 */
#pragma once
#include "core/db/local_records_notifier.h"
#include "features/parenting/models/baby_care_record.h"

// Whoever writes one of these tables invalidates its provider.

class FeedingRecordsNotifier : public LocalRecordsNotifier<BabyFeedingRecord> {
 public:
  // Feedings go by feedTime, not by createdAt, which is a time of its own.
  FeedingRecordsNotifier()
      : LocalRecordsNotifier("baby_feeding_record", AppDatabase::queryFeedingRecords,
                             &BabyFeedingRecord::feedTime) {}
};
inline const Provider<FeedingRecordsNotifier> feedingRecordsProvider;

class DiaperRecordsNotifier : public LocalRecordsNotifier<BabyDiaperRecord> {
 public:
  DiaperRecordsNotifier()
      : LocalRecordsNotifier("baby_diaper_record", AppDatabase::queryDiaperRecords,
                             &BabyDiaperRecord::recordTime) {}
};
inline const Provider<DiaperRecordsNotifier> diaperRecordsProvider;

class SleepCheckRecordsNotifier : public LocalRecordsNotifier<BabySleepCheckRecord> {
 public:
  SleepCheckRecordsNotifier()
      : LocalRecordsNotifier("baby_sleep_check_record", AppDatabase::querySleepCheckRecords,
                             &BabySleepCheckRecord::recordTime) {}
};
inline const Provider<SleepCheckRecordsNotifier> sleepCheckRecordsProvider;
