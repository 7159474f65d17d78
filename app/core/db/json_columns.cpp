/*
 * Lets a JSON object be read like a row of a table, and turns a row into such an object.
 */
#include "core/db/json_columns.h"

// Only a reference is kept: the object must outlive this.
JsonColumns::JsonColumns(const Json& object) : object(object) {
  if (!object.is_object()) throw UnreadableRow("no object where a row is expected");
}

SqlValue JsonColumns::value(const char* column) const {
  const auto found = object.find(column);
  if (found == object.end() || found->is_null()) return {};
  if (found->is_string()) return found->get<QString>();
  if (found->is_number_integer()) return found->get<qint64>();
  if (found->is_number_float()) return found->get<double>();
  if (found->is_boolean()) return found->get<bool>();
  return writeJson(*found);
}

Json toJson(const ColumnMap& columns) {
  Json json = Json::object();
  for (const auto& [name, value] : columns) {
    // Naming the member already creates it as null, which it stays if no type below fits.
    auto& member = json[name.toStdString()];
    if (const auto* number = std::get_if<qint64>(&value.held)) member = *number;
    if (const auto* real = std::get_if<double>(&value.held)) member = *real;
    if (const auto* text = std::get_if<QString>(&value.held)) member = *text;
  }
  return json;
}
