/*
 * Builds an upload task from its database row and makes from it the requests that go to the cloud.
 * A row whose parts contradict each other is refused as a whole, so that later code can rely on
 * its ids, kind and type. The request builders take their keys from the row, so a request that is
 * repeated carries the same key as before.
 */
#include "features/cloud_uploads/models/cloud_upload_task.h"

// No declaration is a normal state and gives no input. One that cannot be read is an error: both
// kinds of failure become UnreadableRow here.
static std::optional<CloudUploadInput> inputIn(const std::optional<QString>& declaration) {
  if (!declaration) return {};
  try {
    return CloudUploadInput::fromMap(parseJson(*declaration));
  } catch (const CloudFailure&) {
    throw UnreadableRow("not a declared file");
  } catch (const JsonError&) {
    throw UnreadableRow("broken JSON");
  }
}

CloudUploadTask CloudUploadTask::fromRow(const Columns& row) {
  const auto declaration = row.get<std::optional<QString>>("input");
  CloudUploadTask task{.id = row.get<QString>("id"),
                       .installation = row.get<QString>("installation"),
                       .babyId = row.get<QString>("baby_id"),
                       .entryId = row.get<QString>("entry_id"),
                       .kind = row.get<QString>("kind"),
                       .mimeType = row.get<QString>("mime_type"),
                       .preparation = row.get<QString>("preparation"),
                       .replacesId = row.get<std::optional<QString>>("replaces_id"),
                       .declaration = declaration,
                       .input = inputIn(declaration),
                       .createKey = row.get<QString>("create_key"),
                       .completeKey = row.get<QString>("complete_key"),
                       .processKey = row.get<QString>("process_key"),
                       .cancelKey = row.get<QString>("cancel_key"),
                       .phase = row.get<QString>("phase"),
                       .generation = row.get<qint64>("generation"),
                       .paused = row.get<bool>("paused"),
                       .pausedByUser = row.get<bool>("manual_pause"),
                       .cancelRequested = row.get<bool>("cancel_requested"),
                       .started = row.get<bool>("started"),
                       .retriesProcessing = row.get<bool>("retry_processing"),
                       .localRetained = row.get<bool>("local_retained"),
                       .receivedBytes = row.get<qint64>("received_bytes"),
                       .error = row.get<std::optional<QString>>("error"),
                       .leaseOwner = row.get<std::optional<QString>>("lease_owner"),
                       .leaseUntil = row.get<std::optional<qint64>>("lease_until"),
                       .createdAt = row.get<Instant>("created_at")};
  bool valid = task.isPhoto() || task.mimeType == "video/mp4";
  valid = valid && (task.kind == "baby" || task.kind == "mother" || task.kind == "pregnancy");
  for (const QString& id : {task.id, task.installation, task.babyId, task.entryId, task.createKey,
                            task.completeKey, task.processKey, task.cancelKey})
    valid = valid && cloudID(id);
  // The declaration repeats id, baby and type. They have to agree with the columns, because create
  // sends the declaration while the later requests build their paths from the row's id.
  if (const auto& input = task.input)
    valid = valid && input->id == task.id && input->babyId == task.babyId && input->mimeType == task.mimeType;
  if (!valid) throw UnreadableRow("not an upload");
  return task;
}

bool CloudUploadTask::open() const {
  return phase != "linked" && phase != "cleaning" && phase != "finished" && phase != "cancelled";
}

// The ending "failed" covers both "failed" and "processing_failed". Of the two pauses only the
// user's counts: a task with paused set but not pausedByUser still goes on.
bool CloudUploadTask::goesOn() const {
  return input && !pausedByUser && phase != "ready" && !phase.endsWith("failed") && open();
}

// The path is what follows the shared prefix: an empty one creates, and "/abc/complete" completes
// the upload abc.
static CloudWrite post(const QString& path, const QString& body, const QString& key) {
  return {"POST", "/v1/media/uploads" + path, body, key};
}
// Needs a declaration, since value() throws without one. The stored text is sent as it is and not
// written anew from input, so the body stays the same under the same key.
CloudWrite CloudUploadTask::create() const { return post("", declaration.value(), createKey); }
CloudWrite CloudUploadTask::complete(const QString& token) const {
  return post('/' + id + "/complete", writeJson({{"upload_token", token}}), completeKey);
}
CloudWrite CloudUploadTask::process() const {
  return post('/' + id + "/process", R"({"quality":"processed-v1","accept_processed_copy":true})",
              processKey);
}
CloudWrite CloudUploadTask::cancel() const { return post('/' + id + "/cancel", "{}", cancelKey); }
