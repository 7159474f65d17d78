/*
 * Declares the state behind the audience page of a draft. The form is the single source of the
 * choice: label, dirty and canSave are worked out from it at each reading.
 */
#pragma once
#include "features/cloud_journal/services/resolve_journal_audience.h"
#include "features/cloud_journal/widgets/journal_audience_form.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// Chooses who may read a draft once it is published.
class CloudDraftAudienceScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(JournalAudienceForm* form READ audienceForm CONSTANT)
  Q_PROPERTY(QString label READ label NOTIFY changed)
  Q_PROPERTY(bool canSave READ canSave NOTIFY changed)
  Q_PROPERTY(bool dirty READ dirty NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)

 public:
  // Keeps the choice in the draft; a failure is told here.
  using Save = std::function<void(const ResolvedJournalAudience& audience)>;
  CloudDraftAudienceScreenState(const QString& scope, const CloudJournal& entry, Save keep,
                                bool allowPrivate);

  JournalAudienceForm* audienceForm() { return &form; }
  QString label() const { return form.selection().label(); }
  bool canSave() const;
  bool dirty() const { return !form.selection().matches(draft); }
  QString message() const { return failure ? failure() : QString(); }

  Q_INVOKABLE Job<> save();

 private:
  // A copy from when the page was opened, so dirty() compares with that and not with what may have
  // been stored since.
  const CloudJournal draft;
  const Save keep;
  const bool allowPrivate;
  JournalAudienceForm form;
  // Makes the text when message() is read instead of holding a finished one; an empty function
  // means that nothing has failed.
  std::function<QString()> failure;
};
