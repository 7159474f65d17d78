#pragma once
#include "core/navigation/loading_screen_state.h"
#include "core/state/list_rows.h"
#include "features/mother/models/mother_care_record.h"

// The mother's care of the day: one tap notes what she did or feels, a few words say more.
class MotherCareScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool choosesStage READ choosesStage CONSTANT)
  Q_PROPERTY(bool opensRecovery READ opensRecovery CONSTANT)
  Q_PROPERTY(bool postpartum READ postpartum WRITE setPostpartum NOTIFY changed)
  Q_PROPERTY(int waterToday READ waterToday NOTIFY changed)
  Q_PROPERTY(int mealsToday READ mealsToday NOTIFY changed)
  Q_PROPERTY(int restsToday READ restsToday NOTIFY changed)
  Q_PROPERTY(QVariantList dailyActions READ dailyActions NOTIFY changed)
  Q_PROPERTY(QVariantList recoveryActions READ recoveryActions NOTIFY changed)
  Q_PROPERTY(QVariantList moods READ moods NOTIFY changed)
  Q_PROPERTY(QVariantList noteTypes READ noteTypes NOTIFY changed)
  Q_PROPERTY(int noteType MEMBER noteType NOTIFY noteChanged)
  Q_PROPERTY(QString note MEMBER note NOTIFY noteChanged)
  Q_PROPERTY(bool hasNote READ hasNote NOTIFY noteChanged)
  Q_PROPERTY(ListRows* latest READ latest CONSTANT)
  Q_PROPERTY(QVariantList recipes READ recipes NOTIFY changed)

 public:
  MotherCareScreenState(MotherCareStage openedStage, bool locked, std::function<void()> openRecovery = {});

  const MotherCareStage stage;                 // it opens in
  const bool lockStage;                        // the user cannot choose another one
  const std::function<void()> onOpenRecovery;  // the page offers it only when there is one

  bool choosesStage() const { return !lockStage; }
  bool opensRecovery() const { return bool(onOpenRecovery); }
  bool postpartum() const { return shownStage == MotherCareStage::postpartum; }
  void setPostpartum(bool on);
  int waterToday() { return countToday(MotherCareType::water); }
  int mealsToday() { return countToday(MotherCareType::meal); }
  int restsToday() { return countToday(MotherCareType::rest); }
  QVariantList dailyActions();  // { type, label, icon, tint, foreground }
  QVariantList recoveryActions();
  QVariantList moods();      // { value, label, icon }
  QVariantList noteTypes();  // { value, label }
  bool hasNote() const { return !note.trimmed().isEmpty(); }
  ListRows* latest() { return &rows; }  // the newest 20: { id, title, details, icon, tint, foreground }
  QVariantList recipes();               // { title, description, tint, foreground }

  Q_INVOKABLE void quickAdd(int type);
  Q_INVOKABLE void addMood(const QString& value);
  Q_INVOKABLE void saveNote();
  Q_INVOKABLE Job<> remove(qint64 id);
  Q_INVOKABLE void openRecovery() { onOpenRecovery(); }
  Q_INVOKABLE void openSafety();

 signals:
  void noteChanged();

 private:
  int countToday(MotherCareType type);
  void showLatest();
  bool add(MotherCareRecord record);

  MotherCareStage shownStage;
  int noteType = int(MotherCareType::meal);
  QString note;
  ListRows rows;
  bool saving = false;
};
