#pragma once
#include "core/navigation/loading_screen_state.h"
#include "features/profile/models/baby_profile.h"
#include "features/settings/widgets/kick_reminder_options.h"

// The profile, the dates, the hospital and the reminders. Everything is stored as soon as it is changed.
class SettingsScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool opensAtPhone MEMBER opensAtPhone CONSTANT)
  Q_PROPERTY(bool parenting READ parenting NOTIFY changed)
  Q_PROPERTY(QString subtitle READ subtitle NOTIFY changed)
  Q_PROPERTY(QString name READ name WRITE setName NOTIFY changed)
  Q_PROPERTY(QString gender READ gender WRITE setGender NOTIFY changed)  // unknown, boy or girl
  Q_PROPERTY(QString dueDate READ dueDate NOTIFY changed)  // dates are empty while there are none
  Q_PROPERTY(QString weeks READ weeks NOTIFY changed)
  Q_PROPERTY(QString birthDate READ birthDate NOTIFY changed)
  Q_PROPERTY(bool offersCorrectedAge READ offersCorrectedAge NOTIFY changed)
  Q_PROPERTY(bool correctedAge READ correctedAge WRITE setCorrectedAge NOTIFY changed)
  Q_PROPERTY(QString followUps READ followUps NOTIFY changed)
  Q_PROPERTY(QString plans READ plans NOTIFY changed)
  Q_PROPERTY(QString hospitalName READ hospitalName WRITE setHospitalName NOTIFY changed)
  Q_PROPERTY(QString hospitalPhone READ hospitalPhone WRITE setHospitalPhone NOTIFY changed)
  Q_PROPERTY(bool refused READ refused NOTIFY changed)  // there is typed text that the disk did not take
  Q_PROPERTY(KickReminderOptions* reminders MEMBER reminders CONSTANT)

 public:
  enum Entry { Top, HospitalPhone };  // where the page opens

  explicit SettingsScreenState(Entry entry = Top);

  const bool opensAtPhone;
  KickReminderOptions* const reminders = new KickReminderOptions(this);

  bool parenting();
  QString subtitle();
  QString name();
  void setName(const QString& text);
  QString gender();
  void setGender(const QString& gender);
  QString dueDate();
  QString weeks();  // roughly: one that ends within a day counts as full; empty after the birth
  QString birthDate();
  bool offersCorrectedAge();  // the baby came before its due date
  bool correctedAge();
  void setCorrectedAge(bool on);
  QString followUps();  // how the mother's check-ups are remembered
  QString plans();      // how many supplements are
  QString hospitalName();
  void setHospitalName(const QString& text);
  QString hospitalPhone();
  void setHospitalPhone(const QString& text);

  bool failed() override { return unreadable; }  // so nothing can be edited
  void retry() override;
  bool refused() const { return typedName || typedHospital || typedPhone; }

  Q_INVOKABLE void saveTexts();  // those that the disk has refused
  Q_INVOKABLE Job<> pickDueDate();
  Q_INVOKABLE Job<> pickBirthDate();
  Q_INVOKABLE void clearBirthDate();
  Q_INVOKABLE void openRecovery();
  Q_INVOKABLE void addPlan();

 private:
  void saveProfile(std::optional<BabyGender> gender = {});
  void saveHospital();
  void saveBirthDate(std::optional<QDate> date, const char* failure);

  bool unreadable = false;
  std::optional<QString> typedName, typedHospital, typedPhone;  // until the disk has them
};
