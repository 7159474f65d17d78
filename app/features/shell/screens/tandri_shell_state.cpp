/*
 * Decides what fills the window: a failure, a wait, the onboarding or one of the tabs. The checks
 * build on each other in that order, and the later ones dereference provider values only because
 * the earlier ones have ruled out their absence. Pages are made when first asked for and kept
 * while their key allows it. Other screens switch tabs through shellTabProvider, whose request is
 * used up at once.
 */
#include "features/shell/screens/tandri_shell_state.h"

#include "core/navigation/navigator.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_journal/screens/cloud_workspace_screen_state.h"
#include "features/cloud_mode/providers/cloud_mode_provider.h"
#include "features/cloud_mode/screens/cloud_mode_locked_screen_state.h"
#include "features/community/screens/community_screen_state.h"
#include "features/journal/screens/journal_screen_state.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/screens/parenting_screen_state.h"
#include "features/pregnancy/screens/home_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/settings/screens/me_screen_state.h"
#include "features/shell/screens/records_hub_screen_state.h"
#include "features/shell/screens/stage_onboarding_screen_state.h"

using namespace std::chrono_literals;

static constexpr int memories = 2;  // the tab

TandriShellState::TandriShellState() {
  listen(this, shellTabProvider, [this](const auto&, std::optional<int> wanted) {
    if (!wanted) return;
    selectTab(*wanted);
    // Emptying the request lets the same tab be asked for again later. If this calls the listener
    // once more, the check for a missing value ends it.
    shellTabProvider.set({});
  });
  // When the time is up, changed has the view ask loading() again, so a family that does not
  // answer cannot hold up the questions for longer than this.
  connect(&patience, &Timer::timeout, this, &TandriShellState::changed);
  patience.once(8s);
}

bool TandriShellState::failed() {
  return watch(homeDestinationProvider).failed() || watch(careStageProvider).failed();
}

bool TandriShellState::loading() {
  return !failed() &&
         (!watch(homeDestinationProvider).value || !watch(careStageProvider).value || awaitsFamily());
}

// Whether another machine of the family may still answer what this one would ask.
bool TandriShellState::awaitsFamily() {
  const auto mode = watch(appModeProvider).valueOr({});
  // Waits only in cloud mode without a stage, and only until the family settings are read, the
  // account is locked or the time is up. The stage value is dereferenced unchecked: loading()
  // calls this last, after making sure that it exists.
  return mode && mode->cloud() && !*watch(careStageProvider).value && patience.running() &&
         !watch(familySettingsReadProvider) && !watch(cloudModeLockedProvider);
}

ScreenState* TandriShellState::onboarding() {
  // An existing value that holds no stage is the one case that leads to the questions.
  if (failed() || loading() || *watch(careStageProvider).value) return nullptr;
  if (!asking) asking = std::make_unique<StageOnboardingScreenState>();
  return asking.get();
}

int TandriShellState::tab() {
  if (failed() || loading() || onboarding()) return -1;
  // Destination 0 opens the memories, tab 2, and 1 opens tab 0. It is read only while nothing is
  // selected, so a later change of the setting does not move the user.
  if (!selected) selected = *watch(homeDestinationProvider).value == 0 ? memories : 0;
  return *selected;
}

void TandriShellState::selectTab(int index) {
  // While no tab is on show tab() gives -1, and a valid index is still accepted: it is then
  // selected already when the pages appear, and the home destination no longer decides.
  if (index == tab() || index < 0 || index >= int(pages.size())) return;
  selected = index;
  Navigator::instance().snackBars()->endOffers();  // as when a page opens
  emit changed();
}

bool TandriShellState::tapped() { return watch(careTapsProvider); }

// The community is for everybody, and stays: who was asked to sign in there goes on with what they wanted.
ScreenState* TandriShellState::page(int index) {
  // The exchange stores the new key and returns the old one, so the pages are gone through only
  // when the key has changed.
  if (const QString key = pageKey(); std::exchange(pagesFor, key) != key) {
    const QString now = space();
    const bool moved = std::exchange(spaceOfPages, now) != now;
    for (auto& page : pages)
      if (page && (moved ? !qobject_cast<CommunityScreenState*>(page.get()) : &page == &pages[memories]))
        page.release()->deleteLater();  // after its view, which goes in this turn too
  }
  auto& page = pages.at(size_t(index));
  if (!page) page = makePage(index);
  return page.get();
}

std::unique_ptr<ScreenState> TandriShellState::makePage(int index) {
  const CareStage stage = watch(careStageProvider).valueOr({}).value_or(CareStage::pregnancy);
  switch (index) {
    case 0:
      if (stage == CareStage::parenting) return ParentingScreenState::of(ParentingView::today);
      return std::make_unique<HomeScreenState>();
    case 1:
      return std::make_unique<RecordsHubScreenState>(stage);
    case memories:
      // The lock is asked before the mode, so it replaces the memories in either mode.
      if (watch(cloudModeLockedProvider)) return std::make_unique<CloudModeLockedScreenState>();
      if (const auto mode = watch(appModeProvider).valueOr({}); mode && mode->cloud())
        return std::make_unique<CloudWorkspaceScreenState>(*mode->scope, *mode->baby, true);
      return std::make_unique<JournalScreenState>();
    case 3:
      return std::make_unique<CommunityScreenState>();
    default:
      return std::make_unique<MeScreenState>();
  }
}

// With what was typed in their pages, which a locked account leaves alone.
QString TandriShellState::space() {
  const auto stage = watch(careStageProvider).valueOr({});
  // A missing mode is encoded like the default one, so storing that default does not count as a
  // move.
  return (stage ? storedText(*stage) : QString()) +
         watch(appModeProvider).valueOr({}).value_or(AppMode{}).encode();
}

// The lock is added here and not in space(), so that locking changes the key without looking like
// a move to page().
QString TandriShellState::pageKey() { return space() + (watch(cloudModeLockedProvider) ? " locked" : ""); }

void TandriShellState::retry() {
  // These two are the providers that failed() looks at.
  invalidate(homeDestinationProvider);
  invalidate(careStageProvider);
}
