/*
 * Reads and checks what the service says about deleting an account, and the write that asks for
 * it. A preview brings the token, validateDeletionWrite() tests the request that carries it back,
 * and a status tells how far the deletion has come. Both replies must name the account they were
 * asked for, and a status that contradicts itself is refused.
 */
#include "core/cloud/cloud_deletion.h"

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_map.h"

// The kinds are not fixed here: each key the service sends is kept, with its count.
static CloudImpact impactIn(const CloudMap& from) {
  CloudImpact impact;
  const Json& counts = from.object("impact");
  const CloudMap each(counts);
  for (const auto& [what, count] : counts.items())
    impact.emplace_back(QString::fromStdString(what), each.integer(what.c_str(), 0));
  return impact;
}

CloudDeletionStatus CloudDeletionStatus::fromMap(const Json& map, const QString& accountId) {
  const CloudMap from(map);
  from.require(from.text("account_id") == accountId);
  // Only provider_revocation_verified and cleanup_error may be missing. A missing revocation reads
  // as false, and so cannot pass for completed below.
  CloudDeletionStatus status{.accountId = accountId,
                             .state = from.oneOf("state", {"pending", "processing", "failed", "completed"}),
                             .requestedAt = from.instant("requested_at"),
                             .purgeAfter = from.instant("purge_after"),
                             .liveDataCleanedAt = from.instantOrNone("live_data_cleaned_at"),
                             .providerRevocationVerified = map.contains("provider_revocation_verified") &&
                                                           from.truth("provider_revocation_verified"),
                             .cleanupError = map.contains("cleanup_error") ? from.text("cleanup_error") : "",
                             .impact = impactIn(from),
                             .backupCleanupVerified = from.truth("backup_cleanup_verified"),
                             .deviceCleanupVerified = from.truth("device_cleanup_verified"),
                             .externalCopiesRecallable = from.truth("external_copies_recallable")};
  if (status.completed()) {
    status.completedAt = from.instant("completed_at");
    // "completed" is not believed by its name alone. Device cleanup and copies elsewhere are no
    // condition for it.
    from.require(status.liveDataCleanedAt && status.backupCleanupVerified &&
                 status.providerRevocationVerified);
  } else if (from.find("completed_at")) {
    // Before completion the field may be there, but only with a text that is no time; a real time
    // would contradict the state.
    from.require(!Instant::parse(from.text("completed_at")));
  }
  return status;
}

Json CloudDeletionStatus::toMap() const {
  // Begins as an object, so that an empty impact is written as {} and not as null.
  Json counts = Json::object();
  for (const auto& [what, count] : impact) counts[what.toStdString()] = count;
  return {{"account_id", accountId},
          {"state", state},
          {"requested_at", cloudTime(requestedAt)},
          {"purge_after", cloudTime(purgeAfter)},
          {"completed_at", cloudTime(completedAt)},
          {"live_data_cleaned_at", cloudTime(liveDataCleanedAt)},
          {"provider_revocation_verified", providerRevocationVerified},
          {"cleanup_error", cleanupError},
          {"impact", counts},
          {"backup_cleanup_verified", backupCleanupVerified},
          {"device_cleanup_verified", deviceCleanupVerified},
          {"external_copies_recallable", externalCopiesRecallable}};
}

CloudDeletionPreview CloudDeletionPreview::fromMap(const Json& map, const QString& accountId) {
  const CloudMap from(map);
  from.require(from.text("account_id") == accountId && from.text("state") == "active");
  // This time and the three flags below are read for the check alone; the preview does not keep
  // them.
  from.instant("created_at");
  for (const char* key : {"backup_cleanup_verified", "device_cleanup_verified", "external_copies_recallable"})
    from.truth(key);
  CloudDeletionPreview preview{.accountId = accountId,
                               .confirmationToken = from.text("confirmation_token"),
                               .expiresAt = from.instant("expires_at"),
                               .impact = impactIn(from)};
  // The same lower bound as in validateDeletionWrite(), so a token too short to be sent back is
  // refused on arrival.
  from.require(preview.confirmationToken.size() >= 32);
  return preview;
}

void validateDeletionWrite(const CloudWrite& write, const char* code) {
  const auto parsed = [&] {
    try {
      return parseJson(write.body);
    } catch (const JsonError&) {
      // A body that is no JSON fails with the caller's code, like the other faults of the write.
      throw CloudFailure(code);
    }
  }();
  const CloudMap body(parsed, code);
  body.requireKeys({"confirm", "confirmation_token"});
  const auto length = body.text("confirmation_token").size();
  // "confirm" must be true, not merely present. A token of 31 characters fails, one of 32 or 4096
  // passes.
  body.require(write.method == "POST" && write.path == "/v1/account/delete" && cloudID(write.key) &&
               body.truth("confirm") && length >= 32 && length <= 4096);
}
