#pragma once
#include "core/navigation/screen_state.h"
#include "features/profile/providers/care_stage_transition_provider.h"

// The move from pregnancy to parenting. It closes with true when the move is done.
class ParentingTransitionScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool failed READ failed NOTIFY changed)  // the profile cannot be read
  Q_PROPERTY(QString birthDate READ birthDateText NOTIFY changed)
  Q_PROPERTY(bool fromProfile MEMBER fromProfile NOTIFY changed)  // the date with which the page opened
  Q_PROPERTY(QString motherDate READ motherDateText NOTIFY changed)
  Q_PROPERTY(bool visitReminder READ visitReminder NOTIFY changed)
  Q_PROPERTY(bool useForMother MEMBER useForMother NOTIFY changed)
  Q_PROPERTY(QString error MEMBER error NOTIFY changed)

 public:
  ParentingTransitionScreenState() { load(); }

  bool failed() const { return !draft; }
  QString birthDateText() const;   // empty while there is none
  QString motherDateText() const;  // that of the delivery, if it is stored
  bool visitReminder() const { return draft && draft->snapshot.visitReminderEnabled; }

  Q_INVOKABLE void load();
  Q_INVOKABLE Job<> pickDate();
  Q_INVOKABLE void confirm();

 private:
  std::optional<CareStageSetupDraft> draft;
  std::optional<QDate> birthDate;
  bool fromProfile = false, useForMother = true;
  QString error;
};
