/*
 * Builds the requests that change a family, checks them, and checks the service's replies against
 * them. A factory such as invite() fills in kind, path and body; the table of kinds then supplies
 * the path pattern, the body check and the receipt check for that kind. The factories do not
 * validate what they make: validate() does, and fromMap() calls it for an operation that was kept.
 * validateReceipt() compares a reply with the ids in the path, with the body, and with the
 * expected values that the request does not carry.
 */
#include "features/cloud_family/models/cloud_family_operation.h"

#include "core/cloud/cloud_map.h"
#include "core/l10n/app_text.h"
#include "features/cloud_family/models/cloud_invitation_code.h"

using Operation = CloudFamilyOperation;
using Ids = QStringList;  // in the path: the family, and the member, invitation or entry

// --- What each kind sends, and what it must get back

static void checkNothing(const CloudMap& body, const Operation&) { body.requireKeys({}); }

static void checkCreate(const CloudMap& body, const Operation&) {
  body.requireKeys({"id", "name", "baby_id"});
  body.id("id");
  body.id("baby_id");
  const QString name = body.text("name");
  // A name of nothing but spaces is refused, though the length is counted with any spaces around
  // it.
  body.require(!name.trimmed().isEmpty() && name.toUcs4().size() <= 60);
}
static void checkInvite(const CloudMap& body, const Operation&) {
  body.requireKeys({"role", "care_access"});
  body.oneOf("role", {"caregiver", "viewer"});
  // An invitation is sent with care access off; a body that asks for it is refused.
  body.require(!body.truth("care_access"));
}
static void checkAccept(const CloudMap& body, const Operation& operation) {
  // The names bind by position, so they must keep the order in which Expected declares its fields.
  const auto& [family, invite, role, care] = operation.expected;
  body.requireKeys({"token", "accept"});
  body.require(body.truth("accept") && CloudInvitationCode::validToken(body.text("token")));
  body.require(cloudID(family.value_or("")) && cloudID(invite.value_or("")));
  // Care access must be known, whichever it is: "viewer" with false passes, "viewer" with true or
  // with no value does not.
  body.require((role == "caregiver" || role == "viewer") && care && !(*care && role == "viewer"));
}
static void checkRole(const CloudMap& body, const Operation&) {
  body.requireKeys({"role", "base_version"});
  body.oneOf("role", {"caregiver", "viewer"});
  body.integer("base_version", 1);
}
static void checkProfile(const CloudMap& body, const Operation& operation) {
  const auto& role = operation.expected.role;
  body.requireKeys({"display_name", "relationship", "base_version"});
  body.integer("base_version", 1);
  body.require(body.text("display_name").toUcs4().size() <= 60 &&
               isFamilyRelationship(body.text("relationship")));
  // Role and care access are not part of this request, but checkNewProfile() needs them to see
  // that they stayed as they were. The last test asks whether care is known, not whether it is
  // true.
  body.require((role == "owner" || role == "caregiver" || role == "viewer") && operation.expected.care);
}
static void checkTransfer(const CloudMap& body, const Operation&) {
  body.requireKeys({"account_id"});
  body.id("account_id");
}
static void checkClose(const CloudMap& body, const Operation&) {
  body.requireKeys({"confirm"});
  body.require(body.truth("confirm"));
}
static void checkVersion(const CloudMap& body, const Operation&) {
  body.requireKeys({"base_version"});
  body.integer("base_version", 1);
}

// What came back, and all that it must match.
struct Receipt {
  const Json& whole;
  const CloudMap reply, body;
  const Ids ids;
  const Operation::Expected& expected;
};

static CloudFamilyMember changedMember(const Receipt& it) {
  const auto member = CloudFamilyMember::fromMap(it.whole);
  // The reply must be about the member in the path, ids[1], and exactly one version further: a
  // change based on version 4 must come back as 5. A higher number would mean that something else
  // changed too.
  it.reply.require(member.accountId == it.ids[1] && member.version == it.body.integer("base_version") + 1);
  return member;
}
static void checkNewRole(const Receipt& it) {
  it.reply.require(changedMember(it).role == it.body.text("role"));
}
static void checkNewProfile(const Receipt& it) {
  const auto member = changedMember(it);
  // Besides the two values that were sent, the role and care access must be those from before the
  // change.
  it.reply.require(member.displayName == it.body.text("display_name") &&
                   member.relationship == it.body.text("relationship") && member.role == it.expected.role &&
                   member.careAccess == it.expected.care);
}
static void checkNewFamily(const Receipt& it) {
  // The family that should come back is built from the request, with the user as its owner. Its
  // name passes through plainName() before the two are compared.
  const CloudFamily wanted{it.body.text("id"), plainName(it.body.text("name")), it.body.text("baby_id"),
                           "owner", false};
  it.reply.require(CloudFamily::fromMap(it.whole) == wanted);
}
static void checkAccepted(const Receipt& it) {
  const auto joined = CloudInvitePreview::fromMap(it.whole);
  // A preview is the receipt here. Family and invitation are both strings, so swapping them would
  // still compile but refuse good receipts.
  it.reply.require(it.expected ==
                   Operation::Expected{joined.familyId, joined.inviteId, joined.role, joined.careAccess});
}
static void checkNewInvite(const Receipt& it) {
  it.reply.id("invite_id");
  it.reply.instant("expires_at");
  // The token is new to the app, so only its form can be checked, not its value.
  it.reply.require(CloudInvitationCode::validToken(it.reply.text("token")));
}
// The entry named in the reply must be the second id of the path.
static void checkUnshared(const Receipt& it) {
  it.reply.require(it.reply.text("entry_id") == it.ids[1] && it.reply.truth("unshared"));
}
static void checkTransferred(const Receipt& it) {
  it.reply.require(it.reply.text("owner_id") == it.body.text("account_id"));
}
template<const char* word>
static void checkDone(const Receipt& it) {
  it.reply.require(it.reply.truth(word));
}
// All that differs between kinds, apart from the role that needs consent in needsConsent() and the
// ids that memberId() picks.
struct Kind {
  const char *name, *label;
  const char* path;  // each * an id
  bool needsConsent;
  void (*checkBody)(const CloudMap& body, const Operation& operation);
  void (*checkReceipt)(const Receipt& receipt);
};
// A string literal cannot be a template argument, so checkDone() gets these named arrays.
static constexpr char removed[] = "removed", revoked[] = "revoked", closed[] = "closed";

static constexpr Kind kinds[] = {
    {"create", QT_TR_NOOP("创建家庭"), "/v1/families", true, checkCreate, checkNewFamily},
    {"invite", QT_TR_NOOP("创建邀请"), "/v1/families/*/invites", true, checkInvite, checkNewInvite},
    {"accept", QT_TR_NOOP("加入家庭"), "/v1/invites/accept", true, checkAccept, checkAccepted},
    {"revoke", QT_TR_NOOP("撤销邀请"), "/v1/families/*/invites/*/revoke", false, checkNothing,
     checkDone<revoked>},
    {"role", QT_TR_NOOP("调整成员权限"), "/v1/families/*/members/*/role", false, checkRole, checkNewRole},
    {"profile", QT_TR_NOOP("修改我的称呼"), "/v1/families/*/members/*/profile", true, checkProfile,
     checkNewProfile},
    {"transfer", QT_TR_NOOP("转移管理权"), "/v1/families/*/transfer", false, checkTransfer, checkTransferred},
    {"remove", QT_TR_NOOP("移除成员"), "/v1/families/*/members/*/remove", false, checkNothing,
     checkDone<removed>},
    {"unshare", QT_TR_NOOP("撤回家庭展示"), "/v1/families/*/journal/*/unshare", false, checkVersion,
     checkUnshared},
    {"leave", QT_TR_NOOP("退出家庭"), "/v1/families/*/leave", false, checkNothing, checkDone<removed>},
    {"close", QT_TR_NOOP("关闭家庭"), "/v1/families/*/close", false, checkClose, checkDone<closed>},
};

// Finds the row by name. An unknown kind fails here, before the end of the table could be read as
// a row.
static const Kind& kindOf(const Operation& operation) {
  const auto* kind = std::ranges::find_if(kinds, [&](const Kind& one) { return operation.kind == one.name; });
  require(kind != std::end(kinds));
  return *kind;
}

static Ids idsIn(const Operation& operation) {
  const QStringList pattern = QString(kindOf(operation).path).split('/'),
                    words = operation.write.path.split('/');
  Ids ids;
  // Equal lengths are needed before the loop, which reads both lists with one index.
  require(words.size() == pattern.size());
  for (qsizetype i = 0; i < words.size(); ++i) {
    require(pattern[i] == "*" ? cloudID(words[i]) : pattern[i] == words[i]);
    if (pattern[i] == "*") ids += words[i];
  }
  return ids;
}

// Checks method, key, path and body in turn. A JsonError on the way, such as from a body that does
// not parse, leaves as "invalid_request", so callers have one code to handle.
void Operation::validate() const {
  try {
    require(write.method == "POST" && cloudID(write.key));
    // Called for its checks alone; the ids are not needed here.
    idsIn(*this);
    const Json content = body();
    kindOf(*this).checkBody(CloudMap(content, "invalid_request"), *this);
  } catch (const JsonError&) {
    throw CloudFailure("invalid_request");
  }
}

void Operation::validateReceipt(const Json& reply) const {
  // Named so that the parsed body lives until the check has ended.
  const Json content = body();
  kindOf(*this).checkReceipt({reply, CloudMap(reply), CloudMap(content), idsIn(*this), expected});
}

QString Operation::label() const { return AppText::translate(kindOf(*this).label); }
// value(0) gives an empty string when the path has no ids, as with "create" and "accept".
QString Operation::familyId() const { return idsIn(*this).value(0); }
QString Operation::memberId() const {
  // The second id of other kinds may be an invitation or an entry, so it is read for these two
  // only; "remove" gives none either.
  return kind == "role" || kind == "profile" ? idsIn(*this).value(1) : QString();
}
bool Operation::needsConsent() const {
  // The table says no for "role", because it depends on the body: making somebody a caregiver
  // needs consent, making them a viewer does not.
  return kindOf(*this).needsConsent || (kind == "role" && body().at("role") == Json("caregiver"));
}

// --- New ones

static Operation make(const char* kind, const QString& path, const Json& body = Json::object(),
                      const Operation::Expected& expected = {}) {
  return {kind, CloudWrite::make("POST", path, body), expected};
}
static QString pathOf(const QString& familyId) { return "/v1/families/" + familyId; }

Operation Operation::create(const QString& name, const QString& babyId) {
  // The family's id is made here and not by the service, so the receipt can be compared with it.
  return make("create", "/v1/families",
              {{"id", newCloudID()}, {"name", name.trimmed()}, {"baby_id", babyId}});
}
Operation Operation::invite(const QString& familyId, const QString& role) {
  return make("invite", pathOf(familyId) + "/invites", {{"role", role}, {"care_access", false}});
}
Operation Operation::accept(const QString& token, const CloudInvitePreview& preview) {
  // The token goes into the body; what the preview promised is kept beside it, for checkAccepted()
  // to compare with what was really joined.
  return make("accept", "/v1/invites/accept", {{"token", token}, {"accept", true}},
              {preview.familyId, preview.inviteId, preview.role, preview.careAccess});
}
Operation Operation::revoke(const QString& familyId, const QString& inviteId) {
  return make("revoke", pathOf(familyId) + "/invites/" + inviteId + "/revoke");
}
Operation Operation::setRole(const QString& familyId, const CloudFamilyMember& member, const QString& role) {
  // The version the member was seen with goes along, and checkNewRole() expects the next one.
  return make("role", pathOf(familyId) + "/members/" + member.accountId + "/role",
              {{"role", role}, {"base_version", member.version}});
}
Operation Operation::profile(const QString& familyId, const CloudFamilyMember& member,
                             const QString& displayName, const QString& relationship) {
  // The name may be empty after trimming. The member's present role and care access are kept as
  // the values that must not change.
  return make("profile", pathOf(familyId) + "/members/" + member.accountId + "/profile",
              {{"display_name", displayName.trimmed()},
               {"relationship", relationship},
               {"base_version", member.version}},
              {.role = member.role, .care = member.careAccess});
}
// Makes the change anew on the member as he is now: if it was based on version 3 and he is at 5,
// the new request says 5. Only for "role" and "profile", since every other kind would be taken for
// a profile and its body has no display name.
Operation Operation::of(const CloudFamilyMember& now) const {
  const Json known = body();
  const auto text = [&](const char* key) { return known.at(key).get<QString>(); };
  return kind == "role" ? setRole(familyId(), now, text("role"))
                        : profile(familyId(), now, text("display_name"), text("relationship"));
}
Operation Operation::transfer(const QString& familyId, const QString& accountId) {
  return make("transfer", pathOf(familyId) + "/transfer", {{"account_id", accountId}});
}
Operation Operation::remove(const QString& familyId, const QString& accountId) {
  return make("remove", pathOf(familyId) + "/members/" + accountId + "/remove");
}
Operation Operation::unshare(const QString& familyId, const QString& entryId, qint64 baseVersion) {
  return make("unshare", pathOf(familyId) + "/journal/" + entryId + "/unshare",
              {{"base_version", baseVersion}});
}
Operation Operation::leave(const QString& familyId) { return make("leave", pathOf(familyId) + "/leave"); }
Operation Operation::close(const QString& familyId) {
  return make("close", pathOf(familyId) + "/close", {{"confirm", true}});
}

// --- As it is kept

Operation Operation::fromMap(const Json& map) {
  const CloudMap from(map, "invalid_request");
  // The write is read from the same map, because toMap() lays its fields beside the kind instead
  // of nesting them.
  const Operation operation{
      .kind = from.text("kind"),
      .write = CloudWrite::fromMap(map),
      .expected = {
          .family = from.textOrNone("expected_family"),
          .invite = from.textOrNone("expected_invite"),
          .role = from.textOrNone("expected_role"),
          .care = from.find("expected_care") ? std::optional(from.truth("expected_care")) : std::nullopt}};
  // What was kept is checked again, so an operation that no longer fits its kind is not handed
  // out.
  operation.validate();
  return operation;
}

Json Operation::toMap() const {
  Json map = {{"kind", kind}};
  map.update(write.toMap());
  // The prefix keeps these apart from the fields of the write, which share the map.
  map.update({{"expected_family", expected.family},
              {"expected_invite", expected.invite},
              {"expected_role", expected.role},
              {"expected_care", expected.care}});
  return map;
}
