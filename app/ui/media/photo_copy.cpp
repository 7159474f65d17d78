/*
 * Reads a photo, by way of a small copy on disk if a width for one is given, and fits it to the
 * place where it is seen. A copy is named after the photo's hash and width and carries the state
 * of the original file, so one made from another state is passed over and written anew. readPhoto
 * does the work on files, fitPhoto that on pixels. A null image stands for failure or for being
 * stopped throughout.
 */
#include "ui/media/photo_copy.h"

#include <QCoreApplication>
#include <QDir>
#include <QImageReader>
#include <QPainter>
#include <QSaveFile>
#include <QStandardPaths>

#include "core/files/plain_file.h"
#include "core/media/picture_file.h"

static constexpr auto stateKey = "State";

QThreadPool* photoThreads() {
  static auto* const pool = new QThreadPool(qApp);  // where the test of the pictures finds it
  pool->setMaxThreadCount(2);
  return pool;
}

static QString copiesFolder() {
  return QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/photos";
}

static QString copyPath(const QString& sha256, int copyWidth) {
  return copiesFolder() + '/' + sha256 + '-' + QString::number(copyWidth);
}

void removeCopy(const QString& sha256, int copyWidth) { QFile::remove(copyPath(sha256, copyWidth)); }

void removeOldCopies() {
  const auto oldest = QDateTime::currentDateTime().addDays(-90);
  for (const auto& copy : QDir(copiesFolder()).entryInfoList(QDir::Files))
    if (copy.lastModified() < oldest) QFile::remove(copy.filePath());
}

static QImage readCopy(const QString& path, const QString& state) {
  QFile file(path);
  if (!openPlainFile(file, path)) return {};
  QImageReader reader(&file);
  // The state is read from the header first, so that an outdated copy is not decoded in vain.
  return reader.text(stateKey) == state ? reader.read() : QImage();
}

static void keepCopy(const QString& path, const QString& state, QImage copy) {
  // Runs once in the life of the program, before the first copy is kept.
  static const bool tidied = (removeOldCopies(), true);
  Q_UNUSED(tidied);
  const QString folder = copiesFolder();
  QDir().mkpath(QFileInfo(folder).path());
  // The permissions apply to the folder made here, so those above it must exist already.
  QDir().mkdir(folder, QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
  QSaveFile file(path);
  copy.setText(stateKey, state);
  // The file appears under its name only with the commit. A copy that could not be saved is
  // dropped, and other threads do not meet half a file. Transparency needs PNG, as JPG would lose
  // it.
  if (file.open(QFile::WriteOnly) && copy.save(&file, copy.hasAlphaChannel() ? "PNG" : "JPG", 85)) {
    file.setPermissions(QFile::ReadOwner | QFile::WriteOwner);
    file.commit();  // if that fails, it is made again the next time
  }
}

static QImage readWhole(const PhotoView& view) {
  QFile file;
  if (!openPlainFile(file, view.file) || file.size() > Picture::mostBytes) return {};
  const QByteArray bytes = file.readAll();
  // The bytes that are checked are the very ones that are decoded, so a change of the file in
  // between makes no difference.
  if (!view.sha256.isEmpty() && !hasSha256(bytes, view.sha256)) return {};
  // The size of the place is passed on only if the photo covers it and no copy is made; a copy
  // must serve places of other sizes too.
  return readPicture(bytes, view.copyWidth || view.whole ? QSize() : view.pixels).image;
}

QImage readPhoto(const PhotoView& view, const std::stop_token& unwanted) {
  // Taken before the photo is read: if the file changes meanwhile, the copy bears the old state
  // and does not match the next time.
  const QString state = stateOfFile(view.file);
  if (state.isEmpty() || unwanted.stop_requested()) return {};
  if (!view.copyWidth) return readWhole(view);

  const QString path = copyPath(view.sha256, view.copyWidth);
  if (QImage copy = readCopy(path, state); !copy.isNull()) return copy;
  QImage photo = readWhole(view);
  // Copies are made smaller, never larger: for a width of 400, a photo 300 wide stays as it is.
  if (photo.width() > view.copyWidth) photo = photo.scaledToWidth(view.copyWidth, Qt::SmoothTransformation);
  if (!photo.isNull()) keepCopy(path, state, photo);
  return photo;
}

// Corners with a radius; a joined side reaches beyond its edge, so that its corners are cut off.
static QImage roundCorners(const QImage& picture, const PhotoView& view) {
  QImage rounded(picture.size(), QImage::Format_ARGB32_Premultiplied);
  rounded.fill(Qt::transparent);
  const auto beyond = [&](Qt::Edge side) { return view.joined & side ? view.radius : 0; };
  QPainter painter(&rounded);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  painter.setBrush(picture);
  painter.drawRoundedRect(QRectF(picture.rect())
                              .adjusted(-beyond(Qt::LeftEdge), -beyond(Qt::TopEdge), beyond(Qt::RightEdge),
                                        beyond(Qt::BottomEdge)),
                          view.radius, view.radius);
  return rounded;
}

QImage fitPhoto(const QImage& photo, const PhotoView& view) {
  if (photo.isNull() || view.pixels.isEmpty()) return {};
  QRect part = photo.rect();
  QSize pixels = view.pixels;
  if (view.whole) {
    // A photo of 4000 x 3000 in a place of 400 x 400 becomes 400 x 300. A very flat one would
    // round to a height of 0, hence the least size of one pixel.
    pixels = photo.size().scaled(pixels, Qt::KeepAspectRatio).expandedTo({1, 1});
    if (pixels.width() > photo.width()) pixels = photo.size();  // the screen enlarges it
  } else {
    // The largest part with the shape of the place, cut from the middle: for a place of 200 x 100,
    // a photo of 3000 x 3000 gives 3000 x 1500.
    part.setSize(pixels.scaled(photo.size(), Qt::KeepAspectRatio).expandedTo({1, 1}));
    part.moveCenter(photo.rect().center());
  }
  const QImage seen = part == photo.rect() ? photo : photo.copy(part);
  const QImage fitted = seen.scaled(pixels, Qt::IgnoreAspectRatio, Qt::SmoothTransformation);
  if (view.radius > 0) return roundCorners(fitted, view);
  return fitted.convertToFormat(fitted.hasAlphaChannel() ? QImage::Format_ARGB32_Premultiplied
                                                         : QImage::Format_RGB32);
}
