/*
 * Declares the list of mother care records and a count by day and stage. The notifier's add and
 * remove go straight to the database and do not touch a held list here.
 */
#pragma once
#include "core/db/local_records_notifier.h"
#include "features/mother/models/mother_care_record.h"

class MotherCareRecordsNotifier : public LocalRecordsNotifier<MotherCareRecord> {
 public:
  MotherCareRecordsNotifier()
      : LocalRecordsNotifier("mother_care_record", &MotherCareRecord::recordTime, "record_time") {}

  /* The id is left to the database, remove() needs it. */
  void add(const MotherCareRecord& record) { AppDatabase::insertMotherCareRecord(record.toMap()); }
  void remove(qint64 id) { AppDatabase::deleteMotherCareRecord(id); }
};
extern const Provider<MotherCareRecordsNotifier> motherCareRecordsProvider;
extern const RecentRecordsProvider<Records<MotherCareRecord>> recentMotherCareProvider;

int careCountOn(QDate day, MotherCareStage stage, const Records<MotherCareRecord>& records);
