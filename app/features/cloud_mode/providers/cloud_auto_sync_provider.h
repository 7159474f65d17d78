#pragma once
#include "features/cloud_mode/services/cloud_auto_sync_pass.h"
#include "features/profile/models/app_mode.h"

// Keeps the workspace with which the program is used in step with the cloud, without anybody asking: a second
// after something was recorded, and every half minute while the user is with the program. What is due when he
// leaves is still sent, however often that has to be tried. In local mode it does nothing.
class CloudAutoSyncNotifier : public Holder<CloudAutoSyncState> {
 public:
  CloudAutoSyncNotifier();

  void schedule(bool changed = false);  // a pass soon; `changed`: there is something to be sent
  Job<> run() { return begin(true); }   // one at once: the user waits for it

 private:
  void leave();
  void rest();
  void follow(const ChangedRows& rows);
  void forgetDatabase();  // it is another file, or another process has written, who knows what
  void followPreferences();
  void followAccount();

  Job<> begin(bool wanted);
  Job<> pass(std::shared_ptr<CloudSyncStore> store, AppMode mode);
  void end(std::optional<CloudAutoSyncState> outcome, bool unfinished);

  Timer next;
  bool due = false;    // the next pass has something to send
  bool asked = false;  // the user waits for it
  std::unique_ptr<CloudAutoSyncPass> running;
  bool again = false;       // after that another one is to follow soon
  CloudAutoSyncState last;  // how the last pass ended that was not cut short
  CloudAutoSyncMemory memory;
  QString preferences;  // those that the family shares, as they were last seen
  bool followsAccount = false;
};
extern const Provider<CloudAutoSyncNotifier> cloudAutoSyncProvider;
