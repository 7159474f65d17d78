#include "features/mother/providers/mother_care_records_provider.h"

const Provider<MotherCareRecordsNotifier> motherCareRecordsProvider;
