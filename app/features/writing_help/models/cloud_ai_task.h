#pragma once
#include "core/cloud/cloud_write.h"
#include "core/db/column_map.h"
#include "features/writing_help/models/cloud_ai_model.h"

// One request for a better wording of a draft, as this machine keeps it. Its phase is a state of the service,
// or one of ours:
//
//   pending               nobody knows yet whether the service has it
//   adopted, restored     its suggestion went into the draft; and out of it again
//   cancelling, cancelled given up here; and the service has confirmed that
struct CloudAITask {
  QString id, entryId, babyId;
  QString phase;
  QString inputHash, requestKey, requestHash;
  qint64 sourceVersion, draftVersion;  // of the entry in the cloud, and of the draft, that it began with
  CloudAIModel model;
  std::optional<QString> requestBody;  // until the service has answered
  std::optional<QString> original, candidate;
  Instant expiresAt;

  static CloudAITask fromRow(const Columns& row);

  bool is(std::initializer_list<const char*> phases) const;
  bool active() const { return is({"pending", "queued", "running", "cancelling"}); }
  CloudWrite request() const;  // "ai_cancelled" when there is none any more
  QString label() const;
};
