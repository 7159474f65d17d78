#pragma once
#include "core/async/job.h"
#include "features/parenting/services/parenting_repository.h"

// Hands a day to the user, for the doctor: a table for spreadsheets and a text. Done when the user has
// finished with both files.
class ParentingExportService {
 public:
  static Job<> share(ParentingData data, QDate day, QString babyName);
};
