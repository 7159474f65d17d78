#pragma once
#include "core/navigation/screen_state.h"
#include "features/shell/providers/care_stage_transition_provider.h"

// The move from pregnancy to parenting. It closes with true when the move is done.
class ParentingTransitionScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(QString birthDate READ birthDateText NOTIFY changed)
  Q_PROPERTY(bool knownBirthDate READ knownBirthDate CONSTANT)
  Q_PROPERTY(QString motherDate READ motherDateText NOTIFY changed)
  Q_PROPERTY(bool visitReminder READ visitReminder CONSTANT)
  Q_PROPERTY(bool useForMother MEMBER useForMother NOTIFY changed)
  Q_PROPERTY(QString error MEMBER error NOTIFY changed)

 public:
  ParentingTransitionScreenState();

  QString birthDateText() const;   // empty while there is none
  QString motherDateText() const;  // that of the delivery, if it is stored
  bool knownBirthDate() const { return draft.snapshot.birthDate().has_value(); }
  bool visitReminder() const { return draft.snapshot.visitReminderEnabled; }

  Q_INVOKABLE Job<> pickDate();
  Q_INVOKABLE void confirm();

 private:
  const CareStageSetupDraft draft;
  std::optional<QDate> birthDate;
  bool useForMother;
  QString error;
};
