/*
 * Builds a draft from its stored row; a snapshot that does not read as a journal makes the row an
 * UnreadableRow.
 */
#include "features/cloud_workspace/models/cloud_draft.h"

#include "features/cloud_workspace/models/cloud_replica.h"

CloudDraft CloudDraft::fromRow(const Columns& row) {
  return {.journal = journalIn(row.get<QString>("snapshot"), CloudJournal::Source::Draft),
          .baseRevision = row.get<qint64>("base_revision"),
          .draftVersion = row.get<qint64>("draft_version"),
          .updatedAt = row.get<Instant>("updated_at")};
}
