#pragma once
#include "core/state/provider.h"
#include "core/time/clock.h"
#include "features/parenting/models/baby_care_record.h"
#include "features/parenting/models/parenting_record.h"
#include "features/parenting/services/parenting_repository.h"

// What one tap does for the baby. The sleep card, the strip, the sheets and the desktop's shortcuts all do it
// here, so that they decide alike. Each tap says what it has stored, above whatever page is shown then, and
// can be taken back.
//
// The value: whether the last tap still counts. Half a second belongs to each, so that a double tap neither
// ends what it has just begun nor presses what has taken the button's place.
class CareTaps : public Holder<bool> {
 public:
  using Change = std::function<void()>;
  // Shows why nothing was stored; without it, a short message does.
  using Refused = std::function<void(const QString& reason)>;

  CareTaps();

  // For buttons that say what was recorded last: when another window has just changed that, a tap does what
  // they said, or nothing.
  void followRecords();

  void toggleSleep();  // the baby falls asleep, or wakes up
  void repeatLastFeeding();

  // A new record; `saved` is what the user reads then. Like all that give it: whether it was stored.
  bool save(ParentingKind kind, const ColumnMap& record, const QString& saved, Refused refused = {});

  bool toggleNursingSide(FeedingType side, Refused refused = {});
  void switchNursingSide();
  bool cancelNursing(Refused refused = {});
  bool finishNursing(Refused refused = {});

  // What stands under the finger has changed: the rest of the tap is not meant for it.
  void hold();
  bool saving() const { return saves; }  // the last tap has done more than that

  // Any other change, unless it comes with the same tap as the last one. `unsaved` is what the user reads
  // when the disk did not take it.
  bool tap(const Change& change, const Refused& refused = {}, const QString& unsaved = {});

 private:
  enum class Button { sleep, feeding, left, right, otherSide };
  bool isPressedAgain(Button button);
  bool run(const Change& change, const Refused& refused, const QString& unsaved);
  void store(ParentingKind kind, const ColumnMap& record, const QString& saved);
  void offerUndo(const QString& saved, Change undo);

  Timer pause, lookAgain, slowHand;
  Button lastPressed = Button::sleep;
  bool follows = false, saves = false;
  std::optional<ParentingData> seenBefore;  // what the buttons said until just now
};
extern const Provider<CareTaps> careTapsProvider;
