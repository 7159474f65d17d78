#pragma once
#include <QQmlEngine>

#include "features/journal/models/journal_media.h"

// A photo or video of the journal as views take it: `QVariant::fromValue(JournalAttachment(media))`.
class JournalAttachment {
  Q_GADGET
  QML_VALUE_TYPE(journalAttachment)
  Q_PROPERTY(QString id READ id)
  Q_PROPERTY(QString file READ file)  // empty when the record names none that could be ours
  Q_PROPERTY(QString sha256 READ sha256)
  Q_PROPERTY(bool isVideo READ isVideo)
  Q_PROPERTY(int seconds READ seconds)  // of a video
  Q_PROPERTY(double ratio READ ratio)   // of width to height, as far as a place in a text allows

 public:
  JournalAttachment() = default;
  explicit JournalAttachment(JournalMedia media) : media(std::move(media)) {}
  static QVariantList listOf(const QList<JournalMedia>& media);

  const JournalMedia& record() const { return media; }
  QString id() const { return media.id; }
  QString file() const;
  QString sha256() const { return media.sha256; }
  bool isVideo() const { return media.kind == JournalMediaKind::video; }
  int seconds() const { return int((media.durationMs.value_or(0) + 500) / 1000); }
  double ratio() const;

  bool operator==(const JournalAttachment& other) const { return media.id == other.media.id; }

 private:
  JournalMedia media;
};
