/*
 * Turns the language the user chose, or the system's languages, into the language of AppText and
 * announces the change. load and select both set `setting` and then call resolve, as does the
 * event filter when the system's locale changes. resolve sets the language first and emits changed
 * after it, so listeners already find the new texts. A run of onLanguageChanged follows only when
 * the language really differs.
 */
#include "core/l10n/app_locale.h"

#include <QEvent>
#include <QGuiApplication>

#include "core/runtime/preferences.h"

static constexpr auto key = "app_language";

// The first supported language wins, and a script outweighs a region. {"fr-FR", "zh_HK", "en-US"}
// skips French and gives traditional through HK, while "zh-Hans-HK" gives simplified. With no
// match, or an empty list, it is English.
AppLanguage resolveAppLocale(const QStringList& systemLanguages) {
  for (const QString& name : systemLanguages) {
    const auto parts = QString(name).replace('_', '-').split('-');
    if (parts[0] == "en") return AppLanguage::english;
    if (parts[0] != "zh") continue;
    if (parts.contains("Hant")) return AppLanguage::traditional;
    if (parts.contains("Hans")) return AppLanguage::simplified;
    const bool traditional = parts.contains("TW") || parts.contains("HK") || parts.contains("MO");
    return traditional ? AppLanguage::traditional : AppLanguage::simplified;
  }
  return AppLanguage::english;
}

static std::optional<AppLanguage> languageOf(const QString& setting) {
  if (setting == "zh-Hans") return AppLanguage::simplified;
  if (setting == "zh-Hant") return AppLanguage::traditional;
  if (setting == "en") return AppLanguage::english;
  return {};
}

AppLocaleController& AppLocaleController::instance() {
  static AppLocaleController controller;
  return controller;
}

AppLocaleController* AppLocaleController::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

// The application object must exist before the first call of instance(), as the filter is
// installed on it here.
AppLocaleController::AppLocaleController() { qApp->installEventFilter(this); }

void AppLocaleController::load() {
  const QString stored = Preferences::instance().string(key).value_or("system");
  // An unknown stored value counts as "system" from here on, but the preference itself is not
  // rewritten.
  setting = languageOf(stored) ? stored : "system";
  resolve();
}

void AppLocaleController::select(const QString& value) {
  if (value != "system" && !languageOf(value))
    throw std::invalid_argument("no language: " + value.toStdString());
  if (!Preferences::instance().set(key, value)) throw std::runtime_error("language_preference_not_saved");
  setting = value;
  resolve();
}

bool AppLocaleController::trySelect(const QString& value) {
  try {
    select(value);
    return true;
  } catch (const std::exception&) {
    return false;
  }
}

bool AppLocaleController::eventFilter(QObject* application, QEvent* event) {
  if (application == qApp && event->type() == QEvent::LocaleChange && setting == "system") resolve();
  return false;
}

void AppLocaleController::resolve() {
  // Must be read before setLanguage, which overwrites it.
  const AppLanguage before = AppText::language();
  const AppLanguage now = languageOf(setting).value_or(resolveAppLocale(systemLanguages()));
  AppText::setLanguage(now);
  emit changed();
  if (now == before || !onLanguageChanged) return;
  // Only the step from 0 to 1 starts the loop. A change during a run makes the count 2, and the
  // loop already going does the second run.
  if (++dueHooks == 1) runHooks();
}

Job<> AppLocaleController::runHooks() {
  for (; dueHooks > 0; --dueHooks) {
    // An exception that left the loop would skip the decrement, the count would never be 1 again,
    // and no later change would run the hook.
    try {
      co_await onLanguageChanged();
    } catch (const std::exception&) {
      qWarning("提醒语言更新未完成");
    }
  }
}
