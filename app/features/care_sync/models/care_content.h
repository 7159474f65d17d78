#pragma once
#include "features/care_sync/models/cloud_care_record.h"

// What a care record says. Equal contents have the same hash on every machine.
struct CareContent {
  QString kind;
  Instant recordTime;
  Json payload;  // members in their order, whole numbers as integers

  CareContent(const QString& kind, Instant recordTime, const Json& payload);
  explicit CareContent(const CloudCareRecord& record);

  QString hash() const;
  bool valid() const { return validCareContent(kind, recordTime, payload); }
};
