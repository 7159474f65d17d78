#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/page_value.h"
#include "features/cloud_mode/services/cloud_mode_setup.h"

// Settles to which baby in the cloud the records of this machine belong, and moves them there. Mostly nothing
// has to be asked, and the page only shows how it goes on. It closes once the program is used in the cloud.
class CloudModeSetupScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool asking MEMBER asking NOTIFY changed)  // the user has to choose, or something went wrong
  Q_PROPERTY(bool reading READ reading NOTIFY changed)  // the babies of the account
  Q_PROPERTY(bool unread READ unread NOTIFY changed)
  Q_PROPERTY(QVariantList options READ options NOTIFY changed)  // { value, label }
  Q_PROPERTY(QString reason READ reason NOTIFY changed)         // why the user is asked
  Q_PROPERTY(QString selection MEMBER selection NOTIFY changed)
  Q_PROPERTY(bool named READ named NOTIFY changed)  // a new baby is to be made, with a name
  Q_PROPERTY(QString nickname MEMBER nickname NOTIFY changed)
  Q_PROPERTY(bool ready READ ready NOTIFY changed)
  Q_PROPERTY(QString step READ stepText NOTIFY changed)          // what is being done
  Q_PROPERTY(double progress MEMBER progress NOTIFY progressed)  // of that, from 0 to 1; below: not known
  Q_PROPERTY(QString error READ errorText NOTIFY changed)

 public:
  CloudModeSetupScreenState();

  Q_INVOKABLE Job<> decide();  // reads the babies, and goes on by itself where there is no question
  Q_INVOKABLE Job<> activate();

 signals:
  void progressed();

 private:
  static constexpr auto newBaby = "new";

  bool reading() { return watch(inCloud).loading; }
  bool unread() { return watch(inCloud).failed(); }
  QVariantList options();
  QString reason();
  bool named() const { return selection == newBaby; }
  bool ready();
  QString stepText() const { return step ? step() : QString(); }
  QString errorText() const { return error ? error() : QString(); }

  Job<std::vector<CloudBaby>> ask();
  std::vector<CloudBaby> own();  // the user's babies, also one that the cloud has not confirmed yet
  bool isGone(const QString& id);
  std::optional<QString> obvious();
  Job<> begin();
  Job<> move();

  PageValue<std::vector<CloudBaby>> inCloud{[this] { return ask(); }};
  std::unique_ptr<CloudModeSetup> setup;  // while it runs
  bool asking = false;
  bool doubtful = false;  // there is one baby, but it seems another one
  QString selection, nickname;
  QString suggestion;  // the selection, unless the user has made another one
  QString babyId;      // of the move that runs: a new baby has one once it is stored
  std::function<QString()> step, error;
  double progress = -1;
};
