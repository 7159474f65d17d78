#pragma once
#include "features/account_sync/models/cloud_care_record.h"

// What lists say of a care record in the cloud.
QString careTitle(const QString& kind);
const char* careIcon(const QString& kind);
QString careDetails(const CloudCareRecord& record);  // one line, without its time; may be empty
