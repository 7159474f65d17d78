#pragma once
#include <QSyntaxHighlighter>

// Shows the text of an entry with its marks in small grey letters, and with what they mean. The text stays as
// it is.
class RichNoteHighlighter : public QSyntaxHighlighter {
  Q_OBJECT

 public:
  explicit RichNoteHighlighter(QTextDocument* document);

 protected:
  void highlightBlock(const QString& line) override;

 private:
  void partFormats(int from, int removed, int added);
  void styleInline(const QString& line, qsizetype from, const QTextCharFormat& style);
};
