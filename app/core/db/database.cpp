#include "core/db/database.h"

#include <algorithm>

#include "core/db/cloud_care_schema.h"
#include "core/db/database_file.h"
#include "core/db/schema_steps.h"
#include "core/files/folder_lock.h"
#include "core/files/own_folders.h"
#include "core/runtime/app_lifecycle.h"

struct Step {
  int version;
  void (*run)(SqliteDatabase& database);
};

// How the database grew. A file takes every step above its own version, in this order.
static constexpr Step steps[] = {
    {2, addSessionHiccupsAndMode},
    {3, addSessionTargetAndStrength},
    {4, createGrowthTable},
    {5, createBabyRecordTables},
    {6, createMotherCareTable},
    {7, createBabySleepCheckTable},
    {8, migrateParentingSchema},
    {9, migrateJournalSchema},
    {10, migrateCloudSyncSchema},
    {11, migrateCloudWorkspaceSchema},
    {12, migrateCloudRecoverySchema},
    {13, migrateCloudProfileSchema},
    {14, migrateCloudUploadSchema},
    {15, migrateCloudUploadEditingSchema},
    {16, migrateCloudAISchema},
    {17, migrateJournalPhotoSchema},
    {18, migrateCloudExportSchema},
    {19, migrateCloudErasureSchema},
    {20, migrateCloudCareLinkSchema},
    {21, migrateCloudCareDeletionSchema},
    {22, migrateCloudCareConflictSchema},
    {23, migrateCloudRestoreGenerationSchema},
    {24, migrateCloudCareScopedSchema},
    {25, migrateCloudImportMediaSchema},
    {26, migrateCloudAutoSyncSchema},
    {27, migrateCommunityDraftSchema},
    {28, migrateKnowledgeSchema},
};
static constexpr int newest = std::end(steps)[-1].version;

static int versionOf(SqliteDatabase& database) { return database.read<int>("PRAGMA user_version"); }

static void upgrade(SqliteDatabase& database) {
  if (versionOf(database) == newest) return;
  Transaction transaction(database, Transaction::Kind::EXCLUSIVE);
  int version = versionOf(database);  // another process may have been faster
  if (version == 0) {
    createSessionTable(database);
    version = 3;  // it has all columns from the start
  }
  for (const auto& step : steps)
    if (version < step.version) step.run(database);
  if (version < newest) followCareDeletions(database);
  database.execute("PRAGMA user_version = " + std::to_string(newest));
  transaction.commit();
}

// So that reading never waits for another process that writes.
static void useWriteAheadLog(SqliteDatabase& database) {
  try {
    database.execute("PRAGMA journal_mode = WAL");
  } catch (const DatabaseError&) {
    // Another process writes or does the same at this moment. The next start will find a better one.
  }
}

std::unique_ptr<SqliteDatabase> AppDatabase::open(const QString& path) {
  auto database = std::make_unique<SqliteDatabase>(path);
  upgrade(*database);
  useWriteAheadLog(*database);
  database->emptyLogAtClose(true);
  return database;
}

// The rights to keep something in step with the cloud that a killed program still has: others would wait
// until they end.
static void endLeases(SqliteDatabase& database) {
  try {
    for (const std::string table : {"cloud_sync_scope", "cloud_care_state", "cloud_media_task"})
      if (database.read<bool>("SELECT count(*) > 0 FROM " + table + " WHERE lease_owner IS NOT NULL"))
        database.run("UPDATE " + table + " SET lease_owner = NULL, lease_until = NULL");
  } catch (const DatabaseError&) {
    // It is logged, and a lease ends by itself.
  }
}

static std::unique_ptr<SqliteDatabase> opened;
static std::unique_ptr<FolderLock> use;  // of the opened file, beside other processes

static std::unique_ptr<SqliteDatabase> openOwn() {
  auto database = AppDatabase::open(DatabaseFile::path());
  use = std::make_unique<FolderLock>(databasesFolder(), LOCK_EX | LOCK_NB);
  if (use->held) endLeases(*database);
  use->change(LOCK_SH);
  QObject::connect(&AppLifecycle::instance(), &AppLifecycle::resumed, database.get(),
                   &SqliteDatabase::lookForForeignChanges);
  QObject::connect(database.get(), &SqliteDatabase::moved, &DatabaseFile::instance(), &DatabaseFile::reopen,
                   Qt::QueuedConnection);
  return database;
}

SqliteDatabase& AppDatabase::instance() {
  if (!opened) opened = openOwn();
  return *opened;
}

void AppDatabase::close() {
  opened.reset();
  use.reset();
}

// A record that has a counterpart in the cloud leaves a tombstone, so that the next sync deletes that too.
static constexpr auto leaveTombstone = R"(
  INSERT OR REPLACE INTO cloud_care_tombstone (source_table, source_id, cloud_id, kind, cloud_version, deleted_at)
  SELECT source_table, source_id, cloud_id, ?, cloud_version, ? FROM cloud_care_link
  WHERE source_table = ? AND source_id = ?)";

static void deleteRecord(const char* table, qint64 id) {
  const auto* care =
      std::ranges::find(cloudCareTableKinds, QByteArrayView(table), &CloudCareTableKind::table);
  auto& database = AppDatabase::instance();
  Transaction transaction(database);
  database.run(leaveTombstone, care->kind, Instant::now().toUtc(), table, id);
  database.run(std::string("DELETE FROM ") + table + " WHERE id = ?", id);
  transaction.commit();
}

qint64 AppDatabase::insertSession(const ColumnMap& columns) { return instance().insert("session", columns); }
bool AppDatabase::updateSession(qint64 id, const ColumnMap& columns) {
  return instance().update("session", id, columns) > 0;
}
void AppDatabase::deleteSession(qint64 id) { deleteRecord("session", id); }

qint64 AppDatabase::insertGrowthRecord(const ColumnMap& columns) {
  return instance().insert("fetal_growth_record", columns);
}
void AppDatabase::deleteGrowthRecord(qint64 id) { deleteRecord("fetal_growth_record", id); }

qint64 AppDatabase::insertMotherCareRecord(const ColumnMap& columns) {
  return instance().insert("mother_care_record", columns);
}
void AppDatabase::deleteMotherCareRecord(qint64 id) { deleteRecord("mother_care_record", id); }
