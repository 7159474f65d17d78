#pragma once
#include <QQuickItem>

// A ScrollView takes every turn of the wheel. With this it leaves to the page around what moves nothing here.
class SpareWheel : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QQuickItem* view READ view WRITE setView)

 public:
  QQuickItem* view() const { return scrollView; }
  void setView(QQuickItem* item);

 protected:
  bool eventFilter(QObject* item, QEvent* event) override;

 private:
  QQuickItem* scrollView = nullptr;
};
