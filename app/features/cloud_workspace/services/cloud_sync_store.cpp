/*
 * Keeps the settings, the cursor's status and the lease of one workspace in its row of
 * cloud_sync_scope. A pass takes the lease with acquire(), prolongs it with renew() and gives it
 * back with release(). Owner, epoch and end time together decide whether it still holds, which
 * also works between processes that share the database. Changed settings raise the epoch and so
 * end any pass under way. CloudLeaseGuard gives the lease back when nobody reaches release().
 */
#include "features/cloud_workspace/services/cloud_sync_store.h"

#include "core/cloud/cloud_failure.h"
#include "core/db/schema_steps.h"

using namespace std::chrono_literals;

constexpr auto leaseTime = 90s;

static qint64 millis(Instant::Duration sinceEpoch) {
  return std::chrono::floor<std::chrono::milliseconds>(sinceEpoch).count();
}
static qint64 millisNow() { return millis(Instant::now().sinceEpoch()); }
static qint64 leaseEnd() { return millis(Instant::now().sinceEpoch() + leaseTime); }

// Cut to whole milliseconds, the same precision as the lease times.
Instant CloudSyncStore::now() {
  return Instant(std::chrono::floor<std::chrono::milliseconds>(Instant::now().sinceEpoch()), true);
}

static std::string rowsOf(const CloudScope& scope) { return "scope = '" + scope.scope.toStdString() + "'"; }

// The parameter has been moved from when the record lists are set up, so they read this->scope.
// That member has to be initialized before them. Both lists are ordered with the latest first.
CloudSyncStore::CloudSyncStore(OpenDatabase open, CloudScope scope)
    : scope(std::move(scope)),
      open(std::move(open)),
      replicas(
          "cloud_journal", rowsOf(this->scope).c_str(),
          [](const CloudReplica& a, const CloudReplica& b) { return latestFirst(a.desired, b.desired); },
          [](SqliteDatabase&) { return &CloudReplica::fromRow; }),
      draftRecords(
          "cloud_draft", rowsOf(this->scope).c_str(),
          [](const CloudDraft& a, const CloudDraft& b) { return b.updatedAt <=> a.updatedAt; },
          [](SqliteDatabase&) { return &CloudDraft::fromRow; }) {}

SqliteDatabase& CloudSyncStore::database() {
  auto& database = open();
  // The preparation runs once for each connection that open() returns. It is noted only after the
  // commit, so a failed one is tried again at the next call.
  if (prepared == &database) return database;
  Transaction transaction(database);  // another process may be doing the same
  // An existing row stays as it is, with its settings, cursor and lease.
  database.run(
      "INSERT OR IGNORE INTO cloud_sync_scope (scope, origin, region, account_id) VALUES (?, ?, ?, ?)",
      scope.scope, scope.origin, scope.region, scope.accountId);
  indexUnsentJournal(database);
  createDiscardedImportTable(database);
  addRecoveryReason(database);
  indexUploads(database);
  transaction.commit();
  prepared = &database;
  return database;
}

// --- Settings

CloudSyncStatus CloudSyncStore::status() {
  Statement row(database(),
                "SELECT *, EXISTS (SELECT 1 FROM cloud_recovery r WHERE r.scope = s.scope) AS recovering "
                "FROM cloud_sync_scope s WHERE scope = ?",
                scope.scope);
  if (!row.next()) throw DatabaseError("a workspace without settings");
  return {.enabled = row.get<bool>("enabled"),
          .motherConsent = row.get<bool>("allow_mother"),
          .recovering = row.get<bool>("recovering"),
          .cursor = row.get<std::optional<QString>>("cursor"),
          .lastError = row.get<std::optional<QString>>("last_error")};
}

// The higher epoch and the emptied owner each make checkLease() refuse a lease given before. A
// pass that began at epoch 7 fails at its next renewal once the row says 8, even if the settings
// are the same as before.
void CloudSyncStore::configure(bool enabled, bool motherConsent) {
  database().run(
      "UPDATE cloud_sync_scope SET enabled = ?, allow_mother = ?, epoch = epoch + 1, lease_owner = NULL, "
      "lease_until = NULL WHERE scope = ?",
      enabled, motherConsent, scope.scope);
}

std::optional<qint64> CloudSyncStore::restoreGeneration() {
  return database().read<std::optional<qint64>>("SELECT generation FROM cloud_restore_state WHERE scope = ?",
                                                scope.scope);
}

void CloudSyncStore::observeRestoreGeneration(qint64 generation) {
  // Generations count from 1; a lower one is treated as a broken answer and not stored.
  if (generation < 1) throw CloudFailure("invalid_response");
  database().run(
      "INSERT OR REPLACE INTO cloud_restore_state (scope, generation, observed_at) VALUES (?, ?, ?)",
      scope.scope, generation, now());
}

bool CloudSyncStore::recovering() {
  return database().read<bool>("SELECT count(*) FROM cloud_recovery WHERE scope = ?", scope.scope);
}

void CloudSyncStore::requireNoRecovery() {
  if (recovering()) throw CloudFailure("recovery_in_progress");
}

// --- Lease
// It need not outlast a power cut: who only looks whether there is something to do leaves the disk in peace.

std::optional<CloudSyncLease> CloudSyncStore::acquire() {
  const QuickCommits quick(database());
  Transaction transaction(database());
  Statement row(database(), "SELECT * FROM cloud_sync_scope WHERE scope = ?", scope.scope);
  if (!row.next() || !row.get<bool>("enabled")) return {};
  // One that would end later than any was given before the clock was set back.
  const qint64 until = row.get<std::optional<qint64>>("lease_until").value_or(0);
  // At second 1000, a lease until 1060 is live. One until 5000 is not, as none given now could end
  // after 1090: the clock must have been set back, and waiting for it would block the workspace
  // for long.
  const bool live = millisNow() < until && until <= leaseEnd();
  if (live && !row.value("lease_owner").isNull()) throw CloudFailure("busy");
  // A new owner id for each lease: a former holder whose time ran out no longer matches, even at
  // the same epoch.
  const CloudSyncLease lease{newCloudID(), row.get<qint64>("epoch")};
  database().run("UPDATE cloud_sync_scope SET lease_owner = ?, lease_until = ? WHERE scope = ?", lease.owner,
                 leaseEnd(), scope.scope);
  transaction.commit();
  return lease;
}

// A lease that has run out is refused even if nobody else has taken it, as another could have
// worked in between.
void CloudSyncStore::checkLease(const CloudSyncLease& lease) {
  const bool held = database().read<bool>(
      "SELECT count(*) FROM cloud_sync_scope WHERE scope = ? AND enabled = 1 AND epoch = ? AND lease_owner = "
      "? "
      "AND lease_until > ?",
      scope.scope, lease.epoch, lease.owner, millisNow());
  if (!held) throw CloudFailure("sync_paused");
}

void CloudSyncStore::renew(const CloudSyncLease& lease) {
  const QuickCommits quick(database());
  Transaction transaction(database());
  // Checked and prolonged in one transaction, so that no other process can take the lease between
  // the two.
  checkLease(lease);
  database().run("UPDATE cloud_sync_scope SET lease_until = ? WHERE scope = ?", leaseEnd(), scope.scope);
  transaction.commit();
}

void CloudSyncStore::release(const CloudSyncLease& lease, bool complete,
                             const std::optional<QString>& error) {
  const QuickCommits quick(database());
  // Changes nothing if the lease has passed to another or the settings have changed: a late pass
  // cannot overwrite the state of its successor. An incomplete pass keeps the time of the last
  // success, and a pass without an error clears the old one.
  database().run(
      "UPDATE cloud_sync_scope SET lease_owner = NULL, lease_until = NULL, last_error = ?, "
      "last_success = coalesce(?, last_success) WHERE scope = ? AND lease_owner = ? AND epoch = ?",
      error, complete ? std::optional(now()) : std::nullopt, scope.scope, lease.owner, lease.epoch);
}

CloudLeaseGuard::CloudLeaseGuard(const CloudSyncStore& store, CloudSyncLease lease)
    : open(store.open), scope(store.scope.scope), lease(std::move(lease)) {}

// Matches by owner alone, which suffices because each lease has its own id. After an ordinary
// release no row matches. Database errors are caught here, since an exception leaving a destructor
// would end the program.
CloudLeaseGuard::~CloudLeaseGuard() {
  try {
    open().run(
        "UPDATE cloud_sync_scope SET lease_owner = NULL, lease_until = NULL WHERE scope = ? AND lease_owner "
        "= ?",
        scope, lease.owner);
  } catch (const DatabaseError&) {
    // It is logged, and the lease ends by itself.
  }
}
