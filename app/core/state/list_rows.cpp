/*
 * Turns a new list of rows into the smallest steps a view can follow: removals, moves, insertions
 * and changes in place. show() compares by key alone; the helpers each wrap one change to the rows
 * in the model's begin and end calls, so the view's places stay right after every step. Content is
 * worked out when a view first asks through data(), and from then on replace() keeps it up to
 * date.
 */
#include "core/state/list_rows.h"

#include <algorithm>

void ListRows::show(std::vector<Row> next) {
  const auto isSame = [](const auto& row, const Row& other) { return row->key == other.key; };
  if (std::ranges::equal(rows, next, isSame)) {  // tens of thousands take a while else
    for (size_t place = 0; place < next.size(); ++place) replace(int(place), std::move(next[place]));
    return;
  }
  QSet<Key> seen;  // a second row with a known key is left out: a server may repeat itself
  seen.reserve(qsizetype(next.size()));
  std::erase_if(next, [&](const Row& row) {
    const auto known = seen.size();
    seen += row.key;
    return seen.size() == known;
  });
  const int before = count();
  // With A B C shown and C X A wanted, B goes first, then C moves up to 0, X is inserted at 1, and
  // A already stands at 2.
  removeMissing(seen);

  QSet<Key> kept;
  for (const auto& row : rows) kept += row->key;
  const auto isKept = [&](const Row& row) { return kept.contains(row.key); };
  for (auto row = next.begin(); row != next.end();) {
    const int place = int(row - next.begin());
    if (isKept(*row)) {
      // Everything before this place is final, so the search for the key starts here. The key is
      // read before the row is moved from.
      moveUp(row->key, place);
      replace(place, std::move(*row++));
    } else {
      // Neighbouring new rows go in as one insertion, so the view hears of a run once.
      const auto end = std::find_if(row, next.end(), isKept);
      insert(place, row, end);
      row = end;
    }
  }
  if (count() != before) emit countChanged();
}

QVariant ListRows::data(const QModelIndex& index, int role) const {
  if (role != Qt::UserRole || !checkIndex(index, CheckIndexOption::IndexIsValid)) return {};
  const Shown& row = *rows[size_t(index.row())];
  if (!row.known.isValid()) row.known = row.content();
  return row.known;
}

// From the end: of thousands with many gaps, most would else be moved again and again.
void ListRows::removeMissing(const QSet<Key>& staying) {
  const auto stays = [&](const auto& row) { return staying.contains(row->key); };
  // Each round takes out one unbroken run. With A B C D and only A and D staying, last is 3 and
  // first is 1, so rows 1 to 2 go at once.
  for (auto end = rows.rbegin(); (end = std::find_if_not(end, rows.rend(), stays)) != rows.rend();) {
    const auto first = std::find_if(end, rows.rend(), stays).base(), last = end.base();
    beginRemoveRows({}, int(first - rows.begin()), int(last - rows.begin()) - 1);
    end = std::make_reverse_iterator(rows.erase(first, last));
    endRemoveRows();
  }
}

void ListRows::insert(int place, std::vector<Row>::iterator first, std::vector<Row>::iterator last) {
  beginInsertRows({}, place, place + int(last - first) - 1);
  std::vector<std::unique_ptr<Shown>> added;
  for (; first != last; ++first) added.push_back(std::make_unique<Shown>(std::move(*first)));
  rows.insert(rows.begin() + place, std::make_move_iterator(added.begin()),
              std::make_move_iterator(added.end()));
  endInsertRows();
}

void ListRows::moveUp(const Key& key, int place) {
  const auto to = rows.begin() + place;
  const auto from = std::find_if(to, rows.end(), [&](const auto& row) { return row->key == key; });
  if (from == to) return;
  beginMoveRows({}, int(from - rows.begin()), int(from - rows.begin()), {}, place);
  std::rotate(to, from, from + 1);
  endMoveRows();
}

void ListRows::replace(int place, Row row) {
  Shown& shown = *rows[size_t(place)];
  // A row without known content stays unasked. Otherwise the new content is worked out at once,
  // and the view is told only if it differs.
  const QVariant old = std::exchange(shown.known, {});
  static_cast<Row&>(shown) = std::move(row);
  if (!old.isValid()) return;  // no view has seen it
  shown.known = shown.content();
  if (shown.known != old) emit dataChanged(index(place), index(place));
}
