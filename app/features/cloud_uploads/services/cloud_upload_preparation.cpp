/*
 * Turns a chosen photo into an upload task with a file of its own. add() checks a photo that has a
 * record, or imports one into a temporary folder, and keep() brings it in: begin() writes the
 * task, the upload's folder takes the file, and finish() writes the input. A task with an input
 * counts as prepared, which add(), begin(), finish() and giveUp() all go by. If a step after
 * begin() fails, giveUp() removes the file and marks the task as failed.
 */
#include "features/cloud_uploads/services/cloud_upload_preparation.h"

#include <QTemporaryDir>

#include "core/async/background.h"
#include "core/files/plain_file.h"
#include "core/files/private_folder.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "features/journal/services/journal_media_store.h"

static constexpr int mostMedia = CloudUploadPreparation::mostPhotos + 1;  // and a video
// These are 134217728 bytes, which still fit the int in which the shift is done.
static constexpr qint64 mostPhotoBytes = 128 << 20;

static bool isSendable(const JournalMedia& photo) {
  return photo.canEditLocally() && photo.mimeType == "image/png" && photo.byteSize > 0 &&
         photo.byteSize <= mostPhotoBytes;
}

Job<CloudUploadTask> CloudUploadPreparation::add(NewCloudUpload upload) {
  upload.guard();
  require(!upload.isVideo, "video_preparation_unavailable");
  const auto known = store->get(upload.taskId);
  // Asked again for a task that is already prepared, it gives that one back, unless it belongs to
  // another entry or is to be removed.
  if (known && known->input) {
    require(known->entryId == upload.draft.journal.id && !known->cancelRequested, "invalid_upload_request");
    co_return *known;
  }
  if (const auto photo = upload.record) {
    const auto isIntact = [path = upload.path, photo = *photo] {
      // The record is judged first, so a photo that is too large is not read at all.
      return isSendable(photo) && isIntactFile(path, photo.byteSize, photo.sha256);
    };
    if (!co_await inBackground(isIntact))
      throw UserFailure(AppText::translate("本机照片副本不完整，无法准备迁移"));
    co_return co_await keep(upload, upload.path, *photo);
  }
  // Has to outlive keep(), which takes the file from it: the coroutine holds it until that is
  // done, and its end deletes the folder.
  const QTemporaryDir folder(PrivateFolder::path() + "/photo-XXXXXX");
  JournalMediaStore photos(folder.path());
  const JournalMedia photo = co_await photos.importPhoto(upload.path);
  co_return co_await keep(upload, photos.fileFor(photo), photo);
}

Job<CloudUploadTask> CloudUploadPreparation::keep(NewCloudUpload upload, QString path, JournalMedia photo) {
  upload.guard();
  require(isSendable(photo), "media_size_invalid");
  const CloudUploadTask task = begin(upload);
  // A catch block may not co_await, so the failure is kept until giveUp() has run, and is then
  // thrown on as it was.
  std::exception_ptr failure;
  try {
    co_await inBackground([=, folder = store->folder(task)] { folder.take(path, photo.sha256); });
    upload.guard();
    finish(upload, photo);
  } catch (const std::exception&) {
    failure = std::current_exception();
  }
  if (failure) {
    co_await giveUp(task);
    std::rethrow_exception(failure);
  }
  co_return store->get(upload.taskId).value();
}

// --- What is known of it

// An entry may have only so many. What replaces another one takes its place.
static void requireRoom(CloudSyncStore& workspace, const CloudDraft& draft,
                        const std::optional<QString>& replaces) {
  const QStringList media = CloudSharingStore(workspace).draftMediaOrder(draft);
  int photos = 0;
  for (const auto& upload : CloudDraftStore(workspace).draftUploads(draft.journal.id)) {
    // The upload to be replaced gives up its place, and those being removed no longer count.
    if (upload.cancelRequested || upload.id == replaces) continue;
    // Two uploads cannot both take the place of the same one.
    require(!replaces || upload.replacesId != replaces, "local_version_conflict");
    ++photos;
  }
  require(!replaces || media.contains(*replaces), "local_version_conflict");
  // What is replaced is not counted: an entry with mostPhotos + 1 media counts as mostPhotos,
  // which is below mostMedia, so a full entry can still swap one.
  require(media.size() - int(replaces.has_value()) < mostMedia && photos < CloudUploadPreparation::mostPhotos,
          "media_count_limit");
}

CloudUploadTask CloudUploadPreparation::begin(const NewCloudUpload& upload) {
  // Room is counted and the row written in one transaction, so two windows cannot both take the
  // last place.
  Transaction transaction(store->database());
  const CloudDraft draft = CloudDraftStore(*store->workspace).current(upload.draft);
  const auto& entry = draft.journal;
  if (const auto known = store->get(upload.taskId)) {
    require(!known->input && !known->cancelRequested && known->entryId == entry.id, "local_version_conflict");
    // A preparation that broke off goes on in its old row, with the keys it was given at first.
    store->change(known->id, "phase = 'staging', error = NULL");
  } else {
    requireRoom(*store->workspace, draft, upload.replacesId);
    store->database().insert("cloud_media_task", {{"installation", store->installation},
                                                  {"scope", store->scope()},
                                                  {"id", upload.taskId},
                                                  {"baby_id", entry.babyId},
                                                  {"entry_id", entry.id},
                                                  {"kind", entry.kind},
                                                  {"mime_type", "image/png"},
                                                  {"preparation", JournalProvenance::decodedPhoto},
                                                  {"create_key", newCloudID()},
                                                  {"complete_key", newCloudID()},
                                                  {"process_key", newCloudID()},
                                                  {"cancel_key", newCloudID()},
                                                  {"created_at", CloudSyncStore::now()},
                                                  {"replaces_id", upload.replacesId}});
  }
  const CloudUploadTask task = store->get(upload.taskId).value();
  transaction.commit();
  return task;
}

// It is there: from now on it can be sent, and what it replaces goes.
void CloudUploadPreparation::finish(const NewCloudUpload& upload, const JournalMedia& photo) {
  Transaction transaction(store->database());
  const auto task = store->get(upload.taskId);
  // Taking the file needs time, and the removal may have been asked for meanwhile.
  require(task && !task->cancelRequested, "media_cancelled");
  // Nothing has been written yet, so leaving without commit() loses nothing.
  if (task->input) return;  // another window was faster
  const auto entry = CloudDraftStore(*store->workspace).current(upload.draft).journal;
  const CloudUploadInput input{task->id, entry.babyId, "image/png", photo.byteSize, photo.sha256};
  store->change(task->id, "input = ?, phase = 'prepared'", writeJson(input.toMap()));
  if (const auto& replaced = upload.replacesId) {
    // An import that points to the replaced upload would otherwise be left with one that is going
    // away.
    store->database().run(
        "UPDATE cloud_import_media SET task_id = ? WHERE scope = ? AND target_id = ? AND task_id = ?",
        task->id, store->scope(), entry.id, *replaced);
    const auto before = store->get(*replaced);
    // The removal is only asked for here, and the engine carries it out in a pass of its own. An
    // upload that is no longer open, or belongs to another entry, is left alone.
    if (before && before->open() && before->entryId == entry.id)
      store->change(*replaced, "cancel_requested = 1, paused = 0, generation = generation + 1");
  }
  transaction.commit();
}

// The file goes first: on a full disk nothing else can be written. Whatever fails here, the user hears why
// the preparation did.
Job<> CloudUploadPreparation::giveUp(CloudUploadTask begun) {
  try {
    const auto known = store->get(begun.id);
    // Both windows use the same folder for this task, so removing it now would take the finished
    // file.
    if (known && known->input) co_return;  // another window has finished it
    co_await inBackground([folder = store->folder(begun)] { folder.remove(); });
  } catch (const std::exception&) {  // it goes with the upload
  }
  try {
    Transaction transaction(store->database());
    const auto task = store->get(begun.id);
    // A task that is closed or about to be removed keeps its phase: this failure no longer matters
    // to it.
    if (task && task->open() && !task->cancelRequested)
      store->change(task->id, "phase = 'failed', error = 'media_preparation_interrupted'");
    transaction.commit();
  } catch (const DatabaseError&) {  // it stays "staging", which tells the user the same
  }
}
