#pragma once
#include "core/db/records.h"
#include "core/json/json.h"

// What the cloud keeps of one care record, or of the family's settings ("care_preferences").
struct CloudCareRecord {
  QString id, accountId, babyId;
  QString kind;  // "feeding", "sleep" …
  Instant recordTime, createdAt, updatedAt;
  Json payload;  // an object; which members it has depends on the kind
  qint64 version;
  std::optional<Instant> deletedAt;  // then the record stands for its deletion

  static CloudCareRecord fromMap(const Json& map);
  Json toMap() const;

  // An exam has a day and no time: its record says when that day began where it was entered, which further
  // west is still the day before. Here it is the midnight of the same day.
  Instant timeHere() const;

  bool operator==(const CloudCareRecord&) const = default;
};

// A part of the list of all care records.
struct CloudCarePage {
  Records<CloudCareRecord> records;
  std::optional<QString> nextCursor;  // none on the last page
  QByteArray sum;                     // of its bytes

  static CloudCarePage fromMap(const Json& map);
};

// Whether the cloud takes this as the content of a record.
bool validCareContent(const QString& kind, Instant recordTime, const Json& payload);
