/*
 * Keeps the care stage and the home destination in the preferences, under one key each. Both
 * save() methods write first and call setData() afterwards, so a refused write throws and the old
 * state stays in force.
 */
#include "features/shell/providers/app_navigation_provider.h"

#include "core/runtime/preferences.h"

static constexpr auto stageKey = "tandri_care_stage";
static constexpr auto destinationKey = "tandri_home_destination";

static void store(const char* key, const Json& value, const char* failure) {
  if (!Preferences::instance().set(key, value)) throw std::runtime_error(failure);
}

Job<std::optional<CareStage>> CareStageNotifier::load() {
  co_return fromStored<CareStage>(Preferences::instance().string(stageKey).value_or(QString()));
}

void CareStageNotifier::save(CareStage stage) {
  store(stageKey, storedText(stage), "Could not persist care stage");
  setData(stage);
}

Job<int> HomeDestinationNotifier::load() {
  const auto stored = Preferences::instance().integer(destinationKey);
  // A missing number, or one such as 7, is replaced by 1 and written back; if that write is
  // refused, the load fails with it.
  if (stored == 0 || stored == 1) co_return int(*stored);
  store(destinationKey, 1, "Could not persist initial destination");
  co_return 1;
}

void HomeDestinationNotifier::save(int destination) {
  if (destination != 0 && destination != 1)
    throw std::invalid_argument("no home destination: " + std::to_string(destination));
  store(destinationKey, destination, "Could not persist destination");
  setData(destination);
}
