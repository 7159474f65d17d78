#pragma once
#include "core/navigation/screen_state.h"
#include "core/time/clock.h"
#include "features/parenting/models/parenting_record.h"

// How long the baby has been asleep or awake.
class SleepTimer : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool asleep READ asleep NOTIFY changed)
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(QVariantMap card READ card NOTIFY changed)

 public:
  SleepTimer();

  bool asleep() { return sleep() != nullptr; }
  bool busy();
  QVariantMap card();  // { title, badge, value, caption, description, progress }

  Q_INVOKABLE void toggle();

 private:
  std::shared_ptr<const BabySleepRecord> sleep();
  std::optional<Instant> lastWake();  // none when it was so long ago that a sleep must be missing
  void tick();

  Timer minute;
};
