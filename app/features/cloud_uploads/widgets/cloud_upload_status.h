#pragma once
#include <QVariantMap>

#include "features/cloud_uploads/services/cloud_upload_store.h"

QString cloudUploadTitle(const CloudUploadTask& task);
// What CloudUploadThumbnail shows of it.
QVariantMap cloudUploadPreview(const CloudUploadTask& task, const CloudUploadStore& store);

// How a task stands, in a few words. `active`: it is at work now, `queued`: it is one of those that follow.
QString cloudUploadLabel(const CloudUploadTask& task, bool active, bool queued);

bool cloudUploadRetired(const CloudUploadTask& task);      // nothing will ever be done for it again
bool cloudUploadCanContinue(const CloudUploadTask& task);  // a run can do something for it
