/*
 * Sums up the values a page needs into loading or failed, where one failure outweighs whatever
 * still loads, and reads only the failed ones again on retry.
 */
#include "core/navigation/loading_screen_state.h"

#include <algorithm>

bool LoadingScreenState::any(Value state) {
  return std::ranges::any_of(needed, [state](const auto& value) { return value.state() == state; });
}

bool LoadingScreenState::failed() { return any(Failed) || damaged(); }
bool LoadingScreenState::loading() { return !failed() && any(Loading); }

void LoadingScreenState::retry() {
  for (const auto& value : needed)
    if (const Value state = value.state(); state == Failed || state == Damaged) value.read();
}
