#pragma once
#include "core/navigation/screen_state.h"

// What somebody may do in a family: of whom is invited, or of a member, with the role that is in force. It
// closes with the role.
class FamilyRoleDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QVariantList roles READ roles NOTIFY changed)

 public:
  FamilyRoleDialogState() = default;
  FamilyRoleDialogState(const QString& member, const QString& role) : member(member), role(role) {}

  QString title() const;
  QVariantList roles() const;  // { value, label, details, icon }

 private:
  const QString member, role;
};
