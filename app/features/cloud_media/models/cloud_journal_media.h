#pragma once
#include "core/cloud/cloud_media.h"
#include "features/cloud_workspace/models/cloud_journal.h"

// The photos and videos of one version of an entry, in its order.
struct CloudJournalMedia {
  std::vector<CloudAttachment> attachments;

  static CloudJournalMedia fromMap(const Json& map, const CloudJournal& entry);
};
