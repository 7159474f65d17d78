/*
 * Keeps the record pages of one care stage and takes the tab on show from a shared provider. A
 * page is built when it is first asked for and then stays, so switching tabs does not rebuild it.
 */
#include "features/shell/screens/records_hub_screen_state.h"

#include "features/parenting/screens/parenting_screen_state.h"
#include "features/pregnancy/screens/growth_screen_state.h"
#include "features/pregnancy/screens/pregnancy_records_screen_state.h"
#include "features/profile/providers/app_navigation_provider.h"

int RecordsHubScreenState::tab() { return watch(recordsSubTabProvider) == 1 ? 1 : 0; }

void RecordsHubScreenState::selectTab(int index) { recordsSubTabProvider.set(index); }

ScreenState* RecordsHubScreenState::page(int index) {
  auto& page = pages.at(size_t(index));
  // The array's pointers use another deleter than the result of makePage(), so ownership has to
  // move through release().
  if (!page) page.reset(makePage(index).release());
  return page.get();
}

std::unique_ptr<ScreenState> RecordsHubScreenState::makePage(int index) const {
  if (parenting())
    return ParentingScreenState::of(index == 1 ? ParentingView::growth : ParentingView::records);
  if (index == 1) return std::make_unique<GrowthScreenState>();
  return std::make_unique<PregnancyRecordsScreenState>();
}
