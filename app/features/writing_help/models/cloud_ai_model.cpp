/*
 * Reads AI models and AI tasks out of the service's JSON and refuses replies that break the
 * expected shape, limits or hashes. A failed requirement ends the reading, so a returned object
 * has met the checks made here. A task contains its model, read by the same code as the model
 * list, and its suggestion is read just for the state that has one.
 */
#include "features/writing_help/models/cloud_ai_model.h"

#include <QRegularExpression>
#include <set>

#include "core/cloud/cloud_map.h"
#include "core/cloud/cloud_upload.h"
#include "features/cloud_workspace/models/cloud_ai_attribution.h"

using namespace std::chrono_literals;

// Anchored, so the whole text has to match: a lower-case letter and up to 47 more characters, 48
// at most.
static bool isName(const QString& text) {
  static const QRegularExpression name(QRegularExpression::anchoredPattern("[a-z][a-z0-9-]{0,47}"));
  return name.match(text).hasMatch();
}
// Blank text is refused. The limit counts UTF-8 bytes, not characters: 6000 Chinese characters of
// three bytes each just fill 18'000.
static bool isText(const QString& text, qsizetype mostBytes) {
  return !text.trimmed().isEmpty() && text.toUtf8().size() <= mostBytes;
}

// --- Models

CloudAIModel CloudAIModel::fromMap(const Json& map) {
  const CloudMap from(map);
  from.requireKeys({"id", "provider", "model", "processing_region", "privacy_notice", "consent_version"});
  CloudAIModel model{.id = from.text("id"),
                     .provider = from.oneOf("provider", {"qwen", "doubao", "openai"}),
                     .model = from.text("model"),
                     .processingRegion = from.text("processing_region"),
                     .privacyNotice = from.text("privacy_notice"),
                     .consentVersion = from.text("consent_version")};
  from.require(isName(model.id) && !model.model.isEmpty() && model.model.size() <= 100 &&
               isName(model.processingRegion) && isText(model.privacyNotice, 2000) &&
               isSha256(model.consentVersion));
  return model;
}

Json CloudAIModel::toMap() const {
  return {{"id", id},
          {"provider", provider},
          {"model", model},
          {"processing_region", processingRegion},
          {"privacy_notice", privacyNotice},
          {"consent_version", consentVersion}};
}

QString CloudAIModel::label() const { return cloudAIProvider(provider) + " · " + model; }

std::vector<CloudAIModel> cloudAIModels(const Json& reply) {
  const CloudMap from(reply);
  std::vector<CloudAIModel> models;
  std::set<QString> ids;
  for (const Json& map : from.list("models", 8)) {
    models.push_back(CloudAIModel::fromMap(map));
    // insert reports false for an id already in the set, so a repeated model id fails the whole
    // reply.
    from.require(ids.insert(models.back().id).second);
  }
  // The service must state the same limits as are built in here; a differing value fails the reply
  // and is not adopted. Dividing by 1s gives the plain number of seconds.
  from.require(from.integer("input_max_bytes") == CloudAIJob::mostInputBytes &&
               from.integer("candidate_retention_seconds") == CloudAIJob::retention / 1s &&
               from.truth("requires_per_task_consent"));
  return models;
}

// --- Tasks

static void readSuggestion(const CloudMap& from, CloudAIJob& job) {
  const CloudMap candidate(from.object("candidate"));
  candidate.requireKeys({"body", "title"});
  job.original = from.text("original_body");
  job.candidate = candidate.text("body");
  job.title = candidate.text("title");
  // The title is counted in code points, so an emoji that takes two UTF-16 units counts as one.
  // The hash ties the original body to the input of this task.
  from.require(isText(*job.candidate, 18'000) && job.title->toUcs4().size() <= 60 &&
               cloudAIHash(*job.original) == job.inputHash);
}

CloudAIJob CloudAIJob::fromMap(const Json& map) {
  const CloudMap from(map);
  // Allowed, not required, because original_body and candidate are absent unless the task
  // succeeded.
  from.allowKeys({"id", "source_id", "baby_id", "source_version", "input_hash", "model", "state",
                  "failure_code", "created_at", "expires_at", "ai_content", "requires_review",
                  "original_body", "candidate"});
  CloudAIJob job{.values = map,
                 .id = from.id("id"),
                 .sourceId = from.id("source_id"),
                 .babyId = from.id("baby_id"),
                 .inputHash = from.text("input_hash"),
                 .state = from.oneOf("state", {"queued", "running", "succeeded", "failed", "unknown",
                                               "cancelled", "expired"}),
                 .sourceVersion = from.integer("source_version", 0),
                 .model = CloudAIModel::fromMap(from.object("model")),
                 .expiresAt = from.instant("expires_at")};
  const Instant created = from.instant("created_at");
  // A task must expire after its creation and at most retention plus one second later: created at
  // 10:00:00, it may last until retention after 10:00:01.
  from.require(isSha256(job.inputHash) && from.text("failure_code").size() <= 64 &&
               from.truth("ai_content") && from.truth("requires_review") && job.expiresAt > created &&
               job.expiresAt <= created + (retention + 1s));
  // The texts belong to a succeeded task alone; in another state their mere presence fails the
  // reply.
  if (job.state == "succeeded")
    readSuggestion(from, job);
  else
    from.require(!from.has("original_body") && !from.has("candidate"));
  return job;
}
