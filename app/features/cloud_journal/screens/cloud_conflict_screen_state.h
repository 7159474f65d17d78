#pragma once
#include "features/cloud_media/widgets/cloud_entry_media.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// An entry that was changed both here and in the cloud: the user keeps one of the two, or a text made of
// both.
class CloudConflictScreenState : public CloudEntryPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool conflicting READ conflicting NOTIFY changed)
  Q_PROPERTY(QVariantMap here READ here NOTIFY changed)
  Q_PROPERTY(QVariantMap cloud READ cloud NOTIFY changed)
  Q_PROPERTY(QString readers READ readers NOTIFY changed)  // empty where both have the same
  Q_PROPERTY(CloudEntryMedia* mediaHere READ entryMediaHere CONSTANT)
  Q_PROPERTY(CloudEntryMedia* mediaInCloud READ entryMediaInCloud CONSTANT)
  Q_PROPERTY(bool deletedInCloud READ deletedInCloud NOTIFY changed)
  Q_PROPERTY(
      bool restores READ restores WRITE setRestores NOTIFY changed)  // although the cloud has deleted it
  Q_PROPERTY(bool keepable READ keepable NOTIFY changed)             // the version of this machine
  Q_PROPERTY(bool mergeable READ mergeable NOTIFY changed)
  Q_PROPERTY(QString merged READ merged WRITE setMerged NOTIFY changed)
  Q_PROPERTY(bool edited READ edited NOTIFY changed)

 public:
  using CloudEntryPageState::CloudEntryPageState;

  bool conflicting() { return seen() != nullptr; }
  QVariantMap here();   // { caption, audience, title, body, attribution }
  QVariantMap cloud();  // the same
  QString readers();    // whom the choice leaves
  CloudEntryMedia* entryMediaHere() { return &mediaHere; }
  CloudEntryMedia* entryMediaInCloud() { return &mediaInCloud; }
  bool deletedInCloud();
  bool restores();
  void setRestores(bool confirmed);
  bool keepable() { return conflicting() && (!deletedInCloud() || restores()); }
  bool mergeable();
  QString merged();
  void setMerged(const QString& now);
  bool edited() const { return beforeMerging && text != *beforeMerging; }

  Q_INVOKABLE Job<> keepThis() { return resolve(CloudConflictChoice::local, false); }
  Q_INVOKABLE Job<> takeCloud() { return resolve(CloudConflictChoice::remote, false); }
  Q_INVOKABLE Job<> merge() { return resolve(CloudConflictChoice::local, true); }

 private:
  std::shared_ptr<const CloudReplica> seen();  // none without a conflict
  Job<> resolve(CloudConflictChoice choice, bool merges);

  std::shared_ptr<const CloudReplica> shown;  // the two that the user has before him
  QString text;                               // the merged one
  std::optional<QString> beforeMerging;
  std::optional<qint64> restoredVersion;  // of the cloud, that the user has confirmed to restore

  CloudEntryMedia mediaHere{*this, scope, [this]() -> std::optional<CloudJournal> {
                              if (const auto both = seen()) return both->desired;
                              return {};
                            }};
  CloudEntryMedia mediaInCloud{*this, scope, [this] {
                                 const auto both = seen();
                                 return both ? both->remote : std::nullopt;
                               }};
};
