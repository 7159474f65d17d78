/*
 * Reads the stored entries and pending writes from their rows, and decides what a conflict means
 * for who may see an entry. All entry texts pass through journalIn(), so a damaged one surfaces as
 * UnreadableRow, whichever column it came from.
 */
#include "features/cloud_workspace/models/cloud_replica.h"

#include "core/cloud/cloud_failure.h"

QString journalText(const CloudJournal& entry) { return writeJson(entry.toMap()); }

// The text may fail as JSON or as an entry; callers have to handle just one kind of error.
CloudJournal journalIn(const QString& text, CloudJournal::Source source) {
  try {
    return CloudJournal::fromMap(parseJson(text), source);
  } catch (const CloudFailure&) {
    throw UnreadableRow("not a journal entry");
  } catch (const JsonError&) {
    throw UnreadableRow("broken JSON");
  }
}

CloudReplica CloudReplica::fromRow(const Columns& row) {
  const auto desired = row.get<QString>("desired");
  const auto remote = row.get<std::optional<QString>>("remote");
  CloudReplica replica{.desired = journalIn(desired),
                       .localRevision = row.get<qint64>("local_revision"),
                       .dirty = row.get<bool>("dirty"),
                       .conflict = row.get<std::optional<QString>>("conflict"),
                       .blocked = row.get<std::optional<QString>>("blocked")};
  // Equal texts give equal entries, so the second parse is spared.
  if (remote) replica.remote = *remote == desired ? replica.desired : journalIn(*remote);  // mostly the same
  return replica;
}

bool CloudReplica::requiresMotherConsent() const {
  // Either side is enough, as the kind may differ between the two.
  return desired.kind == "mother" || (remote && remote->kind == "mother");
}

bool CloudReplica::serviceWentBack() const {
  // The same time counts as older too; only a remote changed later than `desired` is newer.
  const bool isOlder = remote && remote->updatedAt <= desired.updatedAt;
  return asksForReaders() || (conflict == "cloud_history_changed" && isOlder);
}

CloudJournal CloudReplica::withheldAsThere(const CloudJournal& entry) const {
  // Without a conflict or a known remote, or when the service went back, the entry keeps its
  // readers.
  return conflict && remote && !serviceWentBack() ? entry.withheldAs(*remote) : entry;
}

CloudPendingWrite CloudPendingWrite::fromRow(const Columns& row) {
  return {.entryId = row.get<QString>("entry_id"),
          .operation = row.get<QString>("operation"),
          .localRevision = row.get<qint64>("local_revision"),
          .snapshot = journalIn(row.get<QString>("snapshot")),
          .request = {.method = row.get<QString>("method"),
                      .path = row.get<QString>("path"),
                      .body = row.get<QString>("body"),
                      .key = row.get<QString>("idempotency_key")}};
}
