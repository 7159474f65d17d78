#pragma once
#include <QQmlEngine>
#include <QVariant>
#include <optional>

#include "core/theme/tandri_palette.h"
#include "features/journal/models/journal_rich_doc.h"

// What is no text in an entry that is read, and stands above or behind its line.
namespace JournalFigure {
Q_NAMESPACE
QML_ELEMENT
enum Kind { Milestone, Divider, Quote, CheckBox, Media, Link };
Q_ENUM_NS(Kind)
}  // namespace JournalFigure

// An entry as it is read: its lines, how each of them looks, and the figures. All sizes grow with the texts.
struct JournalReadingLines {
  struct Look {
    qreal size, lineFactor;
    int weight;
    const QColor TandriPalette::* ink;
    bool italic = false;
  };
  struct Line {
    const Look* look;
    QString mark;  // before the text: a dot or a number
    QList<JournalInlineSpan> spans;
    bool done = false;  // a ticked item
    bool centred = false;
    qreal indent = 0, above = 0, below = 0;  // between two lines the larger distance counts
    std::optional<qreal> height;             // of a line that has no text
    QString text() const;
  };
  struct Figure {
    JournalFigure::Kind kind;
    int line;
    QVariantMap details{};  // as the view takes them
    int from = 0, to = 0;   // of a link, in the text of its line
  };

  std::vector<Line> lines;
  std::vector<Figure> figures;

  static JournalReadingLines of(const QString& milestone, const QString& body, int attachments);
  QString text() const;

 private:
  void addSegment(const QString& text, int segment);
  void addLine(const JournalParsedLine& line, int segment);
  void addMedia(const JournalNoteMediaBlock& block);
  void addFigure(JournalFigure::Kind kind, const QVariantMap& details = {});
  void addLinks();
};
