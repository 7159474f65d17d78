#pragma once
#include "core/cloud/cloud_write.h"
#include "core/db/column_map.h"
#include "features/cloud_workspace/models/cloud_journal.h"

// A journal entry of the cloud as this machine keeps it.
struct CloudReplica {
  CloudJournal desired;                // as it shall be
  std::optional<CloudJournal> remote;  // as the service was last known to have it
  qint64 localRevision;                // one more with every change that is stored
  bool dirty;                          // `desired` must still be sent
  // Codes of CloudFailure; while there is one, nothing is sent.
  std::optional<QString> conflict;  // the user has to choose between the two
  std::optional<QString> blocked;   // the service does not take it

  static CloudReplica fromRow(const Columns& row);
  const QString& searchText() const { return desired.searchText(); }
  bool requiresMotherConsent() const;
  // A restored service shows the entry to more than it did: the choice is also about them.
  bool asksForReaders() const { return conflict == "cloud_readers_changed"; }
  bool stillAsksForReaders(const CloudJournal& there) const {  // others may go on meanwhile
    return asksForReaders() && there.hasReadersBeyond(desired);
  }
  // The user has to choose because the service has come back from a backup, and has an older version. Where
  // another machine has gone on from there, `remote` is a newer one.
  bool serviceWentBack() const;
  // Without those whom a newer version leaves out, while the user has yet to choose between the two.
  CloudJournal withheldAsThere(const CloudJournal& entry) const;
  // A family reads it, but the service, or a gateway before it, has refused the account's change.
  bool canOnlyBeWithdrawn() const {
    return (blocked == "access_revoked" || blocked == "server_error") && remote && desired.familyId;
  }
  bool isBlocked() const { return blocked && !desired.deletedAt; }  // in the trash it is at its end

  bool operator==(const CloudReplica&) const = default;
};

// What is to be sent for an entry, as it is until its outcome is known.
struct CloudPendingWrite {
  QString entryId;
  QString operation;     // "save", "trash" or "restore"
  qint64 localRevision;  // of the entry when this was made of it
  CloudJournal snapshot;
  CloudWrite request;

  static CloudPendingWrite fromRow(const Columns& row);
};

enum class CloudConflictChoice { local, remote };

// An entry as all columns keep it. A text that is no entry any more makes its row unreadable.
QString journalText(const CloudJournal& entry);
CloudJournal journalIn(const QString& text, CloudJournal::Source source = CloudJournal::Source::Local);
