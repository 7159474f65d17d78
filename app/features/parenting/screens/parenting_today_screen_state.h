#pragma once
#include "features/parenting/screens/parenting_screen_state.h"

class ParentingTodayScreenState : public ParentingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(ListRows* latest READ latest CONSTANT)

 public:
  ParentingTodayScreenState();

  ListRows* latest() { return &rows; }  // for a ParentingEventGroup

 private:
  void showLatest();

  ListRows rows;
};
