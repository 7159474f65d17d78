/*
 * Answers the requests about journal entries against one shared ServiceState: reading, saving,
 * trashing and erasing them, following changes, taking snapshots and leaving reactions. Saving,
 * trashing and restoring end in keep(), which appends a version and puts the entry into the feeds
 * of its readers. The sync pages go through these feeds and decide at the time of the question
 * whether a reader gets the entry, a removal or a purge. A handler turns a request down by
 * throwing a Refusal with a status and a code. The table at the end joins the handlers to their
 * request lines.
 */
#include "cloud/routes.h"
#include "core/cloud/cloud_map.h"
#include "features/cloud_workspace/models/cloud_erasure.h"
#include "features/cloud_workspace/models/cloud_journal_reactions.h"

using namespace std::chrono_literals;

// The entries, and who may read them.

static QStringList readersOf(const ServiceState& state, const CloudJournal& entry) {
  // The author stays a reader in the trash and without a family. Other members count while the
  // entry is shared with a known family and not deleted; an empty readerIds then means the whole
  // family. With members A, B and C, author A and readerIds {B}, the result is A, B. As the loop
  // goes over the members, an id in readerIds that has left the family gives no access.
  QStringList readers{entry.authorId};
  const auto family = state.families.find(entry.familyId.value_or(QString()));
  if (family == state.families.end() || entry.deletedAt) return readers;
  for (const auto& member : family->second.members)
    if (const QString& id = member.accountId;
        id != entry.authorId && (entry.readerIds.isEmpty() || entry.readerIds.contains(id)))
      readers << id;
  return readers;
}

bool mayRead(const ServiceState& state, const CloudJournal& entry, const QString& accountId) {
  return readersOf(state, entry).contains(accountId);
}

// Moves the entry to the end of each feed, so that it stands there once, at its latest change. If
// it had number 3 and last is 7, number 3 goes and 8 points to it, so a client with cursor 5 gets
// it again. number is a reference into feed.numbers, and the assignment stores the new place for
// the next time.
void announce(ServiceState& state, const QString& entryId, const QStringList& accounts) {
  for (const QString& account : accounts) {
    ServiceFeed& feed = state.feeds[account];
    qint64& number = feed.numbers[entryId];
    feed.entries.erase(number);
    number = ++feed.last;
    feed.entries[number] = entryId;
  }
}

// Changes are appended, not written over the old version. Readers before and after the change are
// both told: whoever loses access needs the announcement too, because changeAt() then gives him a
// removal. The old readers must be taken before push_back(), while back() is still the previous
// version. The result refers to the stored version, so use it before the entry changes again.
const CloudJournal& keep(ServiceState& state, CloudJournal entry) {
  auto& versions = state.entries[entry.id].versions;
  QStringList readers = readersOf(state, entry);
  if (!versions.empty()) readers += readersOf(state, versions.back());
  readers.removeDuplicates();
  // The number is raised here for all kinds of change, so callers compare base_version with the
  // old number and pass it on as it is.
  entry.version++;
  entry.updatedAt = Instant::now();
  versions.push_back(entry);
  announce(state, entry.id, readers);
  return versions.back();
}

// An erased id is refused with 410 before the lookup, so callers get nullptr just for an id that
// is neither stored nor erased.
static const CloudJournal* findEntry(const ServiceState& state, const QString& id) {
  if (state.erasures.contains(id)) throw Refusal{410, "record_erased"};
  const auto found = state.entries.find(id);
  return found == state.entries.end() ? nullptr : &found->second.now();
}
// Somebody else's entry gives the same 404 as a missing one.
static const CloudJournal& ownEntry(const ServiceState& state, const ServiceCall& call) {
  const CloudJournal* const entry = findEntry(state, call.id());
  if (!entry || entry->authorId != call.accountId()) throw Refusal{404, "not_found"};
  return *entry;
}

static Json readEntry(ServiceState& state, const ServiceCall& call) {
  const CloudJournal* const entry = findEntry(state, call.id());
  if (!entry || !mayRead(state, *entry, call.accountId())) throw Refusal{404, "not_found"};
  return entry->toMap();
}

// What the entry becomes with the content that the request carries.
static CloudJournal contentIn(const Json& body, const CloudJournal& before) {
  Json map = body;
  map.erase("base_version");
  // Taken before the service puts in its own fields, so it holds just what the client sent,
  // without base_version.
  const Json content = map;
  // These values replace whatever the body says under the same keys, so a client cannot set its
  // own author or version. updated_at is a stopgap until keep() sets the time.
  map.update({{"id", before.id},
              {"author_id", before.authorId},
              {"version", before.version},
              {"created_at", asText(before.createdAt)},
              {"updated_at", asText(before.createdAt)},
              {"deleted_at", Json()}});
  try {
    const auto entry = CloudJournal::fromMap(map, CloudJournal::Source::Local);
    // The parsed entry must give back the same content that came in. A key that the parser drops
    // or a value that it changes therefore ends in the same 400 as a CloudFailure.
    if (entry.content() == content) return entry;
  } catch (const CloudFailure&) {
  }
  throw Refusal{400, "invalid_record"};
}

// Its author writes for the family of that baby; whom he newly names among the readers belongs to it.
static void mayShare(const ServiceState& state, const CloudJournal& entry, const CloudJournal& before) {
  const auto family = state.families.find(*entry.familyId);
  // An unknown family gives an empty role, so the next line throws before family->second is used
  // further down. familyId itself must be set, which saveEntry() checks before the call.
  const QString role = family == state.families.end() ? QString() : family->second.roleOf(entry.authorId);
  if (role != "owner" && role != "caregiver") throw Refusal{403, "access_revoked"};
  if (family->second.babyId != entry.babyId) throw Refusal{403, "read_only"};
  // With the same family and readers the names are not checked again, so the author can still edit
  // an entry that names somebody who has since left. Once either changes, the loop checks the
  // whole list, old names included.
  if (entry.familyId == before.familyId && entry.readerIds == before.readerIds) return;
  for (const QString& reader : entry.readerIds)
    if (reader == entry.authorId || family->second.roleOf(reader).isEmpty())
      throw Refusal{400, "invalid_reader_ids"};
}

// Creates or edits an entry. base_version 0 with an unknown id creates one; otherwise it must
// equal the stored version, so that an edit made on an older state overwrites nothing. With
// version 3 stored, base_version 3 is kept as version 4 and base_version 2 is a conflict. Another
// number with an unknown id ends as 404 in ownEntry().
static Json saveEntry(ServiceState& state, const ServiceCall& call) {
  const qint64 version = CloudMap(call.body, "invalid_request").integer("base_version", 0);
  const bool isNew = !findEntry(state, call.id()) && version == 0;
  // A new entry gets an empty predecessor, so the checks below and contentIn() need no second path
  // for it.
  const CloudJournal before =
      isNew ? CloudJournal{.id = call.id(), .authorId = call.accountId(), .createdAt = Instant::now()}
            : ownEntry(state, call);
  if (before.deletedAt) throw Refusal{409, "record_in_trash"};
  if (before.version != version) throw Refusal{409, "version_conflict"};

  const CloudJournal entry = contentIn(call.body, before);
  // A medium may be named once processing has left it an attachment. journalMedia() relies on this
  // and reads the attachment without asking again.
  for (const QString& id : entry.mediaIds)
    if (const auto media = state.media.find(id); media == state.media.end() || !media->second.attachment)
      throw Refusal{400, "media_not_ready"};
  if (!isNew && entry.babyId != before.babyId) throw Refusal{400, "baby_cannot_change"};
  // An edit without a family needs no new check of the baby, since the line above has made sure
  // that it is the same one.
  if (entry.familyId)
    mayShare(state, entry, before);
  else if (isNew)
    ownBaby(state, entry.babyId, call.accountId());
  // The entry's own offset is added to the clock before the date, the first ten characters, is
  // compared as text. At 23:30 an offset of 120 minutes already gives the next day, so that date
  // is accepted.
  if (entry.eventDate > asText(Instant::now() + entry.timezoneOffsetMinutes * 1min).left(10))
    throw Refusal{400, "future_event_date"};
  return keep(state, entry).toMap();
}

// Trashing and restoring are one change, with deletedAt set or cleared, and make a new version as
// an edit does. The state is compared before the version: trashing twice with the same
// base_version gives state_unchanged the second time, not version_conflict.
static Json moveEntry(ServiceState& state, const ServiceCall& call, bool toTrash) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"base_version"});
  CloudJournal entry = ownEntry(state, call);
  if (entry.deletedAt.has_value() == toTrash) throw Refusal{409, "state_unchanged"};
  if (entry.version != from.integer("base_version")) throw Refusal{409, "version_conflict"};
  entry.deletedAt = toTrash ? std::optional(Instant::now()) : std::nullopt;
  if (!toTrash) {  // what comes back is its author's alone
    // In the trash readersOf() left out the family because of deletedAt. With that gone, a
    // familyId still in place would show the entry to the family again.
    entry.familyId.reset();
    entry.readerIds.clear();
  }
  return keep(state, entry).toMap();
}
static Json trashEntry(ServiceState& state, const ServiceCall& call) { return moveEntry(state, call, true); }
static Json restoreEntry(ServiceState& state, const ServiceCall& call) {
  return moveEntry(state, call, false);
}

// Says what became of a write. One that has not come yet must not come any more.
static Json settleWrite(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"key", "request_hash", "operation"});
  from.oneOf("operation", {"save", "trash", "restore"});
  const QString key = from.id("key"), digest = from.text("request_hash");
  // Called for its refusal alone: an erased entry answers 410 here, before a key is taken.
  findEntry(state, call.id());
  // Looks up and reserves in one step. An answer already stored under the key stays as it is; a
  // free key is taken with a 409, which a write that comes later under this key then finds in its
  // place.
  const auto [known, isNew] = state.answers.try_emplace(
      key, ServiceAnswer{call.accountId(), digest, 409, R"({"error":"write_cancelled"})"});
  const ServiceAnswer& answer = known->second;
  // A key just taken passes this check. It fails when the key belongs to another account or to a
  // request with another hash.
  if (answer.accountId != call.accountId() || answer.digest != digest)
    throw Refusal{409, "idempotency_key_reused"};
  // Any other status counts as cancelled, so a write that was refused is reported like one that
  // did not arrive.
  const bool done = answer.status == 200;
  return {{"account_id", call.accountId()},
          {"entry_id", call.id()},
          {"key", key},
          {"request_hash", digest},
          {"state", done ? "committed" : "cancelled"},
          {"entry", done ? parseJson(answer.reply) : Json()}};
}

// The changes since a cursor, and everything as it is at one moment.

static QString cursorAt(const QString& accountId, qint64 number) {
  // The account is part of the cursor, as in "a1:7", so that syncPage() can tell a cursor of
  // another account.
  return accountId + ':' + QString::number(number);
}

static Json syncStatus(ServiceState& state, const ServiceCall& call) {
  return {{"account_id", call.accountId()},
          {"data_region", CloudService::region},
          {"restore_generation", state.restoreGeneration},
          {"change_watermark", state.feeds[call.accountId()].last}};
}

// The feed holds ids without content, so the action follows from the present state and not from
// that at the announcement. Two edits between two questions reach the client as one upsert with
// the newest version. An entry that the reader may no longer see stays at "remove".
static Json changeAt(const ServiceState& state, qint64 number, const QString& id, const QString& reader) {
  Json change = {{"sequence", number}, {"entry_id", id}, {"action", "remove"}};
  const auto entry = state.entries.find(id);
  if (state.erasures.contains(id)) {
    change["action"] = "purge";
  } else if (entry != state.entries.end() && readersOf(state, entry->second.now()).contains(reader)) {
    change["action"] = "upsert";
    change["entry"] = entry->second.now().toMap();
  }
  return change;
}

// Gives up to 100 changes after the cursor, in the order of their numbers. Without a cursor it
// begins with the oldest change in the feed.
static Json syncPage(ServiceState& state, const ServiceCall& call) {
  const ServiceFeed& feed = state.feeds[call.accountId()];
  std::optional<QString> cursor;
  qint64 number = 0;
  if (call.request.query.hasQueryItem("cursor")) {
    cursor = call.request.query.queryItemValue("cursor", QUrl::FullyDecoded);
    number = cursor->section(':', 1).toLongLong();
    // The cursor is built anew from the parsed number and compared as text. This catches another
    // account, letters, which toLongLong() turns into 0, and spellings such as 007.
    if (*cursor != cursorAt(call.accountId(), number)) throw Refusal{400, "invalid_request"};
    if (number < feed.first || number > feed.last) throw Refusal{409, "cursor_reset_required"};
  }
  Json changes = Json::array();
  // upper_bound() leaves out the cursor's own number, which the client has already. With changes
  // 3, 5 and 8, cursor 5 goes on at 8.
  auto next = feed.entries.upper_bound(number);
  for (; next != feed.entries.end() && changes.size() < 100; ++next)
    changes.push_back(changeAt(state, number = next->first, next->second, call.accountId()));
  // While more is to come, the new cursor is the number of the last change on this page, which the
  // loop has left in number. With changes 1 to 250 the cursors are 100, 200 and then feed.last,
  // 250.
  const bool more = next != feed.entries.end();
  // The lambda reads the reply with the program's own model, for this account and cursor, so a
  // field changed here must fit CloudSyncPage as well.
  return proven({{"changes", changes},
                 {"cursor", cursorAt(call.accountId(), more ? number : feed.last)},
                 {"has_more", more}},
                [&](const Json& reply) { CloudSyncPage::fromMap(reply, call.accountId(), cursor); });
}

// The entries are copied, so edits made while the client loads the pages do not change them. The
// author's entries in the trash are among them, because readersOf() keeps him as a reader.
static Json startSnapshot(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"snapshot_id"});
  const QString id = from.id("snapshot_id");
  if (state.snapshots.contains(id)) throw Refusal{409, "idempotency_key_reused"};
  ServiceSnapshot& snapshot = state.snapshots[id];
  for (const auto& [entryId, entry] : state.entries)
    if (readersOf(state, entry.now()).contains(call.accountId())) snapshot.entries.push_back(entry.now());
  // The cursor is the end of the feed at the moment of the copy. A client that loads the snapshot
  // and then goes on from this cursor gets the changes made in the meantime.
  snapshot.manifest = {.snapshotId = id,
                       .accountId = call.accountId(),
                       .cursor = cursorAt(call.accountId(), state.feeds[call.accountId()].last),
                       .total = qint64(snapshot.entries.size()),
                       .expiresAt = (Instant::now() + 15min).toUtc()};
  return snapshot.manifest.toMap();
}

static Json snapshotPage(ServiceState& state, const ServiceCall& call) {
  const auto found = state.snapshots.find(call.id());
  // An unknown snapshot, one of another account and one past its 15 minutes give the same 410.
  if (found == state.snapshots.end() || found->second.manifest.accountId != call.accountId() ||
      found->second.manifest.expiresAt <= Instant::now())
    throw Refusal{410, "snapshot_expired"};
  const auto& [manifest, entries] = found->second;
  // This is the number of entries that the client has already, not a sync cursor; left out, it
  // counts as 0. With a total of 250, after 200 gives next_after 250 and no more pages.
  const qint64 after = call.request.query.queryItemValue("after").toLongLong();
  if (after < 0 || after > manifest.total) throw Refusal{400, "invalid_request"};
  const qint64 next = std::min(after + 100, manifest.total);
  Json reply = manifest.toMap(), changes = Json::array();
  for (qint64 number = after; number < next; number++)
    changes.push_back({{"sequence", number + 1},
                       {"entry_id", entries[number].id},
                       {"action", "upsert"},
                       {"entry", entries[number].toMap()}});
  reply.update(
      {{"after", after}, {"next_after", next}, {"has_more", next < manifest.total}, {"changes", changes}});
  return proven(reply, [&](const Json& reply) { CloudSnapshotPage::fromMap(reply, after, manifest); });
}

// Erasing an entry for good.

static Json previewErasure(ServiceState& state, const ServiceCall& call) {
  // Gives out the token that eraseEntry() asks for, tied to this entry and its present version for
  // ten minutes. A change in between makes it useless, so the author erases the version that he
  // was shown. Asking again adds a token and leaves the earlier one in force.
  const CloudJournal& entry = ownEntry(state, call);
  const QString token = randomToken() + randomToken();
  const Instant end = Instant::now() + 10min;
  state.erasureTokens[token] = {entry.id, entry.version, end};
  return proven({{"entry_id", entry.id},
                 {"confirmation_token", token},
                 {"base_version", entry.version},
                 {"revision_count", state.entries[entry.id].versions.size()},
                 {"media_delete_count", 0},
                 {"media_retained_count", 0},
                 {"export_count", 0},
                 {"ai_task_count", 0},
                 {"expires_at", asText(end)},
                 {"backup_cleanup_verified", false},
                 {"device_cleanup_verified", false},
                 {"external_copies_recallable", false}},
                [&](const Json& reply) { CloudErasurePreview::fromMap(reply, entry.id); });
}

static Json erasureStatus(ServiceState& state, const ServiceCall& call) {
  // The entry itself is gone by now, so the answer and the check of the author rest on the record
  // that eraseEntry() left.
  const auto found = state.erasures.find(call.id());
  if (found == state.erasures.end() || found->second.authorId != call.accountId())
    throw Refusal{404, "not_found"};
  const ServiceErasure& erasure = found->second;
  return proven({{"entry_id", call.id()},
                 {"account_id", erasure.authorId},
                 {"base_version", erasure.version},
                 {"revision_count", erasure.revisions},
                 {"media_delete_count", 0},
                 {"media_retained_count", 0},
                 {"export_count", 0},
                 {"ai_task_count", 0},
                 {"pending_media_count", 0},
                 {"pending_export_count", 0},
                 {"receipt_cleanup_complete", true},
                 {"requested_at", asText(erasure.requestedAt)},
                 {"state", "active_store_removed"},
                 {"backup_cleanup_verified", false},
                 {"device_cleanup_verified", false},
                 {"external_copies_recallable", false}},
                [&](const Json& reply) { CloudErasureStatus::fromMap(reply, call.accountId(), call.id()); });
}

static Json eraseEntry(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_erasure_confirmation");
  from.requireKeys({"base_version", "confirmation_token", "confirm"});
  from.require(from.truth("confirm"));
  // A copy, so that it does not depend on the stored version that is taken out of state further
  // down.
  const CloudJournal entry = ownEntry(state, call);
  const auto token = state.erasureTokens.find(from.text("confirmation_token"));
  // The lookup is tested first, because the other conditions read the token. base_version is
  // compared with the token here and not yet with the entry.
  from.require(token != state.erasureTokens.end() && token->second.entryId == entry.id &&
               token->second.expiresAt > Instant::now() &&
               token->second.version == from.integer("base_version"));
  // The confirmation was in order, but the entry has moved on: a token and base_version of 2 with
  // version 3 stored need a new preview.
  if (token->second.version != entry.version) throw Refusal{409, "version_conflict"};
  // The token is given up after the last check, so a refused request does not use it up.
  state.erasureTokens.erase(token);
  // Written while the versions are still there to be counted. From here on findEntry() answers
  // 410, and changeAt() gives readers a purge.
  state.erasures[entry.id] = {.authorId = entry.authorId,
                              .version = entry.version,
                              .revisions = qint64(state.entries[entry.id].versions.size()),
                              .requestedAt = Instant::now()};
  announce(state, entry.id, readersOf(state, entry));
  // extract() takes the entry out of state.entries before eraseMediaOf() runs, so its own versions
  // no longer count as a use of its media. The extracted node keeps them alive until the call
  // ends.
  eraseMediaOf(state, state.entries.extract(entry.id).mapped());
  return erasureStatus(state, call);
}

// What the family leaves on a shared entry.

static Json readReactions(ServiceState& state, const ServiceCall& call) {
  const CloudJournal* const entry = findEntry(state, call.id());
  if (!entry || !mayRead(state, *entry, call.accountId())) throw Refusal{404, "not_found"};
  // Comes after the 404, so somebody who may not read the entry does not learn whether it is
  // shared.
  if (!entry->familyId || entry->deletedAt) throw Refusal{409, "reactions_require_shared_entry"};
  Json counts = Json::object(), items = Json::array();
  const auto& given = state.reactions[entry->id];
  for (const auto& [account, reaction] : given) {
    const auto name = reaction.toStdString();
    // A reaction appears in counts once somebody has given it; two accounts with the same one give
    // 2.
    counts[name] = counts.value(name, 0) + 1;
    items.push_back(
        {{"account_id", account}, {"reaction", reaction}, {"updated_at", asText(Instant::now())}});
  }
  const auto own = given.find(call.accountId());
  // No reaction of his own is reported as an empty string, which is also what react() takes to
  // remove one.
  return proven({{"entry_id", entry->id},
                 {"viewer_reaction", own == given.end() ? QString() : own->second},
                 {"counts", counts},
                 {"items", items}},
                [&](const Json& reply) { CloudJournalReactionSummary::fromMap(reply, entry->id); });
}

static Json react(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"reaction"});
  const QString reaction = from.text("reaction");
  from.require(reaction.isEmpty() || cloudReactions.contains(reaction));
  readReactions(state, call);  // may it be read?
  if (reaction.isEmpty())
    state.reactions[call.id()].erase(call.accountId());
  else
    state.reactions[call.id()][call.accountId()] = reaction;
  // Read a second time, because the first reply was made before the change. The map holds one
  // reaction for an account, so a new one replaces the old.
  return readReactions(state, call);
}

// The star stands for the id that a handler gets from call.id().
std::vector<ServiceRoute> journalRoutes() {
  return {
      {"GET /v1/journal/*/reactions", readReactions},
      {"PUT /v1/journal/*/reaction", react},
      {"GET /v1/journal/*", readEntry},
      {"PUT /v1/journal/*", saveEntry},
      {"POST /v1/journal/*/trash", trashEntry},
      {"POST /v1/journal/*/restore", restoreEntry},
      {"POST /v1/journal/*/settle", settleWrite, For::account, false},
      {"GET /v1/sync/status", syncStatus},
      {"GET /v1/sync", syncPage},
      {"POST /v1/sync/snapshots", startSnapshot},
      {"GET /v1/sync/snapshots/*", snapshotPage},
      {"GET /v1/journal/*/erasure-preview", previewErasure},
      {"POST /v1/journal/*/erase", eraseEntry},
      {"GET /v1/journal/*/erasure", erasureStatus},
  };
}
