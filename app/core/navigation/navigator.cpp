#include "core/navigation/navigator.h"

#include <algorithm>

#include "core/navigation/screen_view.h"

Navigator::~Navigator() {
  while (!rows.empty()) rows.pop_back();
  current = outer;
}

Navigator* Navigator::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(current, QJSEngine::CppOwnership);
  return current;
}

Job<QVariant> Navigator::push(std::unique_ptr<ScreenState> screen, Route::Options options) {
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
  if (place == stack.end()) return push(std::move(screen), std::move(options));
  Route* const now = make(before->kind, std::move(screen), std::move(options));
  *place = now;
  const auto row = std::ranges::find(rows, before, &std::unique_ptr<Route>::get) - rows.begin();
  insertRow(now, row + 1);
  finish(before, {});
  emit replaced(before, now);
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
  route->component = content;
  route->contentProperties = properties;
  if (opener) connect(opener, &QObject::destroyed, route, [route] { route->close(); });
  open(route);
  return route;
}

void Navigator::back() {
  if (!stack.empty()) stack.back()->back();
}

void Navigator::dismiss() {
  if (!stack.empty()) stack.back()->dismiss();
}

Route* Navigator::routeOf(QQuickItem* item) {
  for (; item; item = item->parentItem())
    if (auto* view = qobject_cast<ScreenView*>(item); view && view->route()) return view->route();
  return nullptr;
}

Route* Navigator::make(Route::Kind kind, std::unique_ptr<ScreenState> screen, Route::Options options) {
  auto* route = new Route(this, kind, std::move(options));
  QJSEngine::setObjectOwnership(route, QJSEngine::CppOwnership);
  if (screen) {
    QJSEngine::setObjectOwnership(screen.get(), QJSEngine::CppOwnership);
    screen->shownBy = route;
    route->state = std::move(screen);
  }
  return route;
}

Job<QVariant> Navigator::open(Route* route) {
  stack.push_back(route);
  insertRow(route, rows.size());
  emit pushed(route);
  return route->result.job();
}

void Navigator::insertRow(Route* route, size_t row) {
  updatePlaces();
  beginInsertRows({}, int(row), int(row));
  rows.insert(rows.begin() + row, std::unique_ptr<Route>(route));
  endInsertRows();
}

void Navigator::close(Route* route, const QVariant& result) {
  const auto place = std::ranges::find(stack, route);
  if (place == stack.end() || (place == stack.begin() && stack.size() == 1)) return;
  stack.erase(place);
  finish(route, result);
  emit removed(route);
}

void Navigator::finish(Route* route, const QVariant& result) {
  route->isClosing = true;
  updatePlaces();
  route->result.complete(result);
  emit route->closed(result);
  if (!route->view) QMetaObject::invokeMethod(route, &Route::exited, Qt::QueuedConnection);
}

// The state may be at work further up in the call: it goes in the next turn of the event loop.
void Navigator::drop(Route* route) {
  const auto place = std::ranges::find(rows, route, &std::unique_ptr<Route>::get);
  if (place == rows.end()) return;
  const int row = int(place - rows.begin());
  beginRemoveRows({}, row, row);
  place->release()->deleteLater();
  rows.erase(place);
  endRemoveRows();
}

void Navigator::updatePlaces() {
  bool pageAbove = false;
  for (size_t i = stack.size(); i-- > 0;) {
    Route* const route = stack[i];
    route->isTop = i + 1 == stack.size();
    route->isFirst = i == 0;
    route->isCovered = pageAbove;
    pageAbove |= route->kind == Route::Page;
  }
  for (Route* route : std::vector(stack)) emit route->placeChanged();
}

int Navigator::rowCount(const QModelIndex& parent) const { return parent.isValid() ? 0 : int(rows.size()); }

QVariant Navigator::data(const QModelIndex& index, int) const {
  return index.isValid() ? QVariant::fromValue(rows[size_t(index.row())].get()) : QVariant();
}
