#pragma once
#include <QHash>

#include "features/journal/models/journal_entry.h"
#include "features/journal/models/journal_rich_doc.h"

// Where somebody writes.
struct JournalCursor {
  int text = -1;  // none
  qsizetype place = 0;

  bool isBeside(int attachment) const { return text == attachment || text == attachment + 1; }
};

// An entry under the hands of its writer: texts, with an attachment between every two. Until something is
// changed the entry stays as it was stored, character for character; then body and attachments change
// together.
class JournalEditedEntry {
 public:
  explicit JournalEditedEntry(const JournalEntry& draft);

  const JournalEntry& entry() const { return draft; }  // as it is to be stored
  const QStringList& texts() const { return doc.segments; }
  const QString& caption(int attachment) const { return doc.media[attachment].caption; }
  const QList<JournalMedia>& attachments() const { return media; }
  int keyOf(int text) const { return keys[text]; }  // a text keeps it, whatever comes and goes around it
  QString keyOfAttachment(int attachment) const;    // a photo keeps it, also in another version

  // Each gives whether anything has changed.
  bool setText(int text, const QString& value);
  bool setCaption(int attachment, const QString& value);
  bool setMilestone(const QString& value);
  bool set(const JournalEntry::Changes& changes);  // what does not concern the text

  // Gives the text that follows them.
  int insert(const QList<JournalMedia>& added, int text, qsizetype cursor);

  struct Removed {
    JournalMedia media;
    QString caption, above, below;  // the texts beside it
    int key;                        // of the text in which they have come together
    JournalCursor writer;           // who was elsewhere is where they have come together
  };
  Removed remove(int attachment, JournalCursor writer = {});
  int putBack(const Removed& removed);  // gives the text that follows it

  // By one paragraph, or past its neighbour. Gives where the writer is then.
  JournalCursor move(int attachment, bool up, JournalCursor writer = {});
  bool canMove(int attachment, bool up) const;

  // Takes over what another page has stored as the draft. Where only photos have other versions, the texts
  // stay under the writer's hands.
  void follow(const JournalEntry& stored);

 private:
  void take(const JournalRichDoc& next, const QList<JournalMedia>& attachments);
  void commit();
  JournalCursor carry(JournalCursor writer, const QStringList& before, int attachment);

  JournalEntry draft;
  JournalRichDoc doc;  // its attachments are in the order of `media`
  QList<JournalMedia> media;
  QList<int> keys;
  int lastKey = 0;
  QHash<QString, QString> firstIds;  // of photos that have another version now
};
