#pragma once
#include "core/navigation/screen_state.h"
#include "features/cloud_family/models/cloud_family_member.h"

struct MemberProfile {
  QString displayName, relationship;
};

// What the family calls the account, and who it is to the baby. It closes with a MemberProfile.
class MemberProfileDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool dirty READ dirty NOTIFY changed)
  Q_PROPERTY(QString name MEMBER name NOTIFY changed)
  Q_PROPERTY(QString relationship MEMBER relationship NOTIFY changed)
  Q_PROPERTY(QVariantList relationships READ relationships NOTIFY changed)

 public:
  MemberProfileDialogState(const CloudFamilyMember& member, const MemberProfile& typed)
      : before(member), name(typed.displayName), relationship(typed.relationship) {}

  bool dirty() const { return name != before.displayName || relationship != before.relationship; }
  QVariantList relationships() const;  // { value, label }

  Q_INVOKABLE void save();

 private:
  const CloudFamilyMember before;
  QString name, relationship;
};
