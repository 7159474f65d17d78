#pragma once
#include "features/cloud_workspace/models/cloud_journal.h"

// What became of an entry, as the service tells it.
struct CloudChange {
  qint64 sequence;
  QString entryId;
  std::optional<CloudJournal> entry;  // none: this account may no longer read it
  bool purge;                         // it was erased for good
};

// A page of the changes since a cursor. A cursor is the account's id, ":" and the number of a change.
struct CloudSyncPage {
  std::vector<CloudChange> changes;
  QString cursor;
  bool hasMore;

  static CloudSyncPage fromMap(const Json& map, const QString& accountId, const std::optional<QString>& sent);
  static qint64 sequence(const std::optional<QString>& cursor, const QString& accountId);
};
