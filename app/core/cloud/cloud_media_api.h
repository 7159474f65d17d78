#pragma once
#include "core/cloud/cloud_media_file.h"
#include "core/cloud/cloud_sign_in.h"
#include "core/cloud/cloud_upload.h"

Job<CloudUploadStatus> uploadStatus(CloudSignIn& cloud, CloudUploadInput input);
Job<std::optional<CloudUploadAsset>> uploadAsset(CloudSignIn& cloud, CloudUploadInput input);

// For whom a photo or video is fetched: whoever may read this entry, or this post, of the community.
struct CloudMediaReader {
  std::optional<QString> entryId, postId;
};
Job<CloudMediaAccess> mediaAccess(CloudSignIn& cloud, QString mediaId, CloudMediaVariant variant,
                                  CloudMediaReader reader);

// Fetches what the right is for: it is whole, and as the service has described it. The file goes with the
// last pointer to it.
Job<std::shared_ptr<CloudMediaFile>> fetchMedia(CloudSignIn& cloud, CloudMediaAccess access,
                                                Cancellation until,
                                                std::function<void(double part)> progress = {});
Job<QByteArray> fetchMediaBytes(CloudSignIn& cloud, CloudMediaAccess access, Cancellation until);
