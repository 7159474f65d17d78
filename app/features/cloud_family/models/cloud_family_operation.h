#pragma once
#include "core/cloud/cloud_family.h"
#include "core/cloud/cloud_write.h"
#include "features/cloud_family/models/cloud_family_member.h"
#include "features/cloud_family/models/cloud_invite.h"

// One change of a family: the request, and what its receipt must say.
struct CloudFamilyOperation {
  // "create", "invite", "accept", "remove", "transfer", "role", "profile", "revoke", "unshare", "leave" or
  // "close"
  QString kind;
  CloudWrite write;

  // What the request itself does not say: of an invitation that is accepted, or of one's own membership.
  struct Expected {
    std::optional<QString> family, invite, role;
    std::optional<bool> care;

    bool operator==(const Expected&) const = default;
  } expected;

  static CloudFamilyOperation create(const QString& name, const QString& babyId);
  static CloudFamilyOperation invite(const QString& familyId, const QString& role);
  static CloudFamilyOperation accept(const QString& token, const CloudInvitePreview& preview);
  static CloudFamilyOperation revoke(const QString& familyId, const QString& inviteId);
  static CloudFamilyOperation setRole(const QString& familyId, const CloudFamilyMember& member,
                                      const QString& role);
  static CloudFamilyOperation profile(const QString& familyId, const CloudFamilyMember& member,
                                      const QString& displayName, const QString& relationship);
  static CloudFamilyOperation transfer(const QString& familyId, const QString& accountId);
  static CloudFamilyOperation remove(const QString& familyId, const QString& accountId);
  static CloudFamilyOperation unshare(const QString& familyId, const QString& entryId, qint64 baseVersion);
  static CloudFamilyOperation leave(const QString& familyId);
  static CloudFamilyOperation close(const QString& familyId);

  static CloudFamilyOperation fromMap(const Json& map);  // as toMap() has kept it; "invalid_request"
  Json toMap() const;

  QString label() const;
  QString familyId() const;  // that it changes; none for "create" and "accept"
  QString memberId() const;  // whose role or name it changes, or none
  CloudFamilyOperation of(const CloudFamilyMember& now) const;  // the same change of him
  Json body() const { return parseJson(write.body); }
  bool needsConsent() const;  // to keep something in the cloud

  void validate() const;                          // "invalid_request"
  void validateReceipt(const Json& reply) const;  // "invalid_response"
};
