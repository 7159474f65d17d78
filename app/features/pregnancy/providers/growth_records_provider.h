/*
 * Gives access to the stored ultrasound exams, with the exam date as their time. Adding and
 * removing only write to the database and leave the list itself alone.
 */
#pragma once
#include "core/db/local_records_notifier.h"
#include "features/pregnancy/models/fetal_growth_record.h"

class GrowthRecordsNotifier : public LocalRecordsNotifier<FetalGrowthRecord> {
 public:
  GrowthRecordsNotifier()
      : LocalRecordsNotifier("fetal_growth_record", &FetalGrowthRecord::examDate, "exam_date") {}

  void add(const FetalGrowthRecord& record) { AppDatabase::insertGrowthRecord(record.toMap()); }
  void remove(qint64 id) { AppDatabase::deleteGrowthRecord(id); }
};
extern const Provider<GrowthRecordsNotifier> growthRecordsProvider;
