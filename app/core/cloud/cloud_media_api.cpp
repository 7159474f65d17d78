/*
 * Asks the service about uploads and fetches processed media. A fetch takes two steps:
 * mediaAccess() obtains a short-lived right for one rendition, then fetchMedia() or
 * fetchMediaBytes() spends it, both through fetchInto(), which streams into a file or into memory
 * and checks the result. These are coroutines that hold the CloudSignIn by reference, so it must
 * outlive the jobs.
 */
#include "core/cloud/cloud_media_api.h"

using namespace std::chrono_literals;

Job<CloudUploadStatus> uploadStatus(CloudSignIn& cloud, CloudUploadInput input) {
  const Json reply = co_await cloud.get("/v1/media/uploads/" + input.id);
  auto status = CloudUploadStatus::fromMap(reply, input, cloud.session.accountId);
  // The end arrives in the service's time and is moved to the clock here, so that it can be
  // compared with Instant::now().
  status.expiresAt = cloud.api->byClockHere(status.expiresAt);
  co_return status;
}

Job<std::optional<CloudUploadAsset>> uploadAsset(CloudSignIn& cloud, CloudUploadInput input) {
  try {
    const Json reply = co_await cloud.get("/v1/media/uploads/" + input.id + "/asset");
    co_return CloudUploadAsset::fromMap(reply, input);
  } catch (const CloudFailure& failure) {
    // Just this pair means that there is no asset. A 404 with another code, or any other failure,
    // goes on to the caller.
    if (failure.status != 404 || failure.code != "not_found") throw;
    co_return std::nullopt;
  }
}

Job<CloudMediaAccess> mediaAccess(CloudSignIn& cloud, QString mediaId, CloudMediaVariant variant,
                                  CloudMediaReader reader) {
  // Checked before it becomes part of the path; a malformed id fails without a request.
  require(cloudID(mediaId));
  Json question = {{"variant", variant.name}};
  for (const auto& [key, id] : {std::pair("entry_id", reader.entryId), {"post_id", reader.postId}}) {
    // An absent id is left out of the question rather than sent as null.
    if (!id) continue;
    require(cloudID(*id));
    question[key] = *id;
  }
  const Json reply = co_await cloud.ask("/v1/media/uploads/" + mediaId + "/access", question);
  co_return CloudMediaAccess::fromMap(reply, mediaId, cloud.session, variant, cloud.api->ahead());
}

// `Kept` is where it goes: a CloudMediaFile, or what can do the same.
template<class Kept>
static Job<> fetchInto(CloudSignIn& cloud, std::shared_ptr<Kept> kept, CloudMediaAccess access,
                       Cancellation until, std::function<void(double part)> progress = {}) {
  const CloudMediaVariant& wanted = access.variant;
  // Both tests run before anything is sent: a right given to another session, or one whose end has
  // come, costs no request.
  require(access.session.sameCredential(cloud.session), "identity_mismatch");
  require(access.expiresAt > Instant::now(), "media_access_invalid");
  // The copy of the shared pointer keeps the target alive for as long as the callback exists. With
  // 5 of 20 MB written, progress receives 0.25.
  const auto take = [=, bytes = wanted.bytes](const QByteArray& piece) {
    kept->write(piece);
    if (progress) progress(double(kept->bytes()) / double(bytes));
  };
  co_await cloud.send({.method = "GET",
                       .path = "/v1/media/uploads/" + access.mediaId + "/content/" + wanted.name,
                       .headers = {{"Media-Access", access.accessToken.toUtf8()}},
                       .file = CloudFile{.bytes = wanted.bytes,
                                         .type = wanted.mimeType.toUtf8(),
                                         .take = take,
                                         .headers = {{"Cache-Control", "no-store"}}},
                       .until = until,
                       .limit = 120s});
  kept->finish();
  // Size and hash are compared once all pieces are in. On a mismatch this throws, so the callers
  // never reach their co_return and hand out nothing.
  require(kept->bytes() == wanted.bytes && kept->sha256() == wanted.checksum, "media_corrupt");
}

Job<std::shared_ptr<CloudMediaFile>> fetchMedia(CloudSignIn& cloud, CloudMediaAccess access,
                                                Cancellation until,
                                                std::function<void(double part)> progress) {
  const auto file = std::make_shared<CloudMediaFile>(access.variant.isVideo() ? "media.mp4" : "media.png");
  co_await fetchInto(cloud, file, access, until, progress);
  co_return file;
}

// The target in memory, with the four methods that fetchInto() calls on a CloudMediaFile; a change
// to what it calls must be made in both.
struct MediaBytes {
  void write(const QByteArray& piece) {
    all += piece;
    hash.addData(piece);  // all of a large photo at its end would stop the window
  }
  void finish() {}
  qint64 bytes() const { return all.size(); }
  QString sha256() const { return QString::fromLatin1(hash.result().toHex()); }

  QByteArray all;
  QCryptographicHash hash{QCryptographicHash::Sha256};
};

Job<QByteArray> fetchMediaBytes(CloudSignIn& cloud, CloudMediaAccess access, Cancellation until) {
  const auto memory = std::make_shared<MediaBytes>();
  co_await fetchInto(cloud, memory, access, until);
  // QByteArray shares its data implicitly, so returning it doesn't duplicate the bytes.
  co_return memory->all;
}
