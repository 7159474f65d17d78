/*
 * Each function here sends one request about the journal and turns the JSON reply into a model, or
 * fails. They keep no state: the account comes from the session in CloudSignIn, and what was asked
 * is passed on to the parsing where the reply has to fit it. Arguments are checked before anything
 * is sent. Failures leave the awaited job as exceptions, except that journalErasure() turns one of
 * them into an empty result.
 */
#include "features/cloud_workspace/services/cloud_journal_api.h"

#include "core/cloud/cloud_map.h"

// `what` brings its own slash, as in "/settle". The id gets into the path only after cloudID() has
// accepted it.
static QString entryPath(const QString& id, const char* what = "") {
  require(cloudID(id));
  return "/v1/journal/" + id + what;
}

Job<CloudSyncPage> journalChanges(CloudSignIn& cloud, std::optional<QString> cursor) {
  const Json reply = co_await cloud.get("/v1/sync", cursor ? CloudQuery{{"cursor", *cursor}} : CloudQuery());
  co_return CloudSyncPage::fromMap(reply, cloud.session.accountId, cursor);
}

Job<CloudJournal> journalEntry(CloudSignIn& cloud, QString id) {
  const Json reply = co_await cloud.get(entryPath(id));
  co_return CloudJournal::fromMap(reply);
}

Job<std::optional<CloudJournal>> settleJournalWrite(CloudSignIn& cloud, QString id, QString operation,
                                                    CloudWrite write) {
  const bool saves = operation == "save";
  require(cloudID(write.key) && (saves || operation == "trash" || operation == "restore"));
  // The write must be the one that `operation` names: a save is a PUT to the entry's own path, a
  // trash is a POST to that path with "/trash" after it.
  require(write.method == (saves ? "PUT" : "POST") &&
          write.path == entryPath(id) + (saves ? QString() : '/' + operation));
  const Json question = {{"key", write.key}, {"request_hash", write.digest()}, {"operation", operation}};
  const Json reply = co_await cloud.ask(entryPath(id, "/settle"), question);
  // The reply has to repeat account, entry, key and hash, so that the outcome of another write is
  // not taken for this one's.
  const CloudMap from(reply);
  from.require(from.text("account_id") == cloud.session.accountId && from.text("entry_id") == id &&
               from.text("key") == write.key && from.text("request_hash") == write.digest());
  // A cancelled write must come with a null entry, a committed one with the entry itself, written
  // by this account.
  if (from.oneOf("state", {"cancelled", "committed"}) == "cancelled") {
    from.require(from.at("entry").is_null());
    co_return std::nullopt;
  }
  const auto entry = CloudJournal::fromMap(from.object("entry"));
  from.require(entry.id == id && entry.authorId == cloud.session.accountId);
  co_return entry;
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

Job<CloudSnapshot> startSnapshot(CloudSignIn& cloud, CloudWrite write) {
  // Read before sending, so a body without a usable id fails here and the reply can be held
  // against the id that was asked for.
  const QString id = snapshotIdIn(write);
  const Json reply = co_await cloud.write(write);
  co_return CloudSnapshot::fromMap(reply, cloud.session.accountId, id);
}

Job<CloudSnapshotPage> snapshotPage(CloudSignIn& cloud, CloudSnapshot snapshot, qint64 offset) {
  // An offset equal to the total is allowed: with 100 entries 100 passes and 101 does not.
  require(snapshot.accountId == cloud.session.accountId && offset >= 0 && offset <= snapshot.total);
  const Json reply =
      co_await cloud.get("/v1/sync/snapshots/" + snapshot.snapshotId, {{"after", QString::number(offset)}});
  co_return CloudSnapshotPage::fromMap(reply, offset, snapshot);
}

Job<std::optional<CloudErasureStatus>> journalErasure(CloudSignIn& cloud, QString id) {
  try {
    const Json reply = co_await cloud.get(entryPath(id, "/erasure"));
    co_return CloudErasureStatus::fromMap(reply, cloud.session.accountId, id);
  } catch (const CloudFailure& failure) {
    // Only this pair of status and code means that there is no erasure. Any other failure says
    // nothing about it and goes on to the caller.
    if (failure.status != 404 || failure.code != "not_found") throw;
    co_return std::nullopt;
  }
}

Job<CloudErasurePreview> journalErasurePreview(CloudSignIn& cloud, QString id) {
  const Json reply = co_await cloud.get(entryPath(id, "/erasure-preview"));
  auto preview = CloudErasurePreview::fromMap(reply, id);
  // eraseJournal() compares this time with the clock of this machine, so it is converted here.
  preview.expiresAt = cloud.api->byClockHere(preview.expiresAt);
  co_return preview;
}

Job<CloudErasureStatus> eraseJournal(CloudSignIn& cloud, CloudErasurePreview preview) {
  const QString id = preview.entryId, token = preview.confirmationToken;
  // An expired preview is refused without asking the service; the caller needs a new one from
  // journalErasurePreview().
  require(cloudID(id) && token.size() >= 64 && preview.expiresAt > Instant::now(),
          "invalid_erasure_confirmation");
  const Json confirmation = {
      {"base_version", preview.baseVersion}, {"confirmation_token", token}, {"confirm", true}};
  const Json reply = co_await cloud.write(CloudWrite::make("POST", entryPath(id, "/erase"), confirmation));
  co_return CloudErasureStatus::fromMap(reply, cloud.session.accountId, id);
}

Job<CloudJournalReactionSummary> journalReactions(CloudSignIn& cloud, QString id) {
  const Json reply = co_await cloud.get(entryPath(id, "/reactions"));
  co_return CloudJournalReactionSummary::fromMap(reply, id);
}

Job<CloudJournalReactionSummary> setJournalReaction(CloudSignIn& cloud, QString id, QString reaction) {
  // An empty reaction passes too and is sent as it is.
  require(reaction.isEmpty() || cloudReactions.contains(reaction));
  const Json reply =
      co_await cloud.write(CloudWrite::make("PUT", entryPath(id, "/reaction"), {{"reaction", reaction}}));
  co_return CloudJournalReactionSummary::fromMap(reply, id);
}
