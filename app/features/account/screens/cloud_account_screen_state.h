#pragma once
#include "core/navigation/loading_screen_state.h"
#include "features/account/providers/cloud_account_provider.h"

// The page of the cloud account: signing in and out, the connection, the devices and the babies. The setup of
// the cloud opens it too; then it closes with `true` as soon as somebody is signed in.
class CloudAccountScreenState : public LoadingScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool setupMode MEMBER setupMode CONSTANT)
  Q_PROPERTY(CloudAccountScreenState::View view READ view NOTIFY changed)
  Q_PROPERTY(bool busy READ busy NOTIFY changed)
  Q_PROPERTY(QString message READ message NOTIFY changed)  // how the last action ended
  Q_PROPERTY(bool hasReceipt READ hasReceipt NOTIFY changed)
  Q_PROPERTY(bool verified READ verified NOTIFY changed)
  Q_PROPERTY(QString account READ account NOTIFY changed)
  Q_PROPERTY(QString expiry READ expiry NOTIFY changed)
  Q_PROPERTY(bool usable READ usable NOTIFY changed)
  Q_PROPERTY(bool syncsAnother READ syncsAnother NOTIFY changed)  // account than the one signed in
  Q_PROPERTY(bool showsBabies READ showsBabies NOTIFY changed)
  Q_PROPERTY(bool babiesLoading READ babiesLoading NOTIFY changed)
  Q_PROPERTY(bool babiesFailed READ babiesFailed NOTIFY changed)
  Q_PROPERTY(QVariantList babies READ babies NOTIFY changed)
  Q_PROPERTY(bool offersDeletion READ offersDeletion NOTIFY changed)

 public:
  enum View {
    Finishing,       // the setup goes on
    NoService,       // this build knows none
    NoKeyring,       // this machine has none: nobody can stay signed in
    ReadingReceipt,  // of a deletion
    ReceiptUnread,
    BeingDeleted,
    Residue,  // credentials are left that must go first
    SignedOut,
    SignedIn,
  };
  Q_ENUM(View)

  explicit CloudAccountScreenState(bool setupMode = false);
  static Job<QVariant> open(bool setupMode = false);

  const bool setupMode;

  View view();
  bool busy();
  QString message();
  bool hasReceipt();
  bool verified();
  QString account();
  QString expiry();
  bool usable();
  bool syncsAnother();
  bool showsBabies();
  bool babiesLoading();
  bool babiesFailed();
  QVariantList babies();  // { name, details }
  bool offersDeletion();

  Q_INVOKABLE void verify();
  Q_INVOKABLE void readAgain();
  Q_INVOKABLE void readBabies();
  Q_INVOKABLE Job<> openSync();
  Q_INVOKABLE void clearCredentials();
  Q_INVOKABLE Job<> signOut();
  Q_INVOKABLE Job<> deleteAccount();

 private:
  void finishSetup();
  const CloudAccountState& settled();
  const std::optional<std::vector<CloudBaby>>& knownBabies();

  std::optional<CloudAccountState> lastSettled;
  std::optional<std::vector<CloudBaby>> lastBabies;
  bool finished = false, another = false;
};
