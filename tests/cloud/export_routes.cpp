/*
 * Serves exports to a client that asks again and again. Creating one copies the matching entries
 * into a job, and reading the job moves it from queued to processing to ready, with all ZIP
 * volumes packed in that last step. Routes that name one job reach it through ownExport(), which
 * first ends a job that is too old or whose entries have changed. A ready volume then needs a
 * grant from grantVolume(), which sendVolume() checks on each download.
 */
#include <QTemporaryDir>

#include "cloud/routes.h"
#include "core/cloud/cloud_map.h"
#include "core/zip/zip_archive.h"
#include "features/cloud_exports/models/cloud_export.h"

using namespace std::chrono_literals;

// Exports: packed into ZIP volumes step by step, fetched in parts by short-lived grants, and gone after a
// day.

static constexpr qint64 mostVolumes = 10, mostBytes = 512 << 20, mostAtWork = 5;
static constexpr auto retention = 24h;

static QString sha256(const QByteArray& bytes) {
  return QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex();
}

// Both dates belong to the range: a scope from the 1st to the 3rd takes entries of the 1st and of
// the 3rd. Deleted entries and those of kind "mother" come in only when the scope asks for them.
static bool isIn(const CloudJournal& entry, const CloudExportScope& scope, const QString& accountId) {
  return entry.authorId == accountId && entry.babyId == scope.babyId && entry.eventDate >= scope.fromDate &&
         entry.eventDate <= scope.toDate && (scope.includeMother || entry.kind != "mother") &&
         (scope.includeTrash || !entry.deletedAt);
}

// --- One export

static void end(ServiceExport& job, const char* state) {
  job.state = state;
  // Entries and volumeCount stay, so an ended job still reports how much it covered, while its
  // bytes and missing count fall to 0 and its checksum to an empty text.
  job.volumes.clear();
  job.updatedAt = Instant::now();
}

// The job holds copies from the time it was created. An entry that is gone since, or has another
// version, means that the volumes no longer show the present state.
static bool isOutdated(const ServiceState& state, const ServiceExport& job) {
  return std::ranges::any_of(job.entries, [&](const CloudJournal& packed) {
    const auto now = state.entries.find(packed.id);
    return now == state.entries.end() || now->second.now().version != packed.version;
  });
}

static Json jobOf(const QString& id, const ServiceExport& job) {
  Json map = {{"id", id}};
  map.update(job.selection.toMap());
  qint64 bytes = 0, missing = 0;
  QByteArray checksums;
  for (const auto& volume : job.volumes) {
    bytes += volume.zip.size();
    missing += volume.missing;
    // The checksum of the job is taken over the hex checksums of its volumes in their order, not
    // over the ZIP bytes. Two volumes of 64 characters each give a hash of 128 characters.
    checksums += volume.checksum.toUtf8();
  }
  map.update({{"state", job.state},
              {"entry_count", job.entries.size()},
              {"volume_count", job.volumeCount},
              {"missing_count", missing},
              {"bytes", bytes},
              {"checksum", job.volumes.empty() ? QString() : sha256(checksums)},
              {"failure_code", ""},
              {"created_at", asText(job.createdAt)},
              {"updated_at", asText(job.updatedAt)},
              {"expires_at", asText(job.createdAt + retention)}});
  return proven(map, [](const Json& reply) { CloudExportJob::fromMap(reply); });
}

static ServiceExport& ownExport(ServiceState& state, const ServiceCall& call) {
  const auto found = state.exports.find(call.id());
  // The job of another account gets the same 404 as an unknown id, so the reply does not reveal
  // that it exists.
  if (found == state.exports.end() || found->second.ownerId != call.accountId())
    throw Refusal{404, "not_found"};
  ServiceExport& job = found->second;
  // A job changes its state here, on access, and not by a timer. One created at 10:00 ends at
  // exactly 10:00 a day later. Changed entries count only once it is ready, so a change during the
  // wait is noticed by the first access after packing.
  if (job.active() && job.createdAt + retention <= Instant::now())
    end(job, "expired");
  else if (job.state == "ready" && isOutdated(state, job))
    end(job, "invalidated");
  return job;
}

static ServiceExport& readyExport(ServiceState& state, const ServiceCall& call) {
  ServiceExport& job = ownExport(state, call);
  if (job.state != "ready") throw Refusal{409, "export_not_ready"};
  return job;
}
static const ServiceExport::Volume& volumeOf(const ServiceExport& job, const ServiceCall& call) {
  const qint64 seq = call.ids[1].toLongLong();
  // Volumes count from 1: seq 1 is volumes[0], and text that is no number becomes 0 and is
  // refused. The limit is volumeCount, which is known before anything is packed, so pass a job
  // from readyExport(); before that the vector is still empty.
  if (seq < 1 || seq > job.volumeCount) throw Refusal{404, "not_found"};
  return job.volumes[size_t(seq - 1)];
}

// --- Packing

static ServiceExport::Volume pack(const ServiceState& state, std::span<const CloudJournal> entries,
                                  bool withMedia) {
  // The folder vanishes with its ZIP on return, which is why the bytes are read into the volume
  // first.
  const QTemporaryDir folder;
  const QString path = folder.filePath("volume.zip");
  ServiceExport::Volume volume{.entries = qint64(entries.size())};
  ZipArchive archive(path);
  Json index = Json::array(), missing = Json::array();
  for (const CloudJournal& entry : entries) {
    index.push_back(entry.toMap());
    for (const QString& id : withMedia ? entry.mediaIds : QStringList()) {
      const auto media = state.media.find(id);
      // Media that is unknown or has no attachment does not stop the export. Its id goes into
      // missing.json, and the count goes into the volume.
      if (media == state.media.end() || !media->second.attachment) {
        missing.push_back(id);
        continue;
      }
      // The kind is also the key into the files of the media; at() throws if there is none under
      // it. Whatever is not a video is named .png.
      const QString name = media->second.attachment->kind;
      archive.add("media/" + id + (name == "video" ? ".mp4" : ".png"), media->second.files.at(name));
      volume.media++;
    }
  }
  archive.add("entries.json", writeJson(index).toUtf8());
  if (!missing.empty()) archive.add("missing.json", writeJson(missing).toUtf8());
  // The archive must be finished before the file is read back, else the bytes and their checksum
  // would be those of an incomplete ZIP.
  archive.finish();
  QFile file(path);
  if (!file.open(QFile::ReadOnly)) qFatal("no volume");
  volume.zip = file.readAll();
  volume.checksum = sha256(volume.zip);
  volume.missing = qint64(missing.size());
  return volume;
}

static void goOn(const ServiceState& state, ServiceExport& job) {
  if (job.state == "queued") {
    job.state = "processing";
  } else if (job.state == "processing") {
    // With 10 entries to a volume, 25 entries start slices at 0, 10 and 20 of 10, 10 and 5
    // entries. That makes 3 volumes, the number that startExport() has already promised in
    // volumeCount.
    for (size_t first = 0; first < job.entries.size(); first += size_t(state.exportVolumeEntries)) {
      const size_t count = std::min(size_t(state.exportVolumeEntries), job.entries.size() - first);
      job.volumes.push_back(
          pack(state, std::span(job.entries).subspan(first, count), job.selection.includeMedia));
    }
    job.state = "ready";
  } else {
    // Returning here keeps updatedAt as it is; otherwise merely reading a finished job would make
    // it look changed.
    return;
  }
  job.updatedAt = Instant::now();
}

// --- Routes

static Json readOptions(ServiceState& state, const ServiceCall&) {
  if (!state.hasExports) return {{"configured", false}, {"allow_new_requests", false}};
  return proven({{"configured", true},
                 {"allow_new_requests", !state.exportsPaused},
                 {"media_configured", true},
                 {"author_scope", "self"},
                 {"max_entries", state.exportVolumeEntries},
                 {"max_volumes", mostVolumes},
                 {"max_job_entries", state.exportVolumeEntries * mostVolumes},
                 {"max_job_bytes", mostBytes},
                 {"retention_hours", retention / 1h},
                 {"download_chunk_bytes", CloudExportOptions::chunkBytes}},
                &CloudExportOptions::fromMap);
}

static Json startExport(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_export_scope");
  from.requireKeys(
      {"id", "baby_id", "from_date", "to_date", "include_media", "include_mother", "include_trash"});
  const QString id = from.id("id");
  if (!state.hasExports) throw Refusal{409, "exports_not_configured"};
  if (state.exportsPaused) throw Refusal{409, "export_creation_paused"};
  ServiceExport job{.ownerId = call.accountId(),
                    .selection = CloudExportScope::fromMap(call.body),
                    .createdAt = Instant::now(),
                    .updatedAt = Instant::now()};
  // Copies of the entries go into the job, so packing uses what they were at this moment, and
  // isOutdated() has versions to compare with.
  for (const auto& [entryId, entry] : state.entries)
    if (isIn(entry.now(), job.selection, job.ownerId)) job.entries.push_back(entry.now());
  const qint64 count = qint64(job.entries.size());
  if (count == 0) throw Refusal{409, "export_empty"};
  if (count > state.exportVolumeEntries * mostVolumes) throw Refusal{409, "export_too_many_entries"};
  // The new job is not yet among those counted: with four at work a fifth is let in, with five the
  // next is refused.
  const auto atWork = std::ranges::count_if(state.exports, [&](const auto& other) {
    return other.second.ownerId == job.ownerId && other.second.active();
  });
  if (atWork >= mostAtWork) throw Refusal{409, "export_quota_exceeded"};
  // Division rounded up: with 10 entries to a volume, 20 give 29 / 10 = 2 and 21 give 30 / 10 = 3.
  // The limit above keeps the result within mostVolumes.
  job.volumeCount = (count + state.exportVolumeEntries - 1) / state.exportVolumeEntries;
  // If the id is taken, emplace() leaves the existing job untouched and the request is refused.
  if (!state.exports.emplace(id, job).second) throw Refusal{409, "export_exists"};
  return jobOf(id, job);
}

// Each question finds the work a step further.
static Json readExport(ServiceState& state, const ServiceCall& call) {
  ServiceExport& job = ownExport(state, call);
  // The reply is made before goOn() takes its step. The first read therefore says queued, the
  // second processing, and the third ready, although the second has already packed the volumes.
  const Json map = jobOf(call.id(), job);
  goOn(state, job);
  return map;
}

static Json listExports(ServiceState& state, const ServiceCall& call) {
  constexpr size_t most = 50;
  std::vector<std::pair<Instant, QString>> all;
  for (const auto& [id, job] : state.exports)
    if (job.ownerId == call.accountId()) all.emplace_back(job.createdAt, id);
  // Newest first; jobs of the same instant are ordered by id, so that the pages have a fixed
  // order.
  std::ranges::sort(all, std::greater());
  auto next = all.begin();
  if (call.request.query.hasQueryItem("cursor")) {
    const QString cursor = call.request.query.queryItemValue("cursor");
    // The cursor is the id of the last job on the page before, and the list goes on behind it. An
    // id that is not among the jobs of this account is refused.
    next = std::ranges::find(all, cursor, &std::pair<Instant, QString>::second);
    if (next++ == all.end()) throw Refusal{400, "invalid_request"};
  }
  Json reply = {{"jobs", Json::array()}};
  for (; next != all.end() && reply["jobs"].size() < most; ++next)
    reply["jobs"].push_back(jobOf(next->second, state.exports.at(next->second)));
  // A cursor is given only if jobs remain. Of 120 jobs the pages hold 50, 50 and 20, and the third
  // has none.
  if (next != all.end()) reply["next_cursor"] = std::prev(next)->second;
  return proven(reply, &CloudExportPage::fromMap);
}

static Json cancelExport(ServiceState& state, const ServiceCall& call) {
  if (!call.body.empty()) throw Refusal{400, "invalid_request"};
  ServiceExport& job = ownExport(state, call);
  // A job that is no longer active stays as it is, and the reply still describes it instead of
  // refusing.
  if (job.active()) end(job, "cancelled");
  return jobOf(call.id(), job);
}

// From now on nothing comes of the request that creates it, whether or not it has arrived.
static Json settleExport(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"key", "request_hash"});
  const QString key = from.id("key"), digest = from.text("request_hash");
  const ServiceAnswer dead{call.accountId(), digest, 409, R"({"error":"write_cancelled"})"};
  // An answer already stored under this key is left in place at first, so that its account and
  // hash can be compared. Under a new key the dead answer itself goes in and passes the
  // comparison. Only then is whatever was there replaced by the refusal.
  ServiceAnswer& answer = state.answers.try_emplace(key, dead).first->second;
  if (answer.accountId != dead.accountId || answer.digest != digest)
    throw Refusal{409, "idempotency_key_reused"};
  answer = dead;
  // The request may never have arrived, so a missing job is no error here. If it did arrive, its
  // job is cancelled as well.
  if (state.exports.contains(call.id()))
    if (ServiceExport& job = ownExport(state, call); job.active()) end(job, "cancelled");
  return {{"account_id", call.accountId()},
          {"export_id", call.id()},
          {"key", key},
          {"request_hash", digest},
          {"state", "cancelled"}};
}

static Json listVolumes(ServiceState& state, const ServiceCall& call) {
  const ServiceExport& job = ownExport(state, call);
  const Json map = jobOf(call.id(), job);
  Json volumes = Json::array();
  // The size of the array before the push gives seq, so the numbers start at 1 as volumeOf()
  // expects. A job that is not packed yet, or has ended, lists no volumes.
  for (const auto& volume : job.volumes)
    volumes.push_back({{"seq", volumes.size() + 1},
                       {"entry_count", volume.entries},
                       {"media_count", volume.media},
                       {"bytes", volume.zip.size()},
                       {"checksum", volume.checksum},
                       {"missing_count", volume.missing}});
  return proven({{"job", map}, {"volumes", volumes}},
                [&](const Json& reply) { CloudExportVolumes::fromMap(reply, CloudExportJob::fromMap(map)); });
}

static Json grantVolume(ServiceState& state, const ServiceCall& call) {
  if (!call.body.empty()) throw Refusal{400, "invalid_request"};
  const ServiceExport& job = readyExport(state, call);
  // Called for its refusal alone: no grant is made for a volume number that the job does not have.
  volumeOf(job, call);
  const QByteArray token = randomToken() + randomToken();
  // A grant lasts two minutes but never longer than the job: with 30 seconds of retention left, it
  // ends after 30 seconds.
  const Instant end = std::min(Instant::now() + 2min, job.createdAt + retention);
  state.exportGrants[token] = {headerOf(call.request, "authorization"), call.id(), call.ids[1], end};
  const Json map = jobOf(call.id(), job);
  return proven({{"job", map}, {"access_token", token}, {"expires_at", asText(end)}},
                [&](const Json& reply) { CloudExportAccess::fromMap(reply, CloudExportJob::fromMap(map)); });
}

static ServiceReply sendVolume(ServiceState& state, const ServiceCall& call) {
  // The grant holds for one session, one job and one volume. It is not used up, so one token can
  // fetch several parts until it expires.
  const auto grant = state.exportGrants.find(headerOf(call.request, "export-access"));
  if (grant == state.exportGrants.end() || grant->second.expiresAt <= Instant::now() ||
      grant->second.session != headerOf(call.request, "authorization") ||
      grant->second.exportId != call.id() || grant->second.volume != call.ids[1])
    throw Refusal{403, "export_access_invalid"};
  // The job is looked up again because it may have been cancelled, or its entries changed, since
  // the grant was made.
  const ServiceExport::Volume& volume = volumeOf(readyExport(state, call), call);
  ServiceReply reply = fileReply(call.request, volume.zip, "application/zip");
  // Volumes leave in parts only: a reply with the whole file, or a part above chunkBytes, is
  // refused.
  if (reply.status != 206 || reply.body.size() > CloudExportOptions::chunkBytes)
    throw Refusal{416, "invalid_range"};
  // The tag is the checksum of the whole volume, the same for each part, so a client can tell that
  // its parts belong together.
  reply.headers["ETag"] = '"' + volume.checksum.toUtf8() + '"';
  return reply;
}

// The first placeholder of a line is read as call.id(), the second as call.ids[1].
std::vector<ServiceRoute> exportRoutes() {
  return {
      {"GET /v1/exports/options", readOptions},
      {"GET /v1/exports", listExports},
      {"POST /v1/exports", startExport},
      {"GET /v1/exports/*", readExport},
      {"POST /v1/exports/*/cancel", cancelExport},
      {"POST /v1/exports/*/settle", settleExport, For::account, false},
      {"GET /v1/exports/*/volumes", listVolumes},
      {"POST /v1/exports/*/volumes/#/access", grantVolume, For::account, false},
      {.line = "GET /v1/exports/*/volumes/#/content", .file = sendVolume},
  };
}
