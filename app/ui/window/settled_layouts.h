#pragma once
#include <QQuickItem>

// In the window: layouts forget a row that was removed before it is deleted. By themselves they do so with
// the next frame, and crash when their width changes earlier: a window that nobody sees gets no frames.
class SettledLayouts : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  explicit SettledLayouts(QQuickItem* parent = nullptr);

 protected:
  bool eventFilter(QObject* object, QEvent* event) override;
};
