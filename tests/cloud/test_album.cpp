/*
 * Fills a journal entry with painted photos and one short video, made on the spot. The entry is
 * written first, then the media are uploaded under the same email, and a change puts their ids in.
 */
#include "cloud/test_album.h"

#include <QBuffer>
#include <QFile>
#include <QTemporaryDir>

#include "support/test_journal.h"
#include "support/test_media.h"

static QByteArray photo(int look) {
  QBuffer png;
  // Odd looks are upright, even ones lie flat, so two photos already show both shapes.
  paintHills(look, look % 2 ? QSize(900, 1200) : QSize(1200, 900)).save(&png, "PNG", 80);
  return png.data();
}

static QByteArray video() {
  const QTemporaryDir folder;
  QFile file(folder.filePath("video.mp4"));
  writeVideo(file.fileName(), 10, false, "mp4", {640, 360});
  if (!file.open(QFile::ReadOnly)) qFatal("no video");
  return file.readAll();
}

CloudJournal writeAlbum(CloudService& service, const QString& email, int photos, const QString& body) {
  const QString id = service.writeEntry(email, body).id;
  Json media = Json::array();
  for (int look = 0; look < photos; ++look) media.push_back(service.addMedia(email, photo(look)));
  media.push_back(service.addMedia(email, video()));
  return service.changeEntry(id, {{"media_ids", media}});
}
