#pragma once
#include <SQLiteCpp/Exception.h>

#include <QByteArray>
#include <concepts>
#include <optional>
#include <utility>
#include <variant>

#include "core/time/instant.h"

// Every failure of the database. Its text names tables and columns, never what is in them.
using DatabaseError = SQLite::Exception;

// A row that cannot be understood. The others of its table can.
struct UnreadableRow : DatabaseError {
  using DatabaseError::DatabaseError;
};

// A value as the database keeps it: nothing, an integer, a real, a text or bytes.
class SqlValue {
 public:
  SqlValue() = default;
  SqlValue(std::integral auto number) : held(static_cast<qint64>(number)) {}  // true is 1
  SqlValue(double number) : held(number) {}
  SqlValue(const char* text) : held(QString::fromUtf8(text)) {}
  SqlValue(const QString& text) : held(text) {}
  SqlValue(const QByteArray& bytes) : held(bytes) {}
  SqlValue(const Instant& time) : held(time.toString()) {}
  template<class T>
  SqlValue(const std::optional<T>& value) : SqlValue(value ? SqlValue(*value) : SqlValue()) {}

  bool isNull() const { return held.index() == 0; }
  bool operator==(const SqlValue&) const = default;

  // Puts the value into the variable, unless it is of another kind.
  bool read(qint64& into) const;
  bool read(int& into) const;
  bool read(double& into) const;  // an integer too
  bool read(bool& into) const;    // only 1 is true
  bool read(QString& into) const;
  bool read(QByteArray& into) const;
  bool read(Instant& into) const;
  template<class T>
  bool read(std::optional<T>& into) const {
    into.reset();
    return isNull() || read(into.emplace());
  }

  std::variant<std::monostate, qint64, double, QString, QByteArray> held;
};

// Values by the names of their columns: a ColumnMap, or the row at which a statement stands.
class Columns {
 public:
  virtual ~Columns() = default;
  virtual SqlValue value(const char* column) const = 0;

  // get<QString>("mode"), get<std::optional<Instant>>("end_time"). Fails when the column holds another kind.
  template<class T>
  T get(const char* column) const {
    T result{};
    if (!value(column).read(result))
      throw UnreadableRow(std::string("unexpected value in the column ") + column);
    return result;
  }
};

// The columns of one row, in the order in which they were set. A column that is not there holds nothing.
class ColumnMap : public Columns {
 public:
  ColumnMap() = default;
  ColumnMap(std::initializer_list<std::pair<QByteArray, SqlValue>> columns) : columns(columns) {}
  // Of a record: while it has no id, the database is to give one.
  ColumnMap(std::optional<qint64> id, std::initializer_list<std::pair<QByteArray, SqlValue>> others) {
    if (id) columns.emplace_back("id", *id);
    columns.insert(columns.end(), others);
  }

  SqlValue value(const char* column) const override;
  void set(const char* column, SqlValue value);
  void remove(const char* column);

  auto begin() const { return columns.begin(); }
  auto end() const { return columns.end(); }
  bool operator==(const ColumnMap& other) const { return columns == other.columns; }

 private:
  std::vector<std::pair<QByteArray, SqlValue>> columns;
};
