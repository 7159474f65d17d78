#pragma once
#include "core/navigation/loading_screen_state.h"
#include "core/time/clock.h"

// The first tab during pregnancy.
class HomeScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString eyebrow READ eyebrow NOTIFY changed)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString subtitle READ subtitle NOTIFY changed)
  Q_PROPERTY(int kicks READ kicks NOTIFY changed)
  Q_PROPERTY(QString kicksNote READ kicksNote NOTIFY changed)
  Q_PROPERTY(int sessionCount READ sessionCount NOTIFY changed)
  Q_PROPERTY(QString latestSession READ latestSession NOTIFY changed)
  Q_PROPERTY(QVariantList sessions READ sessions NOTIFY changed)
  Q_PROPERTY(QString rhythm READ rhythm NOTIFY changed)
  Q_PROPERTY(QString activeHours READ activeHours NOTIFY changed)
  Q_PROPERTY(bool offersReminder READ offersReminder NOTIFY changed)
  Q_PROPERTY(int careCount READ careCount NOTIFY changed)

 public:
  HomeScreenState();

  QString eyebrow();   // the greeting and the date
  QString title();     // how far the pregnancy is
  QString subtitle();  // how long until the due date
  int kicks();         // today
  QString kicksNote();
  int sessionCount();
  QString latestSession();  // when it began
  QVariantList sessions();  // the newest three: { title, details, kicks, reached }
  QString rhythm();
  QString activeHours();
  bool offersReminder();
  int careCount();  // what the mother has recorded for herself today

  Q_INVOKABLE Job<> startCounting();
  Q_INVOKABLE void countTen();
  Q_INVOKABLE void openMovementAlert();
  Q_INVOKABLE void openSettings();
  Q_INVOKABLE void openMotherCare();
  Q_INVOKABLE void openRecords();
  Q_INVOKABLE void openGrowth();
  Q_INVOKABLE void openParentingTransition();
  Q_INVOKABLE Job<> enablePatternReminder();

 private:
  Timer minute;
  QString greeted;
};

// Asks how to count. It closes with the mode: "ten" or "twelve".
class CountingModeSheetState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
};
