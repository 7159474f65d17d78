#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/care_sync/models/cloud_care_record.h"

// What the service is asked about care records.

Job<CloudCarePage> careRecords(CloudSignIn& cloud, std::optional<QString> cursor);
Job<CloudCareRecord> careRecord(CloudSignIn& cloud, QString id);
