#pragma once
#include "core/time/clock.h"
#include "features/care_sync/services/cloud_care_sync_service.h"
#include "features/care_sync/services/cloud_preferences_sync.h"
#include "features/cloud_mode/models/cloud_auto_sync_state.h"

// What one pass of the automatic sync leaves for the next.
struct CloudAutoSyncMemory {
  // The care records of the cloud can only be read whole, which may be a lot: then there are long pauses
  // between.
  Timer careRest;
  bool draftsChanged = true;   // one that waits may be ready
  bool journalChanged = true;  // the local one: some of it may have to be copied
  std::function<QString()>
      copyProblem;  // why that has failed; it is tried again when the journal has changed, or the user asks
  int turnedAway = 0;     // passes in a row after which the service wants to be left alone for a while
  bool troubled = false;  // the last pass failed at what mostly passes by itself
  bool told = false;      // so the user has read when he asked for one, and it is still so
  Timer patience;         // since the first such one, until the user hears of it
};

// One pass through all that is kept in step with the cloud, in a fixed order. What fails holds up nothing
// else, and the next pass begins anew.
class CloudAutoSyncPass : public QObject {
 public:
  CloudAutoSyncPass(std::shared_ptr<CloudSyncStore> store, std::shared_ptr<CloudSignIn> cloud,
                    const QString& babyId, CloudAutoSyncMemory& memory, bool asked);

  // How it stands then; none when the pass was cut short, and nobody knows.
  Job<std::optional<CloudAutoSyncState>> run();

  bool more = false;   // its time was up: the next one is to follow at once
  bool waits = false;  // something could not be done now, but later

 private:
  std::chrono::seconds journalTime() const;
  Job<> copyHistory();
  Job<> syncJournal();
  Job<> syncSettings();
  Job<> sendCare();
  Job<> readCare();
  Job<> sendMedia();
  Job<> publishDrafts();

  bool babyWaits() const;  // to be sent
  bool note(const std::exception& failure);
  CloudAutoSyncState outcome();

  const QString babyId;
  const std::shared_ptr<CloudSyncStore> store;
  const std::shared_ptr<CloudSignIn> cloud;
  CloudPreferencesSync settings;
  CloudCareSyncService care;
  CloudAutoSyncMemory& memory;
  const bool asked;

  bool turnedAway = false;           // too many requests
  bool uploading = false;            // photos or videos are on their way
  std::function<QString()> trouble;  // what mostly passes by itself
  std::function<QString()> problem;  // the first that the user has to know of
};
