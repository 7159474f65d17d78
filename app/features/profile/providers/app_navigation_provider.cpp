/*
 * Keeps the care stage and the opening destination in the preferences. Each save stores first and
 * publishes afterwards, so a save that throws leaves the published value as it was.
 */
#include "features/profile/providers/app_navigation_provider.h"

#include "core/runtime/preferences.h"

static constexpr auto stageKey = "tandri_care_stage";
static constexpr auto destinationKey = "tandri_home_destination";

Job<std::optional<CareStage>> CareStageNotifier::load() {
  co_return fromStored<CareStage>(Preferences::instance().string(stageKey).value_or(QString()));
}

void CareStageNotifier::save(CareStage stage) {
  Preferences::instance().save(stageKey, storedText(stage));
  setData(stage);
}

Job<int> HomeDestinationNotifier::load() {
  const auto stored = Preferences::instance().integer(destinationKey);
  // An empty optional equals neither number, so a missing value falls through like a stray 5, and
  // both are replaced by a stored 1.
  if (stored == 0 || stored == 1) co_return int(*stored);
  Preferences::instance().save(destinationKey, 1);
  co_return 1;
}

void HomeDestinationNotifier::save(int destination) {
  if (destination != 0 && destination != 1)
    throw std::invalid_argument("no home destination: " + std::to_string(destination));
  Preferences::instance().save(destinationKey, destination);
  setData(destination);
}

const Provider<CareStageNotifier> careStageProvider;
const Provider<HomeDestinationNotifier> homeDestinationProvider;
