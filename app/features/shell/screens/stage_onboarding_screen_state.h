#pragma once
#include "core/navigation/screen_state.h"
#include "features/profile/providers/care_stage_transition_provider.h"

// Asks in two steps: which stage the family is in, then, if the user likes, the baby's name and the date.
class StageOnboardingScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool chosen READ chosen NOTIFY changed)
  Q_PROPERTY(bool failed READ failed NOTIFY changed)  // what is stored already cannot be read
  Q_PROPERTY(bool parenting READ parenting NOTIFY changed)
  Q_PROPERTY(bool suggestsPregnancy READ suggestsPregnancy NOTIFY changed)
  Q_PROPERTY(bool suggestsParenting READ suggestsParenting NOTIFY changed)
  Q_PROPERTY(QString name MEMBER name NOTIFY changed)
  Q_PROPERTY(QString date READ dateText NOTIFY changed)
  Q_PROPERTY(QString error MEMBER error NOTIFY changed)
  Q_PROPERTY(bool begun READ begun NOTIFY changed)  // a name or date would be lost with the window

 public:
  StageOnboardingScreenState();

  bool chosen() const { return stage.has_value(); }
  bool failed() const { return !draft; }
  bool parenting() const { return stage == CareStage::parenting; }
  bool suggestsPregnancy() const { return draft && !suggestsParenting() && draft->snapshot.dueDate(); }
  bool suggestsParenting() const { return draft && draft->snapshot.birthDate(); }
  QString dateText() const;  // empty while there is none
  bool begun() const;

  Q_INVOKABLE void load();
  Q_INVOKABLE void choose(bool parenting);
  Q_INVOKABLE void back();
  Q_INVOKABLE Job<> pickDate();
  Q_INVOKABLE void finish(bool skipDetails);
  Q_INVOKABLE void restart();

 private:
  std::optional<QDate>& date() { return dates[parenting()]; }

  std::optional<CareStageSetupDraft> draft;
  std::optional<CareStage> stage;
  std::optional<QDate> dates[2];  // the due date and the birth date, each kept while the other is shown
  QString name, error;
};
