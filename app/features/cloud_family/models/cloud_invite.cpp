/*
 * Reads invitations from the service's replies, as a preview, as an entry in the manager's list or
 * as a page of that list. Small helpers hold the rules for names, roles and care access, so the
 * preview and the list entry cannot differ in them. A page is also checked against the one before
 * it, so that paging moves forward.
 */
#include "features/cloud_family/models/cloud_invite.h"

#include "core/cloud/cloud_family.h"
#include "core/cloud/cloud_map.h"

static QString nameIn(const CloudMap& from, const char* key) {
  const QString name = from.text(key);
  // Checked as it was sent, before plainName() changes it.
  from.require(!name.trimmed().isEmpty() && name.toUcs4().size() <= 60);
  return plainName(name);
}
static QString roleIn(const CloudMap& from) { return from.oneOf("role", {"caregiver", "viewer"}); }
static bool careIn(const CloudMap& from) {
  const bool care = from.truth("care_access");
  from.require(!care || roleIn(from) != "viewer");
  return care;
}

CloudInvitePreview CloudInvitePreview::fromMap(const Json& map) {
  const CloudMap from(map);
  return {.inviteId = from.id("invite_id"),
          .familyId = from.id("family_id"),
          .familyName = nameIn(from, "family_name"),
          .babyName = nameIn(from, "baby_name"),
          .role = roleIn(from),
          .careAccess = careIn(from)};
}

CloudInviteInfo CloudInviteInfo::fromMap(const Json& map) {
  const CloudMap from(map);
  return {.inviteId = from.id("invite_id"),
          .role = roleIn(from),
          .careAccess = careIn(from),
          .accepted = from.truth("accepted"),
          .revoked = from.truth("revoked"),
          .expiresAt = from.instant("expires_at")};
}

// The order decides: a used invitation stays used after its time has run out, and a revoked one
// stays revoked. At the very moment of expiry it has expired.
CloudInviteStatus CloudInviteInfo::statusAt(Instant moment) const {
  if (accepted) return CloudInviteStatus::used;
  if (revoked) return CloudInviteStatus::revoked;
  return expiresAt > moment ? CloudInviteStatus::waiting : CloudInviteStatus::expired;
}

CloudInvitePage CloudInvitePage::fromMap(const Json& map, const QString& familyId,
                                         const std::optional<QString>& after) {
  const CloudMap from(map);
  from.require(from.text("family_id") == familyId);
  CloudInvitePage page;
  QString last = after.value_or(QString());
  for (const Json& invite : from.list("invites", mostInvites)) {
    page.invites.push_back(CloudInviteInfo::fromMap(invite));
    // Ids must rise strictly, from the one the page was asked to follow: after "b", a page that
    // begins with "b" again is refused. This rules out duplicates within a page as well.
    from.require(page.invites.back().inviteId > last);
    last = page.invites.back().inviteId;
  }
  if (from.truth("has_more")) {
    // More may follow only a full page, and the next one must start after its last id. An empty
    // page can therefore not send a caller round in circles.
    from.require(page.invites.size() == mostInvites && from.text("next_after") == last);
    page.next = last;
  } else {
    from.require(!from.find("next_after"));
  }
  return page;
}
