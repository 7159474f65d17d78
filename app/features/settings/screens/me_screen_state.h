#pragma once
#include "core/navigation/screen_state.h"

// The tab for everything that is not a daily record. In cloud mode the records are kept in the cloud too;
// what the journal on this machine still holds then has rows of its own, while there is something.
class MeScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString babyName READ babyName NOTIFY changed)
  Q_PROPERTY(int homeDestination READ homeDestination NOTIFY changed)
  Q_PROPERTY(bool cloudMode READ cloudMode NOTIFY changed)
  Q_PROPERTY(bool signedIn READ signedIn NOTIFY changed)
  Q_PROPERTY(QString signInDetails READ signInDetails NOTIFY changed)
  Q_PROPERTY(bool hasAccount READ hasAccount NOTIFY changed)
  Q_PROPERTY(QString whereRecordsAre READ whereRecordsAre NOTIFY changed)
  Q_PROPERTY(QString storage READ storage NOTIFY changed)
  Q_PROPERTY(int toReview READ toReview NOTIFY changed)
  Q_PROPERTY(bool syncPaused READ syncPaused NOTIFY changed)
  Q_PROPERTY(QString syncDetails READ syncDetails NOTIFY changed)
  Q_PROPERTY(bool syncNeedsUser READ syncNeedsUser NOTIFY changed)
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
  QString signInDetails();  // what comes of it
  bool hasAccount();        // there is one to look after
  QString whereRecordsAre();
  QString storage();  // the same in a word
  int toReview();     // what the user has to look at before it can be synced
  bool syncPaused();  // by him, or because nobody is signed in to this workspace
  QString syncDetails();
  bool syncNeedsUser();  // and he can see to it in the sync centre
  QString privacyNote();

  bool hasDrafts();
  bool hasRecycleBin();
  bool hasExport();
  QString workspace();  // in which whoever is signed in uses the program; empty: he does not

  Q_INVOKABLE void openSettings();
  Q_INVOKABLE void openPregnancyHistory();
  Q_INVOKABLE void openCommunity();
  Q_INVOKABLE void signIn();
  Q_INVOKABLE void openAccount();
  Q_INVOKABLE void openSync();
  Q_INVOKABLE void openDrafts();
  Q_INVOKABLE void openRecycleBin();
  Q_INVOKABLE Job<> exportJournal();
  Q_INVOKABLE void openCloudExports();
  Q_INVOKABLE void saveHome(int destination);

 private:
  bool exporting = false;
};
