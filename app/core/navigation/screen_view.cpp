/*
 * Builds the QML view for a screen state, or for the part that a route carries, and keeps it in
 * step with its route and window. A screen set before completion is merely stored;
 * componentComplete() builds the view and then catches up with the route's place. From then on
 * placeChanged and the window's focus changes decide when the view takes the focus, and its
 * visibility tells the state whether it is seen. ScreenPlace finds the route and messages of an
 * item by going up through its parents.
 */
#include "core/navigation/screen_view.h"

#include <QtQuick/private/qaccessiblequickitem_p.h>
#include <QtQuick/private/qquickitem_p.h>
#include <QQmlContext>
#include <QQuickWindow>

#include "core/navigation/navigator.h"

// The view fills its parent, which also owns it.
static QQuickItem* make(QQmlComponent* component, QQuickItem* parent, QVariantMap properties) {
  // A component that is not ready gives a warning and null, so callers must be ready to get no
  // view.
  if (!component->isReady()) {
    qWarning().noquote() << "no view:" << component->errorString();
    return nullptr;
  }
  // A part declared in another view keeps the context it was written in, so that its ids still
  // resolve. A component made in createView() has none and takes that of the parent.
  auto* context = component->creationContext() ? component->creationContext() : qmlContext(parent);
  properties["parent"] = QVariant::fromValue(parent);
  auto* item = qobject_cast<QQuickItem*>(component->createWithInitialProperties(properties, context));
  if (item) item->setParent(parent);
  return item;
}

// The component is compiled once per type and kept as a child of the engine under the type's name.
// One that failed to compile is kept too, and warns again at each call.
QQuickItem* createView(const QString& type, QQuickItem* parent, const QVariantMap& properties) {
  auto* engine = qmlEngine(parent);
  auto* component = engine->findChild<QQmlComponent*>(type, Qt::FindDirectChildrenOnly);
  if (!component) {
    component = new QQmlComponent(engine, engine);
    component->setObjectName(type);
    component->setData("import Tandri\n" + type.toLatin1() + " {}", QUrl("qrc:/" + type));
  }
  return make(component, parent, properties);
}

// To a screen reader, the view of a route below another one is empty, although it may still be seen.
class ReadableView : public QAccessibleQuickItem {
 public:
  using QAccessibleQuickItem::QAccessibleQuickItem;

  int childCount() const override { return open() ? QAccessibleQuickItem::childCount() : 0; }
  QAccessibleInterface* childAt(int x, int y) const override {
    return open() ? QAccessibleQuickItem::childAt(x, y) : nullptr;
  }

  // Null for another class name leaves the object to the other factories.
  static QAccessibleInterface* make(const QString& type, QObject* object) {
    return type == "ScreenView" ? new ReadableView(static_cast<ScreenView*>(object)) : nullptr;
  }

 private:
  bool open() const {
    const Route* const route = static_cast<ScreenView*>(object())->route();
    // A view without a route, such as a tab, counts as open; the page around it hides it when that
    // page is not on top.
    return !route || route->top();
  }
};

ScreenView::ScreenView(QQuickItem* parent) : QQuickItem(parent) {
  // A static, so that the factory is installed with the first view and not again with later ones.
  static const int readable = (QAccessible::installFactory(ReadableView::make), 0);
  Q_UNUSED(readable);
  QQuickItemPrivate::get(this)->setAccessible();
  setFlag(ItemIsFocusScope);
}

void ScreenView::setScreen(ScreenState* screen) {
  if (screen == shownScreen) return;
  shownScreen = screen;
  emit screenChanged();
  // Before completion the route may still be unset, so building waits for componentComplete().
  if (isComponentComplete()) rebuild();
}

void ScreenView::setRoute(Route* route) {
  if (!route || route == shownRoute) return;
  shownRoute = route;
  setFlag(ItemClipsChildrenToShape);  // asks contains() and clipRect() before any child
  route->setView(this);
  QQuickItemPrivate::get(this)->isTabFence = true;
  connect(route, &Route::placeChanged, this, &ScreenView::followRoute);
  emit routeChanged();
}

void ScreenView::componentComplete() {
  QQuickItem::componentComplete();
  rebuild();
  // followRoute() ignores what happens before completion, so the place the route has by now is
  // taken up here.
  followRoute();
}

void ScreenView::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemSceneChange && data.window)
    connect(data.window, &QQuickWindow::activeFocusItemChanged, this, &ScreenView::followFocus);
  if (change == ItemVisibleHasChanged && shownScreen) shownScreen->setSeen(data.boolValue);
}

void ScreenView::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  if (item) item->setSize(now.size());
}

// Qt moves the focus only from a control, not from a page that has just opened.
void ScreenView::keyPressEvent(QKeyEvent* event) {
  const bool back = event->key() == Qt::Key_Backtab;
  auto* const focused = window()->activeFocusItem();
  auto* const next =
      focused && (back || event->key() == Qt::Key_Tab) ? focused->nextItemInFocusChain(!back) : nullptr;
  // Other keys, and Tab with nowhere else to go, stay unaccepted and travel on to the items above.
  event->setAccepted(next && next != focused);
  if (event->isAccepted()) next->forceActiveFocus(back ? Qt::BacktabFocusReason : Qt::TabFocusReason);
}

// `CountingScreenState` is shown by the type `CountingScreen`.
void ScreenView::rebuild() {
  // The old view disappears at once but is deleted later, as the change may come from one of its
  // own handlers.
  if (item) {
    item->setParentItem(nullptr);
    item->deleteLater();
  }
  item = nullptr;
  if (shownScreen) {
    // itemChange() tells of changes alone, so a new state has to be given the present visibility
    // here.
    shownScreen->setSeen(isVisible());
    if (snackBars() == &bars) shownScreen->ownBars = &bars;
    auto type = QString::fromLatin1(shownScreen->metaObject()->className());
    // Five letters go whatever they are, so the class name of a state must end in "State".
    type.chop(int(strlen("State")));
    item = createView(type, this, {{"screen", QVariant::fromValue(shownScreen.data())}});
  } else if (shownRoute && shownRoute->content()) {
    item = make(shownRoute->content(), this, shownRoute->property("contentProperties").toMap());
  }
  if (item) {
    item->setSize(size());
    if (!scopedFocusItem()) item->setFocus(true);  // unless the view has chosen a part of itself
  }
  emit viewChanged();
}

void ScreenView::followRoute() {
  // placeChanged also tells of other changes of place. Comparing with hasTop keeps those from
  // pulling the focus back to this view.
  if (!shownRoute || !isComponentComplete() || shownRoute->top() == hasTop) return;
  hasTop = shownRoute->top();
  // As a focus scope, the view passes the focus on to the item inside that had it last, and the
  // remembered reason lets a control reached by Tab show its focus again.
  if (hasTop) forceActiveFocus(focusReason);
}

// A menu that closes leaves the focus to nobody, and so does a control that goes.
void ScreenView::followFocus() {
  auto* const focused = window() ? window()->activeFocusItem() : nullptr;
  // The window's content item holds the focus when no control does. hasTop keeps views further
  // down from claiming it.
  if (hasTop && focused == window()->contentItem())
    forceActiveFocus(focusReason);
  else if (focused && Navigator::routeOf(focused) == shownRoute)
    focusReason = focused->property("focusReason").value<Qt::FocusReason>();
}

SnackBars* ScreenView::snackBars() {
  return shownRoute || !ownMessages ? Navigator::instance().snackBars() : &bars;
}

bool ScreenView::leaving() const { return shownRoute && shownRoute->closing(); }

bool ScreenView::contains(const QPointF& point) const { return !leaving() && QQuickItem::contains(point); }

// What a page has at its side may go on to the edge of a window that is wider than the program.
QRectF ScreenView::clipRect() const {
  // A view 800 wide clips from -10000 to 10800, while its height stays the limit above and below.
  return leaving() ? QRectF() : QQuickItem::clipRect().adjusted(-10'000, 0, 10'000, 0);
}

ScreenPlace::ScreenPlace(QObject* object) : QObject(object), item(qobject_cast<QQuickItem*>(object)) {
  follow();
}

// Some items are made first and put into their place later.
void ScreenPlace::follow() {
  // A move anywhere above changes the chain of parents, so all links are dropped and made anew
  // along the present one.
  for (const auto& link : std::exchange(links, {})) disconnect(link);
  for (QQuickItem* above = item; above; above = above->parentItem())
    links.push_back(connect(above, &QQuickItem::parentChanged, this, &ScreenPlace::follow));
  emit changed();
}

Route* ScreenPlace::route() const { return Navigator::routeOf(item); }

SnackBars* ScreenPlace::snackBars() const {
  // The nearest view decides: a tab with its own messages comes before the page around it.
  for (QQuickItem* above = item; above; above = above->parentItem())
    if (auto* view = qobject_cast<ScreenView*>(above)) return view->snackBars();
  return Navigator::instance().snackBars();
}
