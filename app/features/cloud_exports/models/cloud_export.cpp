/*
 * Reads what the service tells of exports from JSON into types, and refuses answers that
 * contradict themselves. Each fromMap() wraps its object in a CloudMap, takes typed values from
 * it, many with a range, and then checks with require() how they fit together. Jobs build on
 * scopes and pages on jobs; the volume list and the access carry a job as well, which is compared
 * with the one the caller expects. How far the local clock is ahead is not in the JSON, so it is
 * handed in or taken over from the expected job.
 */
#include "features/cloud_exports/models/cloud_export.h"

#include <QRegularExpression>
#include <QSet>

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"
#include "core/cloud/cloud_map.h"
#include "core/cloud/cloud_upload.h"

// 512 << 20 is 536870912, or 512 MiB, and is worked out as an int before it is widened. From 2048
// on the shift would overflow and need a 64-bit operand.
static constexpr qint64 mostBytes = 512 << 20, mostVolumes = 10, mostEntries = 500;  // of a volume

static bool matches(const char* pattern, const QString& text) {
  // Anchored, so the whole text has to match: "ab-c" fails "[a-z_]{0,64}" although parts of it
  // would do.
  return QRegularExpression(QRegularExpression::anchoredPattern(pattern)).match(text).hasMatch();
}

// Other members are not refused, because CloudExportJob::fromMap() passes its whole map, in which
// the selection lies among the rest.
CloudExportScope CloudExportScope::fromMap(const Json& map) {
  const CloudMap from(map);
  const CloudExportScope scope{.babyId = from.text("baby_id"),
                               .fromDate = from.text("from_date"),
                               .toDate = from.text("to_date"),
                               .includeMedia = from.truth("include_media"),
                               .includeMother = from.truth("include_mother"),
                               .includeTrash = from.truth("include_trash")};
  from.require(scope.valid());
  return scope;
}

Json CloudExportScope::toMap() const {
  return {{"baby_id", babyId},
          {"from_date", fromDate},
          {"to_date", toDate},
          {"include_media", includeMedia},
          {"include_mother", includeMother},
          {"include_trash", includeTrash}};
}

bool CloudExportScope::valid() const {
  // Dates written like "2025-03-01" sort as text in calendar order, so comparing the strings is
  // enough. A range of one day, with both dates equal, is valid.
  return cloudID(babyId) && isCloudDate(fromDate) && isCloudDate(toDate) && fromDate <= toDate;
}

CloudExportJob CloudExportJob::fromMap(const Json& map, Instant::Duration ahead) {
  const CloudMap from(map);
  from.requireKeys({"id", "baby_id", "from_date", "to_date", "include_media", "include_mother",
                    "include_trash", "state", "entry_count", "volume_count", "missing_count", "bytes",
                    "checksum", "failure_code", "created_at", "updated_at", "expires_at"});
  // Read ahead of the rest because the bound for missing attachments depends on it: 3 entries
  // allow at most 30. The entries themselves end at 500 * 10 = 5000.
  const qint64 entries = from.integer("entry_count", 1, mostEntries * mostVolumes);
  // values keeps the map as a whole, so expired() can make a changed copy from it.
  const CloudExportJob job{.values = map,
                           .id = from.id("id"),
                           .selection = CloudExportScope::fromMap(map),
                           .state = from.oneOf("state", {"queued", "processing", "ready", "failed",
                                                         "cancelled", "expired", "invalidated"}),
                           .entries = entries,
                           .volumes = from.integer("volume_count", 1, mostVolumes),
                           .missing = from.integer("missing_count", 0, 10 * entries),
                           .bytes = from.integer("bytes", 0, mostBytes),
                           .checksum = from.text("checksum"),
                           .createdAt = from.instant("created_at"),
                           .updatedAt = from.instant("updated_at"),
                           .expiresAt = from.instant("expires_at"),
                           .ahead = ahead};
  // A ready export needs a checksum. In the other states it may be empty, but one that is there
  // must have the form of a SHA-256 in any state.
  from.require(job.checksum.isEmpty() ? job.state != "ready" : isSha256(job.checksum));
  from.require(job.bytes > 0 || job.state != "ready");
  // May be empty. It gets no field of its own, but can still be found in values.
  from.require(matches("[a-z_]{0,64}", from.text("failure_code")));
  from.require(job.updatedAt >= job.createdAt && job.expiresAt > job.createdAt);
  return job;
}

bool CloudExportJob::sameFile(const CloudExportJob& other) const {
  // Both must also be unexpired by the clock, so a job is not even the same file as itself once
  // its time is over. The number of volumes is left out here; CloudExportAccess::fromMap()
  // compares it.
  return id == other.id && selection == other.selection && ready() && other.ready() &&
         checksum == other.checksum && bytes == other.bytes && entries == other.entries &&
         missing == other.missing;
}

CloudExportJob CloudExportJob::expired() const {
  Json map = values;
  map["state"] = "expired";
  // Parsing again keeps the fields and values in step. ahead falls back to zero, which does not
  // matter to ready(), as the state alone rules that out.
  return fromMap(map);
}

CloudExportOptions CloudExportOptions::fromMap(const Json& map) {
  const CloudMap from(map);
  const bool configured = from.truth("configured"), allows = from.truth("allow_new_requests");
  // Without exports the answer must consist of these two members and must not allow requests; the
  // defaults then say that nothing is offered.
  if (!configured) {
    from.requireKeys({"configured", "allow_new_requests"});
    from.require(!allows);
    return {};
  }
  from.requireKeys({"configured", "allow_new_requests", "media_configured", "author_scope", "max_entries",
                    "max_volumes", "max_job_entries", "max_job_bytes", "retention_hours",
                    "download_chunk_bytes"});
  // Called for the check alone: another author scope is refused, and the value is not kept.
  from.oneOf("author_scope", {"self"});
  const qint64 inVolume = from.integer("max_entries", 1, mostEntries);
  const CloudExportOptions options{.configured = true,
                                   .allowNewRequests = allows,
                                   .mediaConfigured = from.truth("media_configured"),
                                   .maxEntries = inVolume * from.integer("max_volumes", 1, mostVolumes),
                                   .maxJobBytes = from.integer("max_job_bytes", 1, mostBytes),
                                   .retentionHours = from.integer("retention_hours", 1, 72)};
  // The service sends the product as well: 500 entries in each of 10 volumes must come with 5000
  // for the job. The chunk size has to be the one fixed in this program.
  from.require(from.integer("max_job_entries") == options.maxEntries &&
               from.at("download_chunk_bytes") == chunkBytes);
  return options;
}

static bool isOlder(const CloudExportJob& job, const CloudExportJob& than) {
  // The id decides between jobs created at the same instant, so two different jobs always have a
  // definite order.
  return job.createdAt == than.createdAt ? job.id < than.id : job.createdAt < than.createdAt;
}

CloudExportPage CloudExportPage::fromMap(const Json& map) {
  constexpr size_t most = 50;
  const CloudMap from(map);
  from.allowKeys({"jobs", "next_cursor"});
  CloudExportPage page{.nextCursor = from.idOrNone("next_cursor")};
  QSet<QString> ids;
  for (const Json& one : from.list("jobs", most)) {
    const auto job = CloudExportJob::fromMap(one);
    // Strictly older than the one before, which makes the page run from the newest down.
    from.require(page.jobs.empty() || isOlder(job, page.jobs.back()));
    ids += job.id;
    page.jobs.push_back(job);
  }
  // The order alone would let one id through twice with different times; the set is smaller than
  // the list in that case.
  from.require(size_t(ids.size()) == page.jobs.size());
  // A cursor may come only with a full page of 50 and has to be the id of its last job. A full
  // page without a cursor is accepted as the end.
  from.require(!page.nextCursor || (page.jobs.size() == most && page.jobs.back().id == page.nextCursor));
  return page;
}

CloudExportVolume CloudExportVolume::fromMap(const Json& map) {
  const CloudMap from(map);
  from.requireKeys({"seq", "entry_count", "media_count", "bytes", "checksum", "missing_count"});
  // These three counts must be there and in range, but are not kept.
  from.integer("entry_count", 1, mostEntries);
  from.integer("media_count", 0);
  from.integer("missing_count", 0);
  const CloudExportVolume volume{.seq = from.integer("seq", 1, mostVolumes),
                                 .bytes = from.integer("bytes", 1, mostBytes),
                                 .checksum = from.text("checksum")};
  from.require(isSha256(volume.checksum));
  return volume;
}

CloudExportVolumes CloudExportVolumes::fromMap(const Json& map, const CloudExportJob& expected) {
  const CloudMap from(map);
  from.requireKeys({"job", "volumes"});
  const auto job = CloudExportJob::fromMap(from.object("job"), expected.ahead);
  // Only the id has to agree, since the state may have moved on from what the caller knew.
  from.require(job.id == expected.id);
  CloudExportVolumes result;
  for (const Json& one : from.list("volumes", mostVolumes)) {
    result.volumes.push_back(CloudExportVolume::fromMap(one));
    // Once the export is ready its volumes must be numbered 1, 2, 3 without gaps or repeats.
    // Before that, the list may be incomplete.
    from.require(!job.ready() || result.volumes.back().seq == qint64(result.volumes.size()));
  }
  from.require(!job.ready() || qint64(result.volumes.size()) == job.volumes);
  return result;
}

CloudExportAccess CloudExportAccess::fromMap(const Json& map, const CloudExportJob& expected) {
  const CloudMap from(map);
  from.requireKeys({"job", "access_token", "expires_at"});
  const auto job = CloudExportJob::fromMap(from.object("job"), expected.ahead);
  // sameFile() does not look at the number of volumes, so it is compared here.
  require(job.sameFile(expected) && job.volumes == expected.volumes, "export_not_ready");
  const CloudExportAccess access{from.text("access_token"), grantEnd(from, expected.ahead)};
  // The end of the grant is read again as it was sent, because job.expiresAt is by the service's
  // clock too, while access.expiresAt comes from grantEnd(), which is also given the lead of the
  // clock here.
  from.require(matches("[A-Za-z0-9_-]{64,2048}", access.accessToken) &&
               from.instant("expires_at") <= job.expiresAt);
  return access;
}
