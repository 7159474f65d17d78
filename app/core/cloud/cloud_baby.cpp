/*
 * Reads a baby's profile from the service's JSON, and writes it under the same keys.
 */
#include "core/cloud/cloud_baby.h"

#include "core/cloud/cloud_map.h"

CloudBaby CloudBaby::fromMap(const Json& map) {
  const CloudMap from(map);
  CloudBaby baby{.id = from.id("id"),
                 .ownerId = from.id("owner_id"),
                 .name = from.text("name"),
                 .gender = from.oneOf("gender", {"unknown", "boy", "girl"}),
                 .version = from.integer("version", 1),
                 .birthDate = from.dateOrNone("birth_date"),
                 .dueDate = from.dateOrNone("due_date")};
  // Counts code points, so an emoji of two UTF-16 units is one character; a name of spaces alone
  // fails.
  from.require(!baby.name.trimmed().isEmpty() && baby.name.toUcs4().size() <= 60);
  return baby;
}

Json CloudBaby::toMap() const {
  return {{"id", id},           {"owner_id", ownerId},     {"name", name},       {"gender", gender},
          {"version", version}, {"birth_date", birthDate}, {"due_date", dueDate}};
}
