#pragma once
#include "core/navigation/route.h"

// Shows the view that belongs to a screen's state, or the part of a view that a route carries. It is a focus
// scope of its own; the view of the top-most route holds the focus, and Tab stays inside it.
class ScreenView : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ScreenState* screen READ screen WRITE setScreen NOTIFY screenChanged)
  Q_PROPERTY(Route* route READ route WRITE setRoute NOTIFY routeChanged)
  Q_PROPERTY(QQuickItem* view READ view NOTIFY viewChanged)

 public:
  explicit ScreenView(QQuickItem* parent = nullptr);

  ScreenState* screen() const { return shownScreen; }
  void setScreen(ScreenState* screen);
  Route* route() const { return shownRoute; }
  void setRoute(Route* route);
  QQuickItem* view() const { return item; }

 signals:
  void screenChanged();
  void routeChanged();
  void viewChanged();

 protected:
  void componentComplete() override;
  void geometryChange(const QRectF& now, const QRectF& before) override;

 private:
  void rebuild();
  void followRoute();

  QPointer<ScreenState> shownScreen;
  QPointer<Route> shownRoute;
  QPointer<QQuickItem> item;
};
