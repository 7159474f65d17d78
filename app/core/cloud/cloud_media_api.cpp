#include "core/cloud/cloud_media_api.h"

Job<CloudUploadStatus> uploadStatus(CloudSignIn& cloud, CloudUploadInput input) {
  const Json reply = co_await cloud.get("/v1/media/uploads/" + input.id);
  co_return CloudUploadStatus::fromMap(reply, input, cloud.session.accountId);
}

Job<std::optional<CloudUploadAsset>> uploadAsset(CloudSignIn& cloud, CloudUploadInput input) {
  try {
    const Json reply = co_await cloud.get("/v1/media/uploads/" + input.id + "/asset");
    co_return CloudUploadAsset::fromMap(reply, input);
  } catch (const CloudFailure& failure) {
    if (failure.status != 404 || failure.code != "not_found") throw;
    co_return std::nullopt;
  }
}

Job<CloudMediaAccess> mediaAccess(CloudSignIn& cloud, QString mediaId, CloudMediaVariant variant,
                                  CloudMediaReader reader) {
  require(cloudID(mediaId));
  Json question = {{"variant", variant.name}};
  for (const auto& [key, id] : {std::pair("entry_id", reader.entryId), {"post_id", reader.postId}}) {
    if (!id) continue;
    require(cloudID(*id));
    question[key] = *id;
  }
  const Json reply = co_await cloud.ask("/v1/media/uploads/" + mediaId + "/access", question);
  co_return CloudMediaAccess::fromMap(reply, mediaId, cloud.session, variant);
}
