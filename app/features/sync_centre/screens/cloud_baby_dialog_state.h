#pragma once
#include "core/cloud/cloud_failure.h"
#include "core/navigation/screen_state.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"

// The profile of a baby, new or changed. It closes with `true` as soon as that is stored.
class CloudBabyDialogState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool isNew READ isNew CONSTANT)
  Q_PROPERTY(bool dirty READ dirty NOTIFY changed)
  Q_PROPERTY(QString name MEMBER name NOTIFY changed)
  Q_PROPERTY(QString gender MEMBER gender NOTIFY changed)        // unknown, boy or girl
  Q_PROPERTY(QString birthDate MEMBER birthDate NOTIFY changed)  // "2025-03-01", or empty
  Q_PROPERTY(QString dueDate MEMBER dueDate NOTIFY changed)
  Q_PROPERTY(QString nameError READ nameError NOTIFY changed)
  Q_PROPERTY(QString failure READ failure NOTIFY changed)

 public:
  explicit CloudBabyDialogState(const QString& scope, const std::optional<CloudBaby>& baby = {});

  bool isNew() const { return !baby; }
  bool dirty() const { return fields() != before; }
  QString nameError() const { return nameless && !hasName() ? tr("请填写宝宝昵称") : QString(); }
  QString failure() const;

  Q_INVOKABLE Job<> pickBirthDate();
  Q_INVOKABLE Job<> pickDueDate();
  Q_INVOKABLE void save();

 private:
  bool hasName() const { return !name.trimmed().isEmpty() && name.trimmed().toUcs4().size() <= 60; }
  QStringList fields() const { return {name, gender, birthDate, dueDate}; }
  void follow(const CloudBaby& profile);

  const QString scope;
  std::optional<CloudBaby> baby;
  QString name, gender = "unknown", birthDate, dueDate;
  QStringList before;     // as they are stored
  bool nameless = false;  // when it was to be saved
  std::optional<CloudFailure> refusal;
};
