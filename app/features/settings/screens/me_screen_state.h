#pragma once
#include "core/navigation/screen_state.h"

// The tab for everything that is not a daily record. In cloud mode the records are kept in the cloud too;
// what the journal on this machine still holds then has rows of its own, while there is something.
class MeScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString babyName READ babyName NOTIFY changed)
  Q_PROPERTY(int homeDestination READ homeDestination NOTIFY changed)
  Q_PROPERTY(bool cloudMode READ cloudMode NOTIFY changed)
  Q_PROPERTY(bool signedIn READ signedIn NOTIFY changed)
  Q_PROPERTY(bool hasAccount READ hasAccount NOTIFY changed)
  Q_PROPERTY(bool syncs READ syncs NOTIFY changed)
  Q_PROPERTY(QString whereRecordsAre READ whereRecordsAre NOTIFY changed)
  Q_PROPERTY(QString signInPromise READ signInPromise NOTIFY changed)
  Q_PROPERTY(QString privacyNote READ privacyNote NOTIFY changed)
  Q_PROPERTY(bool hasDrafts READ hasDrafts NOTIFY changed)
  Q_PROPERTY(bool hasRecycleBin READ hasRecycleBin NOTIFY changed)
  Q_PROPERTY(bool hasExport READ hasExport NOTIFY changed)
  Q_PROPERTY(bool exporting MEMBER exporting NOTIFY changed)
  Q_PROPERTY(QString workspace READ workspace NOTIFY changed)

 public:
  QString babyName();
  int homeDestination();

  bool cloudMode();
  bool signedIn();
  bool hasAccount();  // there is one to look after
  bool syncs();       // by itself; not while nobody is signed in
  QString whereRecordsAre();
  QString signInPromise();
  QString privacyNote();

  bool hasDrafts();
  bool hasRecycleBin();
  bool hasExport();
  QString workspace();  // in which whoever is signed in uses the program; empty: he does not

  Q_INVOKABLE void openSettings();
  Q_INVOKABLE void openPregnancyHistory();
  Q_INVOKABLE void signIn();
  Q_INVOKABLE void openAccount();
  Q_INVOKABLE void openDrafts();
  Q_INVOKABLE void openRecycleBin();
  Q_INVOKABLE Job<> exportJournal();
  Q_INVOKABLE void openCloudExports();
  Q_INVOKABLE void saveHome(int destination);

 private:
  bool exporting = false;
};
