#pragma once
#include "core/db/column_map.h"
#include "features/cloud_workspace/models/cloud_journal.h"

// What the user writes for the cloud's journal until it is published: a new entry, or an edit of one. It is
// on this machine alone.
struct CloudDraft {
  CloudJournal journal;  // may be empty
  qint64 baseRevision;   // of the entry when its edit was begun; 0 for a new one
  qint64 draftVersion;   // one more with every change, which names the version that it goes on from
  Instant updatedAt{};

  static CloudDraft fromRow(const Columns& row);

  bool operator==(const CloudDraft&) const = default;
};
