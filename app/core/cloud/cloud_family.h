#pragma once
#include "core/json/json.h"

// A name that somebody else has chosen, without signs that turn or break the line: they would garble the
// words around it, or push them out of sight.
QString plainName(const QString& name);

// A family as the account signed in sees it: people around one baby.
struct CloudFamily {
  QString id, name, babyId;
  QString role;  // of the account: "owner", "caregiver" or "viewer"
  bool careAccess;

  bool canWrite() const { return role != "viewer"; }  // entries that the family reads

  static CloudFamily fromMap(const Json& map);
  Json toMap() const;

  bool operator==(const CloudFamily&) const = default;
};
