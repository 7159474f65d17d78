#pragma once
#include "core/async/job.h"
#include "features/cloud_uploads/services/cloud_upload_store.h"

// The token that allows the pieces of an upload to be sent. The service gives one for each upload, and it
// lies in the system's keyring until the upload is over.

Job<std::optional<QString>> uploadToken(CloudUploadStore& store, CloudUploadTask task);
Job<> keepUploadToken(CloudUploadStore& store, CloudUploadTask task, QString token);
Job<> forgetUploadToken(CloudUploadStore& store, CloudUploadTask task);
