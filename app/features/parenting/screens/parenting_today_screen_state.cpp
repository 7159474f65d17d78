#include "features/parenting/screens/parenting_today_screen_state.h"

#include "features/parenting/services/parenting_insights.h"

ParentingTodayScreenState::ParentingTodayScreenState() {
  connect(this, &ScreenState::changed, this, &ParentingTodayScreenState::showLatest);
  showLatest();
}

void ParentingTodayScreenState::showLatest() { rows.show(rowsOf(ParentingInsights::latest(data(), 3))); }
