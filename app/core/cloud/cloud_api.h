#pragma once
#include "core/cloud/cloud_baby.h"
#include "core/cloud/cloud_deletion.h"
#include "core/cloud/cloud_device_session.h"
#include "core/cloud/cloud_session.h"
#include "core/cloud/cloud_transport.h"
#include "core/cloud/cloud_write.h"

struct CloudCarePage;
struct CloudCareRecord;
struct CloudErasurePreview;
struct CloudErasureStatus;
struct CloudJournal;
struct CloudJournalReactionSummary;
struct CloudSnapshot;
struct CloudSnapshotPage;

// The answer to a request for a code by e-mail.
struct CloudEmailChallenge {
  QString challengeId;
  Instant expiresAt;
};

// One request to the cloud, before it is dressed for the way.
struct CloudCall {
  QString method, path;
  std::optional<CloudSession> session;  // none: nobody is signed in
  CloudQuery query;
  std::optional<QString> body, key;
  bool deletionReceiptOnly = false;  // by a session that may only still ask about its account's deletion
};

// What the program can ask the cloud service for. Whatever goes wrong is a CloudFailure; the client remembers
// nothing and repeats nothing.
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
  Job<Json> write(CloudSession session, CloudWrite write);
  Job<> verify(CloudSession session);  // that it still names this account

  // The account.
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

  // The journal.
  Job<Json> sync(CloudSession session, std::optional<QString> cursor);
  Job<CloudJournal> journalEntry(CloudSession session, QString id);
  Job<std::optional<CloudJournal>> settleJournalWrite(CloudSession session, QString id, QString operation,
                                                      CloudWrite write);  // none: it was never done
  Job<qint64> recoveryStatus(CloudSession session);                       // the restore generation
  Job<CloudSnapshot> startSnapshot(CloudSession session, CloudWrite write);
  Job<CloudSnapshotPage> snapshotPage(CloudSession session, CloudSnapshot snapshot, qint64 offset);
  Job<std::optional<CloudErasureStatus>> journalErasure(CloudSession session, QString id);
  Job<CloudErasurePreview> journalErasurePreview(CloudSession session, QString id);
  Job<CloudErasureStatus> eraseJournal(CloudSession session, CloudErasurePreview preview);
  Job<CloudJournalReactionSummary> journalReactions(CloudSession session, QString id);
  Job<CloudJournalReactionSummary> setJournalReaction(CloudSession session, QString id, QString reaction);

  // Babies and care records.
  Job<std::vector<CloudBaby>> babies(CloudSession session);
  Job<CloudCarePage> careRecords(CloudSession session, std::optional<QString> cursor);
  Job<CloudCareRecord> careRecord(CloudSession session, QString id);

 signals:
  void sessionRejected(const CloudSession& session, const CloudFailure& failure);

 private:
  CloudTransport& transport;
};
