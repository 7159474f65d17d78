#pragma once
#include <QQuickItem>

#include "core/state/list_rows.h"
#include "features/journal/widgets/journal_reading_lines.h"

class QTextBlock;
class QTextDocument;

// Shows an entry in one SelectableText, so that a selection runs across all of it. Each line is a paragraph;
// that of an attachment is empty and as high as its view. The view places the figures.
class JournalReadingText : public QObject {
  Q_OBJECT
  QML_ELEMENT
  // The SelectableText, once it is complete.
  Q_PROPERTY(QQuickItem* view MEMBER view WRITE setView NOTIFY changed)
  Q_PROPERTY(QString milestone MEMBER milestone NOTIFY changed)
  Q_PROPERTY(QString body MEMBER body NOTIFY changed)
  Q_PROPERTY(QVariantList media MEMBER media NOTIFY changed)  // what the view of each attachment is given
  Q_PROPERTY(ListRows* figures READ figures CONSTANT)
  Q_PROPERTY(QVariantList places MEMBER places NOTIFY placed)  // of the figures, each a rect in the view
  Q_PROPERTY(bool isEmpty READ isEmpty NOTIFY placed)

 public:
  void setView(QQuickItem* item);

  Q_INVOKABLE void setMediaHeight(int index, qreal height);  // as its view wants to be

  // { kind, text, … }, see JournalFigure
  ListRows* figures() { return &rows; }
  bool isEmpty() const { return shown.lines.empty(); }

 signals:
  void changed();
  void placed();

 private:
  void show();
  void style();
  void styleLine(const QTextBlock& block, const JournalReadingLines::Line& line) const;
  void showFigures();
  bool isWritten() const;
  void fitMedia();
  void place();
  QRectF placeOf(const JournalReadingLines::Figure& figure) const;
  QTextDocument& document() const;

  QQuickItem* view = nullptr;
  QString milestone, body;
  QVariantList media;
  QHash<int, qreal> heights;  // of the attachments
  JournalReadingLines shown;
  ListRows rows;
  QVariantList places;
};
