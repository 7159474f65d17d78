#include "core/navigation/screen_view.h"

#include <QtQuick/private/qquickitem_p.h>
#include <QQmlContext>

#include "core/navigation/navigator.h"

ScreenView::ScreenView(QQuickItem* parent) : QQuickItem(parent) { setFlag(ItemIsFocusScope); }

void ScreenView::setScreen(ScreenState* screen) {
  if (screen == shownScreen) return;
  shownScreen = screen;
  emit screenChanged();
  if (isComponentComplete()) rebuild();
}

void ScreenView::setRoute(Route* route) {
  if (route == shownRoute) return;
  shownRoute = route;
  if (route) {
    route->setView(this);
    connect(route, &Route::placeChanged, this, &ScreenView::followRoute);
  }
  emit routeChanged();
}

void ScreenView::componentComplete() {
  QQuickItem::componentComplete();
  rebuild();
  followRoute();
}

void ScreenView::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  if (item) item->setSize(now.size());
}

// `CountingScreenState` is shown by the type `CountingScreen`.
static QQmlComponent* componentFor(QQmlEngine* engine, const ScreenState* screen) {
  auto type = QString::fromLatin1(screen->metaObject()->className());
  type.chop(int(strlen("State")));
  if (auto* known = engine->findChild<QQmlComponent*>(type, Qt::FindDirectChildrenOnly)) return known;
  auto* component = new QQmlComponent(engine, engine);
  component->setObjectName(type);
  component->setData("import Tandri\n" + type.toLatin1() + " {}", QUrl("qrc:/" + type));
  return component;
}

void ScreenView::rebuild() {
  if (item) item->deleteLater();
  if (item) item->setParentItem(nullptr);
  item = nullptr;
  QQmlComponent* component = nullptr;
  QVariantMap properties;
  if (shownScreen) {
    component = componentFor(qmlEngine(this), shownScreen);
    properties = {{"screen", QVariant::fromValue(shownScreen.data())}};
  } else if (shownRoute && shownRoute->content()) {
    component = shownRoute->content();
    properties = shownRoute->property("contentProperties").toMap();
  }
  if (component && !component->isReady()) {
    qWarning().noquote() << "no view:" << component->errorString();
  } else if (component) {
    auto* context = component->creationContext() ? component->creationContext() : qmlContext(this);
    properties["parent"] = QVariant::fromValue<QQuickItem*>(this);
    item = qobject_cast<QQuickItem*>(component->createWithInitialProperties(properties, context));
  }
  if (item) {
    item->setParent(this);
    item->setSize(size());
    item->setFocus(true);
  }
  emit viewChanged();
}

void ScreenView::followRoute() {
  if (!shownRoute || !isComponentComplete()) return;
  QQuickItemPrivate::get(this)->isTabFence = shownRoute->top();
  if (shownRoute->top()) forceActiveFocus(Qt::OtherFocusReason);
}

ScreenPlace::ScreenPlace(QObject* object) : QObject(object), item(qobject_cast<QQuickItem*>(object)) {
  follow();
}

// Some items are made first and put into their place later.
void ScreenPlace::follow() {
  for (const auto& link : std::exchange(links, {})) disconnect(link);
  for (QQuickItem* above = item; above; above = above->parentItem())
    links.push_back(connect(above, &QQuickItem::parentChanged, this, &ScreenPlace::follow));
  emit changed();
}

Route* ScreenPlace::route() const { return Navigator::routeOf(item); }

SnackBars* ScreenPlace::snackBars() const {
  for (QQuickItem* above = item; above; above = above->parentItem())
    if (auto* view = qobject_cast<ScreenView*>(above); view && view->screen())
      return view->screen()->snackBars();
  return nullptr;
}
