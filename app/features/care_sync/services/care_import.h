#pragma once
#include "features/care_sync/services/care_step.h"
#include "features/care_sync/services/sleep_times.h"

// Brings records of the cloud into the record tables, as long as nothing that was recorded here is lost.
class CareImport {
 public:
  enum Result { saved, unchanged, needsReview };

  // Without `appliesCleanChanges` the user decides even when only the cloud has changed a record.
  explicit CareImport(bool appliesCleanChanges) : appliesCleanChanges(appliesCleanChanges) {}

  Result take(CareStep& step, const CloudCareRecord& record);

 private:
  std::optional<CareReplica> linked(CareStep& step, const CloudCareRecord& record);
  Result insert(CareStep& step, const CloudCareRecord& record);
  Result update(CareStep& step, const CareReplica& replica, const CloudCareRecord& record);
  SleepTimes& sleeps(CareStep& step);

  const bool appliesCleanChanges;
  std::optional<SleepTimes> knownSleeps;
  int edits = 0;
};
