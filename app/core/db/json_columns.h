#pragma once
#include "core/db/column_map.h"
#include "core/json/json.h"

// A row that is kept as a JSON object. An object or list within it reads as its text.
class JsonColumns : public Columns {
 public:
  explicit JsonColumns(const Json& object);
  SqlValue value(const char* column) const override;

 private:
  const Json& object;
};

Json toJson(const ColumnMap& columns);
