#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_uploads/services/cloud_upload_store.h"

// What uploads leave on this machine, and how it goes.

// Removes the token and, unless it stays, the file. What is gone already is no failure; whatever else goes
// wrong is "media_cleanup_failed".
Job<> clearUpload(CloudUploadStore& store, QString id, bool keepsFile = false);

// Clears the uploads that belong to an entry by now, once the cloud has taken them over for sure, and gives
// their number. In the workspace with which the program is used their files stay, to be shown.
Job<int> cleanPublished(CloudUploadStore& store, std::shared_ptr<CloudSignIn> cloud, bool keepsFiles);

// Such a file, every byte of it; none when there is none, or when its entry does not show it.
Job<std::optional<QString>> localPublishedFile(CloudUploadStore& store, QString entryId, QString mediaId);
