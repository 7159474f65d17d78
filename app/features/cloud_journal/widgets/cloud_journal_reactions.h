#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "core/navigation/screen_state.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_workspace/models/cloud_journal_reactions.h"

// What the family has left on a shared entry, and the reader's own.
class CloudJournalReactions : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString entry MEMBER entry WRITE setEntry NOTIFY changed)
  Q_PROPERTY(QString family MEMBER family WRITE setFamily NOTIFY changed)
  Q_PROPERTY(QString shared MEMBER shared WRITE setShared NOTIFY changed)  // the family it has in the cloud
  Q_PROPERTY(bool loading MEMBER loading NOTIFY changed)
  Q_PROPERTY(bool unavailable MEMBER unavailable NOTIFY changed)  // until the service shares the entry
  Q_PROPERTY(bool busy MEMBER busy NOTIFY changed)
  Q_PROPERTY(QVariantList stickers READ stickers NOTIFY changed)  // { value, label }
  Q_PROPERTY(QString own READ own NOTIFY changed)                 // the reader's, or none
  Q_PROPERTY(QString names READ names NOTIFY changed)

 public:
  CloudJournalReactions();
  void setEntry(const QString& id);
  void setFamily(const QString& id);
  void setShared(const QString& familyId);
  Q_INVOKABLE Job<> react(QString reaction);  // the own one again takes it back

 private:
  QVariantList stickers() const;
  QString own() const { return summary ? summary->viewerReaction : QString(); }
  QString names();
  QString nameOf(const QString& account);
  Job<> load();
  void fail(const CloudFailure& failure);

  QString entry, family, shared;
  std::optional<CloudJournalReactionSummary> summary;
  int asked = 0;  // only the answer to the newest request counts
  bool loading = true, unavailable = false, busy = false;
  std::shared_ptr<CloudSignIn> cloud;
  FamilyMembersNotifier members;
};
