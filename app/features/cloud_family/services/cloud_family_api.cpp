/*
 * Asks the cloud service about families, members and invitations, and turns its replies into model
 * objects. Ids and tokens that come from the caller are checked before a request carries them.
 * Lists of families and members go through one helper that rejects repeated ids, and some replies
 * must also agree with what was asked.
 */
#include "features/cloud_family/services/cloud_family_api.h"

#include <set>

#include "core/cloud/cloud_map.h"
#include "features/cloud_family/models/cloud_invitation_code.h"

// The objects of a list, of which no two may be about the same id.
template<class T>
static std::vector<T> listIn(const CloudMap& from, const char* key, QString T::* id) {
  std::vector<T> all;
  std::set<QString> seen;
  for (const Json& one : from.list(key)) {
    all.push_back(T::fromMap(one));
    // insert() gives false for an id already seen, so a list with the ids A, B, A fails at its
    // third object.
    from.require(seen.insert(all.back().*id).second);
  }
  return all;
}

static QString pathOf(const QString& familyId) {
  // The id becomes part of the path as it stands, so it has to be a cloud id before the request is
  // built.
  require(cloudID(familyId));
  return "/v1/families/" + familyId;
}

Job<std::vector<CloudFamily>> cloudFamilies(CloudSignIn& cloud) {
  const Json reply = co_await cloud.get("/v1/families");
  co_return listIn(CloudMap(reply), "families", &CloudFamily::id);
}

Job<std::optional<CloudFamily>> writableFamily(CloudSignIn& cloud, QString familyId, QString babyId) {
  const auto families = co_await cloudFamilies(cloud);
  const auto family = std::ranges::find(families, familyId, &CloudFamily::id);
  // A family that is not listed, belongs to another baby or may not be written gives nullopt; a
  // failed request still throws.
  if (family == families.end() || family->babyId != babyId || !family->canWrite()) co_return std::nullopt;
  co_return *family;
}

Job<std::vector<CloudFamilyMember>> familyMembers(CloudSignIn& cloud, QString familyId) {
  const Json reply = co_await cloud.get(pathOf(familyId) + "/members");
  const CloudMap from(reply);
  const auto members = listIn(from, "members", &CloudFamilyMember::accountId);
  // One owner and one entry for the account signed in are required: a list with two owners, or
  // without this account, is rejected whole.
  from.require(std::ranges::count(members, "owner", &CloudFamilyMember::role) == 1 &&
               std::ranges::count(members, cloud.session.accountId, &CloudFamilyMember::accountId) == 1);
  co_return members;
}

Job<CloudInvitePage> familyInvites(CloudSignIn& cloud, QString familyId, std::optional<QString> after) {
  require(!after || cloudID(*after));
  const Json reply =
      co_await cloud.get(pathOf(familyId) + "/invites", after ? CloudQuery{{"after", *after}} : CloudQuery());
  auto page = CloudInvitePage::fromMap(reply, familyId, after);
  // The expiry is compared with this device's time later on, so it is converted before the page
  // leaves here.
  for (auto& invite : page.invites) invite.expiresAt = cloud.api->byClockHere(invite.expiresAt);
  co_return page;
}

Job<CloudInviteInfo> familyInvite(CloudSignIn& cloud, QString familyId, QString inviteId) {
  require(cloudID(inviteId));
  const Json reply = co_await cloud.get(pathOf(familyId) + "/invites/" + inviteId);
  const CloudMap from(reply);
  auto invite = CloudInviteInfo::fromMap(from.object("invite"));
  // An answer about another family or invitation is rejected, even if it is well formed.
  from.require(from.text("family_id") == familyId && invite.inviteId == inviteId);
  invite.expiresAt = cloud.api->byClockHere(invite.expiresAt);
  co_return invite;
}

Job<CloudInvitePreview> previewInvite(CloudSignIn& cloud, QString token) {
  require(CloudInvitationCode::validToken(token), "invalid_invitation");
  const Json reply = co_await cloud.ask("/v1/invites/preview", {{"token", token}});
  co_return CloudInvitePreview::fromMap(reply);
}
