/*
 * Builds the request that saves or deletes a care record and sorts the answers that sending again
 * will not change. The version it builds on travels in the body as base_version.
 */
#include "features/care_sync/models/cloud_care_write.h"

CloudWrite storedCareWrite(const QString& id, const QString& body, const QString& key) {
  return {"PUT", "/v1/care-records/" + id, body, key};
}

CloudWrite careWrite(const QString& id, const QString& babyId, const CareContent& content, qint64 baseVersion,
                     bool deletes) {
  const Json body{{"baby_id", babyId},
                  {"kind", content.kind},
                  {"record_time", content.recordTime.toUtc().toString()},
                  {"payload", content.payload},
                  {"base_version", baseVersion},
                  {"deleted", deletes}};
  // Each call makes a new key. To send a kept request again, use storedCareWrite() with its old
  // body and key; calling careWrite() again would make it a different request.
  return storedCareWrite(id, writeJson(body), newCloudID());
}

bool isCareConflict(const CloudFailure& failure) {
  return failure.code == "version_conflict" || failure.code == "care_record_deleted";
}
bool isCareRefusal(const CloudFailure& failure) { return failure.status == 400 || failure.status == 422; }
