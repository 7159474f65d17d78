/*
 * Each method pushes a newly made page onto the navigator and gives up its ownership; no state is
 * kept here. The mother's care opens for the pregnancy stage explicitly, independent of the
 * current stage.
 */
#include "features/pregnancy/screens/pregnancy_history_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/pregnancy/screens/growth_screen_state.h"
#include "features/pregnancy/screens/pregnancy_records_screen_state.h"

void PregnancyHistoryScreenState::openRecords() {
  Navigator::instance().push(std::make_unique<PregnancyRecordsScreenState>());
}
void PregnancyHistoryScreenState::openGrowth() {
  Navigator::instance().push(std::make_unique<GrowthScreenState>());
}
void PregnancyHistoryScreenState::openMotherCare() {
  Navigator::instance().push(std::make_unique<MotherCareScreenState>(MotherCareStage::pregnancy, true));
}
