/*
 * Picks the page behind the home route from the stored mode: none without a loaded value, the
 * choice while that value is empty, the shell once it holds a mode. Both pages are built on first
 * need and then kept. It also tells the user about a damaged settings file, after the start and
 * when the preferences signal one.
 */
#include "features/shell/screens/app_mode_gate_state.h"

#include "core/l10n/app_locale.h"
#include "core/runtime/preferences.h"
#include "core/theme/theme_controller.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/shell/screens/app_mode_choice_screen_state.h"
#include "features/shell/screens/tandri_shell_state.h"
#include "ui/dialogs/message_dialog_state.h"

AppModeGateState::AppModeGateState() {
  connect(&Preferences::instance(), &Preferences::putAside, this, &AppModeGateState::tellOfDamage,
          Qt::QueuedConnection);
  QMetaObject::invokeMethod(this, &AppModeGateState::tellOfDamage, Qt::QueuedConnection);  // once it is shown
}

bool AppModeGateState::failed() { return watch(appModeProvider).failed(); }

bool AppModeGateState::loading() { return !failed() && !inner(); }

ScreenState* AppModeGateState::inner() {
  const auto mode = watch(appModeProvider);
  // Two optionals are nested: the outer one tells whether there is a loaded value, the inner one
  // whether a mode has been chosen.
  if (!mode.value) return nullptr;
  auto& screen = *mode.value ? shell : choice;
  if (!screen && *mode.value) screen = std::make_unique<TandriShellState>();
  if (!screen) screen = std::make_unique<AppModeChoiceScreenState>();
  return screen.get();
}

void AppModeGateState::retry() {
  auto& preferences = Preferences::instance();
  // Locale, theme, stage and destination are loaded again only if the preferences were unreadable
  // and now are not; the mode is loaded again in either case.
  if (!preferences.readable() && preferences.reload()) {  // what the start could not read
    AppLocaleController::instance().load();
    AppThemeController::instance().load();
    invalidate(careStageProvider);
    invalidate(homeDestinationProvider);
  }
  invalidate(appModeProvider);
}

void AppModeGateState::tellOfDamage() {
  // Both the queued call at the start and the signal lead here, so there may be nothing to tell.
  const QString path = Preferences::instance().takeDamaged();
  if (path.isEmpty()) return;
  ask([path] {
    return Message{
        tr("设置文件已损坏"),
        AppText::translate("原文件没有删除，保存在：\n{0}\n\n照护记录不受影响。如有设置丢失，请重新填写。",
                           {path}),
        {{tr("知道了"), true, ButtonVariant::Primary}}};
  });
}
