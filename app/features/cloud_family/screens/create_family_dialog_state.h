#pragma once
#include "core/cloud/cloud_baby.h"
#include "core/navigation/screen_state.h"

struct NewFamily {
  QString name, babyId;
};

// The name of a new family, and the baby that it is around. It closes with a NewFamily.
class CreateFamilyDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QVariantList babies READ babies CONSTANT)
  Q_PROPERTY(bool dirty READ dirty NOTIFY changed)
  Q_PROPERTY(QString name MEMBER name NOTIFY changed)
  Q_PROPERTY(QString baby MEMBER baby NOTIFY changed)
  Q_PROPERTY(QString nameError READ nameError NOTIFY changed)

 public:
  explicit CreateFamilyDialogState(std::vector<CloudBaby> choice);

  QVariantList babies() const;  // { value, label }
  bool dirty() const { return !name.isEmpty(); }
  QString nameError() const { return nameless && !hasName() ? tr("请填写家庭名称") : QString(); }

  Q_INVOKABLE void create();

 private:
  bool hasName() const { return !name.trimmed().isEmpty(); }

  const std::vector<CloudBaby> choice;
  QString name, baby;
  bool nameless = false;  // when it was to be created
};
