/*
 * Offers the companion bridge a list of shortcuts and carries out the one it sends back. The
 * constructor links both directions: actionAsked leads to run(), and each changed signal publishes
 * items() again. The ids tie the two together, so a new shortcut needs an entry in items() and a
 * branch in run().
 */
#include "features/shell/screens/shell_shortcuts.h"

#include "core/navigation/navigator.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/parenting/providers/care_taps_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"

ShellShortcuts::ShellShortcuts(ScreenState* shell) : ScreenState(shell) {
  connect(&bridge, &TandriCompanionBridge::actionAsked, this, &ShellShortcuts::run);
  const auto publish = [this] { bridge.syncShortcuts(items()); };
  connect(this, &ScreenState::changed, this, publish);
  // The first list goes out at once, without waiting for a changed signal; this also makes items()
  // set up its watches.
  publish();
}

std::optional<CareStage> ShellShortcuts::stage() { return watch(careStageProvider).valueOr({}); }

std::vector<TandriShortcutItem> ShellShortcuts::items() {
  const TandriShortcutItem memory{"new_memory", tr("写一段回忆"), {}, "book.closed.fill"};
  if (!stage()) return {};
  if (stage() == CareStage::pregnancy)
    return {{"count_ten", tr("开始数10次胎动"), {}, "heart.fill"},
            {"mother_care", tr("记一次妈妈照护"), {}, "leaf.fill"},
            memory};
  // The id stays toggle_sleep either way; only the title and the symbol tell whether a sleep is
  // running.
  const bool asleep = watch(recentParentingDataProvider).valueOr({}).activeSleep() != nullptr;
  return {{"quick_feed", tr("快速记喂养"), tr("瓶喂刻度与亲喂左右计时"), "drop.fill"},
          {"quick_diaper", tr("快速记换尿布"), tr("单指一键落库"), "sparkles"},
          {"toggle_sleep",
           asleep ? tr("记录宝宝醒来") : tr("记录宝宝入睡"),
           {},
           asleep ? "sun.max.fill" : "moon.zzz.fill"},
          memory};
}

void ShellShortcuts::run(const QString& id) {
  // Nothing is carried out before a stage is known, just as items() then offers nothing.
  if (!stage()) return;
  if (id == "quick_feed") {
    shellTabProvider.set(0);
    showQuickFeedingSheet();
  } else if (id == "quick_diaper") {
    shellTabProvider.set(0);
    showQuickDiaperSheet();
  } else if (id == "toggle_sleep") {
    shellTabProvider.set(0);
    holderOf(careTapsProvider).toggleSleep();
  } else if (id == "count_ten") {
    shellTabProvider.set(0);
    openCounting("ten");
  } else if (id == "mother_care") {
    Navigator::instance().push(std::make_unique<MotherCareScreenState>(MotherCareStage::pregnancy, true));
  } else if (id == "new_memory") {
    shellTabProvider.set(2);
    const auto mode = read(appModeProvider).valueOr({});
    // In cloud mode tab 2 holds a cloud page, so switching to it is all that happens. The local
    // editor opens for local use, and also when no mode can be read.
    if (!mode || !mode->cloud()) openJournalEditor();
  }
}
