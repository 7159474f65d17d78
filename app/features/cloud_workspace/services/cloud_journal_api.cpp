#include "core/cloud/cloud_api.h"
#include "core/cloud/cloud_map.h"
#include "features/cloud_workspace/models/cloud_erasure.h"
#include "features/cloud_workspace/models/cloud_journal_reactions.h"
#include "features/cloud_workspace/models/cloud_snapshot.h"

// The journal: its changes, its recovery from a snapshot, erasing an entry, the family's reactions.

static QString entryPath(const QString& id, const char* what = "") {
  require(cloudID(id));
  return "/v1/journal/" + id + what;
}

Job<Json> CloudApi::sync(CloudSession session, std::optional<QString> cursor) {
  auto answer = request({.method = "GET",
                         .path = "/v1/sync",
                         .session = session,
                         .query = cursor ? CloudQuery{{"cursor", *cursor}} : CloudQuery()});
  co_return co_await std::move(answer);
}

Job<CloudJournal> CloudApi::journalEntry(CloudSession session, QString id) {
  auto answer = request({.method = "GET", .path = entryPath(id), .session = session});
  const Json reply = co_await std::move(answer);
  co_return CloudJournal::fromMap(reply);
}

Job<std::optional<CloudJournal>> CloudApi::settleJournalWrite(CloudSession session, QString id,
                                                              QString operation, CloudWrite write) {
  const bool saves = operation == "save";
  require(cloudID(write.key) && (saves || operation == "trash" || operation == "restore"));
  require(write.method == (saves ? "PUT" : "POST") &&
          write.path == entryPath(id) + (saves ? QString() : '/' + operation));
  const Json question = {{"key", write.key}, {"request_hash", write.digest()}, {"operation", operation}};
  auto answer = request(
      {.method = "POST", .path = entryPath(id, "/settle"), .session = session, .body = writeJson(question)});
  const Json reply = co_await std::move(answer);
  const CloudMap from(reply);
  from.require(from.text("account_id") == session.accountId && from.text("entry_id") == id &&
               from.text("key") == write.key && from.text("request_hash") == write.digest());
  if (from.oneOf("state", {"cancelled", "committed"}) == "cancelled") {
    from.require(from.at("entry").is_null());
    co_return std::nullopt;
  }
  const auto entry = CloudJournal::fromMap(from.object("entry"));
  from.require(entry.id == id && entry.authorId == session.accountId);
  co_return entry;
}

Job<qint64> CloudApi::recoveryStatus(CloudSession session) {
  auto answer = request({.method = "GET", .path = "/v1/sync/status", .session = session});
  const Json reply = co_await std::move(answer);
  const CloudMap from(reply);
  from.require(from.text("account_id") == session.accountId &&
               from.text("data_region") == session.dataRegion && from.integer("change_watermark") >= 0);
  co_return from.integer("restore_generation", 1);
}

// The id that the stored request gives its snapshot.
static QString snapshotIdIn(const CloudWrite& write) {
  require(write.method == "POST" && write.path == "/v1/sync/snapshots");
  try {
    return parseJson(write.body).at("snapshot_id").get<QString>();
  } catch (const JsonError&) {
    throw CloudFailure("invalid_request");
  }
}

Job<CloudSnapshot> CloudApi::startSnapshot(CloudSession session, CloudWrite write) {
  const QString id = snapshotIdIn(write);
  auto answer = this->write(session, write);
  const Json reply = co_await std::move(answer);
  co_return CloudSnapshot::fromMap(reply, session.accountId, id);
}

Job<CloudSnapshotPage> CloudApi::snapshotPage(CloudSession session, CloudSnapshot snapshot, qint64 offset) {
  require(snapshot.accountId == session.accountId && offset >= 0 && offset <= snapshot.total);
  auto answer = request({.method = "GET",
                         .path = "/v1/sync/snapshots/" + snapshot.snapshotId,
                         .session = session,
                         .query = {{"after", QString::number(offset)}}});
  const Json reply = co_await std::move(answer);
  co_return CloudSnapshotPage::fromMap(reply, offset, snapshot);
}

Job<std::optional<CloudErasureStatus>> CloudApi::journalErasure(CloudSession session, QString id) {
  try {
    auto answer = request({.method = "GET", .path = entryPath(id, "/erasure"), .session = session});
    const Json reply = co_await std::move(answer);
    co_return CloudErasureStatus::fromMap(reply, session.accountId, id);
  } catch (const CloudFailure& failure) {
    if (failure.status != 404 || failure.code != "not_found") throw;
    co_return std::nullopt;
  }
}

Job<CloudErasurePreview> CloudApi::journalErasurePreview(CloudSession session, QString id) {
  auto answer = request({.method = "GET", .path = entryPath(id, "/erasure-preview"), .session = session});
  const Json reply = co_await std::move(answer);
  co_return CloudErasurePreview::fromMap(reply, id);
}

Job<CloudErasureStatus> CloudApi::eraseJournal(CloudSession session, CloudErasurePreview preview) {
  const QString id = preview.entryId, token = preview.confirmationToken;
  require(cloudID(id) && token.size() >= 64 && preview.expiresAt > Instant::now(),
          "invalid_erasure_confirmation");
  const Json confirmation = {
      {"base_version", preview.baseVersion}, {"confirmation_token", token}, {"confirm", true}};
  auto answer = write(session, CloudWrite::make("POST", entryPath(id, "/erase"), confirmation));
  const Json reply = co_await std::move(answer);
  co_return CloudErasureStatus::fromMap(reply, session.accountId, id);
}

Job<CloudJournalReactionSummary> CloudApi::journalReactions(CloudSession session, QString id) {
  auto answer = request({.method = "GET", .path = entryPath(id, "/reactions"), .session = session});
  const Json reply = co_await std::move(answer);
  co_return CloudJournalReactionSummary::fromMap(reply, id);
}

Job<CloudJournalReactionSummary> CloudApi::setJournalReaction(CloudSession session, QString id,
                                                              QString reaction) {
  require(reaction.isEmpty() || cloudReactions.contains(reaction));
  auto answer = write(session, CloudWrite::make("PUT", entryPath(id, "/reaction"), {{"reaction", reaction}}));
  const Json reply = co_await std::move(answer);
  co_return CloudJournalReactionSummary::fromMap(reply, id);
}
