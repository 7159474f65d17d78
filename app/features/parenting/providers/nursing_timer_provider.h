#pragma once
#include "core/db/records.h"
#include "core/state/provider.h"
#include "features/parenting/models/nursing_timer_state.h"

// Counts a breast-feeding. It goes on while the program is closed.
class NursingTimerNotifier : public DerivedHolder<NursingTimerState> {
 public:
  NursingTimerNotifier();

  void toggleSide(FeedingType side);  // starts it, or pauses the one that runs
  void switchOtherSide();
  void cancel();
  void resume(const NursingTimerState& session);  // as it was; one that has begun since goes on with it

  // Gives the saved record, or none when nothing was counted. If it cannot be saved, the timer stays as it
  // is.
  std::optional<BabyFeedingRecord> finishAndSave();

 private:
  void replace(const NursingTimerState& next);  // nothing changes when the disk does not take it
  bool keep(const NursingTimerState& next);     // counts at once; false when the disk did not take it
  bool write();

  bool refused = false;  // what counts is not on the disk yet
};
extern const Provider<NursingTimerNotifier> nursingTimerProvider;

struct BreastSideMemory {
  std::shared_ptr<const BabyFeedingRecord> last;  // none before the first breast-feeding
  FeedingType suggested;                          // the side to begin with now
};
BreastSideMemory resolveBreastSideMemory(const Records<BabyFeedingRecord>& feedings,
                                         const NursingTimerState& timer);
