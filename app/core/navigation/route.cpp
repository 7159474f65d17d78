/*
 * Leads the ways out of a route to the navigator. dismiss() and escape() end in back() where they
 * apply, back() offers the value to a handler in the view, and without one close() hands it to
 * Navigator::close(). Once the exit animation is over, exited() lets view and route go. The screen
 * states below find the messages of their page and put off their work while unseen.
 */
#include "core/navigation/route.h"

#include <QtQuick/private/qquickitem_p.h>

#include "core/navigation/navigator.h"
#include "core/navigation/screen_view.h"
#include "core/runtime/composed_word.h"

Route::Route(Navigator* n, Kind k, Options options)
    : QObject(n),
      kind(k),
      name(std::move(options.name)),
      dismissible(options.dismissible),
      navigator(n),
      isEntered(options.follows) {}

Route::~Route() { result.complete({}); }

void Route::close(const QVariant& value) { navigator->close(this, value); }

static BackHandler* innermostBackHandler(QQuickItem* item) {
  if (!item || !item->isVisible()) return nullptr;
  BackHandler* own = nullptr;
  const auto children = item->childItems();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (auto* handler = innermostBackHandler(*child)) return handler;
    auto* handler = qobject_cast<BackHandler*>(*child);
    // explicitEnable is the handler's own setting; isEnabled() would also be false when just an
    // item around it is disabled.
    if (!own && handler && QQuickItemPrivate::get(handler)->explicitEnable) own = handler;
  }
  return own;
}

void Route::back(const QVariant& value) {
  if (isClosing) return;
  takeInComposedWord();  // before anybody asks whether something is unsaved
  // With a handler the route stays open: whoever hears backRequested decides whether to close it.
  if (auto* handler = innermostBackHandler(view))
    emit handler->backRequested(value);
  else
    close(value);
}

void Route::dismiss() {
  if (kind != Page && dismissible) back();
}

// In a page, Escape first leaves the field that is being filled in.
void Route::escape() {
  auto* focused = view && view->window() ? view->window()->activeFocusItem() : nullptr;
  if (focused && focused->property("inputMethodComposing").toBool()) return;
  if (kind != Page)
    dismiss();
  else if (focused && focused->flags() & QQuickItem::ItemAcceptsInputMethod)
    focused->setFocus(false);
  else
    back();
}

void Route::entered() {
  isEntered = true;
  navigator->updatePlaces();
}

// The state may be at work further up in the call: it goes once the event loop is back.
void Route::exited() {
  // The frame posts its deletion on this signal, ahead of the route's own, so the view goes before
  // the state it shows.
  emit dropped();
  deleteLater();
}

void ScreenState::close(const QVariant& result) {
  if (shownBy) shownBy->close(result);
}

SnackBars* ViewState::snackBars() const {
  auto* place = qobject_cast<QQuickItem*>(parent());
  return place ? ScreenPlace(place).snackBars() : Navigator::instance().snackBars();
}

SnackBars* ScreenState::snackBars() const {
  if (ownBars) return ownBars;
  auto* outer = qobject_cast<ScreenState*>(parent());
  return outer ? outer->snackBars() : Navigator::instance().snackBars();
}

void ViewState::workOut() {
  if (sourcesChanged()) emit changed();
}

void ScreenState::workOut() {
  // Unseen, it just notes that something has changed. Three changes in that time cost one
  // workOutLater() when setSeen(true) comes.
  outdated = !seen;
  if (seen) ViewState::workOut();
}

void ScreenState::setSeen(bool now) {
  seen = now;
  if (seen && outdated) workOutLater();
}
