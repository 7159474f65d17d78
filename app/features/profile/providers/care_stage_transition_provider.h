#pragma once
#include "features/profile/services/care_stage_transition.h"

// What a screen holds between opening and saving.
struct CareStageSetupDraft {
  CareStageTransitionSnapshot snapshot;
  QString owner;  // the way the program was used: another one makes the draft stale
};

// The first choice of a stage, and the move from pregnancy to parenting. All screens follow when it is done.
class CareStageSetupController {
 public:
  static std::optional<CareStageSetupDraft> load();  // none when what is stored cannot be read
  static void completeOnboarding(const CareStageSetupDraft& draft, CareStage stage, std::optional<QDate> date,
                                 const QString& name, bool skipDetails);
  static void complete(const CareStageSetupDraft& draft, QDate birthDate, bool useForMother);
};
