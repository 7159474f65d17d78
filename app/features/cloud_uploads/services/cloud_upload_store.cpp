/*
 * Keeps the upload tasks of one scope in a table and decides who may change them. Two sides meet
 * here: the user's wishes (pause, resume, retry, removal) raise the generation of a task, while a
 * pass claims a lease, calls step() before each piece of work, writes with update() and ends with
 * release(). The lease remembers the owner, the generation and the epoch of the scope, and check()
 * compares them with the rows as they are now. So a wish takes effect at once, without waiting for
 * the pass.
 */
#include "features/cloud_uploads/services/cloud_upload_store.h"

#include "core/cloud/cloud_failure.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"

using namespace std::chrono_literals;

static constexpr qint64 leaseTime = 120'000, renewedAfter = 10'000;  // milliseconds

static qint64 millisNow() {
  return std::chrono::floor<std::chrono::milliseconds>(Instant::now().sinceEpoch()).count();
}

static std::string rowsOf(const QString& scope) { return "scope = '" + scope.toStdString() + "'"; }

static std::weak_ordering oldestFirst(const CloudUploadTask& a, const CloudUploadTask& b) {
  // The id decides between tasks of the same moment, so that their order stays the same from one
  // reading to the next.
  return std::tie(a.createdAt, a.id) <=> std::tie(b.createdAt, b.id);
}

CloudUploadStore::CloudUploadStore(std::shared_ptr<CloudSyncStore> workspace, const QString& installation,
                                   const QString& home)
    : workspace(std::move(workspace)),
      installation(installation),
      home(home),
      all("cloud_media_task", rowsOf(scope()).c_str(), oldestFirst,
          [](SqliteDatabase&) { return &CloudUploadTask::fromRow; }) {
  require(cloudID(installation), "invalid_upload_request");
}

CloudUploadFolder CloudUploadStore::folder(const CloudUploadTask& task) const {
  // The installation is that of the task, not of this store: files of an earlier installation are
  // found too.
  return {home, {"cloud_uploads", task.installation, scope(), task.id}};
}

// Earlier versions began another one with the same id when the settings were gone: then the latest counts.
std::vector<CloudUploadTask> CloudUploadStore::allOf(const QString& id) {
  std::vector<CloudUploadTask> all;
  Statement row(database(), "SELECT * FROM cloud_media_task WHERE scope = ? AND id = ? ORDER BY rowid DESC",
                scope(), id);
  while (row.next()) all.push_back(CloudUploadTask::fromRow(row));
  return all;
}

std::optional<CloudUploadTask> CloudUploadStore::get(const QString& id) {
  const auto all = allOf(id);
  return all.empty() ? std::nullopt : std::optional(all.front());
}

// --- What the user wants

void CloudUploadStore::pause(const QStringList& ids, bool automatic) {
  // max() keeps a pause by the user when an automatic one follows: 1 and 0 stay 1. Tasks that are
  // being removed are left out, as a pause must not hold up a removal.
  database().run(
      "UPDATE cloud_media_task SET paused = 1, manual_pause = max(manual_pause, ?), generation = generation "
      "+ 1 WHERE scope = ? AND id IN (SELECT value FROM json_each(?)) AND cancel_requested = 0 AND "
      "phase NOT IN ('ready', 'linked', 'cleaning', 'finished', 'cancelled')",
      !automatic, scope(), writeJson(Json(ids)));
}

void CloudUploadStore::resume(const QString& id, bool automatic) {
  Transaction transaction(database());
  const auto task = get(id);
  // Leaving without a commit is harmless here, since nothing has been written yet.
  if (!task || !task->open() || task->cancelRequested || (automatic && task->pausedByUser)) return;
  change(id, "paused = 0, manual_pause = 0, generation = generation + 1");
  transaction.commit();
}

void CloudUploadStore::retry(const QString& id) {
  Transaction transaction(database());
  const auto task = get(id);
  const bool notProcessed = task && task->phase == "processing_failed";
  require(task && task->input && !task->cancelRequested && (notProcessed || task->phase == "failed"),
          "invalid_upload_request");
  // The input stays, so the file need not be prepared again.
  change(id, "phase = 'prepared', error = NULL, paused = 0, manual_pause = 0, generation = generation + 1");
  // After a plain 'failed' the process key remains the one it was.
  if (notProcessed) change(id, "retry_processing = 1, process_key = ?", newCloudID());  // a new request
  transaction.commit();
}

void CloudUploadStore::requestCancel(const QString& id) {
  Transaction transaction(database());
  const auto task = get(id);
  // Asking again after the removal is done is no error. A task that is closed for another reason
  // fails below.
  if (!task || task->phase == "cancelled") return;
  require(task->open(), "media_in_use");
  // The pause has to go: CloudUploadRun::passes() takes a paused task as resting and would leave
  // the removal after a single pass.
  change(id, "cancel_requested = 1, paused = 0, generation = generation + 1");
  transaction.commit();
}

// --- Leases

static bool canBeClaimed(const CloudUploadTask& task) {
  if (!task.open()) return false;
  const bool rests = task.phase == "staging" || task.phase == "failed" || task.phase == "processing_failed" ||
                     task.phase == "ready";
  // A removal can be claimed in whatever open phase the task is, even when it is paused or has
  // failed.
  return task.cancelRequested || (!task.paused && !rests);
}

std::optional<CloudUploadLease> CloudUploadStore::claim(const QString& id) {
  // Reading and claiming share one transaction, so that two passes cannot both find the task free.
  Transaction transaction(database());
  const auto task = get(id);
  if (!task || !canBeClaimed(*task)) return {};
  // A lease that would end later than any was given before the clock was set back.
  const qint64 now = millisNow(), left = task->leaseUntil.value_or(0) - now;
  // With 90,000 left the lease is held by somebody; with -5 it has run out. With 500,000 left it
  // exceeds the 120,000 that a lease can last, so it counts as void. A task without a lease comes
  // out far below zero.
  if (left > 0 && left <= leaseTime) return {};
  const CloudUploadLease lease{
      id, newCloudID(),
      database().read<qint64>("SELECT epoch FROM cloud_sync_scope WHERE scope = ?", scope()),
      task->generation};
  // The generation is not raised here, otherwise the new lease would be lost at its first step.
  change(id, "lease_owner = ?, lease_until = ?", lease.owner, now + leaseTime);
  transaction.commit();
  return lease;
}

// Runs within the transaction of step() or update(), so what it has found still holds when they
// write.
CloudUploadTask CloudUploadStore::check(const CloudUploadLease& lease) {
  const auto task = get(lease.taskId);
  // On a slow line a step can outlast its lease: that is lost only when somebody else has claimed the task.
  require(task && task->leaseOwner == lease.owner && task->generation == lease.generation,
          "upload_lease_lost");
  // A removal goes on even when sending is paused or switched off, or when the draft is gone.
  if (!task->cancelRequested) requireSendable(lease, *task);
  return *task;
}

void CloudUploadStore::requireSendable(const CloudUploadLease& lease, const CloudUploadTask& task) {
  Statement settings(database(), "SELECT * FROM cloud_sync_scope WHERE scope = ?", scope());
  // next() has to come before the columns are read. A scope without settings, or one whose epoch
  // has changed since the claim, is told as paused.
  require(!task.paused && settings.next() && settings.get<qint64>("epoch") == lease.epoch &&
              settings.get<bool>("enabled"),
          "upload_paused");
  workspace->requireNoRecovery();
  const auto draft = CloudDraftStore(*workspace).draft(task.entryId);
  require(draft && draft->journal.authorId == workspace->scope.accountId &&
              draft->journal.babyId == task.babyId && !draft->journal.deletedAt,
          "upload_draft_unavailable");
  // Consent is needed as soon as either the draft or the task is of this kind.
  require((draft->journal.kind != "mother" && task.kind != "mother") || settings.get<bool>("allow_mother"),
          "mother_consent_required");
}

CloudUploadTask CloudUploadStore::step(const CloudUploadLease& lease) {
  Transaction transaction(database());
  const auto task = check(lease);
  const qint64 until = millisNow() + leaseTime;
  // A step 4,000 after the last renewal writes nothing; one 15,000 after it does. leaseUntil is
  // there because claim() and release() set and clear it together with the owner. The task
  // returned was read before the renewal and still has the earlier time.
  if (until - *task.leaseUntil > renewedAfter) {  // each time would be a write to the disk
    change(lease.taskId, "lease_until = ?", until);
    transaction.commit();
  }
  return task;
}

void CloudUploadStore::release(const CloudUploadLease& lease, const std::optional<QString>& error) {
  Transaction transaction(database());
  const auto task = get(lease.taskId);
  // A pass that was too slow may find another owner here, whose lease it must not end.
  if (!task || task->leaseOwner != lease.owner) return;
  change(lease.taskId, "lease_owner = NULL, lease_until = NULL");
  // pause() and the like leave the owner alone, so the lease can still be ours although the
  // generation has moved on. Then it is given back without the error.
  if (error && task->generation == lease.generation) change(lease.taskId, "error = ?", *error);
  transaction.commit();
}
