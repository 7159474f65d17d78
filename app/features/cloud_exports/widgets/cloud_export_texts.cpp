/*
 * Turns a stored export task into the texts and flags of its card. Everything comes from the task
 * and its last known job; a task without a job shows only what was selected.
 */
#include "features/cloud_exports/widgets/cloud_export_texts.h"

#include "core/l10n/app_text.h"

// For example, 1572864 bytes give "1.5".
QString mebibytes(qint64 bytes) { return QString::number(double(bytes) / 1024 / 1024, 'f', 1); }

static QString contentsOf(const CloudExportScope& selection) {
  // Stays empty when none of the three is included; cloudExportCard() then removes the line.
  QStringList parts;
  if (selection.includeMedia) parts += AppText::translate("照片/视频");
  if (selection.includeMother) parts += AppText::translate("妈妈日记");
  if (selection.includeTrash) parts += AppText::translate("回收站");
  return parts.join(" · ");
}

static QStringList detailsOf(const CloudExportTask& task) {
  if (!task.job) return {contentsOf(task.selection)};
  const CloudExportJob& job = *task.job;
  // The separator belongs to the size, so nothing is left dangling after the record count while
  // the size is 0.
  const QString size = job.bytes > 0 ? " · " + mebibytes(job.bytes) + " MiB" : QString();
  QStringList lines{AppText::translate("{0} 条记录{1}", {job.entries, size}), contentsOf(task.selection)};
  if (job.missing > 0) lines += AppText::translate("{0} 个附件未包含", {job.missing});
  if (job.state == "ready")
    lines += AppText::translate("有效至 {0}",
                                {job.expiresAt.toLocal().toString(AppText::translate("MM.dd HH:mm"))});
  return lines;
}

QVariantMap cloudExportCard(const CloudExportTask& task, const QString& baby) {
  // Empty without a job, which gives the look "waiting", as does every state but "ready" and
  // "invalidated". The flags tell such tasks apart.
  const QString state = task.job ? task.job->state : QString();
  QStringList details = detailsOf(task);
  details.removeAll("");
  return {{"id", task.id},
          {"baby", baby},
          {"dates", AppText::translate("{0} 至 {1}", {task.selection.fromDate, task.selection.toDate})},
          {"label", task.label()},
          {"look", state == "ready" || state == "invalidated" ? state : "waiting"},
          {"details", details.join('\n')},
          {"changed", state == "invalidated"},
          {"ready", task.ready()},
          {"unconfirmed", task.unconfirmed()},
          {"cancelling", task.cancelRequested},
          {"ended", task.ended()}};
}
