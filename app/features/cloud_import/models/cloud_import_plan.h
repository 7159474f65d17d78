#pragma once
#include "core/db/records.h"

// An entry of the local journal, as a copy into the cloud would find it.
struct CloudImportCandidate {
  QString id;
  qint64 version;  // one more with each change
  std::optional<QString> milestone;
  QString body, eventDate;
  int mediaCount;                 // photos and videos
  bool discarded;                 // the copy, by the user: another one is made only when he asks
  std::optional<QString> reason;  // why it is not copied: a code for cloudImportReason()

  QString title() const;  // may be empty
};

// What can be copied to one baby of the account, and what stays where it is.
struct CloudImportPlan {
  QString scope, babyId;
  qint64 epoch;                              // of the workspace's settings; under others it is void
  Records<CloudImportCandidate> candidates;  // the latest day first

  CloudImportPlan select(const QSet<QString>& ids) const;
  CloudImportPlan copyable() const;   // without those that have a reason to stay
  CloudImportPlan automatic() const;  // of these, what is copied without being asked for
};

QString cloudImportReason(const QString& code);  // for the user
