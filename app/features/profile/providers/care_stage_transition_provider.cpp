/*
 * Ties a change of stage to the state in which its screen was opened. load() pairs the stored
 * values with the mode of that moment, and both completing calls hand them to the store with a
 * check that the mode is still the same.
 */
#include "features/profile/providers/care_stage_transition_provider.h"

#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "features/profile/providers/due_date_provider.h"
#include "features/profile/providers/postpartum_provider.h"

// The encoded text holds scope and baby too, so a switch to another cloud baby also makes a draft
// stale.
static QString owner() {
  const auto mode = read(appModeProvider).valueOr({});
  return mode ? mode->encode() : QString();
}

std::optional<CareStageSetupDraft> CareStageSetupController::load() {
  try {
    return {{CareStageTransitionSnapshot::take(), owner()}};
  } catch (const std::exception&) {
    return {};
  }
}

void CareStageSetupController::completeOnboarding(const CareStageSetupDraft& draft, CareStage stage,
                                                  std::optional<QDate> date, const QString& name,
                                                  bool skipDetails) {
  // The store writes the preferences without going through the stage's notifier, which would
  // otherwise keep its old value.
  const auto refresh = qScopeGuard([] { invalidate(careStageProvider); });  // also after a failure
  CareStageTransitionStore::completeOnboarding(draft.snapshot, stage, date, name, skipDetails,
                                               [&] { return owner() == draft.owner; });
}

void CareStageSetupController::complete(const CareStageSetupDraft& draft, QDate birthDate,
                                        bool useForMother) {
  const auto refresh = qScopeGuard([] { invalidate(careStageProvider); });
  CareStageTransitionStore::complete(draft.snapshot, birthDate, useForMother,
                                     [&] { return owner() == draft.owner; });
  // Reached only when the store has not thrown, so a failed move leaves the tab alone.
  shellTabProvider.set(0);
}
