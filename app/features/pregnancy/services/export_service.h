#pragma once
#include "core/async/job.h"
#include "core/db/records.h"
#include "features/pregnancy/models/fetal_growth_record.h"
#include "features/pregnancy/models/session.h"

// Hands what the doctor may want to see to the user: a table for spreadsheets and an English page for
// printing. Done when the user has finished with both files.
class ExportService {
 public:
  static Job<> shareSessions(Records<KickSession> newestFirst);
  static Job<> shareGrowthRecords(Records<FetalGrowthRecord> newestFirst);
};
