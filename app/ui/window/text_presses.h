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
  bool slips(const QSinglePointEvent& event) const;
  void release(QQuickItem& text, const QSinglePointEvent& event);

  QPointF place;       // of the last press, in the window
  bool pulls = false;  // the mouse, since then
  int clicks = 0;
  int letter = 0;  // under a double one
};
