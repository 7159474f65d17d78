/*
 * Runs the first setup and the move to parenting against a draft taken earlier. The draft holds a
 * snapshot and the encoded mode as its owner; when it comes back, the store receives the snapshot
 * together with a check that the owner is still the same. The providers that show the changed data
 * are invalidated afterwards, however the change ended.
 */
#include "features/shell/providers/care_stage_transition_provider.h"

#include "features/mother/providers/postpartum_provider.h"
#include "features/parenting/providers/baby_birth_date_provider.h"
#include "features/pregnancy/providers/due_date_provider.h"
#include "features/shell/providers/app_mode_provider.h"
#include "features/shell/providers/app_navigation_provider.h"
#include "features/shell/providers/baby_profile_provider.h"

static QString owner() {
  const auto mode = read(appModeProvider).valueOr({});
  return mode ? mode->encode() : QString();
}

CareStageSetupDraft CareStageSetupController::load() {
  return {CareStageTransitionSnapshot::take(), owner()};
}

// Also after a failure: a part of the change may be stored.
template<class Change>
static void save(const CareStageSetupDraft& draft, Change change) {
  // A destructor does this so that it also runs when change() throws; the exception still reaches
  // the caller.
  struct Refresh {
    ~Refresh() {
      invalidate(babyProfileProvider);
      invalidate(dueDateProvider);
      invalidate(babyBirthDateProvider);
      invalidate(postpartumStartDateProvider);
      invalidate(careStageProvider);
    }
  } const refresh;
  // Handed over as a function and not as a result, so the mode is read when the store asks.
  change([&draft] { return owner() == draft.owner; });
}

void CareStageSetupController::completeOnboarding(const CareStageSetupDraft& draft, CareStage stage,
                                                  std::optional<QDate> date, const QString& name,
                                                  bool skipDetails) {
  save(draft, [&](const auto& current) {
    CareStageTransitionStore::completeOnboarding(draft.snapshot, stage, date, name, skipDetails, current);
  });
}

void CareStageSetupController::complete(const CareStageSetupDraft& draft, QDate birthDate,
                                        bool useForMother) {
  save(draft, [&](const auto& current) {
    CareStageTransitionStore::complete(draft.snapshot, birthDate, useForMother, current);
    // Reached only when the store has not thrown, so a failed move leaves the tab alone.
    shellTabProvider.set(0);
  });
}
