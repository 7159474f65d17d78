/*
 * Declares what QML sees of the tab: properties to show and methods to call, with changed() as the
 * one signal for them.
 */
#pragma once
#include "core/navigation/screen_state.h"

// The tab for everything that is not a daily record.
class MeScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString babyName READ babyName NOTIFY changed)
  Q_PROPERTY(int homeDestination READ homeDestination NOTIFY changed)
  Q_PROPERTY(bool exporting MEMBER exporting NOTIFY changed)

 public:
  QString babyName();
  int homeDestination();

  Q_INVOKABLE void openSettings();
  Q_INVOKABLE void openPregnancyHistory();
  Q_INVOKABLE void openDrafts();
  Q_INVOKABLE void openRecycleBin();
  Q_INVOKABLE Job<> exportJournal();
  Q_INVOKABLE void saveHome(int destination);

 private:
  // True from the start of exportJournal() to its end, failed or not; changed() is emitted at
  // both.
  bool exporting = false;
};
