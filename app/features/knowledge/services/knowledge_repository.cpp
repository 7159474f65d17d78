/*
 * Keeps the guides in the local database and speaks with the service about them. request() names
 * the stored revision, and storeReply() checks the answer before store() replaces the guides of
 * that language together with their revision. The language tag is normalized on every way in, so
 * that reading and writing meet the same rows. Ticks lie in a table of their own, by slug and
 * item, which store() does not touch.
 */
#include "features/knowledge/services/knowledge_repository.h"

#include <QUrlQuery>

#include "core/db/database.h"

// "zh_TW" gives "zh-Hant", "en-GB" gives "en", and a language without guides, such as "fr", gives
// "zh-Hans".
QString KnowledgeRepository::normalizeLocaleTag(const QString& tag) {
  static const QStringList traditional{"zh_TW", "zh_HK", "zh-TW", "zh-HK"};
  if (tag.startsWith("zh-Hant") || traditional.contains(tag)) return "zh-Hant";
  return tag.startsWith("en") ? "en" : "zh-Hans";
}

// A payload that is no text, no JSON or no guide gives nothing instead of failing, so one bad row
// does not hide the others.
static std::optional<StageGuide> readGuide(const SqlValue& payload) {
  QString text;
  if (!payload.read(text)) return {};
  try {
    return StageGuide::fromMap(parseJson(text));
  } catch (const JsonError&) {
  } catch (const StageGuideError&) {
  }
  return {};
}

QList<StageGuide> KnowledgeRepository::loadCached(const QString& locale) {
  QList<StageGuide> guides;
  Statement rows(AppDatabase::instance(),
                 "SELECT payload FROM knowledge_article_cache WHERE locale = ? "
                 "ORDER BY stage, min_day, sort_order, slug",
                 normalizeLocaleTag(locale));
  while (rows.next())
    if (const auto guide = readGuide(rows.value(0))) guides += *guide;
  return guides;
}

qint64 KnowledgeRepository::cachedRevision(const QString& locale) {
  return AppDatabase::instance()
      .read<std::optional<qint64>>("SELECT catalog_revision FROM knowledge_cache_meta WHERE locale = ?",
                                   normalizeLocaleTag(locale))
      .value_or(0);
}

static void storeRevision(const QString& language, qint64 revision) {
  AppDatabase::instance().run(
      "INSERT OR REPLACE INTO knowledge_cache_meta (locale, catalog_revision, synced_at) VALUES (?, ?, ?)",
      language, revision, Instant::now().toUtc());
}

CloudRequest KnowledgeRepository::request(const QUrl& origin, const QString& locale) {
  QUrlQuery query{{"locale", normalizeLocaleTag(locale)}};
  // The revision counts only while at least one stored guide can be read. Otherwise the service
  // might answer "unchanged" and the list would stay empty, so everything is asked for.
  const qint64 known = loadCached(locale).isEmpty() ? 0 : cachedRevision(locale);
  if (known > 0) query.addQueryItem("since_revision", QString::number(known));
  QUrl address = origin;
  address.setPath("/v1/knowledge/bundle");
  address.setQuery(query);
  return {.method = "GET", .address = address, .headers = {{"Accept", "application/json"}}};
}

void KnowledgeRepository::storeReply(const QString& locale, const CloudResponse& reply) {
  const auto require = [](bool sound) {
    if (!sound) throw CloudFailure("invalid_response");
  };
  require(reply.status >= 200 && reply.status < 300);
  const Json revision = reply.body.value("catalog_revision", Json());
  require(revision.is_number_integer() && revision >= 0);
  // "unchanged" is accepted only when there are guides to keep; then just the revision and the
  // time are renewed. Without any, the answer must bring articles.
  if (reply.body.value("unchanged", Json()) == true && !loadCached(locale).isEmpty())
    return storeRevision(normalizeLocaleTag(locale), revision);

  const Json articles = reply.body.value("articles", Json());
  require(articles.is_array());
  // All articles are read before store() is called: a StageGuideError from one of them leaves the
  // stored guides untouched.
  QList<StageGuide> guides;
  for (const Json& article : articles)
    if (article.is_object()) guides += StageGuide::fromMap(article);
  store(locale, revision, guides);
}

void KnowledgeRepository::store(const QString& locale, qint64 revision, const QList<StageGuide>& guides) {
  auto& database = AppDatabase::instance();
  const QString key = normalizeLocaleTag(locale);
  // Deletion, new rows and revision belong to one transaction; a revision stored without its
  // guides would keep the service from sending them again.
  Transaction all(database);
  database.run("DELETE FROM knowledge_article_cache WHERE locale = ?", key);
  for (const auto& guide : guides)
    database.run(
        "INSERT OR REPLACE INTO knowledge_article_cache "
        "(locale, slug, stage, min_day, max_day, sort_order, version, payload) VALUES (?, ?, ?, ?, ?, ?, ?, "
        "?)",
        key, guide.slug, guide.stage, guide.minDay, guide.maxDay, guide.sortOrder, guide.version,
        writeJson(guide.toMap()));
  storeRevision(key, revision);
  all.commit();
}

QSet<QString> KnowledgeRepository::checkedItems(const QString& slug) {
  QSet<QString> items;
  Statement rows(AppDatabase::instance(),
                 "SELECT item_id FROM knowledge_checklist_state WHERE slug = ? AND checked = 1", slug);
  while (rows.next()) items += rows.get<QString>("item_id");
  return items;
}

// Unticking keeps the row with checked = 0, which is why checkedItems() asks for checked = 1.
void KnowledgeRepository::setChecklistChecked(const QString& slug, const QString& item, bool checked) {
  AppDatabase::instance().run(
      "INSERT OR REPLACE INTO knowledge_checklist_state (slug, item_id, checked, updated_at) "
      "VALUES (?, ?, ?, ?)",
      slug, item, checked, Instant::now().toUtc());
}
