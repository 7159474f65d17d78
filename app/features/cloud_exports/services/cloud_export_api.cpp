/*
 * Puts each question about exports to the service as one request and turns the reply into a model
 * or a failure. Ids that come in as plain strings are checked before they go into a path or query.
 * Replies about one export are also held against what was asked, so that an answer about another
 * one is not taken for it.
 */
#include "features/cloud_exports/services/cloud_export_api.h"

#include "core/cloud/cloud_map.h"

Job<CloudExportOptions> exportOptions(CloudSignIn& cloud) {
  co_return CloudExportOptions::fromMap(co_await cloud.get("/v1/exports/options"));
}

Job<CloudExportPage> exports(CloudSignIn& cloud, std::optional<QString> cursor) {
  // No cursor asks for the first page; one that is given must have the form of an id.
  require(!cursor || cloudID(*cursor));
  const auto query = cursor ? CloudQuery{{"cursor", *cursor}} : CloudQuery();
  co_return CloudExportPage::fromMap(co_await cloud.get("/v1/exports", query));
}

Job<CloudExportJob> exportJob(CloudSignIn& cloud, QString id) {
  require(cloudID(id));
  const Json reply = co_await cloud.get("/v1/exports/" + id);
  const auto job = CloudExportJob::fromMap(reply, cloud.api->ahead());
  // Callers store the job under its own id, so a reply about another export must fail here.
  require(job.id == id, "invalid_response");
  co_return job;
}

Job<CloudExportVolumes> exportVolumes(CloudSignIn& cloud, CloudExportJob job) {
  co_return CloudExportVolumes::fromMap(co_await cloud.get("/v1/exports/" + job.id + "/volumes"), job);
}

Job<CloudExportAccess> exportAccess(CloudSignIn& cloud, CloudExportJob job, qint64 volume,
                                    Cancellation until) {
  require(job.ready(), "export_not_ready");
  require(volume >= 1 && volume <= job.volumes);
  const QString path = "/v1/exports/" + job.id + "/volumes/" + QString::number(volume) + "/access";
  const Json reply = co_await cloud.send({.method = "POST", .path = path, .body = "{}", .until = until});
  // The job is this coroutine's own copy, so the caller's keeps its old value.
  job.ahead = cloud.api->ahead();
  co_return CloudExportAccess::fromMap(reply, job);
}

Job<> abandonExport(CloudSignIn& cloud, QString id, CloudWrite creation) {
  require(cloudID(id) && cloudID(creation.key) && creation.method == "POST" &&
          creation.path == "/v1/exports");
  // The key and the digest name the exact creation that is to be given up, even if the service has
  // never seen it.
  const Json question = {{"key", creation.key}, {"request_hash", creation.digest()}};
  const Json reply = co_await cloud.ask("/v1/exports/" + id + "/settle", question);
  Json expected = question;
  expected.update({{"account_id", cloud.session.accountId}, {"export_id", id}, {"state", "cancelled"}});
  const CloudMap from(reply);
  from.requireKeys({"account_id", "export_id", "key", "request_hash", "state"});
  // Each value sent must come back unchanged, together with this account, this export and the
  // state "cancelled"; anything else fails and the cancel stays unfinished.
  for (const auto& [key, value] : expected.items()) from.require(from.at(key.c_str()) == value);
}
