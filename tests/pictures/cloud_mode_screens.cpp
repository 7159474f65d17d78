/*
 * Builds the pictures of choosing a baby for the cloud and of the program's tabs once it is used
 * there. Both kinds start with signInWith(), which adds a new service and puts the given babies on
 * it. setup() then waits for the screen to ask its question, while tab() creates a baby and two
 * entries in the local workspace, optionally in conflict, and opens the shell at a tab.
 */
#include <QCoreApplication>

#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "features/cloud_mode/screens/cloud_mode_setup_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/profile/providers/app_mode_provider.h"
#include "pictures/screens.h"

// Somebody who is signed in to a service with these babies; it lives as long as the pictures are taken.
static QStringList signInWith(const QStringList& names) {
  // A list never moves its elements, so services that were handed out earlier stay valid when
  // another one is added.
  static std::list<CloudService> services;
  auto& service = services.emplace_back();
  goOnline(service);
  const QString account = signIn(service).session->accountId;
  QStringList ids;
  for (const auto& name : names) {
    ids += newCloudID();
    service.state.babies[ids.last()] = {ids.last(), account, name, "girl", 1, "2021-03-01", {}};
  }
  return ids;
}

// With babies, it runs the event loop until the screen's "asking" is true, and only then sets the
// selection. Without babies there is no such wait, as it might never end.
static std::unique_ptr<ScreenState> setup(const QStringList& babies, const QString& selection = {}) {
  signInWith(babies);
  auto screen = std::make_unique<CloudModeSetupScreenState>();
  while (!babies.isEmpty() && !screen->property("asking").toBool()) QCoreApplication::processEvents();
  if (!selection.isEmpty()) screen->setProperty("selection", selection);
  return screen;
}

// A tab of the program as it is used in the cloud, perhaps with an entry that was changed in two places.
static std::unique_ptr<ScreenState> tab(int index, bool enabled, bool conflict = false) {
  signInWith({});
  const auto store = read(cloudWorkspaceProvider);
  // Switched on while the baby and the entries are written. The second configure() below sets what
  // the picture wants, which is off for "sync_paused".
  store->configure(true, true);
  const QString baby = CloudBabyStore(*store).createBaby({.name = "豆豆", .gender = "girl"}).baby.id;
  // Both entries go into the database together; nothing of them is kept unless commit() is
  // reached.
  Transaction transaction(store->database());
  for (const char* body : {"早上在公园看鸭子\n她一直笑，还想自己走过去。", "第一次自己拿勺子"}) {
    CloudJournal entry{.id = newCloudID(),
                       .authorId = store->scope.accountId,
                       .babyId = baby,
                       .kind = "baby",
                       .body = body,
                       .eventDate = "2025-03-01",
                       .timezoneName = "Asia/Shanghai"};
    auto saved = store->save(entry, 0);
    if (!conflict) continue;
    // Continues from the replica that save() returned: its revision goes up by one and it is
    // stored again with the conflict mark. This happens to both entries, so there are two
    // conflicts.
    ++saved.localRevision;
    saved.conflict = "version_conflict";
    store->persist(saved, "conflict");
  }
  transaction.commit();
  store->configure(enabled, true);
  auto screen = shell(CareStage::parenting, index);
  holderOf(appModeProvider).save({.scope = store->scope.scope, .baby = baby});
  return screen;
}

Screens cloudModeScreens() {
  return {
      {"cloud_setup", [] { return setup({}); }},
      {"cloud_setup_choice", [] { return setup({"豆豆", "小满"}); }},
      {"cloud_setup_new", [] { return setup({"豆豆", "小满"}, "new"); }},
      {"memories_in_cloud", [] { return tab(2, true); }},
      {"me_in_cloud", [] { return tab(4, true); }},
      {"sync_needs_user", [] { return tab(0, true, true); }},
      {"me_with_conflicts", [] { return tab(4, true, true); }},
      {"sync_paused", [] { return tab(4, false); }},
  };
}
