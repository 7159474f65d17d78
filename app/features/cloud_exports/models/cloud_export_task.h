#pragma once
#include "core/cloud/cloud_write.h"
#include "core/db/column_map.h"
#include "features/cloud_exports/models/cloud_export.h"

// An export as this machine knows it: what was asked for here, and what the service last said of it.
struct CloudExportTask {
  QString id;
  CloudExportScope selection;
  std::optional<CloudWrite> request;  // that creates it; none when it was created elsewhere
  std::optional<CloudExportJob> job;  // none until the service has confirmed it
  bool cancelRequested = false;       // and not confirmed yet
  bool cancelled = false;
  std::optional<QString> cancelKey;
  Instant createdAt;

  static CloudExportTask fromRow(const Columns& row);

  bool unconfirmed() const { return !job && !cancelRequested && !cancelled; }
  bool ended() const { return cancelled || (!cancelRequested && job && !job->active()); }
  bool ready() const { return !cancelRequested && !cancelled && job && job->ready(); }
  QString label() const;
};

// The request that creates an export of this id.
CloudWrite exportRequest(const QString& id, const CloudExportScope& selection);
