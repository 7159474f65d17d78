#pragma once
#include "core/db/local_records_notifier.h"
#include "features/care_sync/services/cloud_care_sync_service.h"

// For the account that is signed in to this workspace: its passes end with "session_changed" once that is no
// longer so, or `wanted` no longer holds; that may also throw a reason of its own. Fails when nobody is
// signed in there.
std::unique_ptr<CloudCareSyncService> cloudCareSync(
    const QString& scope, const QString& babyId, std::function<bool()> wanted = [] { return true; });

// To which baby in the cloud the care records of this machine belong; none before the first upload or import.
struct CareBinding {
  QString scope, babyId;
};
std::optional<CareBinding> careBinding();

// How many care records of the workspace wait for the user.
class CareConflictsNotifier : public DatabaseNotifier<int> {
 public:
  CareConflictsNotifier() : DatabaseNotifier({"cloud_care_conflict_v2"}) {}

 private:
  int readDatabase() override;
};
extern const Provider<CareConflictsNotifier> careConflictsProvider;

// Whether the user has allowed that later care records of a baby follow by themselves.
struct CloudCareAutoSyncPreferences {
  static bool enabled(const QString& scope, const QString& babyId);
  static void setEnabled(const QString& scope, const QString& babyId, bool on);
};

// Sends what was recorded meanwhile whenever the user comes to the program, if that is allowed. What fails is
// sent the next time. In cloud mode the records are kept in step all the time, and not by this.
class CloudCareAutoSync : public Holder<bool> {  // true while it sends
 public:
  CloudCareAutoSync();
  Job<> run();

 private:
  Job<> upload(CareBinding binding);
};
extern const Provider<CloudCareAutoSync> cloudCareAutoSyncProvider;
