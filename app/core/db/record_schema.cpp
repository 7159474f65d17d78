// What the user records about pregnancy, mother and baby. Times are ISO-8601 texts with the time on the
// clock here, or in UTC with "Z" where that would not say which moment it was. Truth values are 1 and 0.
#include "core/db/schema_steps.h"

// Only for a file without this table: there is no IF NOT EXISTS, so SQLite refuses a second run.
// The columns that the next two functions add to an older table are already in it, so a later
// column belongs both here and in a step of its own. AUTOINCREMENT keeps the id of a deleted
// session from being given again.
void createSessionTable(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE session (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      start_time TEXT NOT NULL,
      end_time TEXT,
      kick_count INTEGER NOT NULL DEFAULT 0,
      hiccup_count INTEGER NOT NULL DEFAULT 0,
      mode TEXT NOT NULL DEFAULT 'ten',
      note TEXT,
      target_reached_at TEXT,
      kick_strength INTEGER
    ))");
}

// SQLite adds a NOT NULL column only together with a default that is not NULL. Sessions from
// before read as 0 hiccups and mode 'ten', as createSessionTable would have given them.
void addSessionHiccupsAndMode(SqliteDatabase& database) {
  addColumn(database, "session", "hiccup_count", "INTEGER NOT NULL DEFAULT 0");
  addColumn(database, "session", "mode", "TEXT NOT NULL DEFAULT 'ten'");
}

// Both are NULL in the sessions already there, so a strength that was never recorded differs from
// 0.
void addSessionTargetAndStrength(SqliteDatabase& database) {
  addColumn(database, "session", "target_reached_at", "TEXT");
  addColumn(database, "session", "kick_strength", "INTEGER");
}

// Each measure may be NULL, so an exam can be stored with only some of them. The age is in whole
// days: 20 weeks and 3 days are 143.
void createGrowthTable(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS fetal_growth_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      exam_date TEXT NOT NULL,
      gestational_age_days INTEGER NOT NULL,
      bpd_mm REAL,
      hc_mm REAL,
      ac_mm REAL,
      fl_mm REAL,
      efw_grams REAL,
      efw_source TEXT NOT NULL DEFAULT 'none',
      note TEXT,
      created_at TEXT NOT NULL
    ))");
}

void createBabyRecordTables(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS baby_feeding_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      feed_time TEXT NOT NULL,
      type TEXT NOT NULL,
      amount_ml REAL,
      duration_minutes INTEGER,
      note TEXT,
      created_at TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS baby_diaper_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      record_time TEXT NOT NULL,
      type TEXT NOT NULL,
      stool_color TEXT,
      note TEXT,
      created_at TEXT NOT NULL
    ))");
  // This table has a function of its own and can be created alone; IF NOT EXISTS lets both happen
  // to one file.
  createBabySleepCheckTable(database);
}

void createBabySleepCheckTable(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS baby_sleep_check_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      record_time TEXT NOT NULL,
      back_sleep INTEGER NOT NULL DEFAULT 0,
      firm_flat_surface INTEGER NOT NULL DEFAULT 0,
      no_loose_items INTEGER NOT NULL DEFAULT 0,
      separate_sleep_space INTEGER NOT NULL DEFAULT 0,
      note TEXT,
      created_at TEXT NOT NULL
    ))");
}

// The value is text whatever the type, so SQL compares it as text: '120' comes before '95'.
void createMotherCareTable(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS mother_care_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      record_time TEXT NOT NULL,
      stage TEXT NOT NULL,
      type TEXT NOT NULL,
      value TEXT,
      note TEXT,
      created_at TEXT NOT NULL
    ))");
}

// Needs baby_diaper_record, so createBabyRecordTables has to come first. A sleep that ends at its
// very start is refused, and so is a measurement or a plan's dose of 0. No foreign key binds
// plan_id: a daily record keeps it when the plan is deleted. A plan inserted without a time gets
// 9:00, with the reminder off.
void migrateParentingSchema(SqliteDatabase& database) {
  addColumn(database, "baby_diaper_record", "stool_texture", "TEXT");
  addColumn(database, "baby_diaper_record", "stool_amount", "TEXT");
  // The index lets the baby sleep only once at a time.
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS baby_sleep_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      start_time TEXT NOT NULL,
      end_time TEXT,
      note TEXT,
      CHECK (end_time IS NULL OR end_time > start_time)
    );
    CREATE UNIQUE INDEX IF NOT EXISTS one_active_baby_sleep ON baby_sleep_record ((1)) WHERE end_time IS NULL;

    CREATE TABLE IF NOT EXISTS baby_measurement_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      record_time TEXT NOT NULL,
      metric TEXT NOT NULL,
      value REAL NOT NULL CHECK (value > 0),
      note TEXT
    );
    CREATE TABLE IF NOT EXISTS baby_daily_record (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      record_time TEXT NOT NULL,
      kind TEXT NOT NULL,
      title TEXT NOT NULL,
      minutes INTEGER,
      dose REAL,
      unit TEXT,
      note TEXT,
      plan_id INTEGER
    );
    CREATE TABLE IF NOT EXISTS baby_supplement_plan (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      name TEXT NOT NULL,
      dose REAL NOT NULL CHECK (dose > 0),
      unit TEXT NOT NULL,
      note TEXT,
      reminder INTEGER NOT NULL DEFAULT 0,
      hour INTEGER NOT NULL DEFAULT 9,
      minute INTEGER NOT NULL DEFAULT 0
    );
    CREATE INDEX IF NOT EXISTS baby_measurement_record_time ON baby_measurement_record (record_time);
    CREATE INDEX IF NOT EXISTS baby_daily_record_time ON baby_daily_record (record_time))");
}

// Ids repeat between tables, so the key needs both: feeding 7 and diaper 7 are two links. As
// cloud_id is unique too, no two local records can share a cloud record.
void migrateCloudCareLinkSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_care_link (
      source_table TEXT NOT NULL,
      source_id INTEGER NOT NULL,
      cloud_id TEXT NOT NULL,
      cloud_version INTEGER NOT NULL DEFAULT 0,
      payload_hash TEXT NOT NULL DEFAULT '',
      updated_at TEXT NOT NULL,
      PRIMARY KEY (source_table, source_id),
      UNIQUE (cloud_id)
    );
    CREATE INDEX IF NOT EXISTS cloud_care_link_cloud_id ON cloud_care_link (cloud_id))");
}

// The row carries the cloud's id, kind and version itself, so it can be understood once the
// deleted record and its link are gone.
void migrateCloudCareDeletionSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_care_tombstone (
      source_table TEXT NOT NULL,
      source_id INTEGER NOT NULL,
      cloud_id TEXT NOT NULL,
      kind TEXT NOT NULL,
      cloud_version INTEGER NOT NULL,
      deleted_at TEXT NOT NULL,
      PRIMARY KEY (source_table, source_id),
      UNIQUE (cloud_id)
    ))");
}

// A cloud record has one conflict at most: a newer one must replace the row. The source columns
// may be NULL, for a conflict without a local record.
void migrateCloudCareConflictSchema(SqliteDatabase& database) {
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS cloud_care_conflict (
      cloud_id TEXT PRIMARY KEY,
      source_table TEXT,
      source_id INTEGER,
      baby_id TEXT NOT NULL,
      kind TEXT NOT NULL,
      record_time TEXT NOT NULL,
      remote_version INTEGER NOT NULL,
      remote_payload TEXT NOT NULL,
      detected_at TEXT NOT NULL
    );
    CREATE INDEX IF NOT EXISTS cloud_care_conflict_detected ON cloud_care_conflict (detected_at DESC))");
}
