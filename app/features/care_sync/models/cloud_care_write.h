#pragma once
#include "core/cloud/cloud_write.h"
#include "features/care_sync/models/care_content.h"

// The request that saves a care record in the cloud as its next version, or deletes it.
CloudWrite careWrite(const QString& id, const QString& babyId, const CareContent& content, qint64 baseVersion,
                     bool deletes = false);
CloudWrite storedCareWrite(const QString& id, const QString& body, const QString& key);

// Why the service does not do it, however often the same is sent.
bool isCareConflict(const CloudFailure& failure);  // it has another version by now, or has deleted the record
bool isCareRefusal(const CloudFailure& failure);   // it does not take what the record says
