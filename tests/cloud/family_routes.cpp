/*
 * Serves families: their members, their invitations and the journal entries shared with them.
 * Handlers find the family through familyIn(), or through ownFamily() where the owner alone may
 * act, and the owner is whoever stands first in members. Changes to a role, a profile or a shared
 * entry must name the version they are based on. Joining and leaving run inside changeReaders(),
 * which compares who could read what before and after, and announces the difference.
 */
#include "cloud/routes.h"
#include "core/cloud/cloud_family.h"
#include "core/cloud/cloud_map.h"

using namespace std::chrono_literals;
using Member = ServiceFamily::Member;

// --- Who may do it

static ServiceFamily& familyIn(ServiceState& state, const ServiceCall& call) {
  const auto found = state.families.find(call.id());
  // An empty role means that the account is no member. It gets the same 404 as for an unknown id,
  // so a stranger does not learn that the family exists.
  if (found == state.families.end() || found->second.roleOf(call.accountId()).isEmpty())
    throw Refusal{404, "not_found"};
  return found->second;
}
static ServiceFamily& ownFamily(ServiceState& state, const ServiceCall& call) {
  ServiceFamily& family = familyIn(state, call);
  // Being first in members is what makes the owner, so members must never be empty and their order
  // matters. A member who is not the owner gets 403, a stranger has already got 404.
  if (family.members.front().accountId != call.accountId()) throw Refusal{403, "owner_required"};
  return family;
}
static Member& memberIn(ServiceFamily& family, const QString& accountId) {
  const auto found = std::ranges::find(family.members, accountId, &Member::accountId);
  if (found == family.members.end()) throw Refusal{404, "not_found"};
  return *found;
}
static void requireVersion(const CloudMap& from, qint64 version) {
  // If two changes start from version 3, the first makes it 4 and the second, still based on 3, is
  // refused instead of overwriting it.
  if (from.integer("base_version", 1) != version) throw Refusal{409, "version_conflict"};
}

// --- What it does to the entries that are shared with the family

// Whoever can read an entry no longer, or now for the first time, hears of it.
template<class Change>
static void changeReaders(ServiceState& state, Change change) {
  // Collects the pairs of entry and account for which reading is allowed. The set keeps them
  // sorted, which the comparison below requires.
  const auto readable = [&] {
    std::set<std::pair<QString, QString>> all;
    for (const auto& [id, entry] : state.entries)
      for (const auto& [account, details] : state.accounts)
        if (mayRead(state, entry.now(), account)) all.emplace(id, account);
    return all;
  };
  const auto before = readable();
  change();
  const auto now = readable();
  std::vector<std::pair<QString, QString>> changed;
  // Keeps the pairs that are on one side only. If A and B could read an entry before and only A
  // can now, the pair with B remains and B is told; A hears nothing.
  std::ranges::set_symmetric_difference(before, now, std::back_inserter(changed));
  for (const auto& [id, account] : changed) announce(state, id, {account});
}

// Works on a copy, so the stored entry does not change until the caller hands the result to
// keep(). Family and readers go together, lest a reader remain from a family that the entry has
// left.
static CloudJournal madePrivate(CloudJournal entry) {
  entry.familyId.reset();
  entry.readerIds.clear();
  return entry;
}
// All authors keep what is theirs.
static void withdrawEntries(ServiceState& state, const QString& familyId, const QString& author = {}) {
  // Without an author this takes the entries of everyone, as closing a family needs;
  // removeMember() names the one who goes.
  for (const auto& [id, entry] : state.entries)
    if (entry.now().familyId == familyId && (author.isEmpty() || entry.now().authorId == author))
      keep(state, madePrivate(entry.now()));
}

static void removeMember(ServiceState& state, const QString& familyId, const QString& accountId) {
  // Both steps are one change: the comparison starts while the entries are still shared and ends
  // when the member is gone, so losses on both sides are found together.
  changeReaders(state, [&] {
    withdrawEntries(state, familyId, accountId);
    std::erase_if(state.families[familyId].members,
                  [&](const Member& member) { return member.accountId == accountId; });
  });
}

// --- Families

static Json familyFor(const QString& id, const ServiceFamily& family, const QString& accountId) {
  // The account must be a member, as the result of the search is used without a check.
  // listFamilies() tests the role first, and createFamily() has just put the account in.
  const auto& self = *std::ranges::find(family.members, accountId, &Member::accountId);
  return proven(
      CloudFamily{id, family.name, family.babyId, family.roleOf(accountId), self.careAccess}.toMap(),
      CloudFamily::fromMap);
}

static Json listFamilies(ServiceState& state, const ServiceCall& call) {
  Json families = Json::array();
  for (const auto& [id, family] : state.families)
    if (!family.roleOf(call.accountId()).isEmpty())
      families.push_back(familyFor(id, family, call.accountId()));
  return {{"families", families}};
}

static Json createFamily(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"id", "name", "baby_id"});
  const QString id = from.id("id"), name = from.text("name");
  // The length is counted in code points: an emoji that takes two UTF-16 units counts as one of
  // the 60. A name of nothing but spaces and an id already in use are refused in the same way.
  from.require(!name.trimmed().isEmpty() && name.toUcs4().size() <= 60 && !state.families.contains(id));
  const QString babyId = ownBaby(state, from.id("baby_id"), call.accountId()).id;
  // A baby has at most one family, whatever id the new one brings.
  for (const auto& [other, family] : state.families)
    if (family.babyId == babyId) throw Refusal{409, "family_exists"};
  // The creator is the first and only member, and by that the owner.
  state.families[id] = {babyId, {call.accountId()}, name};
  return familyFor(id, state.families[id], call.accountId());
}

static Json leaveFamily(ServiceState& state, const ServiceCall& call) {
  CloudMap(call.body, "invalid_request").requireKeys({});
  // The owner cannot simply go: the next in members would silently become owner, or nobody would
  // be left. Ownership must be handed over or the family closed first.
  if (familyIn(state, call).members.front().accountId == call.accountId())
    throw Refusal{409, "transfer_or_close_required"};
  removeMember(state, call.id(), call.accountId());
  return {{"removed", true}};
}

static Json closeFamily(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"confirm"});
  // The key has to be there and also be true; a false one is refused.
  from.require(from.truth("confirm"));
  // Called for its refusals; the family itself is not needed until it is erased.
  ownFamily(state, call);
  withdrawEntries(state, call.id());
  // The invitations must go with the family. openInvite() looks the family up with [], so one left
  // behind would bring an empty family into being under the old id.
  std::erase_if(state.invites, [&](const auto& one) { return one.second.familyId == call.id(); });
  state.families.erase(call.id());
  return {{"closed", true}};
}

static Json transferFamily(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"account_id"});
  ServiceFamily& family = ownFamily(state, call);
  Member& next = memberIn(family, from.id("account_id"));
  // Both get the same stored role, since ownership lies in the place and not in this field. The
  // new versions make changes based on the old ones fail.
  for (Member* const member : {&next, &family.members.front()}) {
    member->role = "caregiver";
    ++member->version;
  }
  // Exchanges the two members in their places: with A, B, C and C as the next owner, the order
  // becomes C, B, A. From here on next refers to the former owner.
  std::swap(next, family.members.front());
  return {{"owner_id", family.members.front().accountId}};
}

// --- Members

static Json memberFor(const ServiceFamily& family, const Member& member) {
  // The role comes from roleOf() because member.role does not tell who the owner is: after a
  // transfer it says caregiver for the new one too.
  return proven({{"account_id", member.accountId},
                 {"role", family.roleOf(member.accountId)},
                 {"care_access", member.careAccess},
                 {"display_name", member.displayName},
                 {"relationship", member.relationship},
                 {"version", member.version}},
                CloudFamilyMember::fromMap);
}

static Json listMembers(ServiceState& state, const ServiceCall& call) {
  const ServiceFamily& family = familyIn(state, call);
  Json members = Json::array();
  for (const Member& member : family.members) members.push_back(memberFor(family, member));
  return {{"members", members}};
}

static Json removeOther(ServiceState& state, const ServiceCall& call) {
  CloudMap(call.body, "invalid_request").requireKeys({});
  const Member& member = memberIn(ownFamily(state, call), call.ids[1]);
  if (member.accountId == call.accountId()) throw Refusal{409, "transfer_or_close_required"};
  // The id is taken from the call and not from member, because removeMember() still compares with
  // it while it erases from members.
  removeMember(state, call.id(), call.ids[1]);
  return {{"removed", true}};
}

static Json changeRole(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_role");
  from.requireKeys({"role", "base_version"});
  const QString role = from.oneOf("role", {"caregiver", "viewer"});
  ServiceFamily& family = ownFamily(state, call);
  Member& member = memberIn(family, call.ids[1]);
  if (member.accountId == call.accountId()) throw Refusal{409, "transfer_or_close_required"};
  requireVersion(from, member.version);
  member.role = role;
  // A viewer loses care access, and becoming a caregiver again does not bring it back: true, then
  // false as viewer, then still false.
  member.careAccess = member.careAccess && role != "viewer";
  ++member.version;
  return memberFor(family, member);
}

static Json changeProfile(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_member_profile");
  from.requireKeys({"display_name", "relationship", "base_version"});
  from.require(from.text("display_name").toUcs4().size() <= 60 &&
               isFamilyRelationship(from.text("relationship")));
  ServiceFamily& family = familyIn(state, call);
  Member& member = memberIn(family, call.ids[1]);
  // Profiles belong to their members: not even the owner may change that of another.
  if (member.accountId != call.accountId()) throw Refusal{403, "read_only"};
  requireVersion(from, member.version);
  member.displayName = from.text("display_name");
  member.relationship = from.text("relationship");
  ++member.version;
  return memberFor(family, member);
}

// --- Invitations

static Json inviteFor(const ServiceInvite& invite) {
  return proven({{"invite_id", invite.inviteId},
                 {"role", invite.role},
                 {"care_access", invite.careAccess},
                 {"accepted", invite.accepted},
                 {"revoked", invite.revoked},
                 {"expires_at", asText(invite.expiresAt)}},
                CloudInviteInfo::fromMap);
}

static ServiceInvite& inviteIn(ServiceState& state, const ServiceCall& call) {
  ownFamily(state, call);
  const auto found = state.invites.find(call.ids[1]);
  // An invitation of another family counts as not found, even if its id is right and the caller
  // owns this family.
  if (found == state.invites.end() || found->second.familyId != call.id()) throw Refusal{404, "not_found"};
  return found->second;
}

static Json createInvite(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_role");
  from.requireKeys({"role", "care_access"});
  const QString role = from.oneOf("role", {"caregiver", "viewer"});
  // The key is required but must be false, so an invitation cannot promise care access.
  from.require(!from.truth("care_access"));
  ownFamily(state, call);
  const QString id = newCloudID();
  // The token is handed out in the reply to this call; inviteFor() leaves it out, so it cannot be
  // read again from the list or from a single invitation.
  ServiceInvite& invite = state.invites[id] = {
      {.inviteId = id, .role = role, .expiresAt = (Instant::now() + 24h).toUtc()}, call.id(), randomToken()};
  return {{"invite_id", id}, {"token", invite.token}, {"expires_at", asText(invite.expiresAt)}};
}

static Json listInvites(ServiceState& state, const ServiceCall& call) {
  ownFamily(state, call);
  const QString after = call.request.query.queryItemValue("after");
  Json invites = Json::array();
  // The invitations are ordered by id, and upper_bound() starts just behind the one that ended the
  // page before.
  auto next = state.invites.upper_bound(after);
  // Invitations of other families lie in between. This moves next to the nearest one of this
  // family and tells whether there is one; it stays put if it already stands there.
  const auto skip = [&] {
    while (next != state.invites.end() && next->second.familyId != call.id()) ++next;
    return next != state.invites.end();
  };
  for (; skip() && invites.size() < 100; ++next) invites.push_back(inviteFor(next->second));
  // With 101 invitations the loop stops at 100 and next stands on the last one, so more is true.
  // With exactly 100 nothing is found and more is false.
  const bool more = skip();
  return proven({{"family_id", call.id()},
                 {"invites", invites},
                 {"has_more", more},
                 {"next_after", more ? invites.back()["invite_id"] : Json()}},
                [&](const Json& reply) { CloudInvitePage::fromMap(reply, call.id(), after); });
}

static Json readInvite(ServiceState& state, const ServiceCall& call) {
  return {{"family_id", call.id()}, {"invite", inviteFor(inviteIn(state, call))}};
}

static Json revokeInvite(ServiceState& state, const ServiceCall& call) {
  CloudMap(call.body, "invalid_request").requireKeys({});
  ServiceInvite& invite = inviteIn(state, call);
  if (!invite.active()) throw Refusal{409, "invitation_inactive"};
  invite.revoked = true;
  return {{"revoked", true}};
}

// The invitation of a token that this account could accept now.
static ServiceInvite& openInvite(ServiceState& state, const ServiceCall& call, const QString& token) {
  // The invitations are kept by id, so a token has to be searched for. Membership is tested before
  // the state of the invitation: a member who tries a used token hears already_a_member and not
  // invitation_inactive.
  for (auto& [id, invite] : state.invites) {
    if (invite.token != token) continue;
    if (!state.families[invite.familyId].roleOf(call.accountId()).isEmpty())
      throw Refusal{409, "already_a_member"};
    if (!invite.active()) throw Refusal{409, "invitation_inactive"};
    return invite;
  }
  throw Refusal{404, "not_found"};
}

static Json previewFor(const ServiceState& state, const ServiceInvite& invite) {
  const ServiceFamily& family = state.families.at(invite.familyId);
  return proven({{"invite_id", invite.inviteId},
                 {"family_id", invite.familyId},
                 {"family_name", family.name},
                 {"baby_name", state.babies.at(family.babyId).name},
                 {"role", invite.role},
                 {"care_access", invite.careAccess}},
                CloudInvitePreview::fromMap);
}

static Json previewInvite(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_invitation");
  from.requireKeys({"token"});
  return previewFor(state, openInvite(state, call, from.text("token")));
}

static Json acceptInvite(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_invitation");
  from.requireKeys({"token", "accept"});
  from.require(from.truth("accept"));
  ServiceInvite& invite = openInvite(state, call, from.text("token"));
  // Run as one change, so the new member is told of the entries that have just become readable.
  // push_back() puts the account at the end and leaves the owner in first place.
  changeReaders(state, [&] {
    invite.accepted = true;
    state.families[invite.familyId].members.push_back({call.accountId(), invite.role});
  });
  // Uses the invitation already found: another openInvite() would now refuse the account as a
  // member.
  return previewFor(state, invite);
}

// --- An entry that the owner no longer wants to see there

static Json unshareEntry(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"base_version"});
  ownFamily(state, call);
  // Tested before the search, so that an erased entry answers 410 and is not mistaken for one that
  // was never there.
  if (state.erasures.contains(call.ids[1])) throw Refusal{410, "record_erased"};
  const auto found = state.entries.find(call.ids[1]);
  if (found == state.entries.end() || found->second.now().familyId != call.id())
    throw Refusal{404, "not_found"};
  requireVersion(from, found->second.now().version);
  // The author keeps the entry; what ends is its sharing with the family and its readers.
  keep(state, madePrivate(found->second.now()));
  return {{"entry_id", call.ids[1]}, {"unshared", true}};
}

std::vector<ServiceRoute> familyRoutes() {
  return {
      {"GET /v1/families", listFamilies},
      {"POST /v1/families", createFamily},
      {"POST /v1/families/*/leave", leaveFamily},
      {"POST /v1/families/*/close", closeFamily},
      {"POST /v1/families/*/transfer", transferFamily},
      {"GET /v1/families/*/members", listMembers},
      {"POST /v1/families/*/members/*/remove", removeOther},
      {"POST /v1/families/*/members/*/role", changeRole},
      {"POST /v1/families/*/members/*/profile", changeProfile},
      {"GET /v1/families/*/invites", listInvites},
      {"POST /v1/families/*/invites", createInvite},
      {"GET /v1/families/*/invites/*", readInvite},
      {"POST /v1/families/*/invites/*/revoke", revokeInvite},
      {"POST /v1/invites/preview", previewInvite, For::account, false},
      {"POST /v1/invites/accept", acceptInvite},
      {"POST /v1/families/*/journal/*/unshare", unshareEntry},
  };
}
