#pragma once
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/screens/parenting_screen_state.h"

// The first tab once the baby is born: its day at a glance, and an entry at one tap.
class ParentingTodayScreenState : public ParentingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString eyebrow READ eyebrow NOTIFY changed)
  Q_PROPERTY(QString title READ title NOTIFY changed)
  Q_PROPERTY(QString subtitle READ subtitle NOTIFY changed)
  Q_PROPERTY(bool hasBirthDate READ hasBirthDate NOTIFY changed)
  Q_PROPERTY(int feedings READ feedings NOTIFY changed)
  Q_PROPERTY(QString feedingNote READ feedingNote NOTIFY changed)
  Q_PROPERTY(int diapers READ diapers NOTIFY changed)
  Q_PROPERTY(QString sleep READ sleep NOTIFY changed)
  Q_PROPERTY(QVariantMap celebration READ celebration NOTIFY changed)
  Q_PROPERTY(QString lastFeeding READ lastFeeding NOTIFY changed)
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(QVariantList quickActions READ quickActions NOTIFY changed)
  Q_PROPERTY(QVariantMap rhythm READ rhythm NOTIFY changed)
  Q_PROPERTY(QVariantMap yesterdaysRhythm READ yesterdaysRhythm NOTIFY changed)
  Q_PROPERTY(ListRows* latest READ latest CONSTANT)
  Q_PROPERTY(ListRows* plans READ plans CONSTANT)
  Q_PROPERTY(int careCount READ careCount NOTIFY changed)
  Q_PROPERTY(QString age READ age NOTIFY changed)
  Q_PROPERTY(QStringList playIdeas READ playIdeas NOTIFY changed)

 public:
  ParentingTodayScreenState();

  QString eyebrow();
  QString title();     // the day of life
  QString subtitle();  // the age in months, or the birth date
  bool hasBirthDate() { return birthDate().has_value(); }

  int feedings();         // today
  QString feedingNote();  // when the last one was
  int diapers();          // today
  QString sleep();        // today

  QVariantMap celebration();  // { title, message } on a special day of life, else empty
  QString lastFeeding();      // empty before the first one
  bool busy();
  QVariantList quickActions();  // for a QuickActionGrid
  QVariantMap rhythm();         // of today, see babyRhythm
  QVariantMap yesterdaysRhythm();
  ListRows* latest() { return &latestRows; }  // for a ParentingEventGroup
  ListRows* plans() { return &planRows; }     // { id, title, details }
  int careCount();                            // what the mother has recorded for herself today
  QString age();
  QStringList playIdeas();

  Q_INVOKABLE void openSettings();
  Q_INVOKABLE void openFeeding();
  Q_INVOKABLE void openDiaper();
  Q_INVOKABLE void openRecords();
  Q_INVOKABLE void openSleep();  // the one that runs
  Q_INVOKABLE void keepCelebration();
  Q_INVOKABLE void repeatFeeding();
  Q_INVOKABLE void chooseAction(int index);
  Q_INVOKABLE void openPlan(qint64 id = 0);  // 0: a new one
  Q_INVOKABLE void recordIntake(qint64 plan);
  Q_INVOKABLE void openMotherCare();
  Q_INVOKABLE static void openRecovery();
  Q_INVOKABLE void recordPlay(const QString& idea);
  Q_INVOKABLE Job<> openPlaySource();

 private:
  std::optional<QDate> birthDate();
  std::optional<BabyMilestoneDay> milestone();
  std::optional<BabySupplementPlan> planOf(qint64 id);
  void showRows();

  ListRows latestRows, planRows;
};
