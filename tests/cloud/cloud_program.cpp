/*
 * Runs the program's cloud features against an in-memory service on a test clock. The constructor
 * signs in, makes sure that the service has a baby and ties the local database to it, all before
 * cloud work starts. After that, settle() alternates between draining events and moving the clock.
 */
#include "cloud/cloud_program.h"

#include <QAbstractEventDispatcher>
#include <QThreadPool>

#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "features/cloud_import/providers/cloud_import_uploads.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "main.h"

using namespace std::chrono_literals;

CloudProgram::CloudProgram(CloudService& service) : service(service) {
  goOnline(service);
  const QString account = signIn(service).session->accountId;
  auto& babies = service.state.babies;
  if (babies.empty()) {
    const QString id = newCloudID();
    babies[id] = {.id = id, .ownerId = account, .name = "豆豆", .gender = "girl", .version = 1};
  }
  // When the service already has babies, the first in the map's order is taken, whoever owns it.
  babyId = babies.begin()->first;
  const auto store = read(cloudWorkspaceProvider);
  store->configure(true, true);
  store->database().insert("cloud_care_binding",
                           {{"id", 1}, {"scope", store->scope.scope}, {"baby_id", babyId}});
  holderOf(appModeProvider).save({.scope = store->scope.scope, .baby = babyId});
  startCloudWork();
}

CloudAutoSyncState CloudProgram::settle() {
  // Ends after three quiet rounds in a row, each followed by a second on the clock, so timers due
  // in between get their turn. A sync or upload sets the count back to 0. Handled events or a busy
  // pool thread repeat the round without moving the clock.
  for (int quiet = 0; quiet < 3;) {
    if (QAbstractEventDispatcher::instance()->processEvents(QEventLoop::AllEvents) ||
        QThreadPool::globalInstance()->activeThreadCount())
      continue;
    const bool works =
        read(cloudAutoSyncProvider).phase == CloudAutoSyncPhase::syncing || read(cloudImportUploadsProvider);
    quiet = works ? 0 : quiet + 1;
    clock.pass(1s);
  }
  return read(cloudAutoSyncProvider);
}

CloudAutoSyncState CloudProgram::nextPass() {
  clock.pass(30s);
  return settle();
}

void CloudProgram::feed(const QString& note) {
  database().insert("baby_feeding_record", {{"feed_time", Instant::now()},
                                            {"type", "formula"},
                                            {"amount_ml", 120.0},
                                            {"note", note},
                                            {"created_at", Instant::now()}});
}
