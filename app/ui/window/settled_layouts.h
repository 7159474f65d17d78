#pragma once
#include <QQuickItem>
#include <QTimer>

// In the window: layouts forget a row that was removed before it is deleted. By themselves they do so with
// the next frame, and crash when their width changes earlier: a window that nobody sees gets no frames. And
// they are arranged once more when all has come to rest: of texts that wrap until they have their width, some
// keep the room for the lines that they no longer have.
class SettledLayouts : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  explicit SettledLayouts(QQuickItem* parent = nullptr);

 protected:
  bool eventFilter(QObject* object, QEvent* event) override;

 private:
  void arrangeAgain();

  QTimer rest;
};
