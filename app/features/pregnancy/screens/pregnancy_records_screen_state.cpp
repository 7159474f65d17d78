/*
 * Loads the sessions and the mother's care records together, but itself builds only the care list.
 * Every change rebuilds that list through showCare(), which keeps the records of the pregnancy
 * stage.
 */
#include "features/pregnancy/screens/pregnancy_records_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/pregnancy/providers/sessions_provider.h"

PregnancyRecordsScreenState::PregnancyRecordsScreenState()
    : LoadingScreenState(sessionsProvider, motherCareRecordsProvider) {
  connect(this, &ScreenState::changed, this, &PregnancyRecordsScreenState::showCare);
  // Fills the list at once, without waiting for the first signal.
  showCare();
}

void PregnancyRecordsScreenState::showCare() {
  std::vector<ListRows::Row> rows;
  for (const auto& record : watch(motherCareRecordsProvider).valueOr({}))
    if (record->stage == MotherCareStage::pregnancy)
      rows.push_back({*record->id, [record] {
                        // The captured shared pointer keeps the record alive until the row's
                        // content is asked for.
                        return QVariantMap{{"title", record->title()},
                                           {"details", record->details("yyyy/MM/dd HH:mm")}};
                      }});
  careRecords.show(std::move(rows));
}

void PregnancyRecordsScreenState::openMotherCare() {
  Navigator::instance().push(std::make_unique<MotherCareScreenState>(MotherCareStage::pregnancy, true));
}
