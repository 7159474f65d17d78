#pragma once
#include "core/navigation/screen_state.h"

// What is noted about the baby with one tap.

class QuickFeedingSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")

 public:
  explicit QuickFeedingSheetState(bool nursing) : preferNursingTab(nursing) {}
  const bool preferNursingTab;
};
class QuickDiaperSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
};
void showQuickFeedingSheet(bool preferNursingTab = false);
void showQuickDiaperSheet();
