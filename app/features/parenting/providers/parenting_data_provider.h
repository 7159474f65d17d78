#pragma once
#include "core/db/local_records_notifier.h"
#include "features/parenting/services/parenting_repository.h"

// The baby's records for all screens, which write through it. What cannot be saved fails with a UserFailure
// or a DatabaseError.
class ParentingNotifier : public AllRecordsNotifier<ParentingData> {
 public:
  ParentingNotifier();
  ParentingData readRecent(QDate since) override { return repository.loadRecent(since); }
  qint64 save(ParentingKind kind, const ColumnMap& record);  // gives its id, with which it can be undone
  void remove(ParentingKind kind, qint64 id);

  Job<bool> savePlan(BabySupplementPlan plan);  // false when it is saved, but nobody will be reminded of it
  Job<> removePlan(qint64 id);

 private:
  ParentingData readDatabase() override { return repository.load(); }
  bool readAhead() override { return repository.loadAhead(); }

  ParentingRepository repository;
};
extern const Provider<ParentingNotifier> parentingDataProvider;
extern const RecentRecordsProvider<ParentingData> recentParentingDataProvider;
