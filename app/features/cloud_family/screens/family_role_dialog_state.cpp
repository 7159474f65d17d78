/*
 * Offers the two roles that can be given, caregiver and viewer; "owner" is not among them. An
 * empty member name means an invitation, which changes the title and the rows.
 */
#include "features/cloud_family/screens/family_role_dialog_state.h"

#include "features/cloud_family/models/cloud_family_member.h"

QString FamilyRoleDialogState::title() const {
  return member.isEmpty() ? tr("邀请家人") : AppText::translate("调整 {0} 的权限", {member});
}

QVariantList FamilyRoleDialogState::roles() const {
  // An invitation explains each role and has no mark; for a member the role in force is marked and
  // the explanation left out.
  const auto option = [&](const QString& value, const QString& details) {
    const char* const mark = value == role ? "radio_button_checked" : "radio_button_unchecked";
    return QVariantMap{{"value", value},
                       {"label", familyRoleLabel(value)},
                       {"details", member.isEmpty() ? details : QString()},
                       {"icon", member.isEmpty() ? "" : mark}};
  };
  return {option("caregiver", tr("查看共享成长内容，发布与修改自己的日记")),
          option("viewer", tr("仅查看明确分享的成长内容"))};
}
