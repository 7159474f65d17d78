#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/care_sync/models/cloud_care_record.h"

// What the service is asked about care records.

// A page that still has the sum `known` comes without its records.
Job<CloudCarePage> careRecords(CloudSignIn& cloud, std::optional<QString> cursor, QByteArray known = {});
Job<CloudCareRecord> careRecord(CloudSignIn& cloud, QString id);
