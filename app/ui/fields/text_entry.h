#pragma once
#include "ui/fields/unfinished_word.h"

class QKeyEvent;

// Stands between the model and a TextInput or TextEdit. From the first letter until the input loses the focus
// its text belongs to the user; the model's text is shown before and after. So a late or tidied echo never
// disturbs the caret, the undo history or an input method. What is typed and pasted is cut to the limits
// before it arrives; a text that the program sets is never touched.
class TextEntry : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* input READ input WRITE setInput NOTIFY inputChanged)
  Q_PROPERTY(QString model READ model WRITE setModel NOTIFY modelChanged)
  Q_PROPERTY(int maxLength MEMBER maxLength NOTIFY optionsChanged)  // in visible characters; 0: no limit
  Q_PROPERTY(bool countsCodePoints MEMBER countsCodePoints NOTIFY optionsChanged)  // in place of characters
  Q_PROPERTY(bool digitsOnly MEMBER digitsOnly NOTIFY optionsChanged)
  // The Enter key begins a line (EnterKeyReturn), moves on (EnterKeyNext) or submits. Shift+Enter always
  // begins a line where there are many.
  Q_PROPERTY(Qt::EnterKeyType enterKey MEMBER enterKey NOTIFY optionsChanged)
  Q_PROPERTY(bool leavesOnEscape MEMBER leavesOnEscape NOTIFY optionsChanged)
  // In a list that follows each letter: a click on it ends the word that is being composed, but must find the
  // list as it was.
  Q_PROPERTY(bool searches MEMBER searches NOTIFY optionsChanged)
  // Of the input; it has the focus meanwhile.
  Q_PROPERTY(bool menuOpen READ isMenuOpen WRITE setMenuOpen NOTIFY optionsChanged)
  Q_PROPERTY(int length READ length NOTIFY lengthChanged)  // as it is counted

 public:
  QQuickItem* input() const { return field; }
  void setInput(QQuickItem* item);
  QString model() const { return modelText; }
  void setModel(const QString& text);
  int length() const;
  bool isMenuOpen() const { return menuOpen; }
  void setMenuOpen(bool open);

  Q_INVOKABLE void takeModel();                        // at once, also from under the user's hands
  Q_INVOKABLE virtual void type(const QString& text);  // as the user would
  Q_INVOKABLE virtual void copy(bool cuts);            // what is selected
  Q_INVOKABLE void paste(bool selection = false);
  Q_INVOKABLE void selectAll() { QMetaObject::invokeMethod(field, "selectAll"); }
  // Where the letters of a text are that somebody means who points there.
  Q_INVOKABLE static QPointF lettersAt(QQuickItem* text, const QPointF& place);

 signals:
  void changed(const QString& text);  // by the user
  void submitted();
  void left();                               // with the Escape key
  void menuRequested(const QPointF& place);  // with the menu key
  void inputChanged();
  void modelChanged();
  void optionsChanged();
  void lengthChanged();

 protected:
  bool eventFilter(QObject* item, QEvent* event) override;

  // For inputs whose text is more than their `text`.
  virtual QString text() const { return field ? field->property("text").toString() : QString(); }
  virtual void show(const QString& text) { field->setProperty("text", text); }

  bool fits(const QString& text) const { return maxLength <= 0 || sizeOf(text) <= maxLength; }

 private slots:
  void report();

 private:
  bool manyLines() const;
  bool isNumber() const;
  void endUndoStep();
  void setGuidedByMouse(bool on);
  void click();
  void selectFullNumber();
  bool waitsForClick();
  void release();
  bool handle(QKeyEvent& key);
  void moveFocus(bool forward);
  bool beginsWord(const QString& typed) const;
  bool endsNumber(const QString& typed) const;
  bool stepsOverWord(const QKeyEvent& key);
  bool refuses(const QKeyEvent& key);
  void cut(QInputMethodEvent& input) const;
  qsizetype sizeOf(const QString& text) const;
  QString firstOf(const QString& text, qsizetype most) const;
  QString fitting(const QString& typed, qsizetype from, qsizetype to) const;

  QPointer<QQuickItem> field;
  QString modelText, shownText;
  UnfinishedWord word;
  int maxLength = 0;
  Qt::EnterKeyType enterKey = Qt::EnterKeyReturn;
  bool countsCodePoints = false, digitsOnly = false, leavesOnEscape = true, searches = false,
       menuOpen = false;
  bool held = false, visited = false, taking = false, clicked = false;
  bool edited = false;     // something, since the input has the focus
  bool composing = false;  // an input method is at work and has added nothing yet
  bool lent = false;       // the focus went to a dialog: after it, typing goes on where it was
};
