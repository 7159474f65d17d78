/*
 * Keeps items only for the rows near the view and counts with a guessed height for rows never
 * made. Changes of the model edit the row list and, like scrolling, ask for a polish;
 * updatePolish() then picks a row to hold still, makes rows outwards from it, discards far ones
 * and places the rest. Errors in the heights above the view gather in the slip while the page
 * moves. When it rests, settle() renews the guess and straighten() brings the slip back to 0 by
 * scrolling the page.
 */
#include "ui/lists/lazy_column.h"

#include <QtQuick/private/qquickflickable_p.h>
#include <QGuiApplication>
#include <QQmlInfo>
#include <QQuickWindow>
#include <algorithm>

LazyColumn::LazyColumn(QQuickItem* parent) : QQuickItem(parent) {
  connect(this, &LazyColumn::delegateChanged, this, &LazyColumn::reset);
  rest.setSingleShot(true);
  // Each polish that arranges rows starts it anew, so settle() waits until 100 ms have passed
  // without one.
  rest.setInterval(100);
  rest.callOnTimeout(this, &LazyColumn::settle);
}
LazyColumn::~LazyColumn() = default;

void LazyColumn::setModel(QAbstractItemModel* model) {
  if (model == source) return;
  if (source) source->disconnect(this);
  source = model;
  if (model) {
    using Model = QAbstractItemModel;
    connect(model, &Model::modelReset, this, &LazyColumn::reset);
    connect(model, &Model::layoutChanged, this, &LazyColumn::reset);
    // The list must match the model row for row, since content() asks the model by the same index.
    // A new row has neither item nor height until make().
    connect(model, &Model::rowsInserted, this, [this](const auto&, int first, int last) {
      rows.insert(rows.begin() + first, size_t(last - first + 1), Row());
      polish();
    });
    // Before the removal, the items still exist and the old indexes are still valid, which make()
    // needs for a neighbour.
    connect(model, &Model::rowsAboutToBeRemoved, this,
            [this](const auto&, int first, int last) { moveFocusOut(size_t(first), size_t(last)); });
    connect(model, &Model::rowsRemoved, this, [this](const auto&, int first, int last) {
      for (int i = first; i <= last; ++i) discard(rows[size_t(i)]);
      rows.erase(rows.begin() + first, rows.begin() + last + 1);
      polish();
    });
    connect(model, &Model::rowsMoved, this,
            [this](const auto&, int first, int last, const auto&, int to) { move(first, last, to); });
    // Rows without an item need nothing: they read the model when they are made.
    connect(model, &Model::dataChanged, this, [this](const QModelIndex& first, const QModelIndex& last) {
      for (int i = first.row(); i <= last.row(); ++i)
        if (auto* item = rows[size_t(i)].item)
          for (const auto& [name, value] : content(size_t(i), *item).asKeyValueRange())
            item->setProperty(name.toUtf8(), value);
    });
  }
  reset();
  emit modelChanged();
}

void LazyColumn::reset() {
  for (Row& row : rows) discard(row);
  rows.assign(source ? size_t(source->rowCount()) : 0, {});
  polish();
}

// As in rowsMoved, the target is counted before the move: with A B C D, moving 0 to 1 before 3
// gives C A B D. Heights and items travel along.
void LazyColumn::move(int first, int last, int to) {
  const auto from = rows.begin() + first, end = rows.begin() + last + 1, place = rows.begin() + to;
  if (to > last)
    std::rotate(from, end, place);
  else
    std::rotate(place, from, end);
  // Tab follows the stacking order, so the items are stacked anew in the order of the rows.
  QQuickItem* before = nullptr;
  for (const Row& row : rows) {
    if (row.item && before) row.item->stackAfter(before);
    if (row.item) before = row.item;
  }
  polish();
}

void LazyColumn::itemChange(ItemChange change, const ItemChangeData& data) {
  QQuickItem::itemChange(change, data);
  if (change == ItemVisibleHasChanged || change == ItemSceneChange) polish();
}

void LazyColumn::geometryChange(const QRectF& now, const QRectF& before) {
  QQuickItem::geometryChange(now, before);
  if (now.width() != before.width())
    for (const Row& row : rows)
      if (row.item) row.item->setWidth(now.width());
  if (now.width() != before.width() || now.y() != before.y()) polish();
}

bool LazyColumn::canShow() const { return !rows.empty() && source && delegate && window() && isVisible(); }

// Pages rest on whole pixels.
static qreal wholeHeight(const QQuickItem& item) { return std::ceil(item.height()); }

// From the first row that is in view, which stays where it is, outwards.
void LazyColumn::updatePolish() {
  if (rows.empty()) setImplicitHeight(0);
  // Making or discarding a row can move the focus, and that calls this method directly; the flag
  // keeps such a call from changing the rows in the middle of a pass.
  if (!canShow() || arranging) return;
  const QScopedValueRollback busy(arranging, true);
  followPage();
  // The page has not laid it out yet: dozens of rows without a height would fill the view.
  if (width() <= 0) {
    make(0);
    return place({0, 0});
  }
  for (Row& row : rows)
    if (row.item) row.height = wholeHeight(*row.item);

  const Span view = inView();
  const Anchor held = anchor(view);
  fill(view, held);
  keepNear(view, held);
  make(0);
  make(rows.size() - 1);  // where Tab comes in from outside
  place(held);
  shown = view;
  if (slip != 0 && view.top <= std::max(0., slip))
    straighten();  // or what lies above the first row would show too late or too early
  rest.start();
}

void LazyColumn::followPage() {
  QList<QQuickItem*> now;
  for (auto* item = parentItem(); item && !qobject_cast<QQuickFlickable*>(now.value(now.size() - 1));
       item = item->parentItem())
    now += item;
  if (now == above) return;
  above = now;
  // Without a flickable this is null, and the topmost parent serves as the frame of the view.
  page = qobject_cast<QQuickFlickable*>(now.last());
  // Replacing this object drops the connections to the former parents. Scrolling is noticed
  // through yChanged too, as it moves the flickable's content item, which is among the parents.
  following = std::make_unique<QObject>();
  for (const auto* item : std::as_const(now))
    connect(item, &QQuickItem::yChanged, following.get(), [this] { polish(); });
  connect(now.last(), &QQuickItem::heightChanged, following.get(), [this] { polish(); });
  connect(window(), &QQuickWindow::activeFocusItemChanged, following.get(), [this] {
    if (focusedRow()) updatePolish();  // the next Tab may come before the next frame
  });
}

// In the list's own coordinates: a list at 200 in a page 600 high that is scrolled by 500 sees 300
// to 900.
LazyColumn::Span LazyColumn::inView() const {
  const auto* frame = above.last();
  const qreal top = mapFromItem(frame, QPointF()).y();
  return {top, top + frame->height()};
}

LazyColumn::Anchor LazyColumn::anchor(const Span& view) {
  // At the very top the first row is held at 0. With a slip and a page that is not at its
  // beginning, this would make the rows jump.
  if (view.top <= 0 && (slip == 0 || !page || page->isAtYBeginning())) return {0, 0};
  Anchor first{0, slip};  // in view, if every row were as high as we think
  // With rows of 100, no slip and a view from 250, rows 0 and 1 end above it, so row 2 at 200 is
  // found.
  while (first.row + 1 < rows.size() && first.y + heightOf(first.row) <= view.top)
    first.y += heightOf(first.row++);

  if (view.bottom >= implicitHeight()) {  // whoever jumps to the end must see the end
    const auto isNew = [](const Row& row) { return row.height < 0; };
    if (std::any_of(rows.begin() + qsizetype(first.row), rows.end(), isNew)) {
      const size_t last = rows.size() - 1;
      // Made first, so that its real height counts: with a list of 5000 and a last row of 120, it
      // is held at 4880 and fill() works upwards.
      make(last);
      return {last, implicitHeight() - heightOf(last)};
    }
  }
  // The item's present y is taken, not a sum of heights: rows above may have been inserted or
  // measured since, and this y is what the user sees.
  for (const Span& before : {shown, view})  // rather one that was already in view
    for (size_t i = 0; i < rows.size(); ++i)
      if (const auto* item = rows[i].item)
        if (view.meets(*item) && before.meets(*item)) return {i, item->y()};
  return first;
}

// Each height is read after make(), so it is the real one. Counting at least 1 pixel a row keeps
// rows without a height from all being made at once.
void LazyColumn::fill(const Span& view, Anchor held) {
  qreal y = held.y;
  for (size_t i = held.row; i < rows.size() && y < view.bottom; ++i) {
    make(i);
    y += std::max(1., heightOf(i));
  }
  y = held.y;
  for (size_t i = held.row; i > 0 && y > view.top; --i) {
    make(i - 1);
    y -= std::max(1., heightOf(i - 1));
  }
}

// Rows stay for a while when they have left the view. The first, the last and the neighbours of the one with
// the focus always stay, for Tab.
void LazyColumn::keepNear(const Span& view, Anchor held) {
  const auto focused = focusedRow();
  // Rows may lie one view's height outside: with a view from 1000 to 1600, those that end above
  // 400 or begin below 2200 go.
  const qreal reach = view.bottom - view.top;
  qreal y = held.y - topOf(held.row);
  for (size_t i = 0; i < rows.size(); ++i) {
    const qreal top = y;
    y += heightOf(i);
    // With the focus in row 5, rows 4 to 6 are made, even far from the view.
    if (focused && i + 1 >= *focused && i <= *focused + 1)
      make(i);
    else if (i > 0 && i + 1 < rows.size() && !view.meets(top - reach, y + reach))
      discard(rows[i]);
  }
}

void LazyColumn::place(Anchor held) {
  // If row 3 is held at 300 but the rows above it now add up to 280, the first row starts at 20.
  slip = held.y - topOf(held.row);
  qreal y = slip;
  for (size_t i = 0; i < rows.size(); ++i) {
    if (rows[i].item) rows[i].item->setY(y);
    y += heightOf(i);
  }
  setImplicitHeight(y);
}

// Only a page at rest can be moved without a jerk.
void LazyColumn::settle() {
  if (!canShow()) return;
  // A pressed mouse button may be the beginning of a drag, so it counts as movement.
  if ((page && page->isMoving()) || QGuiApplication::mouseButtons()) return rest.start();
  qreal sum = 0, count = 0;
  for (const Row& row : rows)
    if (row.height >= 0) sum += row.height, ++count;
  // Only heights that were seen count: 80 and 120 give 100. With none the guess is 0, and the next
  // make() sets it.
  guess = std::round(sum / std::max(1., count));
  straighten();
}

// Every row goes to where it belongs, and the page goes with what is in view.
void LazyColumn::straighten() {
  const Anchor held = anchor(inView());
  // If the held row lies at 300 but belongs at 340, a page scrolled by 500 goes to 540, and
  // nothing moves on the screen. contentY is read before place() changes the height of the list.
  const qreal top = topOf(held.row), scrolled = page ? page->contentY() + top - held.y : 0;
  place({held.row, top});
  if (page && top != held.y) page->setContentY(scrolled);
  shown = inView();
}

qreal LazyColumn::topOf(size_t row) const {
  qreal y = 0;
  for (size_t i = 0; i < row; ++i) y += heightOf(i);
  return y;
}

void LazyColumn::make(size_t place) {
  Row& row = rows[place];
  if (row.item) return;
  // Creation is split so that required properties, parent and width are set before the delegate
  // completes. The pointer deletes an object that is no item; otherwise the list becomes its
  // owner.
  std::unique_ptr<QObject> made(delegate->beginCreate(delegate->creationContext()));
  row.item = qobject_cast<QQuickItem*>(made.get());
  if (!row.item) {
    qmlWarning(this, delegate->errors()) << "a row could not be made";
    return;
  }
  made.release()->setParent(this);
  delegate->setInitialProperties(row.item, content(place, *row.item));
  row.item->setParentItem(this);
  row.item->setWidth(width());
  delegate->completeCreate();
  const auto next =
      std::find_if(rows.begin() + qsizetype(place) + 1, rows.end(), [](auto& r) { return r.item; });
  if (next != rows.end()) row.item->stackBefore(next->item);  // the order of Tab
  connect(row.item, &QQuickItem::heightChanged, this, [this] { polish(); });

  row.height = wholeHeight(*row.item);
  if (guess == 0) guess = row.height;
}

// The height stays in the row, so its space remains exact while it has no item. Deletion waits for
// the event loop, as a handler of the item may still be running.
void LazyColumn::discard(Row& row) {
  if (!row.item) return;
  row.item->disconnect(this);
  row.item->setParentItem(nullptr);
  std::exchange(row.item, nullptr)->deleteLater();
}

QVariantMap LazyColumn::content(size_t row, const QObject& item) const {
  QVariantMap values;
  // Only roles for which the delegate has a property of the same name are passed on.
  for (const auto& [role, name] : source->roleNames().asKeyValueRange())
    if (item.metaObject()->indexOfProperty(name) >= 0) values[name] = source->index(int(row), 0).data(role);
  return values;
}

// Asks the enclosing focus scope instead of the window, so a row is also found while the scope
// does not have the active focus.
static QQuickItem* focusIn(const QQuickItem* list) {
  const auto* scope = list->parentItem();
  while (scope && !scope->isFocusScope()) scope = scope->parentItem();
  auto* focused = scope ? scope->scopedFocusItem() : nullptr;
  return focused && list->isAncestorOf(focused) ? focused : nullptr;
}

static bool holds(const QQuickItem* item, const QQuickItem* other) {
  return item && (item == other || item->isAncestorOf(other));
}

std::optional<size_t> LazyColumn::focusedRow() const {
  if (const auto* focused = focusIn(this))
    for (size_t i = 0; i < rows.size(); ++i)
      if (holds(rows[i].item, focused)) return i;
  return {};
}

// The other leaving rows are discarded first, so that the focus cannot land on one of them. If 3
// to 5 go and 4 has the focus, row 6 is made to receive it; at the end of the list, row 2.
void LazyColumn::moveFocusOut(size_t first, size_t last) {
  const auto focused = focusedRow();
  if (!focused || *focused < first || *focused > last) return;
  for (size_t i = first; i <= last; ++i)
    if (i != *focused) discard(rows[i]);
  if (last + 1 < rows.size())
    make(last + 1);
  else if (first > 0)
    make(first - 1);
  passFocusOn(rows[*focused].item);
}

void LazyColumn::passFocusOn(QQuickItem* leaving) {
  auto* const focused = focusIn(this);
  if (!focused || !holds(leaving, focused)) return;
  for (const bool forward : {true, false}) {
    // The focus chain runs in a circle and leads out of the list, so the search ends where it
    // began, and a stop outside the list is refused.
    auto* next = focused->nextItemInFocusChain(forward);
    while (next && next != focused && holds(leaving, next)) next = next->nextItemInFocusChain(forward);
    if (!next || !isAncestorOf(next) || holds(leaving, next)) continue;
    const int reason = focused->property("focusReason").toInt();  // it decides whether the focus ring shows
    return next->setFocus(true, Qt::FocusReason(reason));
  }
}

static QQuickItem* firstStopIn(QQuickItem* row) {
  if (!row || (row->isEnabled() && row->activeFocusOnTab())) return row;
  auto* const next = row->nextItemInFocusChain();
  return holds(row, next) ? next : nullptr;
}

// Without a focused row it begins at row 0, whatever the steps. Rows with no stop are passed over
// by the same steps: from row 4 by 2 it tries 6, then 8, until the list ends or patience does.
bool LazyColumn::moveFocus(int steps) {
  constexpr int patience = 20;  // rows that cannot have it
  const auto focused = focusedRow();
  qsizetype there = focused ? qsizetype(*focused) + steps : 0;
  for (int tries = 0; tries < patience && there >= 0 && there < qsizetype(rows.size()); ++tries) {
    make(size_t(there));
    if (auto* const stop = firstStopIn(rows[size_t(there)].item)) {
      stop->forceActiveFocus(Qt::TabFocusReason);
      return true;
    }
    there += steps;
  }
  return false;
}
