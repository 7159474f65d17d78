/*
 * Builds the request that creates or changes a baby's profile, and reads a stored record back.
 * Path and body follow from the profile and the method alone, so fromRow() can build them again
 * and refuse a row whose request does not fit its snapshot.
 */
#include "features/cloud_workspace/models/cloud_baby_record.h"

#include "core/cloud/cloud_failure.h"

static QString pathOf(const CloudBaby& baby, const QString& method) {
  return method == "POST" ? QString("/v1/babies") : "/v1/babies/" + baby.id;
}

static Json bodyOf(const CloudBaby& baby, const QString& method) {
  Json body = baby.toMap();
  body.erase("owner_id");
  body.erase("version");
  if (method == "POST") return body;
  // When editing, the id is in the path instead, and the version goes along as the base: a profile
  // at version 4 sends base_version 4.
  body.erase("id");
  body["base_version"] = baby.version;
  return body;
}

static CloudBabyRecord recordOf(const CloudBaby& baby, const QString& method) {
  return {.baby = baby, .request = CloudWrite::make(method, pathOf(baby, method), bodyOf(baby, method))};
}
CloudBabyRecord CloudBabyRecord::creating(const CloudBaby& baby) { return recordOf(baby, "POST"); }
CloudBabyRecord CloudBabyRecord::editing(const CloudBaby& baby) { return recordOf(baby, "PUT"); }

CloudBabyRecord CloudBabyRecord::fromRow(const Columns& row) {
  try {
    CloudBabyRecord record{.baby = CloudBaby::fromMap(parseJson(row.get<QString>("snapshot"))),
                           .error = row.get<std::optional<QString>>("error")};
    const auto body = row.get<std::optional<QString>>("request");
    // Without a request the method and the key are not read.
    if (!body) return record;
    const QString method = row.get<QString>("request_method");
    // Compared as JSON, so spacing does not matter. The stored text and its key are then used
    // unchanged, which keeps a repeat the same request.
    if ((method != "POST" && method != "PUT") || parseJson(*body) != bodyOf(record.baby, method))
      throw UnreadableRow("a request for another profile");
    record.request = {method, pathOf(record.baby, method), *body, row.get<QString>("request_key")};
    return record;
  } catch (const CloudFailure&) {
    throw UnreadableRow("no profile of a baby");
  } catch (const JsonError&) {
    throw UnreadableRow("broken JSON");
  }
}
