#pragma once
#include "core/state/worked_out_once.h"
#include "features/journal/models/journal_media.h"

enum class JournalKind { baby, pregnancy, mother };
template<>
inline constexpr auto wordsOf<JournalKind> = std::to_array<EnumWords>({
    {"baby", QT_TR_NOOP("宝宝日记")},
    {"pregnancy", QT_TR_NOOP("孕期日记")},
    {"mother", QT_TR_NOOP("妈妈日记")},
});

// Whose journal it is. Made once for each database.
struct JournalIdentity {
  QString author, baby, space;
};

// An entry of the journal, or a draft of one.
struct JournalEntry {
  static constexpr int mostCharacters = 5000, mostMilestoneCharacters = 60;
  static constexpr int mostPhotos = 9, mostVideos = 1;

  QString id;  // a random UUID, also of the entry's draft
  QString babyId, authorId, spaceId;
  JournalKind kind = JournalKind::baby;
  QString body;  // see JournalRichDoc
  std::optional<QString> milestone;
  QDate eventDate;                   // what the entry is about
  std::optional<QString> eventTime;  // nothing sets it yet
  int timezoneOffsetMinutes = 0;     // where the entry was begun
  QString timezoneName;
  int version = 0;  // one more with each save, and each way into the recycle bin or out of it
  Instant createdAt, updatedAt;
  std::optional<Instant> deletedAt;  // while it is in the recycle bin
  QList<JournalMedia> media;
  WorkedOutOnce<QString> searched{};

  static JournalEntry empty(const JournalIdentity& owner);

  // A copy with other values; what is not named stays.
  struct Changes;
  JournalEntry edit(const Changes& changes) const;

  // A row of journal_entry, whose attachments lie in other tables.
  static JournalEntry fromMap(const Columns& row, const QList<JournalMedia>& media);
  ColumnMap toRow() const;

  // All of it in one text, as drafts and earlier versions are kept. The same entry always gives the same
  // text.
  static JournalEntry fromSnapshot(const QString& text);
  Json toSnapshot() const;
  QString snapshotText() const { return writeJson(toSnapshot()); }

  void validate() const;  // before it is saved; fails with a UserFailure
  QString title() const;
  QString about(std::optional<QDate> birth) const;  // 宝宝日记 · 出生 45 天
  bool hasMilestone() const { return milestone && !milestone->trimmed().isEmpty(); }
  const QString& searchText() const;  // for JournalTextQuery
  qsizetype count(JournalMediaKind kind) const;
};

struct JournalEntry::Changes {
  std::optional<QString> body;
  std::optional<QDate> eventDate;
  std::optional<JournalKind> kind;
  std::optional<QList<JournalMedia>> media;
  std::optional<QString> milestone;  // may be emptied, never taken away
  std::optional<Instant> updatedAt;
  std::optional<int> version;
};

QString journalDate(QDate date);                                 // 2024-03-05
QString journalAgeLabel(std::optional<QDate> birth, QDate day);  // empty without a birth date
