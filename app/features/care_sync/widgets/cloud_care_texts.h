#pragma once
#include "features/care_sync/models/cloud_care_record.h"

// What lists say of a care record in the cloud.
QString careTitle(const QString& kind);
const char* careIcon(const QString& kind);
QString careDay(const CloudCareRecord& record);  // under which lists show it
QString careTime(const CloudCareRecord& record, const QString& form = "HH:mm");
QString careDetails(const CloudCareRecord& record);  // one line, without its time; may be empty
