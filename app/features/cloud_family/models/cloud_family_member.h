#pragma once
#include <vector>

#include "core/json/json.h"

// Somebody in a family.
struct CloudFamilyMember {
  QString accountId;
  QString role;  // "owner", "caregiver" or "viewer"
  bool careAccess = false;
  QString displayName;                   // what the family calls them; may be empty
  QString relationship = "unspecified";  // to the baby
  qint64 version = 1;

  QString shortId() const { return accountId.left(8); }
  QString name() const;   // what they are called, as it may stand in a sentence; may be empty
  QString label() const;  // never empty

  static CloudFamilyMember fromMap(const Json& map);

  bool operator==(const CloudFamilyMember&) const = default;
};

QString familyRoleLabel(const QString& role);
QString familyRoleDetails(const QString& role);  // what a caregiver or a viewer may do

struct FamilyRelationship {
  QString key, label;
};
std::vector<FamilyRelationship> familyRelationships();  // as they are offered
QString familyRelationshipLabel(const QString& key);
bool isFamilyRelationship(const QString& key);
