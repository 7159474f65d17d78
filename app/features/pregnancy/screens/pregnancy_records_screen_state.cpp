#include "features/pregnancy/screens/pregnancy_records_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/pregnancy/providers/sessions_provider.h"

PregnancyRecordsScreenState::PregnancyRecordsScreenState() : LoadingScreenState(sessionsProvider) {
  connect(this, &ScreenState::changed, this, &PregnancyRecordsScreenState::showCare);
  showCare();
}

static QVariantMap content(const MotherCareRecord& record) {
  const auto isBlank = [](const std::optional<QString>& text) { return !text || text->trimmed().isEmpty(); };
  return {{"title", label(record.type) + (isBlank(record.value) ? QString() : " · " + *record.value)},
          {"details", record.recordTime.toString("yyyy/MM/dd HH:mm") +
                          (isBlank(record.note) ? QString() : "\n" + *record.note)}};
}

void PregnancyRecordsScreenState::showCare() {
  std::vector<ListRows::Row> rows;
  for (const auto& record : watch(motherCareRecordsProvider).valueOr({}))
    if (record->stage == MotherCareStage::pregnancy)
      rows.push_back({*record->id, [record] { return content(*record); }});
  careRecords.show(std::move(rows));
}

void PregnancyRecordsScreenState::openMotherCare() {
  Navigator::instance().push(std::make_unique<MotherCareScreenState>(MotherCareStage::pregnancy, true));
}
