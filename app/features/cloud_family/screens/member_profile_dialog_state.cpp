/*
 * Lets the account edit its name and relationship in a family and hands both back together.
 */
#include "features/cloud_family/screens/member_profile_dialog_state.h"

#include "core/runtime/composed_word.h"

QVariantList MemberProfileDialogState::relationships() const {
  QVariantList options;
  for (const auto& [key, label] : familyRelationships())
    options += QVariantMap{{"value", key}, {"label", label}};
  return options;
}

void MemberProfileDialogState::save() {
  takeInComposedWord();
  const QString typed = name.trimmed();
  // Counts code points, so an emoji outside the basic plane is one, not two. Beyond 60 the dialog
  // stays open.
  if (typed.toUcs4().size() <= 60) close(QVariant::fromValue(MemberProfile{typed, relationship}));
}
