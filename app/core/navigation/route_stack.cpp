#include "core/navigation/route_stack.h"

#include <QQmlProperty>

#include "core/navigation/screen_view.h"
#include "core/theme/kindova_theme.h"

RouteStack::RouteStack(QQuickItem* parent) : WindowListener(parent) { setFlag(ItemIsFocusScope); }

void RouteStack::componentComplete() {
  QQuickItem::componentComplete();
  const auto& navigator = Navigator::instance();
  for (Route* route : std::vector(navigator.routes())) add(route);
  connect(&navigator, &Navigator::pushed, this, [this](Route* route) { add(route); });
  connect(&navigator, &Navigator::replaced, this, [this](Route* before, Route* now) { add(now, before); });
  connect(&navigator, &Navigator::removed, this, &RouteStack::uncover);
}

// The keys that lead back come here before the control in use, which would often take the arrow for itself.
bool RouteStack::leadBack(const QKeyEvent& key) {
  const bool back =
      key.key() == Qt::Key_Back || (key.key() == Qt::Key_Left && key.modifiers() == Qt::AltModifier);
  Route* const route = back ? Navigator::routeOf(window()->activeFocusItem()) : nullptr;
  if (route && !key.isAutoRepeat()) route->back();  // held, it would leave one page after another
  return route;
}

static int timeToRead() { return 4 * KindovaTheme::instance().duration; }

void RouteStack::expectReading() {
  unread.setRemainingTime(timeToRead());
  cause = place;
}

// One more click, by a slow hand or an impatient one, is not meant for the page or the question that has only
// just come to its place, nor for what lay below one that has just gone.
bool RouteStack::tooEarly(const QMouseEvent& press) {
  if (press.button() != Qt::LeftButton) return false;
  const QPointF before = std::exchange(place, press.scenePosition());
  pressedAt = press.timestamp();
  const bool there = (place - before).manhattanLength() < 10;
  again = there && pressedAt < clickedAt + timeToRead();
  return (place - cause).manhattanLength() < 10 && !unread.hasExpired();
}

// What a button says, in words or by its symbol.
static QString lookOf(const QQuickItem* item) {
  if (!item || !item->inherits("QQuickAbstractButton")) return {};
  return item->metaObject()->className() + item->property("text").toString() +
         QQmlProperty::read(item, "icon.name").toString();
}

// Nor is it meant for the other button that the first click has brought to its place on the same page. Of
// many that say the same, such as those that remove a row each, the next one may be meant.
void RouteStack::release() {
  auto* const pressed = window()->mouseGrabberItem();
  const QString shown = lookOf(pressed);
  if (again && pressed != clicked && !look.isEmpty() && look != shown) {
    if (!shown.isEmpty()) pressed->ungrabMouse();
  } else {
    clicked = pressed;
    clickedAt = pressedAt;  // and no later, or who goes on clicking would never press the new one
    look = shown;
  }
}

// Who presses the mouse's back button twice leaves two pages. What the first press has asked stays.
static bool leavesPage(const QMouseEvent& press) {
  const auto& routes = Navigator::instance().routes();
  return press.button() == Qt::BackButton && !routes.empty() && routes.back()->kind == Route::Page;
}

// The second half of a double click is not meant for what the first half has brought to its place.
bool RouteStack::hear(QEvent* event) {
  if (event->type() == QEvent::KeyPress) return leadBack(*static_cast<QKeyEvent*>(event));
  const bool doubled = event->type() == QEvent::MouseButtonDblClick;
  if (doubled || event->type() == QEvent::MouseButtonPress)
    if (tooEarly(*static_cast<QMouseEvent*>(event))) return true;
  if (event->type() == QEvent::MouseButtonRelease) release();
  if (!doubled) return false;
  auto* const pressed = window()->mouseGrabberItem();
  if (!pressed) return false;
  const bool another = pressed != clicked && !leavesPage(*static_cast<QMouseEvent*>(event));
  // What holds the menus does not notice, and would hear of no further press.
  if (another && !pressed->inherits("QQuickOverlay")) pressed->ungrabMouse();
  return another;
}

void RouteStack::add(Route* route, Route* below) {
  closeForeignMenus();
  if (route->closing()) return;  // another observer was quicker
  const auto frames = childItems();
  auto* frame = createView("RouteFrame", this, {{"route", QVariant::fromValue(route)}});
  if (!frame) return;
  expectReading();
  for (QQuickItem* other : frames)
    if (below && other->property("route").value<Route*>() == below) frame->stackAfter(other);
  connect(route, &Route::dropped, frame, &QObject::deleteLater);
}

// Who has clicked beside a dialog means what lies there, and the arrow of a page leads back page by page.
void RouteStack::uncover(const Route* closed) {
  closeForeignMenus();
  if (Navigator::routeOf(clicked) == closed && clicked->objectName() != "back") expectReading();
}

// They lie above all routes, and would stay there.
void RouteStack::closeForeignMenus() {
  const auto& routes = Navigator::instance().routes();
  if (!window() || routes.empty()) return;
  for (QQuickItem* layer : window()->contentItem()->childItems()) {
    if (!layer->inherits("QQuickOverlay")) continue;
    for (QQuickItem* shown : layer->childItems()) {
      QObject* const menu = shown->parent();
      Route* const route = menu ? Navigator::routeOf(menu->property("parent").value<QQuickItem*>()) : nullptr;
      if (route && route != routes.back()) menu->setProperty("visible", false);
    }
  }
}
