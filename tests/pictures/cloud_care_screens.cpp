/*
 * Builds the pictures of the cloud care records page against a service that runs inside the test.
 * page() starts a new service, signs in, fills it with generated records and writes conflict rows
 * for the first few into the local database. After that it constructs the screen and runs the
 * event loop until loading ends, so the picture shows a finished list, an empty one or a failed
 * read. The service stays in a static variable because the returned screen outlives the function.
 */
#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "core/cloud/cloud_id.h"
#include "core/db/database.h"
#include "features/care_sync/screens/cloud_care_records_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "pictures/screens.h"

using namespace std::chrono_literals;

static std::optional<CloudService> service;  // of the picture that is taken

static const std::vector<std::pair<QString, Json>> records{
    {"feeding", {{"type", "formula"}, {"amount_ml", 120}, {"note", "夜里醒了两次，喝完又睡着了。"}}},
    {"sleep", {{"end_time", "2025-03-01T22:40:00.000Z"}}},
    {"mother_care", {{"stage", "postpartum"}, {"type", "water"}, {"value", "300"}}},
    {"measurement", {{"metric", "weight"}, {"value", 3.5}}},
    {"diaper", {{"type", "both"}}},
    {"supplement_plan", {{"name", "维生素 D"}, {"dose", 400}, {"unit", "IU"}, {"hour", 8}, {"minute", 0}}},
    {"daily", {{"kind", "play"}, {"title", "趴着玩"}}},
    {"fetal_movement", {{"mode", "ten"}, {"kick_count", 10}}},
    {"sleep_check", {{"back_sleep", true}}},
    {"fetal_growth", {{"gestational_age_days", 200}}},
};

// Makes the record for a position in the list. The kinds repeat after ten, so index 13 is a
// measurement like index 3, and the version is index + 1. Only index 3 is marked as deleted.
static CloudCareRecord record(const QString& accountId, size_t index) {
  const auto& [kind, payload] = records[index % records.size()];
  // Each index goes five hours further back: index 2 gets 12:10 on 2025-03-01. A supplement plan
  // gets the default instant instead of a place in that sequence.
  const Instant time = kind == "supplement_plan" ? Instant().toUtc()
                                                 : *Instant::parse("2025-03-01T22:10:00.000Z") - 5h * index;
  return {.id = newCloudID(),
          .accountId = accountId,
          .babyId = accountId,
          .kind = kind,
          .recordTime = time,
          .createdAt = time,
          .updatedAt = time,
          .payload = payload,
          .version = qint64(index) + 1,
          .deletedAt = index == 3 ? std::optional(time) : std::nullopt};
}

// Writes a conflict row whose remote snapshot is the same record that the service holds. With
// isHere false the local hash is null, which stands for an entry without a local copy.
static void differ(const QString& scope, const CloudCareRecord& record, const char* reason, bool isHere) {
  AppDatabase::instance().insert("cloud_care_conflict_v2",
                                 {{"scope", scope},
                                  {"cloud_id", record.id},
                                  {"reason", reason},
                                  {"remote_snapshot", writeJson(record.toMap())},
                                  {"local_hash", isHere ? std::optional(QString("hash")) : std::nullopt},
                                  {"detected_at", Instant::now().toUtc()}});
}

static std::unique_ptr<ScreenState> page(int count, int conflicts, bool refused = false) {
  // Replaces the service of the previous picture, so its records and prepared answers are gone.
  service.emplace();
  goOnline(*service);
  // The sign-in has to come before the scope is read, since the workspace is that of the signed-in
  // account.
  const QString accountId = signIn(*service).session->accountId;
  const QString scope = read(cloudWorkspaceProvider)->scope.scope;
  for (int i = 0; i < count; ++i) {
    const auto one = record(accountId, size_t(i));
    service->state.careRecords[one.id] = one;
    // With five conflicts, indexes 0 to 4 get a row. Index 1 is the odd one: its history changed
    // and it has no local hash, while the other four are version conflicts with one.
    if (i < conflicts) differ(scope, one, i == 1 ? "cloud_history_changed" : "version_conflict", i != 1);
  }
  // Prepared before the screen exists, so that its first read of the records meets the 503.
  if (refused) service->next("GET /v1/care-records").refuse(503, "server_error");
  // The loop below sleeps until events arrive rather than spinning, and returns the screen only
  // when it no longer loads.
  auto screen =
      std::make_unique<CloudCareRecordsScreenState>(scope, accountId, "豆豆 Maximilian Alexander 小满满满");
  while (screen->loading()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
  return screen;
}

Screens cloudCareScreens() {
  return {
      {"cloud_care", [] { return page(300, 0); }},
      {"cloud_care_conflicts", [] { return page(300, 5); }},
      {"cloud_care_empty", [] { return page(0, 0); }},
      {"cloud_care_unread", [] { return page(0, 0, true); }},
  };
}
