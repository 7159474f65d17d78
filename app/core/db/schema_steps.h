#pragma once
#include "core/db/sqlite_database.h"

// The steps by which the tables came into being; database.cpp has their order. Each may run again, within the
// transaction of its caller, and then adds only what is missing: some stores run theirs before they write.

// For a new file only.
void createSessionTable(SqliteDatabase& database);

// record_schema.cpp: what the user records, and its first links to cloud records
void addSessionHiccupsAndMode(SqliteDatabase& database);
void addSessionTargetAndStrength(SqliteDatabase& database);
void createGrowthTable(SqliteDatabase& database);
void createBabyRecordTables(SqliteDatabase& database);
void createMotherCareTable(SqliteDatabase& database);
void createBabySleepCheckTable(SqliteDatabase& database);
void migrateParentingSchema(SqliteDatabase& database);
void migrateCloudCareLinkSchema(SqliteDatabase& database);
void migrateCloudCareDeletionSchema(SqliteDatabase& database);
void migrateCloudCareConflictSchema(SqliteDatabase& database);

// journal_schema.cpp, journal_photo_schema.cpp, knowledge_schema.cpp, community_draft_schema.cpp
void migrateJournalSchema(SqliteDatabase& database);
void migrateJournalPhotoSchema(SqliteDatabase& database);
void migrateKnowledgeSchema(SqliteDatabase& database);
void migrateCommunityDraftSchema(SqliteDatabase& database);

// cloud_sync_schema.cpp
void migrateCloudSyncSchema(SqliteDatabase& database);
void migrateCloudWorkspaceSchema(SqliteDatabase& database);
void migrateCloudRecoverySchema(SqliteDatabase& database);
void migrateCloudProfileSchema(SqliteDatabase& database);

// By the store of a workspace alone: a file without them is as good.
void indexUnsentJournal(SqliteDatabase& database);
void createDiscardedImportTable(SqliteDatabase& database);
void addRecoveryReason(SqliteDatabase& database);
void indexUploads(SqliteDatabase& database);

// cloud_upload_schema.cpp
void migrateCloudUploadSchema(SqliteDatabase& database);
void migrateCloudUploadEditingSchema(SqliteDatabase& database);

// each in the file of its name
void migrateCloudAISchema(SqliteDatabase& database);
void migrateCloudExportSchema(SqliteDatabase& database);
void migrateCloudErasureSchema(SqliteDatabase& database);
void migrateCloudRestoreGenerationSchema(SqliteDatabase& database);
void migrateCloudCareScopedSchema(SqliteDatabase& database);
void migrateCloudImportMediaSchema(SqliteDatabase& database);
void migrateCloudAutoSyncSchema(SqliteDatabase& database);

// After all steps, whatever tables they brought: what the user deletes of a care table is deleted in the
// cloud with the next sync.
void followCareDeletions(SqliteDatabase& database);

// What the steps are made of.
bool tableExists(SqliteDatabase& database, const char* table);
bool addColumn(SqliteDatabase& database, const char* table, const char* column, const char* type);
