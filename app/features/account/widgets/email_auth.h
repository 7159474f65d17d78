#pragma once
#include "core/cloud/cloud_api.h"
#include "core/navigation/screen_state.h"
#include "core/time/clock.h"

// Signing in by e-mail, registering, and a new password for a forgotten one. Passwords live no longer than
// the form. A request whose outcome is not known is sent again under its key.
class EmailAuth : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(EmailAuth::Flow flow READ flow WRITE setFlow NOTIFY changed)
  Q_PROPERTY(QStringList texts READ texts NOTIFY changed)    // by Field
  Q_PROPERTY(QStringList errors READ errors NOTIFY changed)  // by Field; empty where nothing is wrong
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(bool working MEMBER working NOTIFY changed)  // with a request of its own
  Q_PROPERTY(bool canSendCode READ canSendCode NOTIFY changed)
  Q_PROPERTY(QString sendLabel READ sendLabel NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)  // how the last request ended

 public:
  enum Flow { Login, Register, Reset };
  Q_ENUM(Flow)
  enum Field { Email, Password, Confirmation, Code };
  Q_ENUM(Field)

  EmailAuth();

  Flow flow() const { return currentFlow; }
  void setFlow(Flow next);
  QStringList texts() const { return typed; }
  QStringList errors() const;
  bool busy();
  bool canSendCode() { return !busy() && secondsToWait() == 0; }
  QString sendLabel() const;
  QString message() const { return tell ? tell() : QString(); }

  Q_INVOKABLE void type(Field field, const QString& text);
  Q_INVOKABLE void enter();  // the Enter key: on to what is still empty, and then it submits
  Q_INVOKABLE Job<> sendCode();
  Q_INVOKABLE Job<> submit();

 signals:
  void asks(Field field);     // it is this one's turn
  void refused(Field field);  // its text was wrong: another one takes its place
  void asksForCode();         // one has to be sent first
  void emptied();             // fields were, whoever has the focus

 private:
  QString& at(Field field) { return typed[field]; }
  QString address() const { return typed[Email].trimmed().toLower(); }
  bool isWrong(Field field) const;
  bool check();
  int secondsToWait() const;
  void askForCode();
  void say(std::function<QString()> text);
  void fail(const std::exception& failure, const char* otherwise, PendingWrite& pending);
  void forgetRequests();
  Job<> confirm();

  Flow currentFlow = Login;
  QStringList typed = QStringList(4);
  QList<Field> wrong;
  std::optional<CloudEmailChallenge> challenge;  // the code that was sent
  PendingWrite pendingCode, pendingConfirmation;
  std::optional<Instant> resendTime;
  Timer second;
  bool working = false;
  std::function<QString()> tell;
};
