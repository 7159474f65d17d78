/*
 * Builds the pictures of the cloud export page and of its date range picker. page() starts a new
 * service, signs in, caches one baby in the local workspace and lets a callback put exports on the
 * service before the screen is constructed. It then runs the event loop until the screen has
 * stopped working, so callers can change a page that is already filled. The service is static,
 * which also lets severalExports() keep a pointer to it.
 */
#include "cloud/service_transport.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_exports/screens/cloud_export_screen_state.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "pictures/screens.h"

using namespace std::chrono_literals;

static constexpr auto email = "mei@example.com";
static constexpr auto longName = "豆豆 Maximilian Alexander 小满满满";

// Needed after construction and after each refresh(), because the answers only arrive while events
// are processed.
static void settle(const ScreenState& screen) {
  while (screen.working()) QCoreApplication::processEvents();
}

// The page of somebody whose service has these exports.
static std::unique_ptr<ScreenState> page(
    const std::function<void(CloudService&, const QString& baby)>& fill) {
  static std::unique_ptr<CloudService> service;  // goes when the next picture is taken
  service = std::make_unique<CloudService>();
  goOnline(*service);
  const CloudSession session = service->signIn(email);
  give(cloudAccountProvider, CloudAccountState{.session = session, .verified = true});
  const CloudBaby baby{newCloudID(), session.accountId, longName, "girl", 1, "2025-03-01", {}};
  const auto store = read(cloudWorkspaceProvider);
  store->configure(true, true);
  // The lease is held just for caching the baby and given back before the screen exists, so that
  // the screen's own work can take it.
  const auto lease = store->acquire();
  CloudBabyStore(*store).cacheBabies(*lease, {baby});
  store->release(*lease);

  // Runs when the baby's id is known but nothing has been read yet; the first read of the screen
  // therefore sees what the callback set.
  fill(*service, baby.id);
  auto screen = std::make_unique<CloudExportScreenState>(store->scope.scope);
  settle(*screen);
  return screen;
}

// The last argument is multiplied by one hour: 3 gives an export created three hours ago. The
// owner is the first account on the service, so somebody must have signed in before.
static ServiceExport exported(const CloudService& service, const QString& baby, const char* state, int day) {
  ServiceExport job{.ownerId = service.state.accounts.begin()->first,
                    .selection = {.babyId = baby, .fromDate = "2025-01-01", .toDate = "2025-12-31"},
                    .entries = std::vector<CloudJournal>(128),
                    .volumeCount = 1,
                    .state = state,
                    .createdAt = Instant::now() - day * 1h};
  job.updatedAt = job.createdAt;
  return job;
}

// The list alone: the form would fill the window.
static std::unique_ptr<ScreenState> severalExports() {
  // Filled in by the callback. It stays valid after page() returns, as the service lives until the
  // next picture.
  CloudService* line = nullptr;
  auto screen = page([&](CloudService& service, const QString& baby) {
    line = &service;
    service.state.exports[newCloudID()] = exported(service, baby, "processing", 1);
    service.state.exports[newCloudID()] = exported(service, baby, "invalidated", 3);
    // Refers to the element inside the map, so the changes below reach the service and not a copy.
    ServiceExport& done = service.state.exports[newCloudID()] = exported(service, baby, "ready", 2);
    done.selection.includeMedia = done.selection.includeMother = done.selection.includeTrash = true;
    done.volumes = {{.entries = 128, .media = 40, .missing = 2, .zip = QByteArray(13'000'000, 'z')}};
    // This one is prepared only in the local workspace, next to the three exports on the service.
    CloudExportStore(*read(cloudWorkspaceProvider))
        .prepareExport({.babyId = baby, .fromDate = "2025-03-01", .toDate = "2025-03-30"});
  });
  // The order matters: page() has already read the exports, and only then does the service stop
  // offering them. Switched off earlier, the list would never have been read.
  line->state.hasExports = false;
  static_cast<CloudExportScreenState&>(*screen).refresh();
  settle(*screen);
  return screen;
}

Screens exportScreens() {
  return {
      {"exports", severalExports},
      {"exports_none", [] { return page([](auto& service, auto&) { service.state.exportsPaused = true; }); }},
      {"exports_not_offered",
       [] { return page([](auto& service, auto&) { service.state.hasExports = false; }); }},
      {"exports_question",
       [] {
         auto screen = page([](auto&, auto&) {});
         // Set after page() has settled, when the form is there to be pressed.
         screen->setProperty("press", "生成导出包");
         return screen;
       }},
      {"date_range",
       []() -> std::unique_ptr<ScreenState> {
         // The range runs from 5 March to 2 April, across the end of a month, and ends before the
         // last allowed date of 20 April.
         return std::make_unique<DateRangePickerState>(
             DateQuestion{.firstDate = {1900, 1, 1}, .initialDate = {2025, 3, 5}, .lastDate = {2025, 4, 20}},
             DateRange{{2025, 3, 5}, {2025, 4, 2}});
       }},
  };
}
