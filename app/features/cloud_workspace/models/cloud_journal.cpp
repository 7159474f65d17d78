/*
 * Turns JSON into journal entries and back, and works out who may read an entry when two versions
 * of it differ. fromMap() is the one gate: edit() and validate() go through toMap() and back into
 * it, so a changed entry meets the same rules as one that arrives. The sharing methods return
 * narrowed copies and rest on one convention: a family without readerIds means the whole family.
 */
#include "features/cloud_workspace/models/cloud_journal.h"

#include <QTime>

#include "core/cloud/cloud_id.h"
#include "core/cloud/cloud_map.h"
#include "features/journal/models/journal_text_query.h"

constexpr auto mostCharacters = 5000, mostInMilestone = 60;

static bool isTime(const QString& text) {
  // Writing the time back and comparing demands the exact form: "8:30:00" fails, because it would
  // come back as "08:30:00".
  const QTime time = QTime::fromString(text, "HH:mm:ss");
  return time.isValid() && time.toString("HH:mm:ss") == text;
}

static bool fits(const QString& text, qsizetype most) {  // in code points, which are one or two units
  // The sizes settle most cases without a conversion. With a limit of 60, 60 units always fit and
  // 121 never do; 100 units fit if they are 50 pairs.
  return text.size() <= most || (text.size() <= 2 * most && text.toUcs4().size() <= most);
}

static bool isBlank(const QString& text) {
  // An empty text is blank too. The byte order mark is named because isSpace() does not cover it.
  return std::ranges::all_of(text, [](QChar c) { return c.isSpace() || c == QChar::ByteOrderMark; });
}

// A missing key gives an empty list, but an id that is malformed or comes twice fails the whole
// entry.
static QStringList idsIn(const CloudMap& from, const char* key, qint64 most) {
  QStringList ids;
  if (!from.has(key)) return ids;
  for (const Json& id : from.list(key, most)) {
    from.require(id.is_string() && cloudID(id.get<QString>()) && !ids.contains(id.get<QString>()));
    ids << id.get<QString>();
  }
  return ids;
}

static void check(const CloudJournal& entry, const CloudMap& from) {
  // Counted in UTF-8 bytes, unlike the body and milestone.
  const auto zone = entry.timezoneName.toUtf8().size();
  from.require(fits(entry.body, mostCharacters) && fits(entry.milestone, mostInMilestone) &&
               isCloudDate(entry.eventDate) && (!entry.eventTime || isTime(*entry.eventTime)) && zone >= 1 &&
               zone <= 64);
  const bool mother = entry.kind == "mother";  // never shared
  from.require(!(mother && entry.familyId));
  // Readers narrow a family, so they need one, and the author is not listed among them.
  from.require(entry.readerIds.isEmpty() ||
               (entry.familyId && !mother && !entry.readerIds.contains(entry.authorId)));
}

CloudJournal CloudJournal::fromMap(const Json& map, Source source) {
  const CloudMap from(map);
  from.allowKeys({"id", "author_id", "baby_id", "kind", "body", "milestone", "event_date", "event_time",
                  "timezone_name", "timezone_offset_minutes", "family_id", "version", "created_at",
                  "updated_at", "deleted_at", "media_ids", "reader_ids", "ai_writing"});
  for (const char* key : {"event_time", "family_id", "deleted_at"}) from.at(key);  // may be null, not missing
  // Only the service's own entries must have a version of 1 or more. The offset may reach 14 hours
  // either way, which is 840 minutes.
  CloudJournal entry{.id = from.id("id"),
                     .authorId = from.id("author_id"),
                     .babyId = from.id("baby_id"),
                     .kind = from.oneOf("kind", {"baby", "pregnancy", "mother"}),
                     .body = from.text("body"),
                     .milestone = from.text("milestone"),
                     .eventDate = from.text("event_date"),
                     .timezoneName = from.text("timezone_name"),
                     .eventTime = from.textOrNone("event_time"),
                     .familyId = from.idOrNone("family_id"),
                     .timezoneOffsetMinutes = from.integer("timezone_offset_minutes", -840, 840),
                     .version = from.integer("version", source == Source::Server ? 1 : 0),
                     .createdAt = from.instant("created_at"),
                     .updatedAt = from.instant("updated_at"),
                     .deletedAt = from.instantOrNone("deleted_at"),
                     .mediaIds = idsIn(from, "media_ids", 10),
                     .readerIds = idsIn(from, "reader_ids", 100)};
  if (const Json* mark = from.find("ai_writing")) entry.aiWriting = CloudAIAttribution::fromMap(*mark);
  check(entry, from);
  from.require(source == Source::Draft || !entry.isEmpty());
  // Sorted so that the same readers in another order compare as equal, here and in content(). The
  // order of mediaIds must stay, since the body refers to it.
  entry.readerIds.sort();
  return entry;
}

Json CloudJournal::content() const {
  Json map = {{"baby_id", babyId},
              {"kind", kind},
              {"body", body},
              {"milestone", milestone},
              {"event_date", eventDate},
              {"event_time", eventTime},
              {"timezone_name", timezoneName},
              {"timezone_offset_minutes", timezoneOffsetMinutes},
              {"family_id", familyId},
              {"reader_ids", readerIds},
              {"media_ids", mediaIds}};
  if (aiWriting) map["ai_writing"] = aiWriting->toMap();
  return map;
}

Json CloudJournal::toMap() const {
  Json map = content();
  map["id"] = id;
  map["author_id"] = authorId;
  map["version"] = version;
  map["created_at"] = cloudTime(createdAt);
  map["updated_at"] = cloudTime(updatedAt);
  map["deleted_at"] = cloudTime(deletedAt);
  return map;
}

CloudJournal CloudJournal::edit(const Json& changes, Source source) const {
  Json map = toMap();
  // This replaces whole members: a new "reader_ids" takes the place of the old list and is not
  // merged with it. A key that fromMap() does not allow makes the edit fail.
  map.update(changes);
  return fromMap(map, source);
}

bool CloudJournal::isEmpty() const { return isBlank(body) && isBlank(milestone) && mediaIds.isEmpty(); }

bool CloudJournal::sameIntent(const CloudJournal& other) const {
  // Being in the trash counts, but not since when.
  return id == other.id && authorId == other.authorId && content() == other.content() &&
         deletedAt.has_value() == other.deletedAt.has_value();
}

CloudJournal CloudJournal::sharedAtMostAs(const CloudJournal& other) const {
  CloudJournal entry = *this;
  // The tests here look at this entry's own list, while the changes go to the copy.
  if (readerIds.isEmpty()) {  // the whole family
    entry.readerIds = other.readerIds;
  } else if (!other.readerIds.isEmpty()) {
    entry.readerIds.removeIf([&](const QString& id) { return !other.readerIds.contains(id); });
    // Readers [a, b] against [b, c] leave [b], but [a] against [b] leaves none. An empty list
    // would then open the entry to the whole family, so the family has to go as well.
    if (entry.readerIds.isEmpty()) entry.familyId.reset();
  }
  if (familyId != other.familyId) entry.familyId.reset();
  // Readers without a family would be refused by check().
  if (!entry.familyId) entry.readerIds.clear();
  return entry;
}

CloudJournal CloudJournal::withheldAs(const CloudJournal& other) const {
  // A default entry has no family, so against one in the trash nothing stays shared.
  return sharedAtMostAs(other.deletedAt ? CloudJournal() : other);
}

bool CloudJournal::hasReadersBeyond(const CloudJournal& other) const {
  // withheldAs() alters only the family and the readers, so any difference means that somebody
  // would lose the entry.
  return familyId && !deletedAt && withheldAs(other) != *this;
}

const QString& CloudJournal::searchText() const {
  return searched.get([&] { return JournalTextQuery::searchText(body, milestone, eventDate); });
}

// The sides are swapped to put later ones first. Dates and times have a fixed width, so comparing
// them as text follows the calendar. An entry without a time counts as "" and comes after the
// timed ones of its day; the id settles what is left, so the order does not vary between runs.
std::weak_ordering latestFirst(const CloudJournal& a, const CloudJournal& b) {
  if (const int day = b.eventDate.compare(a.eventDate)) return day <=> 0;
  if (const int time = b.eventTime.value_or(QString()).compare(a.eventTime.value_or(QString())))
    return time <=> 0;
  if (a.updatedAt != b.updatedAt) return b.updatedAt <=> a.updatedAt;
  return a.id.compare(b.id) <=> 0;
}
