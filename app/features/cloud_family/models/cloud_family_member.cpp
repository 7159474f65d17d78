/*
 * Reads a family member from the service's JSON and gives role and relationship keys the words a
 * user sees. One table of relationships serves the choices offered, the lookup of a label and the
 * check in fromMap(), so a row added there is offered and accepted alike. Members whose values
 * contradict each other are refused while they are read.
 */
#include "features/cloud_family/models/cloud_family_member.h"

#include "core/cloud/cloud_family.h"
#include "core/cloud/cloud_map.h"
#include "core/l10n/app_text.h"

static constexpr struct {
  const char *key, *label;
} relationships[] = {
    {"unspecified", QT_TR_NOOP("暂不设置")},
    {"mother", QT_TR_NOOP("妈妈")},
    {"father", QT_TR_NOOP("爸爸")},
    {"grandmother", QT_TR_NOOP("祖母 / 外祖母")},
    {"grandfather", QT_TR_NOOP("祖父 / 外祖父")},
    {"relative", QT_TR_NOOP("亲人")},
    {"caregiver", QT_TR_NOOP("照护人员")},
    {"other", QT_TR_NOOP("其他")},
};

std::vector<FamilyRelationship> familyRelationships() {
  std::vector<FamilyRelationship> all;
  for (const auto& [key, label] : relationships) all.push_back({key, AppText::translate(label)});
  return all;
}
QString familyRelationshipLabel(const QString& key) {
  const auto* known = std::ranges::find_if(relationships, [&](const auto& one) { return key == one.key; });
  // An unknown key gives an empty string instead of a label.
  return known == std::end(relationships) ? QString() : AppText::translate(known->label);
}
bool isFamilyRelationship(const QString& key) {
  return std::ranges::any_of(relationships, [&](const auto& one) { return key == one.key; });
}

QString familyRoleLabel(const QString& role) {
  if (role == "owner") return AppText::translate("管理者");
  // Whatever is neither "owner" nor "caregiver" is shown as read-only.
  return role == "caregiver" ? AppText::translate("共同照护者") : AppText::translate("亲友（只读）");
}
QString familyRoleDetails(const QString& role) {
  return role == "viewer" ? AppText::translate("可以查看家庭分享的成长记录，不能发布或管理成员。")
                          : AppText::translate("可以查看共享成长记录，并发布与修改自己的日记。");
}

QString CloudFamilyMember::name() const { return plainName(displayName).simplified(); }
QString CloudFamilyMember::label() const {
  const QString known = name();
  // Without a usable name the first eight characters of the account id stand in for it.
  return known.isEmpty() ? AppText::translate("成员 {0}", {shortId()}) : known;
}

CloudFamilyMember CloudFamilyMember::fromMap(const Json& map) {
  const CloudMap from(map);
  const CloudFamilyMember member{
      .accountId = from.id("account_id"),
      .role = from.oneOf("role", {"owner", "caregiver", "viewer"}),
      .careAccess = from.truth("care_access"),
      .displayName = from.textOrNone("display_name").value_or(QString()),
      .relationship = from.textOrNone("relationship").value_or("unspecified"),
      .version = from.find("version") ? from.integer("version", 1) : 1,
  };
  // The length counts code points: an emoji that takes two UTF-16 units in a QString counts as one
  // of the 60. A viewer can never have care access.
  from.require(member.displayName.toUcs4().size() <= 60 && isFamilyRelationship(member.relationship) &&
               !(member.careAccess && member.role == "viewer"));
  return member;
}
