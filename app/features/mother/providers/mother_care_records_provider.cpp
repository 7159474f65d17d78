/*
 * Defines the two holders of mother care records and counts those of one day and stage.
 */
#include "features/mother/providers/mother_care_records_provider.h"

const Provider<MotherCareRecordsNotifier> motherCareRecordsProvider;
const RecentRecordsProvider<Records<MotherCareRecord>> recentMotherCareProvider{motherCareRecordsProvider};

int careCountOn(QDate day, MotherCareStage stage, const Records<MotherCareRecord>& records) {
  int count = 0;
  for (const auto& record : records) {  // the newest first
    // Records later than day are passed over; the first earlier one ends the count.
    if (record->recordTime.date() < day) break;
    if (record->recordTime.date() == day && record->stage == stage) ++count;
  }
  return count;
}
