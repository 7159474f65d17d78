#include "core/cloud/cloud_baby.h"

#include "core/cloud/cloud_map.h"

static std::optional<QString> dateOrNone(const CloudMap& from, const char* key) {
  if (!from.find(key)) return {};
  const QString date = from.text(key);
  from.require(isCloudDate(date));
  return date;
}

CloudBaby CloudBaby::fromMap(const Json& map) {
  const CloudMap from(map);
  CloudBaby baby{.id = from.id("id"),
                 .ownerId = from.id("owner_id"),
                 .name = from.text("name"),
                 .gender = from.oneOf("gender", {"unknown", "boy", "girl"}),
                 .version = from.integer("version", 1),
                 .birthDate = dateOrNone(from, "birth_date"),
                 .dueDate = dateOrNone(from, "due_date")};
  from.require(!baby.name.trimmed().isEmpty() && baby.name.toUcs4().size() <= 60);
  return baby;
}

static Json orNull(const std::optional<QString>& text) { return text ? Json(*text) : Json(); }

Json CloudBaby::toMap() const {
  return {{"id", id},
          {"owner_id", ownerId},
          {"name", name},
          {"gender", gender},
          {"version", version},
          {"birth_date", orNull(birthDate)},
          {"due_date", orNull(dueDate)}};
}
