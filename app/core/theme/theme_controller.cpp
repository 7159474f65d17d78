/*
 * Turns the stored preference into a light or dark palette and keeps it right while the app runs.
 * Loading and saving both end in choose, which sets the preference, starts or stops the minute
 * timer and then applies the look. The timer, a resumed app and a change of the system's look lead
 * straight to showLook, which works the look out afresh from the current state.
 */
#include "core/theme/theme_controller.h"

#include <QMetaEnum>

#include "core/runtime/app_lifecycle.h"
#include "core/runtime/preferences.h"
#include "core/runtime/system_looks.h"
#include "core/theme/kindova_theme.h"
#include "core/time/instant.h"

using namespace std::chrono_literals;

static constexpr auto key = "tandri_theme_preference";

bool isTandriNightCareWindow(QTime local) {
  const int minute = local.hour() * 60 + local.minute();
  // The window spans midnight, hence "or": 06:29 is minute 389 and inside, 06:30 is 390 and
  // outside, 21:00 is 1260 and inside again.
  return minute < 6 * 60 + 30 || minute >= 21 * 60;
}

AppThemeController& AppThemeController::instance() {
  static AppThemeController controller;
  return controller;
}

AppThemeController* AppThemeController::create(QQmlEngine*, QJSEngine*) {
  // The object is a function static, so the QML engine must not delete it when the engine goes.
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

AppThemeController::AppThemeController() {
  connect(&minute, &Timer::timeout, this, &AppThemeController::showLook);
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, &AppThemeController::showLook);
  connect(&SystemLooks::instance(), &SystemLooks::changed, this, &AppThemeController::showLook);
}

using Preference = AppThemeController::TandriThemePreference;
static QMetaEnum names() { return QMetaEnum::fromType<Preference>(); }

static Preference preferenceOf(const QString& name) {
  bool known = false;
  const int value = names().keyToValue(name.toLatin1().constData(), &known);
  // An empty or unknown name counts as light, so saving by such a name stores light as well.
  return known ? Preference(value) : AppThemeController::light;
}

void AppThemeController::load() {
  choose(preferenceOf(Preferences::instance().string(key).value_or(QString())));
}

bool AppThemeController::save(TandriThemePreference preference) {
  if (!Preferences::instance().set(key, QString(names().valueToKey(preference)))) return false;
  choose(preference);
  return true;
}

bool AppThemeController::save(const QString& name) { return save(preferenceOf(name)); }

QString AppThemeController::preferenceName() const { return names().valueToKey(chosen); }

bool AppThemeController::toggleNightCare() {
  return save(KindovaTheme::instance().palette()->isNight ? light : night);
}

void AppThemeController::choose(TandriThemePreference preference) {
  chosen = preference;
  // Only autoNight depends on the time of day; the system look reports its changes by a signal.
  preference == autoNight ? minute.every(60s) : minute.stop();
  showLook();
  emit changed();
}

void AppThemeController::showLook() {
  const bool dark = chosen == night || (chosen == system && SystemLooks::instance().dark()) ||
                    (chosen == autoNight && isTandriNightCareWindow(Instant::now().time()));
  KindovaTheme::instance().setNight(dark);
}
