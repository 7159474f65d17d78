/*
 * Turns the service's descriptions of processed photos and videos, and of the rights to fetch
 * them, into checked values. A table fixes what each rendition may be;
 * CloudMediaVariant::fromMap() holds a reply to its row, and both CloudAttachment and
 * CloudMediaAccess read their variants through it. What toMap() writes has the keys that fromMap()
 * demands, so a stored value can be read again under the same rules.
 */
#include "core/cloud/cloud_media.h"

#include <QRegularExpression>

#include "core/cloud/cloud_map.h"
#include "core/cloud/cloud_upload.h"

using namespace std::chrono_literals;

// What each name fixes.
static constexpr struct Rendition {
  const char *name, *mimeType, *provenance;
  // Upper limits, inclusive: 2 << 20 allows 2,097,152 bytes. A longestMs of 0 marks a still
  // picture.
  qint64 mostBytes, longestSide, longestMs;
} renditions[] = {
    {"photo", "image/png", "decoded_png_no_metadata", 128 << 20, 32'000'000, 0},
    {"thumbnail", "image/png", "resized_png_no_metadata", 2 << 20, 640, 0},
    {"video", "video/mp4", "transcoded_h264_aac_sdr_1920_30fps", 250 << 20, 1920, 180'150},
    {"poster", "image/png", "video_first_frame_no_metadata", 2 << 20, 640, 0},
};

CloudMediaVariant CloudMediaVariant::fromMap(const Json& map) {
  const CloudMap from(map);
  from.requireKeys(
      {"name", "mime_type", "checksum", "provenance", "bytes", "width", "height", "duration_ms"});
  const QString name = from.oneOf("name", {"photo", "thumbnail", "video", "poster"});
  // The search can't miss, because oneOf() has let through just the four names in the table. A
  // name added there needs a row here, or this would dereference the end.
  const Rendition& rules =
      *std::ranges::find_if(renditions, [&](const Rendition& one) { return name == one.name; });
  // A video must last from 1 to 180,150 ms, while a picture must state exactly 0.
  const qint64 shortest = rules.longestMs ? 1 : 0;
  const CloudMediaVariant variant{.name = name,
                                  .mimeType = from.oneOf("mime_type", {rules.mimeType}),
                                  .checksum = from.text("checksum"),
                                  .provenance = from.oneOf("provenance", {rules.provenance}),
                                  .bytes = from.integer("bytes", 1, rules.mostBytes),
                                  .width = from.integer("width", 1, rules.longestSide),
                                  .height = from.integer("height", 1, rules.longestSide),
                                  .durationMs = from.integer("duration_ms", shortest, rules.longestMs)};
  // The side limit alone would let a photo be huge both ways, so the area is bounded too: 8000 by
  // 4000 passes, 8000 by 4001 doesn't. With sides of at most 32,000,000 the product fits easily in
  // 64 bits.
  from.require(isSha256(variant.checksum) && variant.width * variant.height <= 32'000'000);
  return variant;
}

Json CloudMediaVariant::toMap() const {
  return {{"name", name},   {"mime_type", mimeType}, {"checksum", checksum}, {"provenance", provenance},
          {"bytes", bytes}, {"width", width},        {"height", height},     {"duration_ms", durationMs}};
}

CloudAttachment CloudAttachment::fromMap(const Json& map) {
  const CloudMap from(map);
  from.requireKeys({"id", "kind", "quality", "variants"});
  CloudAttachment result{.id = from.id("id"),
                         .kind = from.oneOf("kind", {"photo", "video"}),
                         .quality = from.oneOf("quality", {"processed-v1"})};
  for (const Json& variant : from.list("variants", 2))
    result.variants.push_back(CloudMediaVariant::fromMap(variant));
  // The count is tested first, as the indexing relies on it. The order is fixed as well: a video
  // is followed by its poster, a photo by its thumbnail.
  from.require(result.variants.size() == 2 && result.variants[0].name == result.kind &&
               result.variants[1].name == (result.isVideo() ? "poster" : "thumbnail"));
  return result;
}

Json CloudAttachment::toMap() const {
  Json list = Json::array();
  for (const auto& variant : variants) list.push_back(variant.toMap());
  return {{"id", id}, {"kind", kind}, {"quality", quality}, {"variants", list}};
}

Instant grantEnd(const CloudMap& from, Instant::Duration ahead) {
  constexpr auto longest = 180s, inaccuracy = 1s;  // the service tells its time in whole seconds
  // Shifts the end to the clock here before comparing. If this clock is 5 s ahead and the service
  // says 12:03:00 at its 12:00:00, the end is 12:03:05 and now is 12:00:05; that is below the
  // limit of 12:03:06 and passes.
  const Instant end = from.instant("expires_at") + ahead, now = Instant::now();
  from.require(end > now && end < now + longest + inaccuracy);
  return end;
}

CloudMediaAccess CloudMediaAccess::fromMap(const Json& map, const QString& mediaId,
                                           const CloudSession& session, const CloudMediaVariant& variant,
                                           Instant::Duration ahead) {
  static const QRegularExpression token(QRegularExpression::anchoredPattern("[A-Za-z0-9_-]{64,2048}"));
  const CloudMap from(map);
  from.requireKeys({"access_token", "expires_at", "variant"});
  // The reply doesn't name the medium, so mediaId and session are taken from the caller, who must
  // pass those it asked with.
  const CloudMediaAccess access{.accessToken = from.text("access_token"),
                                .mediaId = mediaId,
                                .session = session,
                                .expiresAt = grantEnd(from, ahead),
                                .variant = CloudMediaVariant::fromMap(from.object("variant"))};
  // The variant must equal the expected one in each field, since its size and checksum later
  // decide whether the fetched bytes are accepted.
  from.require(token.match(access.accessToken).hasMatch() && access.variant == variant);
  return access;
}
