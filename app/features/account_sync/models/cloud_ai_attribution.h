#pragma once
#include "core/json/json.h"

// The mark that an entry keeps once a suggestion of the writing help was taken into it.
struct CloudAIAttribution {
  QString taskId;
  QString provider, model;
  QString outputHash;  // of the suggestion

  static CloudAIAttribution fromMap(const Json& map);
  Json toMap() const;

  bool operator==(const CloudAIAttribution&) const = default;
};
