#pragma once
#include <QQuickItem>

// Learns of every press of a button or finger in its window, whoever takes it.
class PressWatcher : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  using QQuickItem::QQuickItem;

 signals:
  void pressed(const QPointF& place);  // in the window
  void released();

 protected:
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  bool eventFilter(QObject* window, QEvent* event) override;
};
