/*
 * Brings the volumes of an export to private files, one after another and each in parts. fetch()
 * goes through the volumes, fetchVolume() asks for part after part, and persist() repeats a part
 * when the connection breaks. The bytes already in the last file decide where the next request
 * begins, so a repeated step or a later fetch() goes on from there. Each volume needs its own
 * grant, which check() drops once the volume is whole.
 */
#include "features/cloud_exports/services/cloud_export_download.h"

#include <ranges>

#include "core/async/wait.h"
#include "core/files/disk_room.h"
#include "core/files/private_folder.h"

using namespace std::chrono_literals;

CloudExportDownload::CloudExportDownload(std::shared_ptr<CloudSignIn> cloud, CloudExportJob job)
    : job(std::move(job)), cloud(std::move(cloud)) {}

QStringList CloudExportDownload::paths() const {
  // This includes a file that has only begun; the list is complete only after fetch() has
  // succeeded.
  QStringList paths;
  for (const auto& file : files) paths += file->path();
  return paths;
}

void CloudExportDownload::end(bool forAWhile) {
  // Set before the cancel, so that whoever reacts to that already finds the right canGoOn().
  interrupted = forAWhile;
  until.cancel();
}

Job<> CloudExportDownload::fetch(std::vector<CloudExportVolume> volumes) {
  // An earlier stop() or pause() has used up the old cancellation; without a new one every step
  // would fail at once.
  until = {};
  interrupted = false;
  require(!lacksRoom(PrivateFolder::path(), job.bytes - bytes), "local_storage_failed");
  for (const auto& volume : volumes | std::views::drop(whole)) co_await fetchVolume(volume);
}

Job<> CloudExportDownload::fetchVolume(CloudExportVolume volume) {
  // As many files as whole volumes means that this one has not begun. Otherwise the last file
  // holds its beginning and is continued.
  if (std::ssize(files) == whole)
    files.push_back(std::make_unique<CloudMediaFile>(QString("tandri-growth-v%1.zip").arg(volume.seq)));
  CloudMediaFile& file = *files.back();
  while (file.bytes() < volume.bytes) {
    const qint64 end = std::min(file.bytes() + CloudExportOptions::chunkBytes, volume.bytes);
    co_await persist([&] { return fetchPart(volume, end); });
  }
  file.finish();
  require(file.sha256() == volume.checksum, "export_corrupt");
  // Counted before the check, so that a failure there does not make a later fetch() load the
  // volume again.
  ++whole;
  co_await check(volume.seq);
}

// It may have been cancelled, or an entry changed, since the last grant was given.
Job<> CloudExportDownload::check(qint64 volume) {
  // Dropped first so that authorize() really asks the service, and again afterwards because the
  // grant is for this volume and must not serve the next.
  access.reset();
  co_await persist([&] { return authorize(volume); });
  access.reset();
  requireWanted();
}

// What has come of a part before the connection broke is kept: on a bad line no whole part may ever arrive.
Job<> CloudExportDownload::fetchPart(CloudExportVolume volume, qint64 end) {
  const qint64 begin = files.back()->bytes();
  if (begin == end) co_return;  // the connection broke after the last byte
  co_await authorize(volume.seq);
  // Both ends of an HTTP range are included: from 100 up to an end of 200 gives "100-199".
  const QByteArray range = QByteArray::number(begin) + '-' + QByteArray::number(end - 1);
  const CloudFile part{
      .bytes = end - begin,
      .type = "application/zip",
      .take = [this](const QByteArray& piece) { take(piece); },
      .status = 206,
      .headers = {{"Content-Range", "bytes " + range + '/' + QByteArray::number(volume.bytes)},
                  {"ETag", '"' + volume.checksum.toUtf8() + '"'},
                  {"Cache-Control", "no-store"}}};
  co_await cloud->send(
      {.method = "GET",
       .path = "/v1/exports/" + job.id + "/volumes/" + QString::number(volume.seq) + "/content",
       .headers = {{"Export-Access", access->accessToken.toUtf8()}, {"Range", "bytes=" + range}},
       .file = part,
       .until = until,
       .limit = 30s});
}

void CloudExportDownload::take(const QByteArray& piece) {
  cloud->guard();
  require(!limit.hasExpired(), "timeout");
  files.back()->write(piece);
  bytes += piece.size();
  // The last byte is reported even within the quiet time, so that the progress reaches its end.
  if (!quiet.hasExpired() && bytes < job.bytes) return;
  quiet = QDeadlineTimer(100ms);
  emit progressed();
}

Job<> CloudExportDownload::authorize(qint64 volume) {
  // A part may take 30 seconds, so a grant with 40 seconds left is used and one with 34 is
  // renewed.
  if (access && access->expiresAt >= Instant::now() + 35s) co_return;
  access = co_await exportAccess(*cloud, job, volume, until);
}

// Does a step again when the connection broke, until three times in a row nothing has come of it.
Job<> CloudExportDownload::persist(std::function<Job<>()> step) {
  limit = QDeadlineTimer(20min);
  for (int failures = 0;;) {
    requireWanted();
    const qint64 before = bytes;
    try {
      co_await step();
      co_return;
    } catch (const CloudFailure& failure) {
      // A cancel also shows up as a failed request. This turns it into "export_cancelled" and
      // leaves `interrupted` as end() has set it.
      requireWanted();
      const bool unauthorized = failure.code == "export_access_invalid";
      // A try that brought some bytes starts the count anew at 1. With none at all, the waits are
      // 1 and 2 seconds and the third failure is thrown.
      failures = bytes > before ? 1 : failures + 1;
      if (!(failure.isOffline() || unauthorized) || failures == 3 || limit.hasExpired()) {
        interrupted = failure.isOffline() || failure.status >= 500;
        throw;
      }
      if (unauthorized) access.reset();
    }
    // Waiting happens out here because co_await is not allowed inside a catch block.
    co_await waitFor(*this, failures * 1s, until);
  }
}
