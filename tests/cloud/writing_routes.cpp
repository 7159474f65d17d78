/*
 * Plays the service's side of the AI writing requests on the tasks kept in ServiceState. Starting
 * checks a request and stores a task, reading reports a task and then moves it on, and settling
 * cancels it together with the request that was to start it. No timer ends old tasks: reading and
 * settling look a task up through ownTask, which ends an overdue one on the way. Jobs and the
 * model list go through proven with the client's own parsers, so both sides share one format.
 */
#include "cloud/routes.h"
#include "core/cloud/cloud_map.h"
#include "features/cloud_workspace/models/cloud_ai_attribution.h"

using namespace std::chrono_literals;

// The writing help: one text a task, which goes on by a step each time that somebody asks. After a day, or
// when its author gives it up, nothing of the text is left.

static ServiceWriting& ownTask(ServiceState& state, const ServiceCall& call) {
  // Someone else's task gets the same refusal as an unknown one, so the caller does not learn that
  // it exists.
  const auto found = state.writings.find(call.id());
  if (found == state.writings.end() || found->second.ownerId != call.accountId())
    throw Refusal{404, "not_found"};
  ServiceWriting& task = found->second;
  // A task that is exactly as old as the retention period is already over, whatever state it was
  // in.
  if (task.createdAt + CloudAIJob::retention <= Instant::now()) task.end("expired");
  return task;
}

static Json jobOf(const QString& id, const ServiceWriting& task) {
  Json map = {{"id", id},
              {"source_id", task.sourceId},
              {"baby_id", task.babyId},
              {"source_version", task.sourceVersion},
              {"input_hash", task.inputHash},
              {"model", task.model.toMap()},
              {"state", task.state},
              {"failure_code", task.state == "failed" ? "provider_failed" : ""},
              {"created_at", asText(task.createdAt)},
              {"expires_at", asText(task.createdAt + CloudAIJob::retention)},
              {"ai_content", true},
              {"requires_review", true}};
  // The texts are part of the reply only after success. The title stays empty because startTask
  // turns down requests for one.
  if (task.state == "succeeded")
    map.update({{"original_body", task.body}, {"candidate", {{"body", task.candidate}, {"title", ""}}}});
  return proven(map, &CloudAIJob::fromMap);
}

static Json listModels(ServiceState& state, const ServiceCall&) {
  Json models = Json::array();
  for (const auto& model : state.writingModels) models.push_back(model.toMap());
  // Dividing by one second turns the duration into a plain number.
  return proven({{"models", models},
                 {"input_max_bytes", CloudAIJob::mostInputBytes},
                 {"candidate_retention_seconds", CloudAIJob::retention / 1s},
                 {"requires_per_task_consent", true}},
                &cloudAIModels);
}

// The source is the author's own, as he last knew it; a draft that was never published is unknown here.
static void requireSource(const ServiceState& state, const ServiceWriting& task) {
  // Asked first, so that an erased record is reported as gone and not as an unknown one with
  // version 0.
  if (state.erasures.contains(task.sourceId)) throw Refusal{410, "record_erased"};
  const auto source = state.entries.find(task.sourceId);
  if (source != state.entries.end() && source->second.now().authorId != task.ownerId)
    throw Refusal{404, "not_found"};
  // An unknown source counts as version 0. A draft that was never published must therefore be sent
  // with source_version 0; sent with 3, it is refused as changed.
  const qint64 version = source == state.entries.end() ? 0 : source->second.now().version;
  if (version != task.sourceVersion) throw Refusal{409, "ai_source_changed"};
  if (!state.babies.contains(task.babyId)) throw Refusal{404, "not_found"};
}

static Json startTask(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "ai_invalid_input");
  from.requireKeys({"id", "source_id", "baby_id", "source_version", "input_hash", "model_id",
                    "consent_version", "body", "style", "title_requested", "consent", "guardian_consent"});
  // Both consents must be true; one of them is not enough.
  if (!from.truth("consent") || !from.truth("guardian_consent")) throw Refusal{400, "ai_consent_required"};
  const auto model = std::ranges::find(state.writingModels, from.text("model_id"), &CloudAIModel::id);
  if (model == state.writingModels.end()) throw Refusal{409, "ai_unavailable"};
  // Consent was given to a certain wording for this model, so another version of it does not
  // count.
  if (from.text("consent_version") != model->consentVersion) throw Refusal{409, "ai_consent_changed"};

  ServiceWriting task{.ownerId = call.accountId(),
                      .sourceId = from.id("source_id"),
                      .babyId = from.id("baby_id"),
                      .inputHash = from.text("input_hash"),
                      .body = from.text("body"),
                      .style = from.oneOf("style", {"natural", "gentle", "concise"}),
                      .sourceVersion = from.integer("source_version", 0),
                      .model = *model,
                      .createdAt = Instant::now()};
  // The limit applies to UTF-8 bytes, not characters: 100 common Chinese characters count as 300.
  // The hash must belong to the very text that was sent.
  from.require(!from.truth("title_requested") && !task.body.trimmed().isEmpty() &&
               task.body.toUtf8().size() <= CloudAIJob::mostInputBytes &&
               task.inputHash == cloudAIHash(task.body));
  requireSource(state, task);
  // An account may have one active task at a time. As this comes before the check of the id,
  // repeating a start while its task is active gives ai_task_active, not ai_task_exists.
  const bool busy = std::ranges::any_of(state.writings, [&](const auto& other) {
    return other.second.ownerId == task.ownerId && other.second.active();
  });
  if (busy) throw Refusal{409, "ai_task_active"};
  const QString id = from.id("id");
  // emplace leaves a task that already has this id untouched.
  if (!state.writings.emplace(id, task).second) throw Refusal{409, "ai_task_exists"};
  return jobOf(id, task);
}

static Json readTask(ServiceState& state, const ServiceCall& call) {
  ServiceWriting& task = ownTask(state, call);
  // The reply is made before the step, so a queued task reads as queued, then running, then
  // succeeded. With the style "gentle" and the body "Hi", the third reply carries the candidate
  // "gentle: Hi".
  const Json map = jobOf(call.id(), task);
  if (task.state == "queued") {
    task.state = "running";
  } else if (task.state == "running") {
    task.state = "succeeded";
    task.candidate = task.style + ": " + task.body;
  }
  return map;
}

// From now on nothing comes of the request that began it, whether or not it has arrived.
static Json settleTask(ServiceState& state, const ServiceCall& call) {
  const CloudMap from(call.body, "invalid_request");
  from.requireKeys({"key", "request_hash"});
  const QString key = from.id("key"), digest = from.text("request_hash");
  const ServiceAnswer dead{call.accountId(), digest, 409, R"({"error":"write_cancelled"})"};
  // A new key takes the dead answer at once and passes the comparison below. A known key keeps its
  // answer for now, so that use by another account or for another request is noticed before
  // anything is overwritten.
  ServiceAnswer& answer = state.answers.try_emplace(key, dead).first->second;
  if (answer.accountId != dead.accountId || answer.digest != digest)
    throw Refusal{409, "idempotency_key_reused"};
  // Replaces even an answer that was already given, so a repetition of the request finds the
  // cancellation.
  answer = dead;
  // The start may never have arrived. Then there is no task to end, and ownTask would refuse the
  // call with 404.
  if (state.writings.contains(call.id())) ownTask(state, call).end("cancelled");
  return {{"account_id", call.accountId()},
          {"task_id", call.id()},
          {"key", key},
          {"request_hash", digest},
          {"state", "cancelled"}};
}

std::vector<ServiceRoute> writingRoutes() {
  return {
      {"GET /v1/ai/writing/models", listModels},
      {"POST /v1/ai/writing/tasks", startTask},
      {"GET /v1/ai/writing/tasks/*", readTask},
      {"POST /v1/ai/writing/tasks/*/settle", settleTask, For::account, false},
  };
}
