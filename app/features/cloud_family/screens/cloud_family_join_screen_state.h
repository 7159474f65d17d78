#pragma once
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// Joins a family by the code of an invitation, in two steps: what it offers is shown before it is accepted.
// The page closes with `true` once the account belongs to the family.
class CloudFamilyJoinScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString code READ code WRITE setCode NOTIFY changed)
  Q_PROPERTY(QString error READ error NOTIFY changed)
  Q_PROPERTY(bool offered READ isOffered NOTIFY changed)  // the second step
  Q_PROPERTY(QVariantMap offer READ offer NOTIFY changed)
  Q_PROPERTY(bool held READ held NOTIFY changed)  // another change of a family comes first
  Q_PROPERTY(bool ready READ ready NOTIFY changed)
  Q_PROPERTY(bool joining READ joining NOTIFY changed)
  Q_PROPERTY(QString action READ action NOTIFY changed)  // what the main button says

 public:
  explicit CloudFamilyJoinScreenState(const QString& scope);

  QString code() const { return typed; }
  void setCode(const QString& code);
  QString error() const { return failure ? failure() : QString(); }
  bool isOffered() const { return preview.has_value(); }
  QVariantMap offer() const;  // { family, baby, role, details, care }
  bool held();
  bool ready();
  bool joining() const { return step == Step::accept; }
  QString action();

  Q_INVOKABLE void paste();
  Q_INVOKABLE Job<> proceed();  // checks the code, or joins
  Q_INVOKABLE void goBack();    // to the first step

 signals:
  void stepChanged();

 private:
  enum class Step { none, check, accept };

  Job<> check();
  Job<> accept();
  void show(std::optional<CloudInvitePreview> next, std::function<QString()> message = {});
  void followRefusal();

  QString typed;
  std::function<QString()> failure;  // what it says, in the language of the moment
  std::optional<CloudInvitePreview> preview;
  QString token;  // that it was read with
  Step step = Step::none;
  QString refused;  // the key of the acceptance that the service has refused
};
