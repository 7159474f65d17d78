#pragma once
#include <QList>
#include <QString>
#include <optional>

// The body of an entry is one plain text. Marks at the start of a line make headings, lists and quotes, marks
// around words make them bold or marked, and a line such as "![caption](media:2)" shows the entry's second
// attachment. The text is stored with its marks, and every version and device reads the same in it: what is
// written here must never change.

enum class JournalTextBlockKind {
  paragraph,
  heading1,
  heading2,
  bullet,
  numbered,
  checklist,
  quote,
  divider
};

struct JournalParsedLine {
  JournalTextBlockKind kind = JournalTextBlockKind::paragraph;
  QString text;                  // without the marks at its start
  std::optional<qint64> number;  // of a numbered item, unless it is too long for a number
  bool checked = false;          // a ticked item of a checklist
  int lineIndex = 0;             // for JournalRichDoc::toggleChecklistLine
};

struct JournalInlineSpan {
  QString text;  // without its marks
  bool bold = false, italic = false, highlight = false, strike = false;
  int markSize() const { return italic ? 1 : bold || highlight || strike ? 2 : 0; }  // on either side
  bool operator==(const JournalInlineSpan&) const = default;
};
QList<JournalInlineSpan> parseJournalInlineSpans(const QString& line);

struct JournalNoteMediaBlock {
  int mediaIndex = 0;  // among the attachments of the entry
  QString caption;
  bool operator==(const JournalNoteMediaBlock&) const = default;
};

// A body, cut at its media lines. Block i stands between the segments i and i + 1. What changes it gives a
// new document, or the same one when there is no such place.
class JournalRichDoc {
 public:
  struct Inserted;
  template<class T>
  struct Ordered;

  QStringList segments{QString()};
  QList<JournalNoteMediaBlock> media;

  // Attachments that the body does not name follow at its end. Without attachments the body is one segment.
  static JournalRichDoc parse(const QString& body, int attachments);

  // A body with attachments comes back tidied: one blank line around each, no blanks around the segments. So
  // write it only when something was changed.
  QString serialize() const;

  JournalRichDoc updateSegment(int index, const QString& text) const;
  JournalRichDoc updateCaption(int index, const QString& caption) const;

  // New attachments at the cursor in a segment. The caller puts them into the entry's list at `position`, and
  // orders both.
  Inserted insertMediaAtCursor(int count, qsizetype cursor, int segment) const;
  // The caller takes the attachment out of the entry's list, and orders both.
  JournalRichDoc removeMediaBlockAt(int index) const;
  JournalRichDoc moveMediaUp(int index) const;  // by one paragraph, or past the block above
  JournalRichDoc moveMediaDown(int index) const;

  // Puts the attachments in the order of their lines, and numbers the lines anew. Both belong together: store
  // both or neither, or the captions stand under other pictures.
  template<class T>
  static Ordered<T> normalizeMediaOrder(const JournalRichDoc& doc, const QList<T>& attachments);

  // What the lines of one segment are.
  static QList<JournalParsedLine> parseLines(const QString& text);
  // Ticks an item, or takes the tick away.
  static QString toggleChecklistLine(const QString& text, int lineIndex);

  // Of a whole body or its first lines, without marks: for lists, search and titles. Captions only when there
  // is nothing else.
  static QString plainText(const QString& body, int lines = -1);
  static QString firstLineTitle(const QString& body);

  bool operator==(const JournalRichDoc&) const = default;

 private:
  JournalRichDoc ordered(qsizetype attachments, QList<int>& order) const;
};

struct JournalRichDoc::Inserted {
  JournalRichDoc doc;
  int position;
};

template<class T>
struct JournalRichDoc::Ordered {
  JournalRichDoc doc;
  QList<T> attachments;
};

template<class T>
JournalRichDoc::Ordered<T> JournalRichDoc::normalizeMediaOrder(const JournalRichDoc& doc,
                                                               const QList<T>& attachments) {
  QList<int> order;
  Ordered<T> result{doc.ordered(attachments.size(), order), {}};
  for (const int index : order) result.attachments += attachments[index];
  return result;
}
