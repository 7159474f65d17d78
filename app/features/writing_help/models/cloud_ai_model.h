#pragma once
#include "core/json/json.h"
#include "core/time/instant.h"

// A text model that the service offers for the writing help, with what the user has to agree to.
struct CloudAIModel {
  QString id;
  QString provider, model;
  QString processingRegion;
  QString privacyNotice;
  QString consentVersion;  // of that notice

  static CloudAIModel fromMap(const Json& map);
  Json toMap() const;

  QString label() const;  // "千问 · qwen-plus"

  bool operator==(const CloudAIModel&) const = default;
};

// What the service offers; may be nothing.
std::vector<CloudAIModel> cloudAIModels(const Json& reply);

// A task as the service sees it.
struct CloudAIJob {
  static constexpr qint64 mostInputBytes = 12'000;
  static constexpr std::chrono::hours retention{24};

  Json values;  // the whole reply
  QString id, sourceId, babyId;
  QString inputHash;
  QString state;
  qint64 sourceVersion;
  CloudAIModel model;
  Instant expiresAt;
  std::optional<QString> original, candidate, title;  // once it has succeeded

  static CloudAIJob fromMap(const Json& map);
};
