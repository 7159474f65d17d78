#pragma once
#include "core/navigation/route.h"

// Where an item stands. Every item can ask: `ScreenView.route`.
class ScreenPlace : public QObject {
  Q_OBJECT
  QML_ANONYMOUS
  Q_PROPERTY(Route* route READ route NOTIFY changed)              // the route that shows it
  Q_PROPERTY(SnackBars* snackBars READ snackBars NOTIFY changed)  // the messages of its page

 public:
  explicit ScreenPlace(QObject* object);
  Route* route() const;
  SnackBars* snackBars() const;

 signals:
  void changed();

 private:
  void follow();

  QQuickItem* const item;
  std::vector<QMetaObject::Connection> links;
};

QQuickItem* createView(const QString& type, QQuickItem* parent, const QVariantMap& properties);

// Shows the view that belongs to a screen's state, or the part of a view that a route carries. It is a focus
// scope of its own; the view of the top-most route holds the focus, and Tab stays inside it.
class ScreenView : public QQuickItem {
  Q_OBJECT
  QML_ELEMENT
  QML_ATTACHED(ScreenPlace)
  Q_PROPERTY(ScreenState* screen READ screen WRITE setScreen NOTIFY screenChanged)
  Q_PROPERTY(Route* route READ route WRITE setRoute NOTIFY routeChanged)
  Q_PROPERTY(bool ownMessages MEMBER ownMessages NOTIFY viewChanged)
  Q_PROPERTY(QQuickItem* view READ view NOTIFY viewChanged)

 public:
  explicit ScreenView(QQuickItem* parent = nullptr);
  static ScreenPlace* qmlAttachedProperties(QObject* item) { return new ScreenPlace(item); }

  ScreenState* screen() const { return shownScreen; }
  void setScreen(ScreenState* screen);
  Route* route() const { return shownRoute; }
  void setRoute(Route* route);
  QQuickItem* view() const { return item; }
  SnackBars* snackBars();

  // On its way out it lets clicks through to what lies below. Were it disabled, that would show.
  bool contains(const QPointF& point) const override;
  QRectF clipRect() const override;

 signals:
  void screenChanged();
  void routeChanged();
  void viewChanged();

 protected:
  void componentComplete() override;
  void itemChange(ItemChange change, const ItemChangeData& data) override;
  void geometryChange(const QRectF& now, const QRectF& before) override;
  void keyPressEvent(QKeyEvent* event) override;

 private:
  void rebuild();
  void followRoute();
  void followFocus();
  bool leaving() const;

  QPointer<ScreenState> shownScreen;
  QPointer<Route> shownRoute;
  QPointer<QQuickItem> item;
  SnackBars bars;           // of a tab or pane
  bool ownMessages = true;  // false for one that fills the page: its messages are those of the page
  bool hasTop = false;
  Qt::FocusReason focusReason = Qt::OtherFocusReason;  // of the control that has the focus, to show it again
};
