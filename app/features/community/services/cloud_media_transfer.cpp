/*
 * Makes a PNG of limited size from a chosen photo and takes it to the cloud: declare the upload,
 * send the chunks that are not there yet, complete it, then ask until the attachment is ready. The
 * shared CloudMediaSelection holds the prepared writes, the token and the attachment, so a later
 * call of upload goes on where an earlier one failed. Requests on the way run through insist,
 * which repeats those the network lost, while end marks an upload that cannot go on.
 */
#include "features/community/services/cloud_media_transfer.h"

#include <QBuffer>
#include <QImageWriter>
#include <QRegularExpression>

#include "core/async/background.h"
#include "core/async/wait.h"
#include "core/cloud/cloud_map.h"
#include "core/cloud/cloud_media_api.h"
#include "features/journal/services/chosen_photo.h"
#include "features/journal/services/refused.h"

using namespace std::chrono_literals;

static constexpr qint64 mostSharedBytes = 64 << 20;
static constexpr int longestSide = 1920;
static constexpr auto pieceLimit = 60s;    // without a sign of life
static constexpr auto processing = 18min;  // at most
static constexpr auto betweenQuestions = 2s;

static QString sha256(const QByteArray& bytes) {
  return QString::fromLatin1(QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex());
}

// --- Preparing a photo

static QImage reduced(const QImage& photo) {
  // A photo of 4000 x 3000 has the scale 0.48 and becomes 1920 x 1440. One that fits already is
  // returned as it is and never enlarged.
  const double scale = double(longestSide) / std::max(photo.width(), photo.height());
  if (scale >= 1) return photo;
  // The lower bound matters for very narrow photos: 8000 x 2 has the scale 0.24, and its short
  // side would round to 0, which leaves no picture.
  const auto side = [&](int pixels) { return std::clamp(qRound(pixels * scale), 1, longestSide); };
  return photo.scaled(side(photo.width()), side(photo.height()), Qt::IgnoreAspectRatio,
                      Qt::SmoothTransformation);
}

static CloudMediaSelection prepare(const QString& path) {
  QFile file(path);
  // Checked before reading, so that an oversized file is not loaded into memory. A missing file
  // has size 0, passes here and is refused when it is opened.
  require(file.size() <= Picture::mostBytes, "media_size_invalid");
  if (!file.open(QFile::ReadOnly)) throw Refused{QT_TR_NOOP("无法读取照片，请重新选择")};
  const Picture photo = readChosenPhoto(file.readAll(), {longestSide, longestSide});
  QBuffer png;
  QImageWriter writer(&png, "png");
  writer.setQuality(80);  // five times as fast as the best, and a tenth larger
  require(png.open(QBuffer::WriteOnly) && writer.write(reduced(photo.image)), "invalid_photo");
  // The PNG can be larger than the file it was made from, so it has a limit of its own.
  require(png.data().size() <= mostSharedBytes, "community_media_size");
  // Each call gives a new id, even for the same file. The checksum is that of the PNG, not of the
  // chosen file.
  return {.id = newCloudID(), .bytes = png.data(), .checksum = sha256(png.data())};
}

QCoro::Task<CloudMediaSelection> CloudMediaTransfer::photo(QString path) {
  co_return co_await refusable([path] { return prepare(path); });
}

// --- The way up

static void check(const CloudSignIn& cloud, const Cancellation& until) {
  require(!until.cancelled(), "media_cancelled");
  cloud.guard();
}

// Whatever is asked here may arrive twice. So what a line that breaks now and then has swallowed is sent
// again.
template<class T>
static Job<T> insist(CloudSignIn& cloud, Cancellation until, std::function<Job<T>()> step) {
  // Three attempts at most: with `broken` at 0 and 1 a lost connection is followed by a pause, at
  // 2 it is thrown. Other failures are thrown the first time.
  for (int broken = 0;; ++broken) {
    check(cloud, until);
    try {
      co_return co_await step();
    } catch (const CloudFailure& failure) {
      // Asked again because the step may have failed just because it was cancelled meanwhile; the
      // caller then gets "media_cancelled".
      check(cloud, until);
      if (failure.code != "network_unavailable" || broken == 2) throw;
    }
    // Stands after the handler because co_await is not allowed inside one.
    co_await waitFor(cloud, betweenQuestions, until);
  }
}

static CloudUploadInput inputOf(const CloudMediaSelection& photo) {
  return {.id = photo.id, .mimeType = "image/png", .bytes = photo.bytes.size(), .checksum = photo.checksum};
}

static QString pathOf(const CloudMediaSelection& photo, const QString& part = {}) {
  return "/v1/media/uploads/" + photo.id + part;
}

// Changes the photo only after the whole reply has been checked. After a bad reply the token is
// still empty, so the next upload declares again with the same `create`.
static void acceptDeclaration(CloudMediaSelection& photo, const Json& reply, const QString& accountId) {
  // Anchored, so the whole token must have this form and not just a part of it. It goes into a
  // header later.
  static const QRegularExpression form(QRegularExpression::anchoredPattern("[A-Za-z0-9_-]{43}"));
  const CloudMap from(reply, "invalid_upload_response");
  CloudUploadStatus::fromMap(from.object("upload"), inputOf(photo), accountId);
  const QString token = from.text("upload_token");
  from.require(form.match(token).hasMatch());
  photo.token = token;
  photo.complete = CloudWrite::make("POST", pathOf(photo, "/complete"), {{"upload_token", token}});
  photo.process = CloudWrite::make("POST", pathOf(photo, "/process"),
                                   {{"quality", "processed-v1"}, {"accept_processed_copy", true}});
}

static Job<Json> sendChunk(CloudSignIn& cloud, std::shared_ptr<CloudMediaSelection> photo, qint64 index,
                           Cancellation until) {
  const auto input = inputOf(*photo);
  // Chunk i begins at i * chunkSize; chunkBytes gives its length, as the last one may be shorter.
  const QByteArray bytes = photo->bytes.mid(index * CloudUploadInput::chunkSize, input.chunkBytes(index));
  const QString checksum = co_await inBackground([=] { return sha256(bytes); });
  const Json reply = co_await cloud.send({.method = "PUT",
                                          .path = pathOf(*photo, "/chunks/" + QString::number(index)),
                                          .body = bytes,
                                          .headers = {{"Content-Type", "application/octet-stream"},
                                                      {"Upload-Token", photo->token.toLatin1()},
                                                      {"X-Chunk-SHA256", checksum.toLatin1()}},
                                          .until = until,
                                          .limit = pieceLimit});
  const auto chunk = CloudUploadChunk::fromMap(reply, input);
  // The cloud must name the same chunk and the same checksum, or the bytes did not arrive as they
  // were sent.
  require(chunk.index == index && chunk.checksum == checksum, "invalid_upload_response");
  co_return reply;
}

// Always throws, and callers rely on that. `ended` is set first, so whoever catches the failure
// can tell it from one after which the same upload may go on.
static void end(CloudMediaSelection& photo, const QString& code, const char* otherwise) {
  photo.ended = true;
  throw CloudFailure(code.isEmpty() ? QString(otherwise) : code);
}

static Job<> awaitProcessing(CloudSignIn& cloud, std::shared_ptr<CloudMediaSelection> photo,
                             Cancellation until) {
  const auto input = inputOf(*photo);
  // Counted from this call. Running out of time does not set `ended`, so another upload of the
  // same photo waits anew.
  const Instant deadline = Instant::now() + processing;
  while (true) {
    require(Instant::now() < deadline, "timeout");
    const auto status =
        co_await insist<CloudUploadStatus>(cloud, until, [&] { return uploadStatus(cloud, input); });
    if (status.ended() || status.state == "failed") end(*photo, status.failureCode, "media_upload_ended");
    if (status.state == "quarantined") {
      const auto asset = co_await insist<std::optional<CloudUploadAsset>>(
          cloud, until, [&] { return uploadAsset(cloud, input); });
      // Without an asset, processing is asked for, and the next round looks again. Should there
      // still be none, the same write is repeated.
      if (!asset) co_await insist<Json>(cloud, until, [&] { return cloud.write(*photo->process); });
      if (asset && asset->state == "failed") end(*photo, asset->failureCode, "media_processing_failed");
      // An asset that is neither failed nor finished has no attachment yet, so the loop goes on.
      photo->attachment = asset ? asset->attachment : std::nullopt;
      if (photo->attachment) co_return;
    }
    co_await waitFor(cloud, betweenQuestions, until);
  }
}

Job<> CloudMediaTransfer::upload(CloudSignIn& cloud, std::shared_ptr<CloudMediaSelection> photo,
                                 Cancellation until, Tell tell) {
  check(cloud, until);
  if (photo->attachment) co_return;
  tell(QT_TR_NOOP("正在准备影像副本"), {});
  const auto input = inputOf(*photo);
  // Kept before it is sent. If the reply is lost, the next call repeats this very write and does
  // not make a second one.
  if (!photo->create) photo->create = CloudWrite::make("POST", "/v1/media/uploads", input.toMap());
  if (photo->token.isEmpty()) {
    const Json reply = co_await insist<Json>(cloud, until, [&] { return cloud.write(*photo->create); });
    acceptDeclaration(*photo, reply, cloud.session.accountId);
  }
  // Asked even right after the declaration: the status says which chunks an earlier call has
  // brought there already.
  const auto status =
      co_await insist<CloudUploadStatus>(cloud, until, [&] { return uploadStatus(cloud, input); });
  if (status.ended()) end(*photo, {}, "media_upload_ended");
  if (status.state == "uploading") {
    for (qint64 i = 0; i < input.chunks(); ++i) {
      if (status.find(i)) continue;
      // The part done before this chunk: with four chunks, the second one shows 0.25. It never
      // reaches 1 here, as completing and processing follow.
      tell(QT_TR_NOOP("正在上传影像"), double(i) / double(input.chunks()));
      co_await insist<Json>(cloud, until, [&] { return sendChunk(cloud, photo, i, until); });
    }
    // Sent only while the state is "uploading". If an earlier call has completed the upload, both
    // chunks and completion are passed over.
    co_await insist<Json>(cloud, until, [&] { return cloud.write(*photo->complete); });
  }
  tell(QT_TR_NOOP("正在处理影像"), {});
  co_await awaitProcessing(cloud, photo, until);
}
