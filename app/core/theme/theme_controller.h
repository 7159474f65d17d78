#pragma once
#include <QDateTime>
#include <QObject>
#include <QQmlEngine>

#include "core/time/clock.h"

// From 21:00 through 06:29.
bool isTandriNightCareWindow(QTime local);

// The user's choice of look, and the look that follows from it. In QML: `AppTheme`.
class AppThemeController : public QObject {
  Q_OBJECT
  QML_NAMED_ELEMENT(AppTheme)
  QML_SINGLETON
  Q_PROPERTY(QString preference READ preferenceName NOTIFY changed)

 public:
  enum TandriThemePreference { light, night, autoNight, system };  // stored by name
  Q_ENUM(TandriThemePreference)

  static AppThemeController& instance();
  static AppThemeController* create(QQmlEngine*, QJSEngine*);

  void load();
  bool save(TandriThemePreference preference);  // false: it could not be stored, and nothing has changed
  Q_INVOKABLE bool save(const QString& name);
  Q_INVOKABLE bool toggleNightCare();  // from what is shown now to the other look, for good

  TandriThemePreference preference() const { return chosen; }
  QString preferenceName() const;

 signals:
  void changed();

 private:
  AppThemeController();
  void choose(TandriThemePreference preference);
  void showLook();

  TandriThemePreference chosen = light;
  Timer minute;  // runs while the clock decides
};
