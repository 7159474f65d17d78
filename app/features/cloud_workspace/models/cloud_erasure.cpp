/*
 * Reads the service's answers about erasing an entry for good, first the preview and then the
 * status. Both must carry the listed keys, concern the entry that was asked about, and deny the
 * three promises that requireNoPromises() looks at. The status is checked for agreement within
 * itself, though little of it is kept.
 */
#include "features/cloud_workspace/models/cloud_erasure.h"

#include "core/cloud/cloud_id.h"
#include "core/cloud/cloud_map.h"

// What nobody can promise, and the service says so.
static void requireNoPromises(const CloudMap& from) {
  // All three must be there and false; an answer that claims one of them is refused as a whole.
  for (const char* key : {"backup_cleanup_verified", "device_cleanup_verified", "external_copies_recallable"})
    from.require(!from.truth(key));
}

CloudErasurePreview CloudErasurePreview::fromMap(const Json& map, const QString& entryId) {
  const CloudMap from(map);
  from.requireKeys({"entry_id", "confirmation_token", "base_version", "revision_count", "media_delete_count",
                    "media_retained_count", "export_count", "ai_task_count", "expires_at",
                    "backup_cleanup_verified", "device_cleanup_verified", "external_copies_recallable"});
  // An entry that can be erased has a version and at least one revision, so these two start at 1;
  // the other counts may be 0.
  CloudErasurePreview preview{.entryId = from.id("entry_id"),
                              .confirmationToken = from.text("confirmation_token"),
                              .baseVersion = from.integer("base_version", 1),
                              .revisionCount = from.integer("revision_count", 1),
                              .mediaDeleteCount = from.integer("media_delete_count", 0),
                              .mediaRetainedCount = from.integer("media_retained_count", 0),
                              .exportCount = from.integer("export_count", 0),
                              .aiTaskCount = from.integer("ai_task_count", 0),
                              .expiresAt = from.instant("expires_at")};
  const auto length = preview.confirmationToken.size();
  // The token may have 64 to 2048 characters, both ends included.
  from.require(preview.entryId == entryId && length >= 64 && length <= 2048);
  requireNoPromises(from);
  return preview;
}

CloudErasureStatus CloudErasureStatus::fromMap(const Json& map, const QString& accountId,
                                               const QString& entryId) {
  const CloudMap from(map);
  from.requireKeys({"entry_id", "account_id", "base_version", "revision_count", "media_delete_count",
                    "media_retained_count", "export_count", "ai_task_count", "pending_media_count",
                    "pending_export_count", "receipt_cleanup_complete", "requested_at", "state",
                    "backup_cleanup_verified", "device_cleanup_verified", "external_copies_recallable"});
  from.require(from.id("entry_id") == entryId && from.id("account_id") == accountId);
  // From here on most values are read for their checks alone, and the results are dropped.
  from.integer("base_version", 1);
  from.integer("revision_count", 1);
  for (const char* key : {"media_retained_count", "ai_task_count"}) from.integer(key, 0);
  const qint64 media = from.integer("pending_media_count", 0);
  const qint64 exports = from.integer("pending_export_count", 0);
  // What is pending is the least that the total can be: 3 to delete with 2 pending passes, 1 with
  // 2 pending does not.
  from.integer("media_delete_count", media);
  from.integer("export_count", exports);
  from.instant("requested_at");
  // The state must follow from the rest: with receipts cleaned up but one export pending, only
  // "access_revoked_cleanup_pending" is accepted.
  const bool done = from.truth("receipt_cleanup_complete") && !media && !exports;
  from.require(from.text("state") == (done ? "active_store_removed" : "access_revoked_cleanup_pending"));
  requireNoPromises(from);
  return {entryId};
}
