/*
 * Clears away what uploads leave behind, in steps that can be taken up again. cleanPublished()
 * goes through the store's tasks, learns from fateOf() what became of each published one, and has
 * clearUpload() remove what is no longer needed. A task goes from "linked" over "cleaning" to
 * "finished", so a pass broken off in between is repeated by the next. localPublishedFile() goes
 * by the same phases, and by the local_retained mark that cleanOne() sets.
 */
#include "features/cloud_uploads/services/cloud_upload_cleaning.h"

#include "core/async/background.h"
#include "core/cloud/cloud_media_api.h"
#include "features/cloud_uploads/services/cloud_upload_token.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"
#include "ui/media/photo_copy.h"

// keepsFile spares only the folder of the first task that allOf() gives; those of further ones go.
// The preview copy goes even when the file stays.
Job<> clearUpload(CloudUploadStore& store, QString id, bool keepsFile) {
  try {
    const auto all = store.allOf(id);
    for (const auto& task : all) {
      if (task.started) co_await forgetUploadToken(store, task);  // else there is none: no keyring is asked
      co_await inBackground([folder = store.folder(task), input = task.input, keepsFile] {
        if (input) removeCopy(input->checksum, CloudUploadTask::previewWidth);
        if (!keepsFile) folder.remove();
      });
      keepsFile = false;  // of the others
    }
  } catch (const std::exception&) {
    throw CloudFailure("media_cleanup_failed");
  }
}

// --- Of entries

static bool isPublished(const CloudUploadTask& task) {
  return task.phase == "linked" || task.phase == "cleaning";
}

// By any entry or draft: of two versions, the user may have taken the one without it.
static bool isNamed(CloudUploadStore& store, const QString& id) {
  // In SQL, joining NULL to a text gives NULL: without ifnull() an id in desired would be missed
  // wherever there is no remote version.
  return store.database().read<bool>(
      "SELECT EXISTS (SELECT 1 FROM cloud_journal WHERE scope = ?1 AND instr(desired || ifnull(remote, ''), "
      "?2)) OR EXISTS (SELECT 1 FROM cloud_draft WHERE scope = ?1 AND instr(snapshot, ?2))",
      store.scope(), id);
}

enum class Fate { Open, TakenOver, GivenUp };

// The cloud has it for good, or has let go what nobody will look for.
static Job<Fate> fateOf(CloudUploadStore& store, std::shared_ptr<CloudSignIn> cloud, CloudUploadInput input) {
  try {
    const CloudUploadStatus status = co_await uploadStatus(*cloud, input);
    if (status.ended()) co_return isNamed(store, input.id) ? Fate::Open : Fate::GivenUp;
    if (!status.retained || status.state != "quarantined") co_return Fate::Open;
  } catch (const CloudFailure& failure) {
    // For an id that an entry or draft still names, even "not_found" is thrown on, so its file is
    // not given up.
    if (failure.status != 404 || failure.code != "not_found" || isNamed(store, input.id)) throw;
    co_return Fate::GivenUp;
  }
  // Retained is not enough: until the asset is "ready", the task stays as it is for a later pass.
  const auto asset = co_await uploadAsset(*cloud, input);
  co_return asset && asset->state == "ready" ? Fate::TakenOver : Fate::Open;
}

// Changes a task if it is still one of an entry's: that may have been erased meanwhile.
template<class... Values>
static bool changePublished(CloudUploadStore& store, const QString& id, const char* changes,
                            const Values&... values) {
  // Looking and changing share one transaction, so the task cannot leave its phase between the
  // two.
  Transaction transaction(store.database());
  const auto task = store.get(id);
  if (!task || !isPublished(*task)) return false;
  store.change(id, changes, values...);
  transaction.commit();
  return true;
}

static Job<bool> cleanOne(CloudUploadStore& store, std::shared_ptr<CloudSignIn> cloud, CloudUploadTask task,
                          bool keepsFile) {
  const Fate fate = co_await fateOf(store, cloud, *task.input);
  if (fate == Fate::Open) co_return false;
  // Written before anything is removed: if clearUpload() fails, the task still counts as published
  // and comes up again.
  if (!changePublished(store, task.id, "phase = 'cleaning', error = NULL")) co_return false;
  // A file given up goes even where files are kept, since nothing names it any more.
  keepsFile = keepsFile && fate == Fate::TakenOver;
  co_await clearUpload(store, task.id, keepsFile);
  co_return changePublished(store, task.id, "phase = 'finished', local_retained = ?", keepsFile);
}

// One that cannot be cleared holds up no other.
Job<int> cleanPublished(CloudUploadStore& store, std::shared_ptr<CloudSignIn> cloud, bool keepsFiles) {
  int cleaned = 0;
  std::optional<CloudFailure> first;
  const auto tasks = store.tasks();
  for (const auto& task : tasks) {
    if (!isPublished(*task) || !task->input) continue;
    cloud->guard();
    std::optional<CloudFailure> failure;
    try {
      cleaned += co_await cleanOne(store, cloud, *task, keepsFiles);
      continue;
    } catch (const CloudFailure& known) {
      failure = known;
    }
    // If the second of three tasks fails, it gets the code and the third still has its turn; at
    // the end the call throws instead of giving a number.
    changePublished(store, task->id, "error = ?", failure->code);
    if (!first) first = failure;
    // Offline or signed out, the remaining tasks would fail alike.
    if (failure->isOffline() || failure->requiresLogin()) break;
  }
  if (first) throw *first;
  co_return cleaned;
}

// --- To be shown

static bool isShown(CloudUploadStore& store, const QString& entryId, const QString& mediaId) {
  const auto entry = store.workspace->get(entryId);
  return entry && entry->desired.authorId == store.workspace->scope.accountId &&
         entry->desired.mediaIds.contains(mediaId) && !CloudErasureStore(*store.workspace).isErased(entryId);
}

Job<std::optional<QString>> localPublishedFile(CloudUploadStore& store, QString entryId, QString mediaId) {
  const auto task = store.get(mediaId);
  const bool kept =
      task && task->input && (isPublished(*task) || (task->phase == "finished" && task->localRetained));
  if (!kept || !isShown(store, entryId, mediaId)) co_return std::nullopt;
  const CloudUploadFolder folder = store.folder(*task);
  if (!QFile::exists(folder.file())) co_return std::nullopt;
  const auto isIntact = [folder, input = *task->input] { return folder.holds(input); };
  // A missing file is simply none, but one whose size or checksum differs is a failure.
  require(co_await inBackground(isIntact), "media_corrupt");
  if (!isShown(store, entryId, mediaId)) co_return std::nullopt;  // erased meanwhile
  co_return folder.file();
}
