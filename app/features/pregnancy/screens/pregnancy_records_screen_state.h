#pragma once
#include "core/navigation/loading_screen_state.h"
#include "core/state/list_rows.h"

// What has been recorded during the pregnancy: the kicks, and the mother's care.
class PregnancyRecordsScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(ListRows* care READ care CONSTANT)
  Q_PROPERTY(int view MEMBER view NOTIFY viewChanged)  // 0: the history, 1: the trend, 2: the mother's care

 public:
  PregnancyRecordsScreenState();

  ListRows* care() { return &careRecords; }  // { title, details }

  int view = 0;

  Q_INVOKABLE void openMotherCare();

 signals:
  void viewChanged();

 private:
  void showCare();

  ListRows careRecords;
};
