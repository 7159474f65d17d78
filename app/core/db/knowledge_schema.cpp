/*
 * Creates a cache of articles for each locale and, apart from it, the state of checklist items.
 * DatabaseFile takes only that state over from a damaged file.
 */
#include "core/db/schema_steps.h"

void migrateKnowledgeSchema(SqliteDatabase& database) {
  // The checklist key has no locale, so an item stays checked when the language changes. An
  // article has one row for each locale and slug.
  database.execute(R"(
    CREATE TABLE IF NOT EXISTS knowledge_cache_meta (
      locale TEXT PRIMARY KEY,
      catalog_revision INTEGER NOT NULL DEFAULT 0,
      synced_at TEXT NOT NULL
    );
    CREATE TABLE IF NOT EXISTS knowledge_article_cache (
      locale TEXT NOT NULL,
      slug TEXT NOT NULL,
      stage TEXT NOT NULL,
      min_day INTEGER NOT NULL,
      max_day INTEGER NOT NULL,
      sort_order INTEGER NOT NULL DEFAULT 0,
      version INTEGER NOT NULL DEFAULT 1,
      payload TEXT NOT NULL,
      PRIMARY KEY (locale, slug)
    );
    CREATE INDEX IF NOT EXISTS knowledge_article_cache_stage_idx
      ON knowledge_article_cache (locale, stage, min_day, max_day, sort_order);
    CREATE TABLE IF NOT EXISTS knowledge_checklist_state (
      slug TEXT NOT NULL,
      item_id TEXT NOT NULL,
      checked INTEGER NOT NULL DEFAULT 0,
      updated_at TEXT NOT NULL,
      PRIMARY KEY (slug, item_id)
    ))");
}
