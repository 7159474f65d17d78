/*
 * Keeps the pages, dialogs and sheets that are open as a stack of routes, the last one on top.
 * Opening makes a route, puts it on the stack, works out every route's place and then emits
 * pushed; the job returned ends with the route's result. close and replace take a route off the
 * stack and hand it to finish, which delivers that result. The flags of a route follow from the
 * stack alone and isEntered, so each change of the stack needs updatePlaces after it.
 */
#include "core/navigation/navigator.h"

#include <algorithm>

#include "core/navigation/screen_view.h"

// The routes go here, newest first, while the members of the navigator are still alive; as
// children left to QObject they would be deleted after those.
Navigator::~Navigator() {
  const auto routes = findChildren<Route*>(Qt::FindDirectChildrenOnly);
  for (auto route = routes.rbegin(); route != routes.rend(); ++route) delete *route;
  current = outer;
}

Navigator* Navigator::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(current, QJSEngine::CppOwnership);
  return current;
}

Job<QVariant> Navigator::push(std::unique_ptr<ScreenState> screen, Route::Options options) {
  bars.endOffers();
  return open(make(Route::Page, std::move(screen), std::move(options)));
}

Job<QVariant> Navigator::showDialog(std::unique_ptr<ScreenState> screen, Route::Options options) {
  return open(make(Route::Dialog, std::move(screen), std::move(options)));
}

Job<QVariant> Navigator::showSheet(std::unique_ptr<ScreenState> screen, Route::Options options) {
  return open(make(Route::Sheet, std::move(screen), std::move(options)));
}

Job<QVariant> Navigator::replace(Route* before, std::unique_ptr<ScreenState> screen, Route::Options options) {
  const auto place = std::ranges::find(stack, before);
  // A route that is no longer on the stack cannot be replaced, so the screen is pushed as a new
  // page.
  if (place == stack.end()) return push(std::move(screen), std::move(options));
  Route* const now = make(before->kind, std::move(screen), std::move(options));
  // Has to be set before updatePlaces, which hides what lies below a page only once that page is
  // entered.
  now->isEntered = before->isEntered;  // what lies below is not seen in between
  *place = now;
  updatePlaces();
  emit replaced(before, now);
  finish(before, {});
  return now->result.job();
}

Route* Navigator::openDialog(QQmlComponent* content, QQuickItem* opener, const QVariantMap& properties) {
  return openPart(Route::Dialog, content, opener, properties);
}

Route* Navigator::openSheet(QQmlComponent* content, QQuickItem* opener, const QVariantMap& properties) {
  return openPart(Route::Sheet, content, opener, properties);
}

Route* Navigator::openPart(Route::Kind kind, QQmlComponent* content, QQuickItem* opener,
                           const QVariantMap& properties) {
  Route* const route = make(kind, nullptr, {});
  // Content and properties must be there before open, whose pushed signal lets others use the
  // route.
  route->component = content;
  route->contentProperties = properties;
  if (opener)  // its window may be half destroyed right then
    connect(opener, &QObject::destroyed, route, [route] { route->close(); }, Qt::QueuedConnection);
  open(route);
  return route;
}

void Navigator::back() {
  if (!stack.empty()) stack.back()->back();
}

// Climbs from the item to the nearest view that has a route; null when there is none above it.
Route* Navigator::routeOf(QQuickItem* item) {
  for (; item; item = item->parentItem())
    if (auto* view = qobject_cast<ScreenView*>(item); view && view->route()) return view->route();
  return nullptr;
}

Route* Navigator::make(Route::Kind kind, std::unique_ptr<ScreenState> screen, Route::Options options) {
  auto* route = new Route(this, kind, std::move(options));
  if (screen) {
    screen->shownBy = route;
    route->state = std::move(screen);
  }
  return route;
}

Job<QVariant> Navigator::open(Route* route) {
  stack.push_back(route);
  updatePlaces();
  emit pushed(route);
  return route->result.job();
}

void Navigator::close(Route* route, const QVariant& result) {
  const auto place = std::ranges::find(stack, route);
  // A route that was closed already is ignored, so closing twice delivers one result. The page at
  // the bottom stays, but a dialog or sheet there can be closed.
  if (place == stack.end() || (place == stack.begin() && route->kind == Route::Page)) return;
  stack.erase(place);
  updatePlaces();
  finish(route, result);
  emit removed(route);
}

void Navigator::finish(Route* route, const QVariant& result) {
  // Set before the signals, so that their receivers already see a closing route. Whoever waits for
  // the result gets it before closed is emitted.
  route->isClosing = true;
  route->isTop = false;
  emit route->placeChanged();
  route->result.complete(result);
  emit route->closed(result);
  if (!route->view) route->exited();
}

void Navigator::updatePlaces() {
  // Goes from the top down, so both flags tell what lies above the route at hand. With page A,
  // sheet B and a new page C, A and B are covered at once but hidden only when C is entered.
  // Dialogs and sheets neither cover nor hide.
  bool covered = false, hidden = false;
  for (size_t i = stack.size(); i-- > 0;) {
    Route* const route = stack[i];
    route->isTop = i + 1 == stack.size();
    route->isFirst = i == 0;
    route->isCovered = covered;
    route->isHidden = hidden;
    covered |= route->kind == Route::Page;
    hidden |= route->kind == Route::Page && route->isEntered;
  }
  // Emitted when all flags are set, and over a copy, since a receiver may open or close a route
  // and change the stack during the loop.
  for (Route* route : std::vector(stack)) emit route->placeChanged();
}
