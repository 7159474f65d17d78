#pragma once
#include "core/navigation/loading_screen_state.h"
#include "core/time/clock.h"
#include "features/parenting/services/parenting_repository.h"

enum class ParentingView { today, records, growth };

// What the three pages of the baby share: its records, and texts that go with the minute.
class ParentingScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")

 public:
  static std::unique_ptr<ParentingScreenState> of(ParentingView view);

  Q_INVOKABLE void refresh();

 protected:
  ParentingScreenState();
  ParentingData data();  // watched; empty until it is there
  QString babyName();

 private:
  Timer minute;
};
