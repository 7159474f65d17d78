#pragma once
#include "core/async/job.h"
#include "core/cloud/cloud_media.h"
#include "features/cloud_uploads/services/cloud_upload_store.h"

// The photos and videos of an own entry as they were uploaded from this machine, if the files of all of them
// are still here; else none. Each stands for itself and for its small picture, too.
Job<std::vector<CloudAttachment>> ownedMedia(CloudUploadStore& store, CloudJournal entry);
