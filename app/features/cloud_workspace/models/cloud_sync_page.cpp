/*
 * Reads a page of changes and checks that it continues from the cursor that was sent. Each change
 * must have a higher number than the one before, and the page's new cursor must agree with the
 * last. An entry that this account may not read fails the page.
 */
#include "features/cloud_workspace/models/cloud_sync_page.h"

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_map.h"

static bool mayRead(const CloudJournal& entry, const QString& accountId) {
  // Authors read their own entries even in the trash; others need the family, and a place among
  // the readers if there are any.
  return entry.authorId == accountId || (entry.kind != "mother" && entry.familyId && !entry.deletedAt &&
                                         (entry.readerIds.isEmpty() || entry.readerIds.contains(accountId)));
}

static CloudChange changeIn(const Json& map, const QString& accountId, qint64 floor) {
  const CloudMap from(map);
  from.require(from.integer("sequence") > floor);
  const QString action = from.oneOf("action", {"remove", "upsert", "purge"});
  CloudChange change{
      .sequence = from.integer("sequence"), .entryId = from.id("entry_id"), .purge = action == "purge"};
  if (action == "upsert") {
    change.entry = CloudJournal::fromMap(from.object("entry"));
    from.require(change.entry->id == change.entryId && mayRead(*change.entry, accountId));
  } else {
    // A removal or purge that still carries an entry contradicts itself.
    from.require(!from.find("entry"));
  }
  return change;
}

CloudSyncPage CloudSyncPage::fromMap(const Json& map, const QString& accountId,
                                     const std::optional<QString>& sent) {
  const CloudMap from(map);
  CloudSyncPage page{.cursor = from.text("cursor"), .hasMore = from.truth("has_more")};
  qint64 last = sequence(sent, accountId);
  for (const Json& change : from.list("changes", 100)) {
    page.changes.push_back(changeIn(change, accountId, last));
    last = page.changes.back().sequence;
  }
  const qint64 reached = sequence(page.cursor, accountId);
  // After cursor 7, changes 8 and 12 with more to come need the cursor 12, or some would be
  // skipped or repeated. The last page may go further, say to 15, and may be empty.
  from.require(page.hasMore ? !page.changes.empty() && reached == last : reached >= last);
  return page;
}

qint64 CloudSyncPage::sequence(const std::optional<QString>& cursor, const QString& accountId) {
  if (!cursor) return 0;
  const QString start = accountId + ':';
  const QString digits = cursor->mid(start.size());
  bool fits = false;
  const qint64 number = digits.toLongLong(&fits);
  // Writing the number back refuses other spellings of it, such as "007" or "+7".
  if (!cursor->startsWith(start) || !fits || number < 0 || QString::number(number) != digits)
    throw CloudFailure("invalid_response");
  return number;
}
