#pragma once
#include "core/cloud/cloud_api.h"
#include "core/cloud/cloud_scope.h"

// A sign-in at work in its workspace: what all work in the cloud for an account is made with. Once the
// account has signed out, or whoever began the work no longer wants it, no answer counts any more.
//
// What a feature asks the service for are functions of its own:
//
//   Job<CloudCareRecord> careRecord(CloudSignIn& cloud, QString id) {
//     co_return CloudCareRecord::fromMap(co_await cloud.get("/v1/care-records/" + id));
//   }
class CloudSignIn : public QObject {
 public:
  // `isCurrent` says whether the work may go on; it may also throw a reason why not.
  CloudSignIn(std::shared_ptr<CloudApi> api, CloudSession session, std::function<bool()> isCurrent);

  void guard() const;  // "session_changed" or "session_expired" unless it may

  Job<Json> get(const QString& path, const CloudQuery& query = {});
  Job<Json> ask(const QString& path, const Json& question);  // what changes nothing, however often it arrives
  Job<Json> write(const CloudWrite& write);
  // As fast as the service takes them. What is wanted may change before one is sent again.
  Job<Json> writeOneOfMany(CloudWrite write, std::function<void()> requireWanted);
  Job<Json> send(CloudCall call);   // what needs more to be said, such as a file; in this session
  Job<qint64> restoreGeneration();  // it rises when the service comes back from a backup

  const std::shared_ptr<CloudApi> api;
  const CloudSession session;
  const CloudScope scope;
  const std::function<bool()> isCurrent;

 private:
  std::function<void()> whenAnswered() const;
};
