#pragma once
#include <functional>

#include "core/json/json.h"
#include "core/time/instant.h"

// Reads a JSON object strictly, as everything that comes from the cloud is read: the first member that is not
// as agreed ends it with a CloudFailure.
//
//   const CloudMap from(reply);
//   return {.id = from.id("id"), .version = from.integer("version", 1), .birthDate = from.dateOrNone("…")};
class CloudMap {
 public:
  explicit CloudMap(const Json& map, const char* code = "invalid_response");

  void require(bool valid) const;
  void requireKeys(std::initializer_list<const char*> keys) const;  // exactly these
  void allowKeys(std::initializer_list<const char*> keys) const;    // no others

  bool has(const char* key) const { return map.contains(key); }  // perhaps null
  const Json* find(const char* key) const;                       // none when it is missing or null
  const Json& at(const char* key) const;                         // null too, but not missing

  QString text(const char* key) const;
  std::optional<QString> textOrNone(const char* key) const;
  QString oneOf(const char* key, std::initializer_list<const char*> texts) const;
  QString id(const char* key) const;  // a cloudID
  std::optional<QString> idOrNone(const char* key) const;
  qint64 integer(const char* key, qint64 least = std::numeric_limits<qint64>::min(),
                 qint64 most = std::numeric_limits<qint64>::max()) const;  // 1.0 is none
  bool truth(const char* key) const;
  QString date(const char* key) const;  // an isCloudDate
  std::optional<QString> dateOrNone(const char* key) const;
  Instant instant(const char* key) const;  // with its zone; held in UTC
  std::optional<Instant> instantOrNone(const char* key) const;
  const Json& object(const char* key) const;
  const Json& list(const char* key, qint64 most = std::numeric_limits<qint64>::max()) const;

 private:
  const Json& map;
  const char* const code;
};

// "2025-03-01": a day that exists, written exactly so.
bool isCloudDate(const QString& text);

// A time as the cloud writes it, in UTC.
QString cloudTime(Instant time);
std::optional<QString> cloudTime(const std::optional<Instant>& time);
