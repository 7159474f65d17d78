#pragma once
#include "core/cloud/cloud_baby.h"
#include "core/cloud/cloud_deletion.h"
#include "core/cloud/cloud_device_session.h"
#include "core/cloud/cloud_session.h"
#include "core/cloud/cloud_transport.h"
#include "core/cloud/cloud_write.h"

// The answer to a request for a code by e-mail.
struct CloudEmailChallenge {
  QString challengeId;
  Instant expiresAt;  // by the clock here
};

// One request to the cloud, before it is dressed for the way.
struct CloudCall {
  QString method, path;
  std::optional<CloudSession> session;  // none: nobody is signed in
  CloudQuery query;
  std::optional<QByteArray> body;
  std::optional<QString> key;
  std::function<void()> guard;       // fails when no answer is wanted any more; may be empty
  bool deletionReceiptOnly = false;  // by a session that may only still ask about its account's deletion
  CloudHeaders headers;              // besides ours, or in their place
  std::optional<CloudFile> file;     // what is asked for, instead of JSON
  Cancellation until;
  std::chrono::seconds limit{20};
  CloudKnownAnswer isKnown;  // may be empty
};

// The client of the cloud service, and what it can ask about the account itself: all else is asked through a
// CloudSignIn. Whatever goes wrong is a CloudFailure; the client remembers nothing and repeats nothing.
class CloudApi : public QObject {
  Q_OBJECT

 public:
  struct Options {
    bool sendsDeviceDetails = false;       // at the sign-in
    bool checksRestoreGeneration = false;  // the service says when it has come back from a backup
  };
  CloudApi(CloudEndpoint endpoint, CloudTransport& transport, Options options);

  const CloudEndpoint endpoint;
  const Options options;

  Job<Json> request(CloudCall call);
  Job<Json> write(CloudSession session, CloudWrite write, std::function<void()> guard = {});
  Job<> verify(CloudSession session);  // that it still names this account
  // What the clock here, which may be hours off, shows at this time of the service's.
  Instant byClockHere(Instant time) const { return time + ahead(); }
  Instant::Duration ahead() const { return transport.ahead; }

  Job<CloudEmailChallenge> requestEmailCode(CloudWrite write);
  Job<> confirmEmail(CloudWrite write);
  Job<CloudSession> emailSignIn(CloudWrite write);
  Job<> logout(CloudSession session);
  Job<std::vector<CloudDeviceSession>> deviceSessions(CloudSession session);
  Job<> revokeDeviceSession(CloudSession session, QString id);
  Job<qint64> revokeOtherDeviceSessions(CloudSession session);
  Job<CloudDeletionStatus> accountDeletionStatus(CloudSession session);
  Job<CloudDeletionPreview> accountDeletionPreview(CloudSession session);
  Job<CloudDeletionStatus> submitAccountDeletionReceipt(CloudSession session, CloudWrite write);
  Job<std::vector<CloudBaby>> babies(CloudSession session);

 signals:
  void sessionRejected(const CloudSession& session, const CloudFailure& failure);

 private:
  CloudTransport& transport;
};
