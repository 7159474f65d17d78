#pragma once
#include "core/navigation/screen_state.h"
#include "core/time/clock.h"
#include "features/parenting/models/nursing_timer_state.h"
#include "features/parenting/models/parenting_record.h"

// What runs right now in the baby's care: a breast-feeding, or else a sleep.
class LiveTimer : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(int tab MEMBER tab NOTIFY changed)  // that of the shell; the first one shows the sleep itself
  Q_PROPERTY(bool nursing READ nursing NOTIFY changed)
  Q_PROPERTY(bool sleeping READ sleeping NOTIFY changed)
  Q_PROPERTY(bool paused READ paused NOTIFY changed)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString clock READ clock NOTIFY changed)  // of the breast-feeding

 public:
  LiveTimer();

  bool nursing() { return session().hasSession(); }
  bool sleeping() { return sleep() != nullptr; }
  bool paused() { return nursing() && !session().running(); }
  QString title();
  QString clock();

  Q_INVOKABLE void open();
  Q_INVOKABLE void switchSide();
  Q_INVOKABLE void finish();
  Q_INVOKABLE void wake();

 private:
  bool parenting();
  NursingTimerState session();                     // empty when there is none to show
  std::shared_ptr<const BabySleepRecord> sleep();  // likewise
  void tick();

  int tab = 0;
  Timer second;
};
