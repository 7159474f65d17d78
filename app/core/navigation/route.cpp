#include "core/navigation/route.h"

#include "core/navigation/navigator.h"

Route::Route(Navigator* n, Kind k, Options options)
    : navigator(n), kind(k), name(std::move(options.name)), dismissible(options.dismissible) {}

Route::~Route() { result.complete({}); }

static BackHandler* lastBackHandler(QQuickItem* item) {
  if (!item || !item->isVisible() || !item->isEnabled()) return nullptr;
  const auto children = item->childItems();
  for (auto child = children.rbegin(); child != children.rend(); ++child)
    if (auto* handler = lastBackHandler(*child)) return handler;
  return qobject_cast<BackHandler*>(item);
}

void Route::close(const QVariant& value) { navigator->close(this, value); }

void Route::back() {
  if (isClosing) return;
  if (auto* handler = lastBackHandler(view))
    emit handler->backRequested();
  else if (!isFirst)
    close();
}

void Route::dismiss() {
  if (kind == Page || dismissible) back();
}

void Route::exited() {
  if (isClosing) navigator->drop(this);
}

void ScreenState::close(const QVariant& result) {
  if (shownBy) shownBy->close(result);
}

void ScreenState::workOut() {
  if (sourcesChanged()) emit changed();
}
