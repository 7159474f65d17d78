#include "features/profile/providers/app_mode_provider.h"

#include "core/l10n/app_text.h"
#include "core/runtime/failure.h"
#include "core/runtime/preferences.h"

static constexpr auto key = "tandri_app_mode_v1";

// In the cloud this window speaks for the whole family: only as long as the preferences say so. Another one
// may have begun anew after they were lost.
AppModeNotifier::AppModeNotifier() {
  connect(&Preferences::instance(), &Preferences::changed, this, [this] {
    const auto mode = current.valueOr({});
    if (mode && mode->cloud() && Preferences::instance().string(key) != mode->encode()) invalidate();
  });
}

Job<std::optional<AppMode>> AppModeNotifier::load() {
  const auto& preferences = Preferences::instance();
  if (!preferences.readable()) throw std::runtime_error("the preferences cannot be read");
  if (!preferences.contains(key)) co_return std::nullopt;
  co_return AppMode::decode(preferences.string(key).value_or(QString()));
}

void AppModeNotifier::save(const AppMode& mode) {
  if (!Preferences::instance().set(key, mode.encode()))
    throw UserFailure(AppText::translate("模式未能保存，请重试"));
  setData(mode);
}

const Provider<AppModeNotifier> appModeProvider;
