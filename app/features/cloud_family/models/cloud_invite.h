#pragma once
#include <optional>
#include <vector>

#include "core/json/json.h"
#include "core/time/instant.h"

// What an invitation offers: read before it is accepted, and the receipt afterwards.
struct CloudInvitePreview {
  QString inviteId, familyId, familyName, babyName;
  QString role;  // "caregiver" or "viewer"
  bool careAccess;

  static CloudInvitePreview fromMap(const Json& map);

  bool operator==(const CloudInvitePreview&) const = default;
};

enum class CloudInviteStatus { waiting, used, revoked, expired };

// An invitation as whoever manages the family sees it.
struct CloudInviteInfo {
  QString inviteId;
  QString role;  // "caregiver" or "viewer"
  bool careAccess, accepted, revoked;
  Instant expiresAt;

  CloudInviteStatus statusAt(Instant moment) const;
  bool active() const { return statusAt(Instant::now()) == CloudInviteStatus::waiting; }

  static CloudInviteInfo fromMap(const Json& map);
};

struct CloudInvitePage {
  std::vector<CloudInviteInfo> invites;
  std::optional<QString> next;  // the last one's id when more follow

  static constexpr qint64 mostInvites = 100;
  static CloudInvitePage fromMap(const Json& map, const QString& familyId,
                                 const std::optional<QString>& after);
};
