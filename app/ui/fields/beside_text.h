#pragma once
#include <QQuickItem>

// Under and around a text: the mouse means the letter next to it there, also to pull from it.
class BesideText : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* input MEMBER input)
  Q_PROPERTY(QQuickItem* seen MEMBER seen)  // shows the text, or a part of it

 public:
  BesideText();

 protected:
  bool event(QEvent* event) override;

 private:
  QPointer<QQuickItem> input, seen;
};
