#pragma once
#include "core/navigation/navigator.h"
#include "core/runtime/window_listener.h"

// Shows the navigator's routes one above another, each in a RouteFrame.
class RouteStack : public WindowListener {
  Q_OBJECT
  QML_ELEMENT

 public:
  explicit RouteStack(QQuickItem* parent = nullptr);

 protected:
  void componentComplete() override;
  bool hear(QEvent* event) override;

 private:
  bool leadBack(const QKeyEvent& key);
  bool tooEarly(const QMouseEvent& press);
  void release();
  void add(Route* route, Route* below = nullptr);
  void uncover(const Route* closed);
  void expectReading();
  void closeForeignMenus();

  QPointF place;          // of the last press
  quint64 pressedAt = 0;  // then
  bool again = false;     // it came soon after the last click, at the same place
  QDeadlineTimer unread;  // runs while nobody can have read what came up last
  QPointF cause;          // where the click was that has brought it up
  QPointer<QQuickItem> clicked;
  quint64 clickedAt = 0;
  QString look;  // of what was clicked, if it was a button
};
