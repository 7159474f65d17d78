// How photos and videos come into the folder of the JournalMediaStore.
#include <QDir>
#include <QImageWriter>
#include <QUuid>
#include <QtEndian>

#include "core/files/new_file.h"
#include "core/files/plain_file.h"
#include "core/media/video_player.h"
#include "features/journal/services/chosen_photo.h"
#include "features/journal/services/journal_media_store.h"
#include "features/journal/services/photo_editor_renderer.h"
#include "features/journal/services/refused.h"

static constexpr qint64 mostPhotoBytes = 35 << 20, mostVideoBytes = 250 << 20;
static constexpr qint64 mostVideoMs = 180'000;

// The file is named after a fresh random id, not after the chosen file, so importing the same
// photo twice gives two records and two files.
static JournalMedia newRecord(JournalMediaKind kind, const QString& ending) {
  const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
  return {.id = id, .relativePath = id + ending, .kind = kind};
}

// The size is checked before anything is read, so a huge file is turned down without filling the
// memory. A file of exactly the limit is still taken.
static void openChosen(QFile& file, qint64 mostBytes, const char* tooLarge) {
  if (!QFileInfo(file).isFile() || !file.open(QFile::ReadOnly)) throw std::runtime_error("no such file");
  if (file.size() > mostBytes) throw Refused{tooLarge};
}

static QByteArray readAll(QFile& file) {
  QByteArray bytes = file.readAll();
  // readAll() may also give an empty or partial array on failure; the error tells that apart from
  // a short file.
  if (file.error() != QFile::NoError) throw std::runtime_error("file not readable");
  return bytes;
}

// Writes the pixels as a new PNG. Size and hash are taken after finish() and describe this file,
// not the one that the user chose.
static JournalMedia storePhoto(const QString& folder, const QImage& image, const std::stop_token& cancelled) {
  JournalMedia media = newRecord(JournalMediaKind::photo, ".png");
  NewFile file(folder + "/" + media.relativePath, cancelled);
  QImageWriter writer(&file, "png");
  writer.setQuality(80);  // five times as fast as the best, and a tenth larger
  if (!writer.write(image)) throw std::runtime_error("photo not written");
  file.finish();
  media.mimeType = "image/png";
  media.byteSize = file.size();
  media.sha256 = file.sha256();
  media.width = image.width();
  media.height = image.height();
  media.provenance = JournalProvenance::decodedPhoto;
  return media;
}

Job<JournalMedia> JournalMediaStore::importPhoto(QString path, std::stop_token cancelled, Progress progress) {
  removeLeftBehind();
  co_return written(co_await refusable([=, folder = root()] {
    QFile file(path);
    openChosen(file, mostPhotoBytes, QT_TR_NOOP("这张照片超过本机导入上限 35 MB，请选择较小的副本"));
    const Picture picture = readChosenPhoto(readAll(file));
    progress(0.4);
    return storePhoto(folder, picture.image, cancelled);
  }));
}

// Takes a photo in only when it matches its record: type, size, signature and hash before
// decoding, width and height after it. It is then stored anew, with an id, size and hash of its
// own.
Job<JournalMedia> JournalMediaStore::importVerifiedPhoto(QString path, JournalMedia record) {
  removeLeftBehind();
  co_return written(co_await refusable([=, folder = root()] {
    static constexpr auto broken = QT_TR_NOOP("本机照片副本不完整，无法准备迁移");
    QFile file(path);
    const bool possible = record.canEditLocally() && record.mimeType == "image/png" && record.byteSize > 0 &&
                          record.byteSize <= Picture::mostBytes && QFileInfo(file).isFile() &&
                          file.size() == record.byteSize && file.open(QFile::ReadOnly);
    if (!possible) throw Refused{broken};
    const QByteArray bytes = file.readAll();
    // The size is compared again because the file may have changed or been read in part since it
    // was opened.
    if (bytes.size() != record.byteSize || !bytes.startsWith("\x89PNG\r\n\x1a\n") ||
        !hasSha256(bytes, record.sha256))
      throw Refused{broken};
    const Picture picture = readChosenPhoto(bytes);
    if (picture.image.width() != record.width || picture.image.height() != record.height)
      throw Refused{QT_TR_NOOP("本机照片尺寸与记录不一致，无法准备迁移")};
    return storePhoto(folder, picture.image, {});
  }));
}

// Leaves the file of the given photo alone and stores the result as a new one. The new record
// keeps the whole earlier record as its source, along with the recipe, so the steps form a chain
// whose length is limited here.
Job<JournalMedia> JournalMediaStore::editPhoto(JournalMedia media, PhotoEditRecipe recipe,
                                               std::stop_token cancelled) {
  if (!media.canEditLocally() || media.photoVersions().size() >= JournalMedia::mostVersions)
    throw UserFailure(AppText::translate("暂时无法继续编辑这张照片，可恢复最初副本后重试"));
  co_return written(co_await refusable([=, folder = root(), file = fileFor(media)] {
    // Asked before decoding, before rendering and before storing, so a cancelled edit skips the
    // next costly step. While the file is written, storePhoto() has the token.
    const auto goOn = [&] {
      if (cancelled.stop_requested()) throw Refused{QT_TR_NOOP("照片编辑已取消")};
    };
    goOn();
    QImage photo = PhotoEditorRenderer::decode(file, media);
    goOn();
    photo = PhotoEditorRenderer::render(std::move(photo), recipe);
    goOn();
    JournalMedia edited = storePhoto(folder, photo, cancelled);
    edited.provenance = JournalProvenance::editedPhoto;
    edited.sourceMediaId = media.id;
    edited.source = std::make_shared<const JournalMedia>(media);
    edited.recipe = recipe;
    return edited;
  }));
}

// Decodes with previewSide as a bound and stores nothing.
Job<QImage> JournalMediaStore::photoPreview(JournalMedia media) {
  co_return co_await refusable(
      [media, file = fileFor(media)] { return PhotoEditorRenderer::decode(file, media, previewSide); });
}

// Such a file is made of boxes that say how long they are. One that was cut short may still begin to play.
static bool isWholeVideo(QFile& file) {
  // In a file of 1000 bytes, a box of 24 leads to one at 24 with length 976, which ends at 1000:
  // whole. Cut to 600 bytes, the second claims 976 where 576 are left, and the video is refused if
  // that box is mdat, which holds the sound and pictures.
  for (qint64 at = 0, length = 0; at < file.size(); at += length) {
    file.seek(at);
    const QByteArray head = file.read(16);
    if (head.size() < 16) break;
    length = qFromBigEndian<quint32>(head.data());
    // A length of one means that the real one follows the type as 64 bits.
    if (length == 1) length = qFromBigEndian<qint64>(head.data() + 8);
    // Also keeps the loop moving: a length of zero would read the same box for ever.
    if (length < 8) break;  // it goes to the end, or is no box
    // Compared with what is left, as adding a huge length to the position could overflow.
    if (length > file.size() - at) return head.mid(4, 4) != "mdat";
  }
  return true;
}

// Checks the container before the decoder is asked for the facts, and copies the video unchanged
// once its length is accepted.
Job<JournalMedia> JournalMediaStore::importVideo(QString path, std::stop_token cancelled, Progress progress) {
  removeLeftBehind();
  co_return written(co_await refusable([=, folder = root()] {
    static constexpr auto unplayable = QT_TR_NOOP("请选择可播放的 MP4 或 MOV 视频");
    QFile chosen(path);
    openChosen(chosen, mostVideoBytes, QT_TR_NOOP("这段视频超过本机导入上限 250 MB，请选择较小的副本"));
    const QByteArray header = chosen.peek(12);
    // The type of the first box stands in bytes 4 to 7, and the brand in the four after it.
    if (header.size() < 12 || header.mid(4, 4) != "ftyp" || !isWholeVideo(chosen)) throw Refused{unplayable};
    const auto facts = readVideoFacts(path, cancelled);
    if (!facts) throw Refused{unplayable};
    // Whole milliseconds, rounded down: 999 microseconds give 0 and are refused, while 180,000,999
    // give 180,000 and pass.
    const qint64 length = facts->microseconds / 1000;
    if (length < 1 || length > mostVideoMs)
      throw Refused{QT_TR_NOOP("请选择 3 分钟以内的视频，原视频不会被裁剪")};

    // The brand decides on ending and MIME type, whatever the chosen file was called.
    const bool quickTime = header.endsWith("qt  ");
    JournalMedia media = newRecord(JournalMediaKind::video, quickTime ? ".mov" : ".mp4");
    NewFile file(folder + "/" + media.relativePath, cancelled);
    file.writeAll(chosen, progress);
    file.finish();
    media.mimeType = quickTime ? "video/quicktime" : "video/mp4";
    media.byteSize = file.size();
    media.sha256 = file.sha256();
    media.width = facts->frame.width();
    media.height = facts->frame.height();
    media.durationMs = length;
    media.provenance = JournalProvenance::copiedVideo;
    return media;
  }));
}

// Another window may be writing at this moment, but not since yesterday.
void JournalMediaStore::removeLeftBehind() {
  // Every import calls this, but only the first call gets past the flag. The cleaning runs in the
  // thread pool with its own copy of the folder's path, so the import does not wait for it.
  if (std::exchange(tidied, true)) return;
  QThreadPool::globalInstance()->start([folder = root()] {
    const QDir all(folder);
    const auto yesterday = QDateTime::currentDateTime().addDays(-1);
    for (const auto& file : all.entryInfoList({QString("*") + NewFile::unfinished}, QDir::Files))
      if (file.lastModified() < yesterday) QFile::remove(file.filePath());
  });
}
