#pragma once
#include <QGuiApplication>
#include <QQuickWindow>

// An item that hears all its window is told, before the window does. Event filters of the window itself hear
// nothing of a press while a tooltip is shown.
class WindowListener : public QQuickItem {
  Q_OBJECT
  QML_ANONYMOUS

 public:
  explicit WindowListener(QQuickItem* parent = nullptr) : QQuickItem(parent) {
    qApp->installEventFilter(this);
  }

 protected:
  virtual bool hear(QEvent* event) = 0;  // true: nobody else hears of it

 private:
  bool eventFilter(QObject* receiver, QEvent* event) final {
    return window() && receiver == window() && hear(event);
  }
};
