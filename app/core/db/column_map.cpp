/*
 * Converts database values into C++ types and looks up columns by name. Each read() reports a
 * mismatch by returning false, which Columns::get turns into an UnreadableRow.
 */
#include "core/db/column_map.h"

#include <algorithm>

// On a mismatch the target keeps its old value.
template<class T>
static bool copy(const auto& held, T& into) {
  const auto* const value = std::get_if<T>(&held);
  if (value) into = *value;
  return value;
}

bool SqlValue::read(qint64& into) const { return copy(held, into); }
bool SqlValue::read(QString& into) const { return copy(held, into); }
bool SqlValue::read(QByteArray& into) const { return copy(held, into); }

// 3000000000 does not fit a 32-bit int and is refused, not cut off.
bool SqlValue::read(int& into) const {
  qint64 number = 0;
  if (!read(number) || !std::in_range<int>(number)) return false;
  into = static_cast<int>(number);
  return true;
}

// A whole number is held as qint64, so 3 is tried as an integer first and becomes 3.0.
bool SqlValue::read(double& into) const {
  qint64 number = 0;
  if (!read(number)) return copy(held, into);
  into = static_cast<double>(number);
  return true;
}

// Never fails: null, 2, the text "1" and the real 1.0 all give false, because the kind has to
// match too.
bool SqlValue::read(bool& into) const {
  into = held == SqlValue(1).held;
  return true;
}

bool SqlValue::read(Instant& into) const {
  const auto* const text = std::get_if<QString>(&held);
  const auto time = text ? Instant::parse(*text) : std::nullopt;
  if (time) into = *time;
  return time.has_value();
}

static auto named(const char* column) {
  return [column](const auto& entry) { return entry.first == column; };
}

// An absent column looks like null, so get() accepts it for an optional and fails for a plain
// QString.
SqlValue ColumnMap::value(const char* column) const {
  const auto found = std::ranges::find_if(columns, named(column));
  return found == columns.end() ? SqlValue() : found->second;
}

// An existing column keeps its place, which matters because operator== compares the order too.
void ColumnMap::set(const char* column, SqlValue value) {
  const auto found = std::ranges::find_if(columns, named(column));
  if (found == columns.end())
    columns.emplace_back(column, std::move(value));
  else
    found->second = std::move(value);
}

void ColumnMap::remove(const char* column) { std::erase_if(columns, named(column)); }
