#pragma once
#include <QTextCursor>
#include <QTimer>

#include "features/journal/models/journal_rich_command.h"
#include "ui/fields/text_entry.h"

class QTextDocument;

// Stands between a body and the TextEdit where it is written: shows the marks of the text and what they do to
// it, goes on with lists, and does what the buttons above ask for. What it reports is the text as it was
// given, character for character, but for what the user has changed. What would make it longer than its limit
// is not done at all.
class RichNoteTextEditingController : public TextEntry {
  Q_OBJECT
  QML_ELEMENT
  // At least that of a line of plain text; headings take what they need.
  Q_PROPERTY(qreal lineHeight MEMBER lineHeight NOTIFY lineHeightChanged)

 public:
  RichNoteTextEditingController();

  // Each is one step of undo.
  Q_INVOKABLE void apply(JournalRichCommand::Name command);
  Q_INVOKABLE void insertOwnLine(const QString& line);
  Q_INVOKABLE void replaceAll(const QString& text);
  Q_INVOKABLE void dropEmptyMarks();

  void copy(bool cuts) override;
  void type(const QString& text) override;

 signals:
  void lineHeightChanged();

 protected:
  bool eventFilter(QObject* item, QEvent* event) override;
  QString text() const override;
  void show(const QString& text) override;

 private slots:
  void followChange();
  void leaveEmptyMarks();

 private:
  QTextDocument* document() const;
  QString written() const;
  TypedText typed() const;
  void change(const TextChange& change, bool joins = false);  // one step of undo with the last one
  void select(qsizetype anchor, qsizetype caret);
  bool standsAlone(const QTextBlock& line) const;
  void keepSelection();
  void makeRoomFor(const QString& added);
  void leaveCaption();
  void leavePhotoMark(bool writesWords);
  void leavePhotoLine();
  void leaveMark();
  bool goToPhoto(int key);
  bool selectWholePhotos(bool addsWords);
  void leaveLineMark(bool addsWords);
  bool typeBlankBeforeMark();
  bool deleteSelected(bool isReplaced);
  bool removeSelected();  // false when nothing is
  bool deleteBesideMark(const QKeyEvent& key);
  bool isMarkEmpty() const;
  void waitForWord(int shortest);
  void waitForFirstWord();
  bool leaveFirstWord();
  bool takeBackMarks();
  void followCursor();
  void begin();
  void layOutLines();

  QTextCursor emptyMarks;      // between those that wait for a word; null: none do
  QTimer leaving;              // them, for another place
  QString shown, writtenThen;  // the text that was shown last, and what the input has made of it
  qreal lineHeight = 0;
  qsizetype typedAt = -1;  // the last letter, unless something else has changed the text since
  bool takesStep = false;  // of undo or redo
  int changedFrom = 0, changedTo = 0;
  int begun = -1;  // the revision of the text with marks that were just put in for a word
};
