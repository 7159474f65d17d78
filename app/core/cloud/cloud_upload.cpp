/*
 * Reads what the cloud says about an upload and holds it against the file as it was declared. The
 * CloudUploadInput is the measure for the rest: it fixes the number and size of the chunks, and a
 * status or an asset that belongs to another upload is refused. A status tells which chunks have
 * arrived, an asset what became of the file afterwards.
 */
#include "core/cloud/cloud_upload.h"

#include <QRegularExpression>

#include "core/cloud/cloud_map.h"

static constexpr auto wrong = "invalid_upload_response";

bool isSha256(const QString& text) {
  // Lower case only, as toHex() writes it, since checksums are compared as plain text.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[0-9a-f]{64}"));
  return form.match(text).hasMatch();
}

static QString failureCodeIn(const CloudMap& from) {
  // The pattern lets an empty code through.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[a-z_]{0,64}"));
  const QString code = from.text("failure_code");
  from.require(form.match(code).hasMatch());
  return code;
}

CloudUploadInput CloudUploadInput::fromMap(const Json& map) {
  const CloudMap from(map, wrong);
  // A missing purpose means the journal, which is why toMap() writes none for it. Any other value
  // than "journal" has to be "community".
  const bool forCommunity = from.textOrNone("purpose").value_or("journal") != "journal";
  if (forCommunity) from.oneOf("purpose", {"community"});
  const CloudUploadInput input{
      .id = from.id("id"),
      .babyId = forCommunity ? from.textOrNone("baby_id").value_or("") : from.id("baby_id"),
      .mimeType = from.oneOf("mime_type", {"image/png", "video/mp4"}),
      .bytes = from.integer("bytes", 1),
      .checksum = from.text("checksum")};
  // In MiB. The community has one limit for photos and videos alike: 64 * 1024 * 1024 = 67108864
  // bytes pass, one more does not.
  const qint64 most = forCommunity ? 64 : input.isPhoto() ? 128 : 250;
  from.require(isSha256(input.checksum) && input.bytes <= most * 1024 * 1024 &&
               forCommunity == input.babyId.isEmpty());
  return input;
}

Json CloudUploadInput::toMap() const {
  const Json owner = babyId.isEmpty() ? Json{{"purpose", "community"}} : Json{{"baby_id", babyId}};
  Json map = {{"id", id}};
  map.update(owner);
  map.update({{"mime_type", mimeType}, {"bytes", bytes}, {"checksum", checksum}});
  return map;
}

qint64 CloudUploadInput::chunkBytes(qint64 index) const {
  // The last chunk takes what is left: 10 MiB make three chunks of 4, 4 and 2 MiB. With exactly 8
  // MiB there are two, and the last is a full one.
  return index == chunks() - 1 ? bytes - index * chunkSize : chunkSize;
}

CloudUploadChunk CloudUploadChunk::fromMap(const Json& map, const CloudUploadInput& input) {
  const CloudMap from(map, wrong);
  from.requireKeys({"index", "bytes", "checksum"});
  const qint64 index = from.integer("index", 0, input.chunks() - 1);
  const qint64 size = input.chunkBytes(index);
  // Least and most are the same, so only the size that follows from the index is accepted.
  const CloudUploadChunk chunk{index, from.integer("bytes", size, size), from.text("checksum")};
  from.require(isSha256(chunk.checksum));
  return chunk;
}

Json CloudUploadChunk::toMap() const { return {{"index", index}, {"bytes", bytes}, {"checksum", checksum}}; }

CloudUploadStatus CloudUploadStatus::fromMap(const Json& map, const CloudUploadInput& input,
                                             const QString& accountId) {
  const CloudMap from(map, wrong);
  // The status repeats the declaration among its own keys, so the same map is read as an input and
  // compared whole.
  from.require(CloudUploadInput::fromMap(map) == input && from.id("account_id") == accountId);
  // Called for its check alone: with another chunk size the indexes would mean other parts of the
  // file.
  from.integer("chunk_size", CloudUploadInput::chunkSize, CloudUploadInput::chunkSize);
  CloudUploadStatus status{.state = from.oneOf("state", {"uploading", "queued", "verifying", "quarantined",
                                                         "failed", "cancelled", "expired"}),
                           .failureCode = failureCodeIn(from),
                           .expiresAt = from.instant("expires_at"),
                           .retained = from.truth("retained")};
  for (const Json& chunk : from.list("received", input.chunks())) {
    status.received.push_back(CloudUploadChunk::fromMap(chunk, input));
    const auto& all = status.received;
    // Indexes have to rise, which also rules out duplicates that receivedBytes() would count
    // twice. Gaps are fine: 0, 2 passes, while 0, 2, 2 and 2, 0 fail.
    from.require(all.size() == 1 || all.back().index > all[all.size() - 2].index);
  }
  return status;
}

bool CloudUploadStatus::ended() const {
  // "failed" does not end an upload by itself; it ends when its time is over and it is not
  // retained.
  return state == "cancelled" || state == "expired" || (!retained && expiresAt <= Instant::now());
}

qint64 CloudUploadStatus::receivedBytes() const {
  qint64 sum = 0;
  for (const auto& chunk : received) sum += chunk.bytes;
  return sum;
}

const CloudUploadChunk* CloudUploadStatus::find(qint64 index) const {
  // The pointer leads into `received` and holds only as long as that vector is neither changed nor
  // destroyed.
  const auto found = std::ranges::find(received, index, &CloudUploadChunk::index);
  return found == received.end() ? nullptr : &*found;
}

CloudUploadAsset CloudUploadAsset::fromMap(const Json& map, const CloudUploadInput& input) {
  const CloudMap from(map, wrong);
  from.require(from.id("id") == input.id);
  CloudUploadAsset asset{
      .state = from.oneOf("state", {"queued", "processing", "ready", "failed", "cancelled", "expired"}),
      .failureCode = failureCodeIn(from),
      .attempts = from.integer("attempts", 0, 3)};
  const QString quality = from.oneOf("quality", {"processed-v1"});
  const Json& variants = from.list("variants");
  // Variants before the asset is ready contradict its state. In that case the attachment stays
  // empty.
  from.require(asset.state == "ready" || variants.empty());
  if (asset.state == "ready")
    asset.attachment = CloudAttachment::fromMap({{"id", input.id},
                                                 {"kind", input.isPhoto() ? "photo" : "video"},
                                                 {"quality", quality},
                                                 {"variants", variants}});
  return asset;
}
