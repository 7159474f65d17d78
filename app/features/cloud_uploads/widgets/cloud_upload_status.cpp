/*
 * Turns a task into what the lists show of it, and says whether it is over or can go on. Nothing
 * is changed here. `active` and `queued` come from the caller, because they belong to the run and
 * not to the stored task.
 */
#include "features/cloud_uploads/widgets/cloud_upload_status.h"

#include "core/l10n/app_text.h"

QString cloudUploadTitle(const CloudUploadTask& task) {
  return task.isPhoto() ? AppText::translate("照片副本") : AppText::translate("视频副本");
}

QVariantMap cloudUploadPreview(const CloudUploadTask& task, const CloudUploadStore& store) {
  // Otherwise file and checksum stay blank, and the icon is what remains.
  const bool shown = task.isPhoto() && task.input && task.open();
  return {{"icon", task.isPhoto() ? "image" : "videocam"},
          {"file", shown ? store.folder(task).file() : QString()},
          {"sha256", shown ? task.input->checksum : QString()},
          {"width", CloudUploadTask::previewWidth}};
}

static const char* labelOf(const CloudUploadTask& task, bool active, bool queued) {
  const QString& phase = task.phase;
  // The first match counts, so the order is the rule: a paused task that is queued shows as
  // queued, and a paused one with an error as paused. The texts are only marked here;
  // cloudUploadLabel() translates them.
  if (phase == "finished") return QT_TR_NOOP("已保存 · 本机暂存已清理");
  if (phase == "cancelled") return QT_TR_NOOP("已移除");
  if (phase == "cleaning") return QT_TR_NOOP("已保存 · 暂存清理待继续");
  if (phase == "linked") return QT_TR_NOOP("已关联日记 · 待确认清理");
  if (task.cancelRequested) return QT_TR_NOOP("正在移除 · 待确认");
  if (queued) return QT_TR_NOOP("本次排队中");
  if (task.paused) return QT_TR_NOOP("已暂停");
  if (task.error || phase == "failed" || phase == "processing_failed") return QT_TR_NOOP("未完成 · 可重试");
  if (phase == "staging") return QT_TR_NOOP("准备中断 · 请重新选择");
  if (phase == "prepared") return QT_TR_NOOP("仅本机 · 待上传");
  // The phase stays 'uploading' in the store when nobody works on the task any more.
  if (phase == "uploading") return active ? QT_TR_NOOP("上传中") : QT_TR_NOOP("上传已停止");
  if (phase == "queued" || phase == "verifying") return QT_TR_NOOP("云端校验中");
  if (phase == "quarantined" || phase == "processing") return QT_TR_NOOP("云端处理中");
  if (phase == "ready") return QT_TR_NOOP("已就绪 · 待保存日记");
  return QT_TR_NOOP("等待确认");
}

QString cloudUploadLabel(const CloudUploadTask& task, bool active, bool queued) {
  return AppText::translate(labelOf(task, active, queued));
}

bool cloudUploadRetired(const CloudUploadTask& task) {
  return task.phase == "cancelled" || task.phase == "finished";
}

bool cloudUploadCanContinue(const CloudUploadTask& task) {
  // Without an input there is nothing to send, but a removal needs none.
  return task.open() && task.phase != "ready" && (task.input || task.cancelRequested);
}
