/*
 * Turns a stored row into a task, and a task back into the request that began it and into the
 * words shown for its phase. A row whose model or JSON cannot be read becomes one kind of error,
 * UnreadableRow. The request is not composed anew but rebuilt from the stored body and key, so
 * that sending it a second time repeats the first request exactly.
 */
#include "features/writing_help/models/cloud_ai_task.h"

#include "core/l10n/app_text.h"

CloudAITask CloudAITask::fromRow(const Columns& row) {
  try {
    return {.id = row.get<QString>("id"),
            .entryId = row.get<QString>("entry_id"),
            .babyId = row.get<QString>("baby_id"),
            .phase = row.get<QString>("phase"),
            .inputHash = row.get<QString>("input_hash"),
            .requestKey = row.get<QString>("request_key"),
            .requestHash = row.get<QString>("request_hash"),
            .sourceVersion = row.get<qint64>("source_version"),
            .draftVersion = row.get<qint64>("draft_version"),
            .model = CloudAIModel::fromMap(parseJson(row.get<QString>("model"))),
            .requestBody = row.get<std::optional<QString>>("request_body"),
            .original = row.get<std::optional<QString>>("original"),
            .candidate = row.get<std::optional<QString>>("candidate"),
            .expiresAt = row.get<Instant>("expires_at")};
  } catch (const CloudFailure&) {
    throw UnreadableRow("no model");
  } catch (const JsonError&) {
    throw UnreadableRow("broken JSON");
  }
}

bool CloudAITask::is(std::initializer_list<const char*> phases) const {
  return std::ranges::any_of(phases, [&](const char* one) { return phase == one; });
}

CloudWrite CloudAITask::request() const {
  // The body is gone once the service has answered or the task was given up. A repeat then ends
  // here instead of sending an empty text.
  require(requestBody.has_value(), "ai_cancelled");
  const CloudWrite write{"POST", "/v1/ai/writing/tasks", *requestBody, requestKey};
  // The hash was stored together with the body and the key. If one of them no longer fits, nothing
  // is sent.
  require(write.digest() == requestHash);
  return write;
}

QString CloudAITask::label() const {
  static constexpr std::pair<const char*, const char*> labels[]{
      {"pending", QT_TR_NOOP("发送结果待确认")}, {"queued", QT_TR_NOOP("等待润色")},
      {"running", QT_TR_NOOP("正在润色")},       {"succeeded", QT_TR_NOOP("建议稿已就绪")},
      {"adopted", QT_TR_NOOP("已采用到草稿")},   {"restored", QT_TR_NOOP("已恢复原文")},
      {"cancelling", QT_TR_NOOP("取消待确认")},  {"cancelled", QT_TR_NOOP("已放弃")},
      {"expired", QT_TR_NOOP("建议稿已过期")},   {"unknown", QT_TR_NOOP("生成结果无法确认")},
  };
  for (const auto& [name, text] : labels)
    if (phase == name) return AppText::translate(text);
  // Reached by each phase that the table lacks, such as "failed".
  return AppText::translate("未能生成建议稿");
}
