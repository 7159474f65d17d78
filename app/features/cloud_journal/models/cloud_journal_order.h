#pragma once
#include "features/cloud_workspace/models/cloud_journal.h"

// Lists of the cloud's journal begin with what happened last.
inline bool happenedLater(const CloudJournal& a, const CloudJournal& b) {
  const auto time = [](const CloudJournal& entry) { return entry.eventTime.value_or(QString()); };
  return std::tuple(b.eventDate, time(b), b.updatedAt, a.id) <
         std::tuple(a.eventDate, time(a), a.updatedAt, b.id);
}
