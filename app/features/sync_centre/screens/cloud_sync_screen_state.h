#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_workspace/widgets/cloud_page_state.h"

// The sync centre: how a workspace stands with the cloud, and all by which the user drives it.
class CloudSyncScreenState : public CloudPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool enabled READ enabled NOTIFY changed)
  Q_PROPERTY(bool bound READ bound NOTIFY changed)  // the program is used in this workspace
  Q_PROPERTY(bool motherConsent READ motherConsent NOTIFY changed)
  Q_PROPERTY(bool recovering READ recovering NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)  // how the last pass ended; may be empty
  Q_PROPERTY(int careToCheck READ careToCheck NOTIFY changed)
  Q_PROPERTY(bool settingsToCheck READ settingsToCheck NOTIFY changed)
  Q_PROPERTY(int pending READ pending NOTIFY changed)
  Q_PROPERTY(int conflicts READ conflicts NOTIFY changed)
  Q_PROPERTY(int blocked READ blocked NOTIFY changed)
  Q_PROPERTY(ListRows* babies READ babies CONSTANT)
  Q_PROPERTY(ListRows* entriesToCheck READ entriesToCheck CONSTANT)

 public:
  explicit CloudSyncScreenState(const QString& scope, bool reviews = false);
  static Job<QVariant> open(bool reviews = false);  // that of the account signed in

  Q_INVOKABLE bool opensForReview() { return std::exchange(reviews, false); }  // true once

  bool enabled() { return data().status.enabled; }
  bool bound();
  bool motherConsent() { return data().status.motherConsent; }
  bool recovering() { return data().status.recovering; }
  bool syncing() override;
  QString message();
  int careToCheck();
  bool settingsToCheck();
  int pending() { return data().pending(); }
  int conflicts() { return data().conflicts() + careToCheck() + settingsToCheck(); }
  int blocked() { return data().blocked(); }
  ListRows* babies() { return &babyRows; }           // { id, name, details, refused }
  ListRows* entriesToCheck() { return &entryRows; }  // { id, title, details }

  Q_INVOKABLE void sync();
  Q_INVOKABLE Job<> setEnabled(bool on);
  Q_INVOKABLE Job<> setMotherConsent(bool given);
  Q_INVOKABLE void openPreferences();
  Q_INVOKABLE Job<> addBaby();
  Q_INVOKABLE void openBaby(const QString& id);
  Q_INVOKABLE void sendBabyAgain(const QString& id);
  Q_INVOKABLE void openCareRecords();  // of the baby to which those of this machine belong
  Q_INVOKABLE void openEntry(const QString& id);

 private:
  void showRows();

  bool reviews;                    // the user comes for what waits for him
  std::function<QString()> ended;  // how the last run that has ended did
  ListRows babyRows, entryRows;
};
