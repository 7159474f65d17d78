#pragma once
#include "core/runtime/window_listener.h"

// On each route: who has clicked on a button, also one that opened a list or a question, types on in the text
// that was written in before. Else the words are lost, and the next blank presses the button once more.
// Whoever uses the keys stays where they led. A click beside all buttons leaves the text, but a note or
// memory gets the letters that are typed next. Words that are typed into no text press no button. A page
// that has a use for the next keys itself, wherever one has clicked, says by `typesOn` which item gets them.
class WrittenText : public WindowListener {
  Q_OBJECT
  QML_ELEMENT

 public:
  using WindowListener::WindowListener;

 protected:
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  bool hear(QEvent* event) override;

 private:
  QQuickItem* focusedHere() const;
  QQuickItem* pagesChoice() const;
  void followFocus();
  void remember(QQuickItem* written);
  void press();
  void release();
  void writeOn(bool clicked);
  bool isMeantForText(const QQuickItem* focused) const;
  bool write(const QKeyEvent& letter);

  QPointer<QQuickItem> text;  // that had the focus last
  QString selected;           // in it
  int from = 0, to = 0;       // where that was
  bool left = false;          // by a click beside it, or Escape, before the last press
  bool pressing = false;
  bool lent = false;  // the focus, to a button, a menu or another route, and nothing here has it since
};
