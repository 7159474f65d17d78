/*
 * Moves a file to the cloud, or out of it, in passes that may stop at any point. run() claims a
 * lease, reads the task and goes either to upload() or to remove(). An upload goes through
 * create(), sendMissing() and process() as far as the state reported by the cloud allows, and
 * readStatus() writes that state into the task. After a wait, step() or update() checks
 * cancellation, sign-in and lease before more is done, and end() gives the lease back.
 */
#include "features/cloud_uploads/services/cloud_upload_engine.h"

#include "core/async/background.h"
#include "core/cloud/cloud_map.h"
#include "core/cloud/cloud_media_api.h"
#include "features/cloud_uploads/services/cloud_upload_cleaning.h"
#include "features/cloud_uploads/services/cloud_upload_token.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"

using namespace std::chrono_literals;

static constexpr int mostAttempts = 3;  // to process a file

CloudUploadEngine::CloudUploadEngine(std::shared_ptr<CloudUploadStore> store,
                                     std::shared_ptr<CloudSignIn> cloud, bool allowCellular)
    : store(std::move(store)), cloud(std::move(cloud)), allowCellular(allowCellular) {}

// --- The pass

Job<> CloudUploadEngine::run(QString taskId, Cancellation cancellation) {
  until = cancellation;
  check();
  // Tasks of one workspace must not be sent to another, so this is settled before one is claimed.
  require(store->scope() == cloud->scope.scope, "identity_mismatch");
  lease = store->claim(taskId);
  if (!lease) co_return;
  std::optional<CloudFailure> failure;
  try {
    const CloudUploadTask task = step();
    if (task.cancelRequested)
      co_await remove(task);
    else
      co_await upload(task);
  } catch (const CloudFailure& known) {
    // A cancelled pass can fail in several ways, such as a broken request; a CloudFailure then
    // counts as "media_cancelled", whatever its own code.
    failure = until.cancelled() ? CloudFailure("media_cancelled") : known;
  } catch (const std::exception& other) {
    qWarning("an upload has failed: %s", typeid(other).name());
    failure = CloudFailure("media_storage_failed");
  }
  // The lease goes back before the failure is thrown, so a caller that catches it need not wait
  // for this object to be destroyed.
  end(failure ? std::optional(failure->code) : std::nullopt);
  if (failure) throw *failure;
}

void CloudUploadEngine::check() const {
  require(!until.cancelled(), "media_cancelled");
  cloud->guard();
}

CloudUploadTask CloudUploadEngine::step() {
  check();
  return store->step(*lease);
}

// Also when the pass is dropped while it waits: the next one need not wait for its lease to end.
void CloudUploadEngine::end(const std::optional<QString>& error) {
  if (!lease) return;
  try {
    // Emptied before the release: a second end(), as from the destructor, finds no lease and does
    // nothing.
    store->release(*std::exchange(lease, {}), error);
  } catch (const std::exception&) {
    // It is logged, and the lease ends by itself.
  }
}

// --- To the cloud

Job<> CloudUploadEngine::upload(CloudUploadTask task) {
  require(task.input.has_value(), "media_preparation_interrupted");
  const CloudUploadInput input = *task.input;
  const auto isIntact = [folder = store->folder(task), input] { return folder.holds(input); };
  // The whole file is checked before any request about it. Hashing may take long, so step() then
  // looks anew whether the pass is still wanted.
  require(co_await inBackground(isIntact), "media_file_changed");
  step();
  auto token = co_await uploadToken(*store, task);
  // There may be no token although the task was started before: the same request then goes out
  // again, and its reply brings one.
  if (!token) token = co_await create(task);

  CloudUploadStatus status = co_await readStatus(input);
  if (status.state == "uploading") {
    // Completion is asked for only once sendMissing() has returned, so with every piece accepted.
    // The state is then read again, and processing can begin in this same pass.
    co_await sendMissing(input, status, *token);
    step();
    co_await cloud->write(task.complete(*token));
    status = co_await readStatus(input);
  }
  if (status.state == "quarantined") co_await process(input);  // it is whole
}

// Tells the cloud of the file, and gives the token for its pieces.
Job<QString> CloudUploadEngine::create(CloudUploadTask task) {
  // Set before the request: should the reply get lost, remove() and clearUpload() still know that
  // the cloud may have the upload.
  update("started = 1");
  const Json reply = co_await cloud->write(task.create());
  step();
  const CloudMap from(reply, "invalid_upload_response");
  from.requireKeys({"upload", "upload_token"});
  CloudUploadStatus::fromMap(from.object("upload"), *task.input, cloud->session.accountId);
  const QString token = from.text("upload_token");
  co_await keepUploadToken(*store, task, token);
  co_return token;
}

// How far the cloud is, which the task says too from then on.
Job<CloudUploadStatus> CloudUploadEngine::readStatus(CloudUploadInput input) {
  step();
  CloudUploadStatus status = co_await uploadStatus(*cloud, input);
  if (status.ended()) {
    update("phase = 'failed', error = 'media_upload_ended'");
    // With this state upload() neither sends nor processes anything more.
    status.state = "expired";
    co_return status;
  }
  std::optional<QString> error;
  if (status.state == "failed")
    error = status.failureCode.isEmpty() ? "media_upload_failed" : status.failureCode;
  update("phase = ?, received_bytes = ?, error = ?", status.state, status.receivedBytes(), error);
  co_return status;
}

static CloudUploadChunk describe(qint64 index, const QByteArray& bytes) {
  const QByteArray hash = QCryptographicHash::hash(bytes, QCryptographicHash::Sha256);
  return {index, bytes.size(), QString::fromLatin1(hash.toHex())};
}

Job<> CloudUploadEngine::sendMissing(CloudUploadInput input, CloudUploadStatus status, QString token) {
  qint64 received = status.receivedBytes();
  // Pieces the cloud has are read and hashed too, so a file that changed since an earlier pass is
  // caught instead of mixed. With pieces 0 and 1 of 4 known, those two are compared, and 2 and 3
  // are sent.
  for (qint64 index = 0; index < input.chunks(); ++index) {
    const auto [chunk, bytes] = co_await inBackground([folder = store->folder(step()), input, index] {
      const QByteArray bytes = folder.read(input, index);
      return std::pair(describe(index, bytes), bytes);
    });
    if (const auto* known = status.find(index)) {
      require(*known == chunk, "media_file_changed");
      continue;
    }
    step();
    co_await sendChunk(input, chunk, bytes, token);
    received += chunk.bytes;
    update("received_bytes = ?", received);
  }
}

Job<> CloudUploadEngine::sendChunk(CloudUploadInput input, CloudUploadChunk chunk, QByteArray bytes,
                                   QString token) {
  const QString path = "/v1/media/uploads/" + input.id + "/chunks/" + QString::number(chunk.index);
  const CloudCall call{.method = "PUT",
                       .path = path,
                       .body = bytes,
                       .headers = {{"Content-Type", "application/octet-stream"},
                                   {"Upload-Token", token.toLatin1()},
                                   {"X-Chunk-SHA256", chunk.checksum.toLatin1()}},
                       .until = until,
                       .limit = 60s};
  // The exchange itself has to keep to allowCellular; nothing in this class looks at the network.
  const Json reply = co_await holderOf(cloudChunkExchangeProvider).send(cloud, call, allowCellular);
  require(CloudUploadChunk::fromMap(reply, input) == chunk, "invalid_upload_response");
}

// What the cloud makes of the whole file. It is asked for that once, and again only when the user wants it.
Job<> CloudUploadEngine::process(CloudUploadInput input) {
  step();
  const auto asset = co_await uploadAsset(*cloud, input);
  // Read again after the wait: the user may have asked for another try meanwhile.
  const CloudUploadTask task = step();
  // Without an asset none of the named states fits, so the last branch asks for processing. A
  // failed one is asked for again only if the user wants it and it had fewer than 3 attempts:
  // after 2 the request goes out once more, after 3 the task ends with "media_retry_limit".
  const QString state = asset ? asset->state : QString();
  if (state == "ready") {
    update("phase = 'ready', error = NULL, retry_processing = 0");
  } else if (state == "expired" || state == "cancelled") {
    update("phase = 'failed', error = 'media_upload_ended'");
  } else if (state == "failed" && !task.retriesProcessing) {
    update("phase = 'processing_failed', error = ?",
           asset->failureCode.isEmpty() ? "media_processing_failed" : asset->failureCode);
  } else if (asset && asset->attempts >= mostAttempts && state == "failed") {
    update("phase = 'processing_failed', error = 'media_retry_limit'");
  } else {
    if (!asset || state == "failed") {
      const Json reply = co_await cloud->write(task.process());
      CloudUploadAsset::fromMap(reply, input);
    }
    // The wish for another try is cleared only after the request went through; if that fails, the
    // next pass still finds it.
    update("phase = 'processing', retry_processing = 0");
  }
}

// --- Out of the cloud, and off this machine

Job<> CloudUploadEngine::remove(CloudUploadTask task) {
  // The cloud comes first: if that fails, the file and the token are still here for another pass.
  if (task.started) co_await removeFromCloud(task);
  step();
  co_await clearUpload(*store, task.id);
  update("phase = 'cancelled', error = NULL, local_retained = 0");
}

// The service's answer to what it will not do, however often it is asked.
static bool isRefusal(const CloudFailure& failure) {
  // A failure without a status counts as 0 and so is no refusal. A 409 is one; 429 and 503 are
  // not, and make the removal fail for now.
  const int status = failure.status.value_or(0);
  return status >= 400 && status < 500 && status != 429 && !failure.requiresLogin();
}

Job<> CloudUploadEngine::removeFromCloud(CloudUploadTask task) {
  step();
  try {  // again: the first request may still be on its way, and would otherwise come after the removal
    co_await cloud->write(task.create());
  } catch (const CloudFailure& failure) {
    if (!isRefusal(failure)) throw;
  }
  auto status = co_await statusIfKnown(*task.input);
  if (!status || status->state == "cancelled" || status->state == "expired") co_return;
  if (status->retained) {  // by the entry, which takes it along
    // What an entry holds may be left in the cloud only if that entry is erased. Otherwise the
    // removal stops here, and the local file stays.
    require(CloudErasureStore(*store->workspace).isErased(task.entryId), "media_in_use");
    co_return;
  }
  co_await cloud->write(task.cancel());
  status = co_await statusIfKnown(*task.input);
  // That the request went through is not enough: the state is asked for again, and an upload still
  // alive makes the removal fail.
  require(!status || status->state == "cancelled" || status->state == "expired", "invalid_upload_response");
}

Job<std::optional<CloudUploadStatus>> CloudUploadEngine::statusIfKnown(CloudUploadInput input) {
  step();
  std::optional<CloudUploadStatus> status;
  try {
    status = co_await uploadStatus(*cloud, input);
  } catch (const CloudFailure& failure) {
    // Any other failure does not tell whether the upload exists, so it is not taken for an
    // absence.
    if (failure.status != 404 || failure.code != "not_found") throw;
  }
  step();
  co_return status;
}
