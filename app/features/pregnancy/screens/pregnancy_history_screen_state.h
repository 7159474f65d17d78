#pragma once
#include "core/navigation/screen_state.h"

// Leads to what was recorded during pregnancy, whatever the care stage is now.
class PregnancyHistoryScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT

 public:
  Q_INVOKABLE void openRecords();
  Q_INVOKABLE void openGrowth();
  Q_INVOKABLE void openMotherCare();
};
