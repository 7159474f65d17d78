#pragma once
#include "core/navigation/navigator.h"

// Shows the navigator's routes one above another, each in a RouteFrame.
class RouteStack : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT

 public:
  explicit RouteStack(QQuickItem* parent = nullptr);

 protected:
  void componentComplete() override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  bool eventFilter(QObject* window, QEvent* event) override;

 private:
  bool leadBack(const QKeyEvent& key);
  bool tooEarly(const QMouseEvent& press);
  void add(Route* route, Route* below = nullptr);
  void uncover(const Route* closed);
  void expectReading();
  void closeForeignMenus();

  QPointF place;          // of the last press
  QDeadlineTimer unread;  // runs while nobody can have read what came up last
  QPointer<QQuickItem> clicked;
};
