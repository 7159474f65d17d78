#pragma once
#include <QStringList>

#include "core/db/column_map.h"

// A photo or video on its way from a draft to the cloud, as far as the draft is concerned. A row of
// cloud_media_task, whose id is also the one in the draft's mediaIds.
struct CloudDraftUpload {
  QString id, phase;
  bool cancelRequested;               // the user has removed it, or put another in its place
  bool prepared;                      // until then it takes nobody's place
  std::optional<QString> replacesId;  // whose place it takes

  static CloudDraftUpload fromRow(const Columns& row);

  bool isReady() const { return phase == "ready" && !cancelRequested; }  // to be published
  bool isRetired() const;                                                // it has been, or never will be
  // The others, as a condition in SQL.
  static constexpr auto notRetired = "phase NOT IN ('cancelled', 'linked', 'cleaning', 'finished')";
};

// What a draft with these photos and videos shows while the uploads come and go: the order in which it is
// published. The uploads include the retired ones, oldest first.
QStringList mediaWithUploads(const QStringList& mediaIds, const std::vector<CloudDraftUpload>& uploads);
