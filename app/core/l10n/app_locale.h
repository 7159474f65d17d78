#pragma once
#include <QLocale>
#include <QQmlEngine>
#include <functional>

#include "core/async/job.h"
#include "core/l10n/app_text.h"

// The supported language for the system's languages, given in the order of the user's preference.
AppLanguage resolveAppLocale(const QStringList& systemLanguages);

// The user's choice of language: "system" (the default), "zh-Hans", "zh-Hant" or "en". In QML: `AppLocale`.
class AppLocaleController : public QObject {
  Q_OBJECT
  QML_NAMED_ELEMENT(AppLocale)
  QML_SINGLETON
  Q_PROPERTY(QString languageSetting READ languageSetting NOTIFY changed)

 public:
  static AppLocaleController& instance();
  static AppLocaleController* create(QQmlEngine*, QJSEngine*);

  void load();
  void select(const QString& setting);  // stores first; fails and changes nothing when that fails
  Q_INVOKABLE bool trySelect(const QString& setting);

  QString languageSetting() const { return setting; }

  // Runs after each change of the language, one run after another.
  std::function<QCoro::Task<>()> onLanguageChanged;

  // The system's languages, in the order of the user's preference; tests set others.
  std::function<QStringList()> systemLanguages = [] { return QLocale::system().uiLanguages(); };

 signals:
  void changed();

 private:
  AppLocaleController();
  bool eventFilter(QObject* application, QEvent* event) override;
  void resolve();
  Job<> runHooks();

  QString setting = "system";
  int dueHooks = 0;
};
