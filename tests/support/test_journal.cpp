/*
 * Makes journal entries and photos and puts them straight into the database and the media store,
 * past the code that saves them in the program. A photo is painted, encoded and written as a file
 * first; its rows come only when storeEntry gets an entry that holds it. Both places must be set
 * up before.
 */
#include "support/test_journal.h"

#include <QBuffer>
#include <QCryptographicHash>
#include <QFile>
#include <QPainter>
#include <QPainterPath>
#include <QUuid>

#include "core/db/database.h"
#include "features/journal/providers/journal_provider.h"

JournalEntry newEntry(QDate day) {
  auto entry = JournalEntry::empty({.author = "author", .baby = "baby", .space = "space"});
  entry.eventDate = day;
  entry.version = 1;
  return entry;
}

QImage paintHills(int look, QSize size) {
  QImage picture(size, QImage::Format_RGB32);
  QPainter painter(&picture);
  painter.setRenderHint(QPainter::Antialiasing);
  painter.setPen(Qt::NoPen);
  // Turns all colours together: look 3 gives 341 for the upper sky and 171 for the lower one.
  const auto hue = [look](int shift) { return (look * 47 + shift) % 360; };
  QLinearGradient sky(0, 0, 0, size.height());
  sky.setColorAt(0, QColor::fromHsv(hue(200), 70, 235));
  sky.setColorAt(1, QColor::fromHsv(hue(30), 50, 250));
  painter.fillRect(picture.rect(), sky);
  painter.setBrush(QColor(255, 244, 214));
  // The sun has seven places across the picture, from 0.2 to 0.8 of the width; look 3 puts it in
  // the middle.
  painter.drawEllipse(QPointF(size.width() * (0.2 + look % 7 * 0.1), size.height() * 0.3), 90, 90);
  for (int i = 0; i < 3; ++i) {
    painter.setBrush(QColor::fromHsv(hue(100 + 12 * i), 90, 200 - 35 * i));
    // The centres lie below the picture, so only the tops show: at 0.65, 0.71 and 0.77 of the
    // height, each hill in front of the last and darker.
    painter.drawEllipse(QPointF(size.width() * (0.2 + 0.35 * i), size.height() * (1.15 + 0.06 * i)),
                        size.width() * 0.5, size.height() * 0.5);
  }
  return picture;
}

JournalMedia storePhoto(int look, QSize size) {
  QBuffer file;
  paintHills(look, size).save(&file, "PNG", 80);
  // Each call makes a new id, so two photos of one look are two media with equal content and an
  // equal hash.
  const QString id = QUuid::createUuid().toString(QUuid::WithoutBraces);
  const JournalMedia photo{
      .id = id,
      .relativePath = id + ".png",
      .mimeType = "image/png",
      .byteSize = file.data().size(),
      .sha256 = QCryptographicHash::hash(file.data(), QCryptographicHash::Sha256).toHex(),
      .width = size.width(),
      .height = size.height(),
      .provenance = JournalProvenance::decodedPhoto,
      .createdAt = Instant::now()};
  QFile stored(read(journalMediaStoreProvider)->fileFor(photo));
  if (!stored.open(QFile::WriteOnly) || stored.write(file.data()) < 0) qFatal("the photo cannot be stored");
  return photo;
}

void storeEntry(const JournalEntry& entry) {
  auto& database = AppDatabase::instance();
  // The entry goes in before its media, and a medium before the attachment that names both.
  // Positions count from 0 in the order of entry.media.
  database.insert("journal_entry", entry.toRow());
  int position = 0;
  for (const auto& media : entry.media) {
    database.insert("journal_media", media.toMap());
    database.insert("journal_attachment",
                    {{"entry_id", entry.id}, {"media_id", media.id}, {"position", position++}});
  }
}
