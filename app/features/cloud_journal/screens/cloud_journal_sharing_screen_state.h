#pragma once
#include "features/cloud_journal/services/resolve_journal_audience.h"
#include "features/cloud_journal/widgets/journal_audience_form.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// Who reads one published entry. Its author chooses that here; the owner of the family that reads it can take
// it out of there.
class CloudJournalSharingScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString missing READ missing NOTIFY changed)  // why there is nothing to choose; else empty
  Q_PROPERTY(bool mine READ mine NOTIFY changed)
  Q_PROPERTY(QString label READ label NOTIFY changed)
  Q_PROPERTY(QString name READ name NOTIFY changed)
  Q_PROPERTY(QString body READ body NOTIFY changed)
  Q_PROPERTY(QVariantMap attribution READ attribution NOTIFY changed)
  Q_PROPERTY(QVariantMap visibility READ visibility NOTIFY changed)  // as JournalVisibilityPanel has it

  Q_PROPERTY(JournalAudienceForm* form READ audienceForm CONSTANT)
  Q_PROPERTY(bool editable READ editable NOTIFY changed)
  Q_PROPERTY(bool dirty READ dirty NOTIFY changed)
  Q_PROPERTY(bool canSave READ canSave NOTIFY changed)
  Q_PROPERTY(bool saving MEMBER saving NOTIFY changed)
  Q_PROPERTY(bool stale MEMBER stale NOTIFY changed)  // the entry has changed since it was shown
  Q_PROPERTY(QString message READ message NOTIFY changed)
  Q_PROPERTY(bool canWithdraw READ canWithdraw NOTIFY changed)

 public:
  CloudJournalSharingScreenState(const QString& scope, const QString& entryId);

  JournalAudienceForm* audienceForm() { return &form; }

  Q_INVOKABLE Job<> save();
  Q_INVOKABLE Job<> reload();
  Q_INVOKABLE Job<> withdraw();
  Q_INVOKABLE void openSync();

 private:
  QString missing();
  bool mine();
  QString label();
  QString name();
  QString body();
  QVariantMap attribution();
  QVariantMap visibility();
  bool editable();
  bool dirty() const { return base && !form.selection().matches(base->desired); }
  bool canSave();
  QString message() const { return failure ? failure() : QString(); }
  bool canWithdraw();

  bool revoked();  // the family no longer takes it: it can only be taken back
  void follow();
  void take(const CloudReplica& replica);
  void fail(const std::exception& error);
  Job<> change(CloudReplica chosenFor, JournalAudienceSelection selection);

  JournalAudienceForm form;
  std::optional<CloudReplica> base;  // to which the choice belongs
  bool saving = false, stale = false;
  std::function<QString()> failure;
};
