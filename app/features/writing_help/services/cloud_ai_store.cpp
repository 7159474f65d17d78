/*
 * Keeps the tasks in the workspace database and moves text between them and the draft. A task
 * begins as pending with its full request, takes on the states of the service through acceptAI(),
 * and ends as adopted, restored or cancelled. Steps that check something and then write do both in
 * one transaction, so the draft and its task change together or not at all. Whatever expires or is
 * given up loses its texts at once, but stays as "cancelling" until the service has confirmed it.
 */
#include "features/writing_help/services/cloud_ai_store.h"

#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/cloud_workspace/services/cloud_erasure_store.h"

// 0 stands for an entry that is not in the cloud yet. If it is uploaded while the model works, the
// version no longer equals the 0 stored with the task, and the suggestion is refused.
static qint64 versionOf(const std::optional<CloudReplica>& replica) {
  return replica && replica->remote ? replica->remote->version : 0;
}

// --- The tasks that there are

// Those that meet the condition, with ?2 for the value, keep no text and wait until the service knows of it.
void CloudAIStore::giveUp(const std::string& condition, const SqlValue& value) {
  // Adopted and restored tasks are spared, as their original is still needed for going back and
  // for the list of earlier texts. The brackets around the condition matter: one caller passes an
  // OR, which would otherwise reach beyond this scope.
  store.database().run(
      "UPDATE cloud_ai_task SET phase = 'cancelling', request_body = NULL, original = NULL, candidate = "
      "NULL, result = NULL WHERE scope = ?1 AND phase NOT IN ('adopted', 'restored', 'cancelled', "
      "'cancelling') AND (" +
          condition + ")",
      store.scope.scope, value);
}

std::vector<CloudAITask> CloudAIStore::aiTasks(const QString& entryId) {
  Transaction transaction(store.database());
  // Expired tasks are given up before the reading, in the same transaction, so the list never
  // holds a suggestion whose time was over by then.
  giveUp("expires_at <= ?2", CloudSyncStore::now());
  std::vector<CloudAITask> tasks;
  // In the order in which they were begun, also when the clock was set back meanwhile.
  Statement row(store.database(),
                "SELECT * FROM cloud_ai_task WHERE scope = ? AND entry_id = ? ORDER BY rowid DESC",
                store.scope.scope, entryId);
  while (row.next())
    if (const auto task = readRecord<CloudAITask>(row, "cloud_ai_task", &CloudAITask::fromRow))
      tasks.push_back(*task);
  transaction.commit();
  return tasks;
}

CloudAITask CloudAIStore::aiTask(const QString& id) {
  Statement row(store.database(), "SELECT * FROM cloud_ai_task WHERE scope = ? AND id = ?", store.scope.scope,
                id);
  // The scope is part of the search, so a task of another workspace is not found either.
  require(row.next(), "not_found");
  return CloudAITask::fromRow(row);
}

// --- A new one

CloudDraft CloudAIStore::current(const CloudDraft& draft) {
  const CloudDraft stored = CloudDraftStore(store).current(draft);
  // The page may hold an older copy of the draft. Work goes on with the stored one, but only if it
  // still says the same and belongs to this account.
  require(stored.journal.sameIntent(draft.journal) && stored.journal.authorId == store.scope.accountId,
          "local_version_conflict");
  return stored;
}

// An entry that is blocked, in conflict or about to be deleted takes neither a new request nor a
// suggestion.
bool CloudAIStore::isHeld(const std::optional<CloudReplica>& replica) {
  return replica && (replica->blocked || replica->conflict || replica->desired.deletedAt);
}

CloudAITask CloudAIStore::prepareAI(const CloudDraft& shown, const CloudAIModel& model, const QString& style,
                                    Consent consent) {
  require(consent.toSend && consent.ofRights, "ai_consent_required");
  auto& database = store.database();
  Transaction transaction(database);
  const CloudDraft draft = current(shown);
  const auto& [id, body, babyId] = std::tie(draft.journal.id, draft.journal.body, draft.journal.babyId);
  // The limit counts bytes in UTF-8, not characters. Most Chinese characters take three, so 4,000
  // of them make 12,000 bytes and pass, while 4,001 make 12,003 and are refused.
  require(!body.trimmed().isEmpty() && body.toUtf8().size() <= CloudAIJob::mostInputBytes &&
              QStringList{"natural", "gentle", "concise"}.contains(style),
          "ai_invalid_input");
  store.requireNoRecovery();
  const auto replica = store.replica(id);
  require(!isHeld(replica), "read_only");
  const auto babies = CloudBabyStore(store).babies();
  // The request names the baby by its id, so one that is still to be created in the cloud cannot
  // be used yet.
  require(
      std::ranges::any_of(babies, [&](const auto& one) { return one.baby.id == babyId && !one.isCreate(); }),
      "baby_setup_pending");
  // One open task for the whole workspace, not for each entry. A "cancelling" one blocks as well,
  // which is why load() tries to settle those first.
  require(!database.read<bool>("SELECT count(*) > 0 FROM cloud_ai_task WHERE scope = ? AND phase IN "
                               "('pending', 'queued', 'running', 'cancelling')",
                               store.scope.scope),
          "ai_task_active");

  // The id is made here and not by the service, so the task can be asked about or abandoned even
  // if the answer to the sending is lost.
  const QString taskId = newCloudID(), hash = cloudAIHash(body);
  const auto request = CloudWrite::make("POST", "/v1/ai/writing/tasks",
                                        {{"id", taskId},
                                         {"source_id", id},
                                         {"baby_id", babyId},
                                         {"source_version", versionOf(replica)},
                                         {"input_hash", hash},
                                         {"model_id", model.id},
                                         {"consent_version", model.consentVersion},
                                         {"body", body},
                                         {"style", style},
                                         {"title_requested", false},
                                         {"consent", true},
                                         {"guardian_consent", true}});
  const Instant now = CloudSyncStore::now();
  // Stored before anything is sent. If the app ends during the sending, the pending row still has
  // the body and key to repeat the very same request. It may be used for 24 hours: prepared at
  // 10:00, it expires at 10:00 the next day.
  database.insert("cloud_ai_task", {{"scope", store.scope.scope},
                                    {"id", taskId},
                                    {"entry_id", id},
                                    {"baby_id", babyId},
                                    {"source_version", versionOf(replica)},
                                    {"draft_version", draft.draftVersion},
                                    {"input_hash", hash},
                                    {"model", writeJson(model.toMap())},
                                    {"request_body", request.body},
                                    {"request_key", request.key},
                                    {"request_hash", request.digest()},
                                    {"original", body},
                                    {"phase", "pending"},
                                    {"created_at", now},
                                    {"expires_at", now + CloudAIJob::retention}});
  const CloudAITask task = aiTask(taskId);
  transaction.commit();
  return task;
}

// --- What the service says

static bool isAbout(const CloudAIJob& job, const CloudAITask& task) {
  // All that the request fixed has to come back unchanged. A title was not asked for, so one with
  // text in it makes the answer invalid.
  return job.id == task.id && job.sourceId == task.entryId && job.babyId == task.babyId &&
         job.sourceVersion == task.sourceVersion && job.inputHash == task.inputHash &&
         job.model == task.model && job.title.value_or("").isEmpty();
}

void CloudAIStore::acceptAI(const QString& id, const CloudAIJob& job) {
  auto& database = store.database();
  Transaction transaction(database);
  const CloudAITask task = aiTask(id);
  // Nothing is written for an erased entry, so a late answer cannot bring its text back.
  if (CloudErasureStore(store).isErased(task.entryId)) return;
  require(isAbout(job, task), "invalid_response");
  // The user has already decided about these. An answer that was on its way when the task was
  // given up changes nothing.
  if (task.is({"cancelling", "cancelled", "adopted", "restored"})) return;
  // The service may leave the original out, but one that it sends has to be the text that was
  // stored.
  require(!job.original || job.original == task.original, "invalid_response");

  const Instant now = CloudSyncStore::now();
  // In these states no suggestion will come, so the stored original is removed too. The text
  // remains in the draft.
  const bool ended = QStringList{"failed", "unknown", "cancelled", "expired"}.contains(job.state);
  // Time goes before state: even a success is given up when either expiry has passed. Otherwise a
  // late answer must not undo a finished one: with "succeeded" stored, "running" is ignored, while
  // another "succeeded" or an end such as "expired" is written.
  if (now >= task.expiresAt || now >= job.expiresAt)
    cancelAI(id);
  else if (task.phase != "succeeded" || job.state == "succeeded" || ended)
    database.run(
        "UPDATE cloud_ai_task SET phase = ?, candidate = ?, result = ?, request_body = NULL, "
        "original = CASE WHEN ? THEN NULL ELSE original END WHERE scope = ? AND id = ?",
        job.state, job.candidate, writeJson(job.values), ended, store.scope.scope, id);
  transaction.commit();
}

// --- Into the draft, and out of it again

void CloudAIStore::requireSource(const CloudAITask& task, const CloudDraft& draft) {
  const auto replica = store.replica(draft.journal.id);
  // The suggestion was made for one exact text. If the entry, the draft version or the body has
  // changed since, adopting it would overwrite newer words, so each of them has to be as it was at
  // the request.
  require(!store.recovering() && !isHeld(replica) && versionOf(replica) == task.sourceVersion &&
              task.entryId == draft.journal.id && task.draftVersion == draft.draftVersion &&
              task.phase == "succeeded" && task.original == draft.journal.body && task.candidate &&
              CloudSyncStore::now() < task.expiresAt,
          "ai_source_changed");
}

CloudDraft CloudAIStore::adoptAI(const QString& id, const CloudDraft& shown, const IsCurrent& isCurrent) {
  require(isCurrent(), "session_changed");
  Transaction transaction(store.database());
  const CloudAITask task = aiTask(id);
  const CloudDraft draft = current(shown);
  requireSource(task, draft);
  // Goes into the entry together with the text and names the task, the model and the hash of
  // exactly what was adopted.
  const CloudAIAttribution mark{.taskId = id,
                                .provider = task.model.provider,
                                .model = task.model.model,
                                .outputHash = cloudAIHash(*task.candidate)};
  const auto content = draft.journal.edit({{"body", *task.candidate}, {"ai_writing", mark.toMap()}},
                                          CloudJournal::Source::Draft);
  const CloudDraft adopted = CloudDraftStore(store).change(draft, content);
  store.database().run(
      "UPDATE cloud_ai_task SET phase = 'adopted', adopted_version = ?, result = NULL "
      "WHERE scope = ? AND id = ?",
      adopted.draftVersion, store.scope.scope, id);
  // Asked a second time before the commit. If the answer is no now, the exception leaves before
  // it, and neither the draft nor the task is changed.
  require(isCurrent(), "session_changed");
  transaction.commit();
  return adopted;
}

CloudDraft CloudAIStore::restoreAIOriginal(const QString& id, const CloudDraft& shown,
                                           const IsCurrent& isCurrent) {
  require(isCurrent(), "session_changed");
  Transaction transaction(store.database());
  const CloudAITask task = aiTask(id);
  const CloudDraft draft = current(shown);
  // Goes back only while the draft still has the adopted text to the letter. With a single word
  // changed since, restoring would lose that edit and is refused. The expiry does not matter here.
  require(task.entryId == draft.journal.id && task.phase == "adopted" && task.original &&
              task.candidate == draft.journal.body,
          "ai_source_changed");
  const auto content = draft.journal.edit({{"body", *task.original}}, CloudJournal::Source::Draft);
  const CloudDraft restored = CloudDraftStore(store).change(draft, content);
  store.database().run("UPDATE cloud_ai_task SET phase = 'restored' WHERE scope = ? AND id = ?",
                       store.scope.scope, id);
  require(isCurrent(), "session_changed");
  transaction.commit();
  return restored;
}

// --- Giving up

void CloudAIStore::cancelAI(const QString& id) {
  // Called only for its "not_found": the update below would pass over an unknown id in silence.
  aiTask(id);
  giveUp("id = ?2", id);
}

void CloudAIStore::finishAICancel(const QString& id) {
  // The condition on the phase lets only a task that waits for confirmation be closed.
  store.database().run(
      "UPDATE cloud_ai_task SET phase = 'cancelled' WHERE scope = ? AND id = ? AND phase = 'cancelling'",
      store.scope.scope, id);
}

// A draft that was published or discarded leaves nothing that a suggestion could go into.
QStringList CloudAIStore::unconfirmedCancellations() {
  Transaction transaction(store.database());
  // Unfinished tasks without a draft are given up at once. A finished suggestion is left until it
  // expires, even if its draft is gone.
  giveUp(
      "expires_at <= ?2 OR (phase <> 'succeeded' AND NOT EXISTS (SELECT 1 FROM cloud_draft d "
      "WHERE d.scope = cloud_ai_task.scope AND d.id = entry_id))",
      CloudSyncStore::now());
  QStringList ids;
  Statement row(store.database(),
                "SELECT id FROM cloud_ai_task WHERE scope = ? AND phase = 'cancelling' ORDER BY rowid",
                store.scope.scope);
  while (row.next()) ids += row.get<QString>("id");
  transaction.commit();
  return ids;
}
