#pragma once
#include "core/navigation/screen_state.h"

// Asks for the name under which the account writes in the community. Closes with it.
class CommunityNicknameDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString name MEMBER name NOTIFY changed)
  Q_PROPERTY(bool dirty READ dirty NOTIFY changed)

 public:
  explicit CommunityNicknameDialogState(const QString& name) : saved(name), name(name) {}

  bool dirty() const { return name != saved; }

 private:
  const QString saved;
  QString name;
};
