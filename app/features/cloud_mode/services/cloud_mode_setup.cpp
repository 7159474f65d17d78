/*
 * Does the single steps of a move into the cloud, for one store and one sign-in. The caller keeps
 * the order: check the binding, confirm the baby, copy the journal, bind. A step that cannot be
 * completed throws, so that the next is not begun.
 */
#include "features/cloud_mode/services/cloud_mode_setup.h"

#include "core/cloud/cloud_failure.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/care_sync/services/cloud_preferences_sync.h"
#include "features/cloud_import/providers/cloud_import_provider.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"

using namespace std::chrono_literals;

void CloudModeSetup::checkBinding(const QString& babyId) {
  cloud->guard();
  const auto binding = careBinding();
  require(!binding || (binding->scope == store->scope.scope && binding->babyId == babyId),
          "care_binding_conflict");
}

// The rest of a large journal is read by the automatic sync.
Job<> CloudModeSetup::confirmBaby(QString babyId) {
  // The id is taken by value, because the caller's own may change or go while this waits.
  CloudBabyStore(*store).dropRefusedBabies(babyId);
  CloudBabyStore(*store).retryBaby(babyId);
  try {
    co_await holderOf(cloudSyncProvider).runUnseen(cloud, QDeadlineTimer(20s));
  } catch (const CloudFailure& failure) {
    if (failure.code != "baby_setup_pending") throw;  // which baby, and why, is seen below
  }
  const auto babies = CloudBabyStore(*store).babies();
  const auto found = std::ranges::find(babies, babyId, [](const auto& record) { return record.baby.id; });
  // The run may have ended at its time limit, so its end proves nothing: the baby has to be
  // stored, belong to this account, and have neither error nor open request. The error is looked
  // at first, so that its reason is told and not merely that the baby is pending.
  require(found != babies.end() && found->baby.ownerId == store->scope.accountId, "baby_setup_pending");
  if (found->error) throw CloudFailure(*found->error);
  require(!found->request, "baby_setup_pending");
}

Job<> CloudModeSetup::copyHistory(QString babyId, Progress progress) {
  const auto imports = read(cloudImportServiceProvider);
  // With the service of another store the copies would go into the wrong workspace.
  require(imports && imports->store == store, "session_changed");
  imports->lookAgain();
  const auto plan = imports->preview(babyId).automatic();  // what stays here is listed by the sync centre
  if (!plan.candidates.isEmpty()) {
    co_await imports->copy(plan, cloud->isCurrent, progress);
  }
}

void CloudModeSetup::bind(const QString& babyId) {
  Transaction transaction(store->database());
  // Checked again, as the binding may have changed during the waits since the first time.
  checkBinding(babyId);
  // Whoever has looked at a copy that waits for its photos has not changed his mind.
  store->database().run(
      "INSERT OR IGNORE INTO cloud_auto_publish (scope, id, draft_version) SELECT scope, id, 1 FROM "
      "cloud_draft WHERE scope = ?1 AND draft_version = 1 AND id IN (SELECT target_id FROM "
      "cloud_import_media WHERE scope = ?1)",
      store->scope.scope);
  // In a repeated move the row is there already; the check above has found it to be the same, so
  // ignoring the insert loses nothing.
  store->database().run("INSERT OR IGNORE INTO cloud_care_binding (id, scope, baby_id) VALUES (1, ?, ?)",
                        store->scope.scope, babyId);
  transaction.commit();
  CloudPreferencesSync(store, cloud, babyId).bringBack();
}
