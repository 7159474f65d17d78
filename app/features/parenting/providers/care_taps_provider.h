#pragma once
#include <QPointer>

#include "core/navigation/snack_bars.h"
#include "core/state/provider.h"
#include "core/time/clock.h"
#include "features/parenting/models/parenting_record.h"

// What one tap does for the baby. The sleep card, the strip, the sheets and the desktop's shortcuts all do it
// here, so that they decide alike. The value: whether the last tap still counts. Half a second belongs to
// each, so that a double tap neither ends what it has just begun nor presses what has taken the button's
// place.
class CareTaps : public Holder<bool> {
 public:
  CareTaps();

  // Runs the change, unless it comes with the same tap as the last one. Whether it was made; the user learns
  // why not.
  bool tap(QPointer<SnackBars> messages, const std::function<void()>& change);

  void toggleSleep(QPointer<SnackBars> messages);  // the baby falls asleep, or wakes up
  void repeatLastFeeding(QPointer<SnackBars> messages);

 private:
  Timer pause;
};
extern const Provider<CareTaps> careTapsProvider;
