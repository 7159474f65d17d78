/*
 * Shows the media of a draft as one list: the stored order, uploads still open and copies waiting
 * on this device. A new draft version or a change in the attachments emits changed, and show()
 * then builds the rows anew. Adding, moving and removing go through arrange(), which hands a new
 * order to the editor and reports failures there. Waiting for a dialog or a picker takes time, so
 * what was known before is checked again afterwards where it matters.
 */
#include "features/cloud_journal/widgets/cloud_draft_media.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/widgets/cloud_upload_status.h"
#include "features/journal/services/choose_journal_media.h"
#include "ui/dialogs/message_dialog_state.h"

CloudDraftMedia::CloudDraftMedia(CloudJournalEditorScreenState& editor)
    : editor(editor), media(editor, editor.stored().first->scope.scope, [this] { return inCloud(); }) {
  connect(&editor, &ViewState::changed, this, &CloudDraftMedia::followDraft);
  connect(&media, &ViewState::changed, this, &ViewState::changed);
  // show() does not emit changed itself, so this connection cannot run in a circle.
  connect(this, &ViewState::changed, this, &CloudDraftMedia::show);
  show();
}

// --- What is shown

// As the cloud has it: without what is on its way, and without what made room for that. The store knows that
// before the list of all uploads is there.
CloudJournal CloudDraftMedia::inCloud() const {
  const auto& [store, draft] = editor.stored();
  CloudJournal known = draft.journal;
  try {
    known.mediaIds = order();
    // The stored order names uploads as well: a, b, c with c still an upload leaves a, b as what
    // the cloud has.
    for (const auto& upload : CloudDraftStore(*store).draftUploads(known.id))
      known.mediaIds.removeAll(upload.id);
  } catch (const std::exception&) {
    known.mediaIds.clear();  // until they can be read again
  }
  return known;
}

// Empty when the provider has no value, which looks the same as having no uploads; show()
// therefore tests for a failure first.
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

std::vector<CloudSharingStore::Waiting> CloudDraftMedia::waiting() const {
  const auto& [store, draft] = editor.stored();
  return CloudSharingStore(*store).waitingMedia(draft.journal.id);
}

QString CloudDraftMedia::kindOf(const QString& id) const {
  const auto& known = media.attachments();
  const auto found = std::ranges::find(known, id, &CloudAttachment::id);
  // The id is not among the listed attachments, so only a general name can be given.
  if (found == known.end()) return tr("已有影像");
  return found->isVideo() ? tr("视频", "one") : tr("照片", "one");
}

static QVariantMap taskRow(const CloudUploadTask& task, const CloudUploadStore& uploads) {
  QString state = cloudUploadLabel(task, false, false);
  if (task.error) state += '\n' + CloudFailure(*task.error).message();
  return {{"title", cloudUploadTitle(task)},
          {"state", state},
          {"place", -1},
          {"preview", cloudUploadPreview(task, uploads)}};
}

static QVariantMap symbol(const QString& icon) {  // in place of a preview
  return {{"icon", icon}, {"file", ""}, {"sha256", ""}, {"width", 0}};
}

// place is the index among the attached ids, or -1 for an id that is not there. Rows of uploads
// and waiting copies carry -1 as well.
static QVariantMap attachedRow(const QString& title, int place) {
  return {{"title", title}, {"place", place}, {"preview", symbol("image")}};
}

// A waiting copy is not part of the stored order, so it is marked both first and last: it has no
// neighbour to change places with.
static ListRows::Row waitingRow(const CloudSharingStore::Waiting& one) {
  const QVariantMap row{{"id", one.id},
                        {"title", AppText::translate(one.isVideo ? "视频副本" : "照片副本")},
                        {"state", one.isVideo ? CloudFailure("video_preparation_unavailable").message()
                                              : AppText::translate("仅本机 · 待上传")},
                        {"place", -1},
                        {"preview", symbol(one.isVideo ? "videocam" : "image")},
                        {"first", true},
                        {"last", true}};
  return {one.id, [row] { return row; }};
}

// Tells a stored change of the draft from mere typing; a difference in either part counts.
static std::pair<qint64, Instant> versionOf(const CloudDraft& draft) {
  return {draft.draftVersion, draft.updatedAt};
}

// Not with each key that is pressed.
void CloudDraftMedia::followDraft() {
  if (versionOf(editor.stored().second) != shownDraft) emit changed();
}

void CloudDraftMedia::show() {
  // Noted before the early returns, so that a version which could not be shown does not make
  // followDraft() emit again with each key.
  shownDraft = versionOf(editor.stored().second);
  const auto uploads = watch(cloudUploadStoreProvider);
  if (!uploads || watch(cloudUploadTasksProvider).failed()) return;  // the list stays as it was
  const Tasks own = tasks();
  QStringList ids;
  std::vector<CloudSharingStore::Waiting> others;
  // Both lists are read before any row is made: if either fails, the old rows stay whole instead
  // of being half replaced.
  try {
    ids = order();
    others = waiting();
  } catch (const std::exception&) {
    return;
  }
  // Taken before the loop adds uploads, to mark where the stored order ends.
  const qsizetype ordered = ids.size();
  for (const auto& task : own)  // whose removal is still to be told to the cloud
    if (!ids.contains(task->id)) ids += task->id;

  std::vector<ListRows::Row> next;
  const QVariantList attached = media.ids();
  for (qsizetype i = 0; i < ids.size(); ++i) {
    // An id that is both in the order and an open upload gets the upload's row, which tells its
    // state.
    const auto task = std::ranges::find(own, ids[i], [](const auto& one) { return one->id; });
    QVariantMap row = task != own.end()
                          ? taskRow(**task, *uploads)
                          : attachedRow(AppText::translate("第 {0} 项 · {1}", {i + 1, kindOf(ids[i])}),
                                        int(attached.indexOf(ids[i])));
    // With a, b stored and an upload c added, ordered is 2: a is first, b is last, and c is both,
    // so it stands outside the order that can be rearranged.
    row.insert({{"id", ids[i]}, {"first", i == 0 || i >= ordered}, {"last", i >= ordered - 1}});
    next.push_back({ids[i], [row] { return row; }});
  }
  for (const auto& one : others) next.push_back(waitingRow(one));
  all.show(std::move(next));
}

// What is to be removed counts no more.
std::pair<int, int> CloudDraftMedia::countKinds(const std::optional<QString>& without) {
  const Tasks own = tasks();
  const auto& known = media.attachments();
  // The kind may be known from the upload or from the attachment. An id found in neither counts as
  // a photo.
  const auto isVideo = [&](const QString& id) {
    return std::ranges::any_of(own, [&](const auto& task) { return task->id == id && !task->isPhoto(); }) ||
           std::ranges::any_of(known, [&](const auto& one) { return one.id == id && one.isVideo(); });
  };
  QStringList ids = order();
  if (without) ids.removeAll(*without);
  const auto others = waiting();
  const int videos = int(std::ranges::count_if(ids, isVideo) +
                         std::ranges::count_if(others, &CloudSharingStore::Waiting::isVideo));
  // Photos are what remains: three ids, one of them a video, and one waiting photo give 3 + 1 - 1
  // = 3 photos and 1 video.
  return {int(ids.size()) + int(others.size()) - videos, videos};
}

QString CloudDraftMedia::count() {
  // There are attached ids but no details yet, so a video among them would be counted as a photo;
  // no count is shown until they are listed.
  if (media.attachments().empty() && !media.ids().isEmpty()) return {};
  try {
    const auto [photos, videos] = countKinds();
    return AppText::translate("{0}/9 张 · {1}/1 段", {photos, videos});
  } catch (const std::exception&) {
    return {};
  }
}

QString CloudDraftMedia::error() {
  return watch(cloudUploadTasksProvider).failed() ? tr("影像队列暂不可用，请重试。") : media.errorText();
}

// --- What the writer does

void CloudDraftMedia::refresh() {
  holderOf(cloudUploadTasksProvider).refresh();
  media.list();
}

Job<> CloudDraftMedia::addPhotos(QString replacedId) {
  // The empty edit sends the present order through the editor. If that fails, nothing is picked.
  if (adding || !arrange([](QStringList&) {})) co_return;  // what is written is stored first
  adding = true;
  emit changed();
  try {
    co_await pickPhotos(replacedId.isEmpty() ? std::nullopt : std::optional(replacedId));
  } catch (const std::exception& failure) {
    cloudError(editor, failure);
  }
  // Reached after a caught failure too; left set, adding would turn away every later call.
  adding = false;
  emit changed();
}

Job<> CloudDraftMedia::pickPhotos(std::optional<QString> replacedId) {
  const auto cloud = cloudSignIn();
  // The session may change while a dialog or the picker is open. It is therefore tested at the
  // start and after the choice, and handed on for the preparation to test.
  const auto guard = [cloud] { require(cloud && cloud->isCurrent(), "session_changed"); };
  guard();
  // Without the attachments countKinds() could not tell videos from photos, and the room would
  // come out too small.
  if (media.attachments().empty()) co_await media.list();
  // With mostPhotos photos there, adding one more finds no room and fails, while replacing one of
  // them leaves room for 1.
  const int room = CloudUploadPreparation::mostPhotos - countKinds(replacedId).first;
  require(room > 0, "media_count_limit");
  const bool agreed = co_await confirm([replacedId] {
    return Question{
        .title = replacedId ? tr("替换附件副本") : tr("添加照片副本"),
        .text =
            (replacedId ? tr("新副本准备成功后替换当前附件，已保存日记的历史版本保留。\n\n") : QString()) +
            tr("保存移除元数据的静态图片副本，保留像素尺寸。Live Photo 仅保留静态画面。手机原照片不变。"),
        .agree = tr("选择并准备副本")};
  });
  if (!agreed) co_return;
  const QStringList files = co_await chooseJournalMedia(JournalMediaKind::photo);
  guard();
  // The picker's result is held to the limit too; a replacement takes one file at most, however
  // much room there is.
  require(files.size() <= (replacedId ? 1 : room), "media_count_limit");
  const auto preparation = read(cloudUploadPreparationProvider);
  require(preparation != nullptr, "session_changed");
  // One after another, with the draft read afresh for each file, so the second starts from what
  // the first has left.
  for (const QString& path : files)
    co_await preparation->add(
        {.path = path, .draft = editor.stored().second, .replacesId = replacedId, .guard = guard});
}

// The edit works on a copy of the stored order, so nothing changes unless editMedia() takes it.
// False tells addPhotos() and remove() to go no further.
bool CloudDraftMedia::arrange(const std::function<void(QStringList& ids)>& edit,
                              const std::optional<QString>& removed) {
  try {
    QStringList ids = order();
    edit(ids);
    return editor.editMedia(ids, removed);
  } catch (const std::exception& failure) {
    cloudError(editor, failure);
    return false;
  }
}

void CloudDraftMedia::move(const QString& id, int steps) {
  arrange([&](QStringList& ids) {
    const qsizetype from = ids.indexOf(id), to = from + steps;
    // With a, b, c, moving c by -1 gives a, c, b. Moving a by -1 would lead to place -1, so the
    // order stays, as it does for an unknown id.
    if (from >= 0 && to >= 0 && to < ids.size()) ids.move(from, to);
  });
}

// The id is taken by value because the coroutine still needs it after the dialog, when a caller's
// string may be gone.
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
  // An open upload may be missing from the order, where removeAll() finds nothing, so the id is
  // passed on by itself as well. The upload activity is started only after the draft has let go of
  // it, and only if there was an upload.
  if (!arrange([&](QStringList& ids) { ids.removeAll(id); }, id) || !onItsWay) co_return;
  co_await holderOf(cloudUploadActivityProvider).start(editor.stored().first->scope.scope, {id});
}
