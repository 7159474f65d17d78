/*
 * Takes uploads in pieces, checks and processes them, and sends the results to whoever holds a
 * grant. An upload goes from uploading through queued and verifying to quarantined; processing
 * then has its own states, from queued through processing to ready or failed. The client's
 * questions in readUpload() and readAsset() move these steps on, so no timer or thread is needed.
 * grantMedia() issues a token, and sendMedia() compares it with the session, the medium and the
 * variant. What a version of an entry names is kept from expiry and cancelling.
 */
#include <QBuffer>
#include <QImage>

#include "cloud/routes.h"
#include "core/cloud/cloud_map.h"
#include "features/cloud_media/models/cloud_journal_media.h"
#include "support/test_media.h"

using namespace std::chrono_literals;

// Photos and videos: they come in pieces, are processed, and go out by short-lived grants.

static QByteArray sha256(const QByteArray& bytes) {
  // Gives lower-case hex, and the checksums from clients are compared with it as text, so they
  // must be written the same way.
  return QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex();
}

// Once an entry names it, it stays as long as that does.
static bool isRetained(const ServiceState& state, const QString& id) {
  // Older versions count too: a medium that an edit took out of an entry stays as long as the
  // entry does, even in the trash.
  return std::ranges::any_of(state.entries, [&](const auto& entry) {
    return std::ranges::any_of(entry.second.versions,
                               [&](const CloudJournal& version) { return version.mediaIds.contains(id); });
  });
}

// Expiry is worked out here on access. Past expiresAt the state becomes expired, unless the upload
// was cancelled or an entry names it, so a handler that depends on the state must get the medium
// through here first. Somebody else's upload gives the same 404 as a missing one.
static ServiceMedia& ownMedia(ServiceState& state, const ServiceCall& call) {
  const auto found = state.media.find(call.id());
  if (found == state.media.end() || found->second.ownerId != call.accountId())
    throw Refusal{404, "not_found"};
  ServiceMedia& media = found->second;
  if (media.state != "cancelled" && media.expiresAt <= Instant::now() && !isRetained(state, call.id()))
    media.state = "expired";
  return media;
}

// received lists the pieces that are there with their checksums, so an interrupted client can tell
// which ones it still has to send.
static Json statusOf(const ServiceState& state, const ServiceMedia& media) {
  Json received = Json::array();
  for (const auto& [index, chunk] : media.chunks)
    received.push_back(CloudUploadChunk{index, chunk.size(), sha256(chunk)}.toMap());
  Json status = media.input.toMap();
  status.update({{"account_id", media.ownerId},
                 {"chunk_size", CloudUploadInput::chunkSize},
                 {"state", media.state},
                 {"failure_code", media.failureCode},
                 {"expires_at", asText(media.expiresAt)},
                 {"retained", isRetained(state, media.input.id)},
                 {"received", received}});
  return proven(status,
                [&](const Json& reply) { CloudUploadStatus::fromMap(reply, media.input, media.ownerId); });
}

static Json startUpload(ServiceState& state, const ServiceCall& call) {
  const auto input = CloudUploadInput::fromMap(call.body);
  // The body must come back unchanged from the model, so a key that the model drops is refused and
  // not silently lost.
  if (input.toMap() != call.body) throw Refusal{400, "invalid_upload"};
  // Checked before the place is taken, so a refusal leaves no empty upload under this id.
  if (!input.babyId.isEmpty()) ownBaby(state, input.babyId, call.accountId());
  // try_emplace() leaves an upload that already has this id untouched, so a second start cannot
  // replace its pieces or its token.
  const auto [place, isNew] = state.media.try_emplace(input.id);
  if (!isNew) throw Refusal{409, "upload_exists"};
  place->second = {.ownerId = call.accountId(),
                   .input = input,
                   .token = randomToken(),
                   .expiresAt = Instant::now() + 7 * 24h};
  // takeChunk() and completeUpload() ask for this token, and later status replies do not repeat
  // it, so the client must keep it.
  return {{"upload", statusOf(state, place->second)}, {"upload_token", place->second.token}};
}

static Json readUpload(ServiceState& state, const ServiceCall& call) {
  ServiceMedia& media = ownMedia(state, call);
  // The reply is made before the state moves on, so a client that asks three times after
  // completing sees queued, verifying and quarantined.
  const Json status = statusOf(state, media);
  if (media.state == "queued")
    media.state = "verifying";
  else if (media.state == "verifying")
    media.state = "quarantined";  // whole, but nobody may see it yet
  return status;
}

static ServiceReply takeChunk(ServiceState& state, const ServiceCall& call) {
  ServiceMedia& media = ownMedia(state, call);
  const QByteArray& bytes = call.request.body;
  const qint64 index = call.ids[1].toLongLong();
  if (headerOf(call.request, "upload-token") != media.token) throw Refusal{403, "upload_token_invalid"};
  if (media.state != "uploading") throw Refusal{409, "upload_state_conflict"};
  // The index is compared with the number of pieces first, so chunkBytes() is not asked about one
  // past the end. The length must be exact, as completeUpload() counts the pieces and not their
  // bytes.
  if (index >= media.input.chunks() || bytes.size() != media.input.chunkBytes(index) ||
      headerOf(call.request, "x-chunk-sha256") != sha256(bytes))
    throw Refusal{400, "invalid_upload_chunk"};
  // Stored under its index, so a piece sent again takes the place of the first and is not counted
  // twice.
  media.chunks[index] = bytes;
  return {.body = writeJson(CloudUploadChunk{index, bytes.size(), sha256(bytes)}.toMap()).toUtf8()};
}

static QByteArray wholeFile(const ServiceMedia& media) {
  QByteArray whole;
  for (const auto& [index, chunk] : media.chunks) whole += chunk;
  return whole;
}

static Json completeUpload(ServiceState& state, const ServiceCall& call) {
  ServiceMedia& media = ownMedia(state, call);
  if (CloudMap(call.body, "invalid_upload").text("upload_token") != media.token)
    throw Refusal{403, "upload_token_invalid"};
  if (media.state != "uploading") throw Refusal{409, "upload_state_conflict"};
  if (qint64(media.chunks.size()) != media.input.chunks()) throw Refusal{409, "upload_incomplete"};
  // The pieces were checked one by one as they came; this compares the joined file with the
  // checksum given at the start.
  const bool whole = sha256(wholeFile(media)) == media.input.checksum.toUtf8();
  // A wrong checksum is not a refusal but a normal reply with the state failed. As the upload is
  // then no longer in the state uploading, takeChunk() accepts no further pieces for it.
  media.state = whole ? "queued" : "failed";
  media.failureCode = whole ? "" : "checksum_mismatch";
  return statusOf(state, media);
}

static QByteArray asPng(const QImage& picture) {
  QBuffer png;
  picture.save(&png, "PNG");
  return png.data();
}

static CloudMediaVariant variant(const char* name, const char* provenance, const QByteArray& bytes,
                                 QSize size, qint64 durationMs = 0) {
  // A duration of 0, the default, marks a picture, so a video must be passed with its length.
  return {.name = name,
          .mimeType = durationMs ? "video/mp4" : "image/png",
          .checksum = sha256(bytes),
          .provenance = provenance,
          .bytes = bytes.size(),
          .width = size.width(),
          .height = size.height(),
          .durationMs = durationMs};
}

// Makes two files: the joined upload, passed on unchanged as photo or video, and a small PNG for
// the preview. It returns false if no picture can be read, and then leaves the medium as it was.
static bool process(ServiceMedia& media) {
  const QByteArray whole = wholeFile(media);
  const bool video = !media.input.isPhoto();
  const auto film = video ? videoIn(whole) : TestVideo();
  const QImage picture = video ? film.firstFrame : QImage::fromData(whole, "PNG");
  if (picture.isNull()) return false;
  // scaled() would also enlarge a small picture, hence the test. 1280 by 960 becomes 640 by 480,
  // while 500 by 400 stays as it is.
  const QImage small = picture.width() > 640 || picture.height() > 640
                           ? picture.scaled(640, 640, Qt::KeepAspectRatio, Qt::SmoothTransformation)
                           : picture;
  const QByteArray png = asPng(small);
  const CloudMediaVariant first =
      video ? variant("video", "transcoded_h264_aac_sdr_1920_30fps", whole, picture.size(), film.milliseconds)
            : variant("photo", "decoded_png_no_metadata", whole, picture.size());
  const CloudMediaVariant second =
      variant(video ? "poster" : "thumbnail",
              video ? "video_first_frame_no_metadata" : "resized_png_no_metadata", png, small.size());
  // The keys are the names of the variants, because sendMedia() finds the bytes by the name in the
  // request.
  media.files = {{first.name, whole}, {second.name, png}};
  media.attachment = {media.input.id, first.name, "processed-v1", {first, second}};
  return true;
}

static Json assetOf(const ServiceMedia& media) {
  // There is no attachment before process() has succeeded or after a cancel; the list is then
  // empty.
  const Json variants = media.attachment ? media.attachment->toMap().at("variants") : Json::array();
  return proven({{"id", media.input.id},
                 {"quality", "processed-v1"},
                 {"state", media.processing},
                 {"attempts", media.attempts},
                 {"failure_code", media.processing == "failed" ? "media_decode_failed" : ""},
                 {"variants", variants}},
                [&](const Json& reply) { CloudUploadAsset::fromMap(reply, media.input); });
}

static Json processUpload(ServiceState& state, const ServiceCall& call) {
  ServiceMedia& media = ownMedia(state, call);
  const CloudMap from(call.body, "invalid_upload");
  from.requireKeys({"quality", "accept_processed_copy"});
  from.oneOf("quality", {"processed-v1"});
  from.require(from.truth("accept_processed_copy"));
  if (media.state != "quarantined") throw Refusal{409, "upload_state_conflict"};
  // The first request and one after a failure start an attempt. Asked again while the work is
  // queued, processing or ready, it changes nothing and returns the present asset.
  if (media.processing.isEmpty() || media.processing == "failed") {
    media.processing = "queued";
    media.attempts++;
  }
  return assetOf(media);
}

// Each question finds the work a step further.
static Json readAsset(ServiceState& state, const ServiceCall& call) {
  ServiceMedia& media = ownMedia(state, call);
  if (media.processing.isEmpty()) throw Refusal{404, "not_found"};
  // Taken before the step, as in readUpload(). Three questions after processUpload() give queued,
  // processing and then ready or failed; process() runs during the second, whose reply still says
  // processing.
  const Json asset = assetOf(media);
  if (media.processing == "queued")
    media.processing = "processing";
  else if (media.processing == "processing")
    media.processing = process(media) ? "ready" : "failed";
  return asset;
}

static Json cancelUpload(ServiceState& state, const ServiceCall& call) {
  ServiceMedia& media = ownMedia(state, call);
  // journalMedia() reads the attachment of a named medium without asking whether it is there, so
  // it must not be cleared while a version names it.
  if (isRetained(state, call.id())) throw Refusal{409, "media_in_use"};
  // The record stays without its bytes, so the id remains taken and startUpload() refuses it with
  // upload_exists.
  media.state = "cancelled";
  media.chunks.clear();
  media.files.clear();
  media.attachment.reset();
  if (!media.processing.isEmpty()) media.processing = "cancelled";
  return statusOf(state, media);
}

static bool mayFetch(const ServiceState& state, const ServiceCall& call, const ServiceMedia& media) {
  const CloudMap from(call.body, "invalid_request");
  from.allowKeys({"variant", "entry_id", "post_id"});
  // A post_id decides alone, even if an entry_id came with it. Next comes an entry that exists;
  // with none given or an unknown one, the owner of the medium is let in.
  if (const auto post = from.idOrNone("post_id"))
    return std::ranges::any_of(state.posts, [&](const ServicePost& one) {
      return one.id == *post && one.mediaIds.contains(call.id());
    });
  const auto entry = state.entries.find(from.idOrNone("entry_id").value_or(QString()));
  if (entry != state.entries.end())
    return entry->second.now().mediaIds.contains(call.id()) &&
           mayRead(state, entry->second.now(), call.accountId());
  return media.ownerId == call.accountId();
}

static Json grantMedia(ServiceState& state, const ServiceCall& call) {
  const auto found = state.media.find(call.id());
  if (found == state.media.end() || !mayFetch(state, call, found->second)) throw Refusal{404, "not_found"};
  const auto& attachment = found->second.attachment;
  // Comes after the 404, so that just those who may fetch the medium learn that it is not ready.
  if (!attachment) throw Refusal{409, "media_not_ready"};
  const QString name = call.body.at("variant").get<QString>();
  const auto wanted = std::ranges::find(attachment->variants, name, &CloudMediaVariant::name);
  if (wanted == attachment->variants.end()) throw Refusal{400, "invalid_request"};
  const QByteArray token = randomToken() + randomToken();
  // The grant is bound to the authorization header of this request. Once that header changes,
  // sendMedia() refuses the token, even within its two minutes.
  state.mediaGrants[token] = {headerOf(call.request, "authorization"), call.id(), name,
                              Instant::now() + 2min};
  return {{"access_token", token},
          {"expires_at", asText(state.mediaGrants[token].expiresAt)},
          {"variant", wanted->toMap()}};
}

// What others have put into the version of an entry that they know.
static Json journalMedia(ServiceState& state, const ServiceCall& call) {
  // eraseEntry() has taken the entry out of state.entries, so without this check an erased one
  // would look like one that is not there.
  if (state.erasures.contains(call.id())) throw Refusal{410, "record_erased"};
  const auto found = state.entries.find(call.id());
  if (found == state.entries.end() || !mayRead(state, found->second.now(), call.accountId()))
    throw Refusal{404, "not_found"};
  const CloudJournal& entry = found->second.now();
  // A missing version counts as 0. After an edit the client must read the entry again, as the
  // attachments would otherwise belong to content that it does not know.
  if (call.request.query.queryItemValue("version").toLongLong() != entry.version)
    throw Refusal{409, "version_conflict"};
  Json attachments = Json::array();
  // Both at() and the attachment can be relied on: saveEntry() accepts media that have one, and
  // cancelUpload() and eraseMediaOf() spare those that a version still names.
  for (const QString& id : entry.mediaIds) attachments.push_back(state.media.at(id).attachment->toMap());
  return proven({{"entry_id", entry.id}, {"version", entry.version}, {"attachments", attachments}},
                [&](const Json& reply) { CloudJournalMedia::fromMap(reply, entry); });
}

static ServiceReply sendMedia(ServiceState& state, const ServiceCall& call) {
  const auto grant = state.mediaGrants.find(headerOf(call.request, "media-access"));
  const auto media = state.media.find(call.id());
  // Both lookups are tested before their results are read. The cases share one 403, so the reply
  // does not say what was wrong. A grant is not removed by use and serves several requests until
  // it expires.
  if (grant == state.mediaGrants.end() || grant->second.expiresAt <= Instant::now() ||
      grant->second.session != headerOf(call.request, "authorization") ||
      grant->second.mediaId != call.id() || grant->second.variant != call.ids[1] ||
      media == state.media.end() || !media->second.attachment)
    throw Refusal{403, "media_access_invalid"};
  return fileReply(call.request, media->second.files.at(call.ids[1]),
                   call.ids[1] == "video" ? "video/mp4" : "image/png");
}

// What only it had goes with an entry.
void eraseMediaOf(ServiceState& state, const ServiceEntry& entry) {
  // The entry must already be out of state.entries, or isRetained() would find its own versions
  // and nothing would go. If two entries name a medium, it survives the first erasure and goes
  // with the second. An id that several versions name may come up again after it was removed,
  // which erase() by key allows.
  for (const CloudJournal& version : entry.versions)
    for (const QString& id : version.mediaIds)
      if (!isRetained(state, id)) state.media.erase(id);
}

// Puts a finished medium in place without any requests, with the states that an upload reaches
// after processing. Bytes that do not begin as a PNG are taken for a video.
QString CloudService::addMedia(const QString& email, const QByteArray& bytes) {
  const bool photo = bytes.startsWith("\x89PNG");
  const QString id = newCloudID();
  ServiceMedia& media = state.media[id];
  media = {.ownerId = accountOf(state, email).id,
           .input = {.id = id,
                     .mimeType = photo ? "image/png" : "video/mp4",
                     .bytes = bytes.size(),
                     .checksum = sha256(bytes)},
           .state = "quarantined",
           .expiresAt = Instant::now() + 7 * 24h,
           .processing = "ready",
           .attempts = 1};
  // process() reads the file through wholeFile(), so the bytes go in as one piece, whatever their
  // size.
  media.chunks[0] = bytes;
  if (!process(media)) qFatal("no picture");
  return id;
}

// Handlers that return a ServiceReply are entered as file, those that return Json as answer. The #
// stands for the second id, call.ids[1]: the index of a piece or the name of a variant.
std::vector<ServiceRoute> mediaRoutes() {
  return {
      {"POST /v1/media/uploads", startUpload},
      {"GET /v1/media/uploads/*", readUpload},
      {.line = "PUT /v1/media/uploads/*/chunks/#", .file = takeChunk},
      {"POST /v1/media/uploads/*/complete", completeUpload},
      {"POST /v1/media/uploads/*/process", processUpload},
      {"GET /v1/media/uploads/*/asset", readAsset},
      {"POST /v1/media/uploads/*/cancel", cancelUpload},
      {"GET /v1/journal/*/media", journalMedia},
      {.line = "POST /v1/media/uploads/*/access", .answer = grantMedia, .onceOnly = false},
      {.line = "GET /v1/media/uploads/*/content/#", .file = sendMedia},
  };
}
