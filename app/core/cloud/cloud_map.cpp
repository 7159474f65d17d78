/*
 * Checks and reads the members of one JSON object. The typed readers fetch a member through at(),
 * test its type and then its value, and all failures end in require(), which throws CloudFailure
 * with the code given at construction. The map is held by reference and must outlive the CloudMap,
 * as well as the references and pointers that at(), find(), object() and list() return into it.
 */
#include "core/cloud/cloud_map.h"

#include "core/cloud/cloud_failure.h"
#include "core/cloud/cloud_id.h"

CloudMap::CloudMap(const Json& map, const char* code) : map(map), code(code) { require(map.is_object()); }

void CloudMap::require(bool valid) const {
  if (!valid) throw CloudFailure(code);
}
void CloudMap::requireKeys(std::initializer_list<const char*> keys) const {
  allowKeys(keys);
  // Keys in a JSON object are unique, so once none is foreign, an equal count proves that none is
  // missing. This holds as long as the caller names no key twice.
  require(map.size() == keys.size());
}
void CloudMap::allowKeys(std::initializer_list<const char*> keys) const {
  for (const auto& [key, value] : map.items()) require(std::ranges::find(keys, key) != keys.end());
}

// Treats null like a missing member, which is what the readers ending in OrNone build on: they
// give nothing for either, but a value that is there and malformed still throws.
const Json* CloudMap::find(const char* key) const {
  const auto found = map.find(key);
  return found == map.end() || found->is_null() ? nullptr : &*found;
}
// A null passes here and then fails the type test of the reader that asked, so text() throws for
// it just as for a number.
const Json& CloudMap::at(const char* key) const {
  const auto found = map.find(key);
  require(found != map.end());
  return *found;
}

QString CloudMap::text(const char* key) const {
  const Json& value = at(key);
  require(value.is_string());
  return value.get<QString>();
}
std::optional<QString> CloudMap::textOrNone(const char* key) const {
  return find(key) ? std::optional(text(key)) : std::nullopt;
}
QString CloudMap::oneOf(const char* key, std::initializer_list<const char*> texts) const {
  const QString value = text(key);
  require(std::ranges::any_of(texts, [&](const char* known) { return value == known; }));
  return value;
}
QString CloudMap::id(const char* key) const {
  const QString value = text(key);
  require(cloudID(value));
  return value;
}
std::optional<QString> CloudMap::idOrNone(const char* key) const {
  return find(key) ? std::optional(id(key)) : std::nullopt;
}
qint64 CloudMap::integer(const char* key, qint64 least, qint64 most) const {
  const Json& value = at(key);
  require(value.is_number_integer() && value <= std::numeric_limits<qint64>::max());
  const auto number = value.get<qint64>();
  // Both bounds are inclusive: with 1 and 10, both 1 and 10 pass and 0 throws.
  require(number >= least && number <= most);
  return number;
}
bool CloudMap::truth(const char* key) const {
  const Json& value = at(key);
  require(value.is_boolean());
  return value.get<bool>();
}
QString CloudMap::date(const char* key) const {
  const QString value = text(key);
  require(isCloudDate(value));
  return value;
}
std::optional<QString> CloudMap::dateOrNone(const char* key) const {
  return find(key) ? std::optional(date(key)) : std::nullopt;
}
Instant CloudMap::instant(const char* key) const {
  const auto value = Instant::parse(text(key));
  require(value && value->isUtc());
  return *value;
}
std::optional<Instant> CloudMap::instantOrNone(const char* key) const {
  return find(key) ? std::optional(instant(key)) : std::nullopt;
}
const Json& CloudMap::object(const char* key) const {
  const Json& value = at(key);
  require(value.is_object());
  return value;
}
const Json& CloudMap::list(const char* key, qint64 most) const {
  const Json& value = at(key);
  require(value.is_array() && qint64(value.size()) <= most);
  return value;
}

bool isCloudDate(const QString& text) {
  const QDate date = QDate::fromString(text, Qt::ISODate);
  // Parsing alone may accept more than the one form, so the day is written back and compared.
  // "2025-02-30" already fails as no valid day; a day with a time after it fails here at the
  // latest.
  return date.isValid() && date.toString(Qt::ISODate) == text;
}

QString cloudTime(Instant time) { return time.toUtc().toString(); }
std::optional<QString> cloudTime(const std::optional<Instant>& time) {
  return time ? std::optional(cloudTime(*time)) : std::nullopt;
}
