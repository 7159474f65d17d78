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
  connect(&editor, &ViewState::changed, this, &CloudDraftMedia::followDraft);
  connect(&media, &ViewState::changed, this, &ViewState::changed);
  connect(this, &ViewState::changed, this, &CloudDraftMedia::show);
  show();
}

// --- What is shown

CloudDraftMedia::Tasks CloudDraftMedia::tasks() {
  Tasks own;
  for (const auto& task : watch(cloudUploadTasksProvider).valueOr({}))
    if (task->entryId == editor.stored().second.journal.id && task->open()) own.push_back(task);
  return own;
}

QStringList CloudDraftMedia::order() const {
  const auto& [store, draft] = editor.stored();
  return CloudSharingStore(*store).draftMediaOrder(draft);
}

QString CloudDraftMedia::kindOf(const QString& id) const {
  const auto& known = media.attachments();
  const auto found = std::ranges::find(known, id, &CloudAttachment::id);
  if (found == known.end()) return tr("已有影像");
  return found->isVideo() ? tr("视频") : tr("照片");
}

static QVariantMap taskRow(const CloudUploadTask& task, const CloudUploadStore* uploads) {
  const bool shown = uploads && task.isPhoto() && task.input;
  QString state = cloudUploadLabel(task, false, false);
  if (task.error) state += '\n' + CloudFailure(*task.error).message();
  return {{"title", task.isPhoto() ? AppText::translate("照片副本") : AppText::translate("视频副本")},
          {"state", state},
          {"place", -1},
          {"preview", QVariantMap{{"icon", task.isPhoto() ? "image" : "videocam"},
                                  {"file", shown ? uploads->folder(task.id).file() : QString()},
                                  {"sha256", shown ? task.input->checksum : QString()},
                                  {"width", CloudUploadTask::previewWidth}}}};
}

static QVariantMap attachedRow(const QString& title, int place) {
  const QVariantMap none{{"icon", "image"}, {"file", ""}, {"sha256", ""}, {"width", 0}};
  return {{"title", title}, {"place", place}, {"preview", none}};
}

// Not with each key that is pressed.
void CloudDraftMedia::followDraft() {
  if (editor.stored().second.draftVersion != shownVersion) emit changed();
}

void CloudDraftMedia::show() {
  shownVersion = editor.stored().second.draftVersion;
  const Tasks own = tasks();
  const auto uploads = watch(cloudUploadStoreProvider);
  QStringList ids;
  try {
    ids = order();
  } catch (const std::exception&) {
    return;  // the list stays as it was
  }
  const qsizetype ordered = ids.size();
  for (const auto& task : own)  // whose removal is still to be told to the cloud
    if (!ids.contains(task->id)) ids += task->id;

  std::vector<ListRows::Row> next;
  int inCloud = 0;
  for (qsizetype i = 0; i < ids.size(); ++i) {
    const auto task = std::ranges::find(own, ids[i], [](const auto& one) { return one->id; });
    QVariantMap row =
        task != own.end()
            ? taskRow(**task, uploads.get())
            : attachedRow(AppText::translate("第 {0} 项 · {1}", {i + 1, kindOf(ids[i])}), inCloud++);
    row.insert({{"id", ids[i]}, {"first", i == 0 || i >= ordered}, {"last", i >= ordered - 1}});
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
  QStringList ids = order();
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
  QStringList ids = order();
  ids.removeAll(id);
  if (!editor.editMedia(ids, id) || !onItsWay) co_return;
  co_await holderOf(cloudUploadActivityProvider).start(editor.stored().first->scope.scope, {id});
}
