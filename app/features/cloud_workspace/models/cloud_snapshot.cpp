/*
 * Reads a snapshot's description and then its pages, each of which must repeat that description
 * unchanged. A page's changes are handed to CloudSyncPage under made-up cursors, so both ways of
 * fetching share one set of checks. The caller passes the previous page's nextAfter as `after`.
 */
#include "features/cloud_workspace/models/cloud_snapshot.h"

#include "core/cloud/cloud_id.h"
#include "core/cloud/cloud_map.h"

CloudSnapshot CloudSnapshot::fromMap(const Json& map, const QString& accountId, const QString& snapshotId) {
  const CloudMap from(map);
  CloudSnapshot snapshot{.snapshotId = from.id("snapshot_id"),
                         .accountId = from.text("account_id"),
                         .cursor = from.text("cursor"),
                         .total = from.integer("total", 0, 100000),
                         .expiresAt = from.instant("expires_at")};
  from.require(snapshot.snapshotId == snapshotId && snapshot.accountId == accountId);
  // Called for its check alone: it throws if the cursor is malformed or another account's.
  CloudSyncPage::sequence(snapshot.cursor, accountId);
  return snapshot;
}

Json CloudSnapshot::toMap() const {
  return {{"snapshot_id", snapshotId},
          {"account_id", accountId},
          {"cursor", cursor},
          {"total", total},
          {"expires_at", cloudTime(expiresAt)}};
}

CloudSnapshotPage CloudSnapshotPage::fromMap(const Json& map, qint64 after, const CloudSnapshot& snapshot) {
  const CloudMap from(map);
  from.require(CloudSnapshot::fromMap(map, snapshot.accountId, snapshot.snapshotId) == snapshot);
  from.require(after >= 0 && from.integer("after") == after);
  // The page cannot step back or pass the total, and has_more must say whether the total is
  // reached.
  const qint64 next = from.integer("next_after", after, snapshot.total);
  from.require(from.truth("has_more") == (next < snapshot.total));

  // Its entries are numbered from 1, and read like the changes between two cursors.
  const auto cursorAt = [&](qint64 number) {
    return QString("%1:%2").arg(snapshot.accountId, QString::number(number));
  };
  // With a total of 250, a page from 100 to 200 reads as the changes after cursor ":100" up to
  // ":200", with more to come.
  const Json changes = {
      {"changes", from.at("changes")}, {"cursor", cursorAt(next)}, {"has_more", next < snapshot.total}};
  CloudSnapshotPage page{
      .snapshot = snapshot,
      .after = after,
      .nextAfter = next,
      .changes = CloudSyncPage::fromMap(changes, snapshot.accountId, cursorAt(after)).changes};
  // In that example, 100 rising numbers above 100 and up to 200 must be all of them.
  from.require(qint64(page.changes.size()) == next - after);  // rising, so none was left out
  return page;
}
