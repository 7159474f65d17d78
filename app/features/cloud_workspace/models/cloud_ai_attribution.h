#pragma once
#include "core/json/json.h"

QString cloudAIHash(const QString& text);          // what ties a suggestion to its text
QString cloudAIProvider(const QString& provider);  // its name for the user

// The mark that an entry keeps once a suggestion of the writing help was taken into it.
struct CloudAIAttribution {
  QString taskId;
  QString provider, model;
  QString outputHash;  // of the suggestion

  static CloudAIAttribution fromMap(const Json& map);
  Json toMap() const;

  QString label(const QString& body) const;        // whether that text still is the suggestion
  QString source() const;                          // who suggested it
  QString description(const QString& body) const;  // both, and what they do not say

  bool operator==(const CloudAIAttribution&) const = default;
};
