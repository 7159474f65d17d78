#include "features/cloud_journal/widgets/cloud_draft_media.h"

#include "features/account/widgets/cloud_error.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/widgets/cloud_upload_status.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "ui/dialogs/message_dialog_state.h"

CloudDraftMedia::CloudDraftMedia(CloudJournalEditorScreenState& editor)
    : editor(editor), media(editor, editor.stored().first->scope.scope, [this] {
        CloudJournal known = this->editor.stored().second.journal;
        for (const auto& task : tasks()) known.mediaIds.removeAll(task->id);
        return std::optional(known);
      }) {
  connect(&editor, &ViewState::changed, this, &ViewState::changed);
  connect(this, &ViewState::changed, this, &CloudDraftMedia::show);
  show();
}

// --- What is shown

CloudDraftMedia::Tasks CloudDraftMedia::tasks() {
  Tasks own;
  for (const auto& task : watch(cloudUploadTasksProvider).valueOr({}))
    if (task->entryId == editor.stored().second.journal.id && !cloudUploadRetired(*task)) own.push_back(task);
  return own;
}

// With those whose removal is still to be told to the cloud at the end.
QStringList CloudDraftMedia::order() {
  const auto& [store, draft] = editor.stored();
  QStringList ids = CloudSharingStore(*store).draftMediaOrder(draft);
  for (const auto& task : tasks())
    if (!ids.contains(task->id)) ids += task->id;
  return ids;
}

static QVariantMap attachedRow(qsizetype number, int place) {
  const QVariantMap none{{"icon", "image"}, {"file", ""}, {"sha256", ""}, {"width", 0}};
  return {{"title", AppText::translate("第 {0} 项", {number})}, {"place", place}, {"preview", none}};
}

static QVariantMap taskRow(const CloudUploadTask& task, const CloudUploadStore* uploads) {
  const bool shown = uploads && task.isPhoto() && task.input && task.open();
  return {{"title", task.isPhoto() ? AppText::translate("照片副本") : AppText::translate("视频副本")},
          {"state", cloudUploadLabel(task, false, false)},
          {"place", -1},
          {"preview", QVariantMap{{"icon", task.isPhoto() ? "image" : "videocam"},
                                  {"file", shown ? uploads->folder(task.id).file() : QString()},
                                  {"sha256", shown ? task.input->checksum : QString()},
                                  {"width", CloudUploadTask::previewWidth}}}};
}

void CloudDraftMedia::show() {
  std::vector<ListRows::Row> next;
  const QStringList ids = order();
  const auto uploads = watch(cloudUploadStoreProvider);
  int inCloud = 0;
  for (qsizetype i = 0; i < ids.size(); ++i) {
    const auto own = tasks();
    const auto task = std::ranges::find(own, ids[i], [](const auto& one) { return one->id; });
    QVariantMap row = task != own.end() ? taskRow(**task, uploads.get()) : attachedRow(i + 1, inCloud++);
    row.insert({{"id", ids[i]}, {"first", i == 0}, {"last", i == ids.size() - 1}});
    next.push_back({ids[i], [row] { return row; }});
  }
  all.show(std::move(next));
}

// Of those in the cloud nobody knows which they are until it has said so.
QString CloudDraftMedia::count() {
  int photos = 0, videos = 0;
  for (const auto& task : tasks()) ++(task->isPhoto() ? photos : videos);
  for (const auto& known : media.attachments()) ++(known.isVideo() ? videos : photos);
  return AppText::translate("{0}/9 张 · {1}/1 段", {photos, videos});
}

// --- What the writer does

void CloudDraftMedia::move(const QString& id, int steps) {
  QStringList ids = CloudSharingStore(*editor.stored().first).draftMediaOrder(editor.stored().second);
  const qsizetype from = ids.indexOf(id), to = from + steps;
  if (from < 0 || to < 0 || to >= ids.size()) return;
  ids.move(from, to);
  editor.editMedia(ids);
}

Job<> CloudDraftMedia::remove(QString id) {
  const auto own = tasks();
  const bool onItsWay = std::ranges::any_of(own, [&](const auto& task) { return task->id == id; });
  const bool agreed = co_await confirm([onItsWay] {
    return Question{.title = onItsWay ? tr("移除此上传副本？") : tr("从草稿移除此附件？"),
                    .text = onItsWay ? tr("不会删除手机相册中的原文件。")
                                     : tr("保存日记后更新当前附件；历史版本和手机原文件保留。"),
                    .agree = tr("移除副本"),
                    .refuse = tr("保留")};
  });
  if (!agreed) co_return;
  QStringList ids = CloudSharingStore(*editor.stored().first).draftMediaOrder(editor.stored().second);
  ids.removeAll(id);
  if (!editor.editMedia(ids, id) || !onItsWay) co_return;
  co_await holderOf(cloudUploadActivityProvider).start(editor.stored().first->scope.scope, {id});
}
