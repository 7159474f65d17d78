#pragma once
#include <QQuickItem>

// Lies under a column of content: a wheel that is turned beside the column scrolls in it too.
class SideWheel : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* content MEMBER content)

 public:
  using QQuickItem::QQuickItem;

 protected:
  void wheelEvent(QWheelEvent* event) override;

 private:
  QQuickItem* content = nullptr;
};
