#pragma once
#include <optional>

#include "core/json/json.h"

// A baby's profile in the cloud. Journal entries, care records and families belong to one.
struct CloudBaby {
  QString id, ownerId;
  QString name;    // 1 to 60 characters
  QString gender;  // "unknown", "boy" or "girl"
  qint64 version;
  std::optional<QString> birthDate, dueDate;  // "2025-03-01"

  static CloudBaby fromMap(const Json& map);
  Json toMap() const;

  bool operator==(const CloudBaby&) const = default;
};
