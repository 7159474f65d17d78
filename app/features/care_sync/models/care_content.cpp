/*
 * Brings the content of a care record into one form, with sorted members and whole numbers as
 * integers, and hashes that form. Two records that say the same thus get the same hash, however
 * their JSON was written.
 */
#include "features/care_sync/models/care_content.h"

#include <QCryptographicHash>
#include <cmath>

static Json normalized(const Json& value) {
  constexpr double exact = 9007199254740992;  // beyond it not every whole number is a double
  if (!value.is_number_float()) return value;
  const double number = value.get<double>();
  // 120.0 becomes 120, while 36.5 stays as it is. Infinity equals its own trunc() and is kept out
  // by the limit.
  return number == std::trunc(number) && std::abs(number) <= exact ? Json(qint64(number)) : value;
}

CareContent::CareContent(const QString& kind, Instant recordTime, const Json& members)
    : kind(kind), recordTime(recordTime), payload(Json::object()) {
  // The map sorts the keys before they go into the payload, so the order in which they arrived
  // does not reach the hash.
  std::map<std::string, Json> sorted;
  for (const auto& [key, value] : members.items()) sorted.emplace(key, normalized(value));
  for (auto& [key, value] : sorted) payload[key] = std::move(value);
}

CareContent::CareContent(const CloudCareRecord& record)
    : CareContent(record.kind, record.recordTime, record.payload) {}

QString CareContent::hash() const {
  // The time goes in as UTC, so that the same instant does not hash differently in another time
  // zone.
  const Json all{{"kind", kind}, {"record_time", recordTime.toUtc().toString()}, {"payload", payload}};
  return QCryptographicHash::hash(writeJson(all).toUtf8(), QCryptographicHash::Sha256).toHex();
}
