/*
 * Builds the request that creates an export, restores an export from its database row and puts its
 * state into words. A row holds the selection, the stored request and the service's last snapshot
 * side by side, and fromRow() accepts them only if they belong to the same export. Bad content of
 * any of them is reported as an unreadable row.
 */
#include "features/cloud_exports/models/cloud_export_task.h"

#include "core/l10n/app_text.h"

// Used for sending and for checking stored requests alike: after a change of this format, requests
// stored before it no longer match and their rows are refused.
static Json bodyOf(const QString& id, const CloudExportScope& selection) {
  Json body = {{"id", id}};
  body.update(selection.toMap());
  return body;
}

CloudWrite exportRequest(const QString& id, const CloudExportScope& selection) {
  return CloudWrite::make("POST", "/v1/exports", bodyOf(id, selection));
}

static std::optional<CloudWrite> requestIn(const Columns& row, const CloudExportTask& task) {
  const auto body = row.get<std::optional<QString>>("request_body");
  if (!body) return {};
  const CloudWrite write{"POST", "/v1/exports", *body, row.get<QString>("request_key")};
  // The digest is checked against the stored hash, while the body is compared as parsed JSON, so
  // the order of its members does not matter there.
  if (!cloudID(write.key) || write.digest() != row.get<QString>("request_hash") ||
      parseJson(*body) != bodyOf(task.id, task.selection))
    throw UnreadableRow("a request for another export");
  return write;
}

CloudExportTask CloudExportTask::fromRow(const Columns& row) {
  try {
    CloudExportTask task{.id = row.get<QString>("id"),
                         .selection = CloudExportScope::fromMap(parseJson(row.get<QString>("selection"))),
                         .cancelRequested = row.get<bool>("cancel_requested"),
                         .cancelled = row.get<bool>("cancelled"),
                         .cancelKey = row.get<std::optional<QString>>("cancel_key"),
                         .createdAt = row.get<Instant>("created_at")};
    // Needs the id and selection set above, with which the request is compared.
    task.request = requestIn(row, task);
    if (const auto snapshot = row.get<std::optional<QString>>("snapshot"))
      task.job = CloudExportJob::fromMap(parseJson(*snapshot));
    if (!cloudID(task.id) || (task.cancelKey && !cloudID(*task.cancelKey)) ||
        (task.job && (task.job->id != task.id || task.job->selection != task.selection)))
      throw UnreadableRow("parts of different exports");
    return task;
  } catch (const CloudFailure&) {
    throw UnreadableRow("no export");
  } catch (const JsonError&) {
    throw UnreadableRow("broken JSON");
  }
}

QString CloudExportTask::label() const {
  // "ready" reads as expired because label() comes to this table only after job->ready() has said
  // no, which for that state means that its time is over.
  static constexpr std::pair<const char*, const char*> states[]{
      {"queued", QT_TR_NOOP("等待打包")},   {"processing", QT_TR_NOOP("正在打包")},
      {"ready", QT_TR_NOOP("已到期")},      {"cancelled", QT_TR_NOOP("已取消")},
      {"expired", QT_TR_NOOP("已到期")},    {"invalidated", QT_TR_NOOP("原记录已改变")},
      {"failed", QT_TR_NOOP("打包未完成")},
  };
  if (cancelRequested) return AppText::translate("取消待确认");
  if (cancelled) return AppText::translate("已取消");
  if (!job) return AppText::translate("创建结果待确认");
  if (job->ready()) return AppText::translate("可下载");
  // find() always has a hit, as the table holds the seven states that CloudExportJob::fromMap()
  // accepts. A state added there needs a line here.
  return AppText::translate(
      std::ranges::find(states, job->state, &std::pair<const char*, const char*>::first)->second);
}
