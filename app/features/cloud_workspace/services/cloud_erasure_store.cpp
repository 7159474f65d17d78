/*
 * Every way to erase an entry ends in purge(), which first records the id in cloud_journal_erasure
 * and then deletes or empties what the other tables hold of it in this scope. The methods that
 * take a lease open the transaction, check the lease and commit last, so the record and the
 * clearing take effect together. purge() and requireNotErased() open none and rely on the
 * caller's.
 */
#include "features/cloud_workspace/services/cloud_erasure_store.h"

#include "core/cloud/cloud_failure.h"

// --- What was erased

bool CloudErasureStore::isErased(const QString& id) {
  return store.database().read<bool>("SELECT count(*) FROM cloud_journal_erasure WHERE scope = ? AND id = ?",
                                     store.scope.scope, id);
}

void CloudErasureStore::requireNotErased(const QString& id) {
  if (isErased(id)) throw CloudFailure("record_erased");
}

// --- Erasing

void CloudErasureStore::purge(const QString& id) {
  if (!cloudID(id)) throw CloudFailure("invalid_response");
  auto& database = store.database();
  const auto& scope = store.scope.scope;
  // When the same purge arrives again, the time of the first one stays.
  database.run("INSERT OR IGNORE INTO cloud_journal_erasure (scope, id, observed_at) VALUES (?, ?, ?)", scope,
               id, CloudSyncStore::now());
  for (const char* rows :
       {"cloud_journal WHERE scope = ? AND id = ?", "cloud_journal_revision WHERE scope = ? AND id = ?",
        "cloud_journal_write WHERE scope = ? AND entry_id = ?", "cloud_draft WHERE scope = ? AND id = ?",
        "cloud_recovery_guard WHERE scope = ? AND id = ?"})
    database.run(std::string("DELETE FROM ") + rows, scope, id);
  // The row itself stays: a recovery still counts the id as met, while staged() finds no entry in
  // it.
  database.run("UPDATE cloud_recovery_item SET snapshot = NULL WHERE scope = ? AND id = ?", scope, id);
  // What the service still works on for the entry, others end when they next run.
  database.run(
      "UPDATE cloud_ai_task SET phase = 'cancelling', request_body = NULL, original = NULL, candidate = "
      "NULL, "
      "result = NULL WHERE scope = ? AND entry_id = ? AND phase <> 'cancelled'",
      scope, id);
  // A task that is already erasing is left out, so a repeated purge does not raise its generation
  // again.
  database.run(
      "UPDATE cloud_media_task SET phase = 'erasing', cancel_requested = 1, paused = 0, "
      "generation = generation + 1, error = NULL WHERE scope = ? AND entry_id = ? AND "
      "(phase NOT IN ('cancelled', 'finished', 'erasing') OR (phase = 'finished' AND local_retained = 1))",
      scope, id);
}

void CloudErasureStore::observePurges(const CloudSyncLease& lease, const CloudSyncPage& page) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  CloudSyncPage::sequence(page.cursor, store.scope.accountId);
  // The cursor is checked but not stored, so the page can still be applied later.
  for (const auto& change : page.changes)
    if (change.purge) purge(change.entryId);
  transaction.commit();
}

void CloudErasureStore::acknowledgeErasure(const CloudSyncLease& lease, const CloudPendingWrite& write) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  // purge() deletes the entry's rows in cloud_journal_write. Once a purge has been observed there
  // is no write left to check, and the acknowledgement has nothing more to do.
  if (!isErased(write.entryId)) {
    store.checkPending(lease, write);
    purge(write.entryId);
  }
  transaction.commit();
}

void CloudErasureStore::applyErasure(const CloudSyncLease& lease, const QString& id) {
  Transaction transaction(store.database());
  store.checkLease(lease);
  purge(id);
  transaction.commit();
}
