#pragma once
#include <QQuickItem>

// In the window: a press of the mouse on a text counts at once, wherever the mouse goes from there, and what
// a double or a third click selects is what one sees: a word, also a Chinese one, or a line without its
// break.
class TextPresses : public QObject {
  Q_OBJECT
  QML_ELEMENT

 public:
  TextPresses() { qApp->installEventFilter(this); }

 private:
  bool eventFilter(QObject* receiver, QEvent* event) override;
  bool press(QQuickItem& text, QSinglePointEvent& event);
  void release(QQuickItem& text, QPointF place);

  int clicks = 0;
  QPointF place;   // of a double one
  int letter = 0;  // there
};
