/*
 * Turns the upload tasks of one workspace into list rows, and the user's choices into work for the
 * upload activity. Each change of the page builds the rows anew: what they need is gathered once,
 * the totals are counted over the tasks, the filters are applied, and the shown tasks that may go
 * on are remembered. Continuing all of them takes just that remembered list. Removing and cleaning
 * leave their outcome in a notice, which goes before the message of a run.
 */
#include "features/cloud_uploads/screens/cloud_upload_queue_screen_state.h"

#include "core/runtime/platform_capabilities.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_journal/models/cloud_journal_title.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/widgets/cloud_upload_status.h"
#include "features/cloud_uploads/widgets/start_cloud_uploads.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "ui/dialogs/message_dialog_state.h"

CloudUploadQueueScreenState::CloudUploadQueueScreenState(const QString& scope) : CloudPageState(scope) {
  // The filters are members that announce themselves with changed, so choosing another one also
  // ends up here and needs no code of its own.
  connect(this, &ScreenState::changed, this, &CloudUploadQueueScreenState::showRows);
  showRows();
}

// --- The workspace

bool CloudUploadQueueScreenState::loading() {
  const auto tasks = watch(cloudUploadTasksProvider);
  // While tasks are read again the old ones stay on the page: loading and failed hold only as long
  // as there is no value at all.
  return !tasks.value && tasks.loading;
}
bool CloudUploadQueueScreenState::failed() {
  const auto tasks = watch(cloudUploadTasksProvider);
  return !tasks.value && tasks.failed();
}
void CloudUploadQueueScreenState::refresh() {
  readJournal();
  holderOf(cloudUploadTasksProvider).refresh();
}

bool CloudUploadQueueScreenState::journalFailed() { return watch(cloudWorkspaceDataProvider).failed(); }
void CloudUploadQueueScreenState::readJournal() { invalidate(cloudWorkspaceDataProvider); }

bool CloudUploadQueueScreenState::paused() {
  // As long as the workspace's data have not been read, the page does not claim to be paused.
  return watch(cloudWorkspaceDataProvider).valueOr({}) && !data().status.enabled;
}
bool CloudUploadQueueScreenState::recovering() { return data().status.recovering; }

CloudUploadActivity CloudUploadQueueScreenState::activity() {
  const auto now = watch(cloudUploadActivityProvider);
  // The activity may tell of another workspace; this page then sees an idle, empty one.
  return now.scope == scope ? now : CloudUploadActivity();
}

QString CloudUploadQueueScreenState::message() {
  if (watch(cloudUploadTasksProvider).failed()) return tr("上传任务暂不可读取，请重试。");
  // A notice hides the run's message until end is called with an empty function. The actions that
  // start a run do so first, so that its result can be seen.
  if (notice) return notice();
  const auto run = activity();
  return run.message ? run.message() : QString();
}

// --- What is shown

QVariantList CloudUploadQueueScreenState::babies() {
  const auto all = data().babies;
  // With a single baby there is nothing to choose. Two babies give three options, the first with
  // an empty value that stands for all.
  if (all.size() < 2) return {};
  QVariantList options{QVariantMap{{"value", ""}, {"label", tr("全部宝宝")}}};
  for (const auto& record : all)
    options += QVariantMap{{"value", record.baby.id}, {"label", record.baby.name}};
  return options;
}

// One that is no longer there hides nothing.
QString CloudUploadQueueScreenState::baby() {
  const auto all = data().babies;
  // chosenBaby itself is kept, so the choice applies again as soon as that baby is back.
  return std::ranges::any_of(all, [this](const auto& one) { return one.baby.id == chosenBaby; }) ? chosenBaby
                                                                                                 : QString();
}
void CloudUploadQueueScreenState::setBaby(const QString& id) {
  chosenBaby = id;
  emit changed();
}

// What a row says besides its task.
struct Surroundings {
  std::shared_ptr<CloudUploadStore> store;
  CloudSyncStatus status;
  QHash<QString, QString> names;                             // of the babies
  QHash<QString, std::shared_ptr<const CloudDraft>> drafts;  // by their entries
  Records<CloudReplica> entries;
  CloudUploadActivity activity;

  bool isAtWork(const CloudUploadTask& task) const {
    return activity.running && (activity.current == task.id || activity.queued.contains(task.id));
  }
  std::optional<QString> failure(const CloudUploadTask& task) const {
    const auto found = activity.errors.find(task.id);
    // What the run has met goes before the error stored with the task.
    return found == activity.errors.end() ? task.error : found->second;
  }
  // A removal may go on in any state. Sending needs a sync that is on and not recovering, and for
  // the mother's entries her consent as well. A task of another kind counts as hers too when its
  // draft has the kind "mother".
  bool mayGoOn(const CloudUploadTask& task) const {
    if (task.cancelRequested) return true;
    const auto draft = drafts.value(task.entryId);
    const bool ofMother = task.kind == "mother" || (draft && draft->journal.kind == "mother");
    return status.enabled && !status.recovering && (!ofMother || status.motherConsent);
  }
  // What is ready waits for its entry to be saved, and what is being cleaned for somebody to go on with that.
  bool needsAttention(const CloudUploadTask& task) const {
    static const QStringList phases{"failed", "processing_failed", "ready", "cleaning"};
    return failure(task) || task.cancelRequested || !task.input || phases.contains(task.phase);
  }
};

// Where photos cannot be sent, only removals go on.
static bool canContinue(const CloudUploadTask& task) {
  return cloudUploadCanContinue(task) && (PlatformCapabilities::cloudMediaUpload || task.cancelRequested);
}

// A draft goes before the saved entry. The pointer leads into what around holds and must not be
// kept longer than that; the local shared pointer may go, since the hash still owns the draft.
static const CloudJournal* entryOf(const CloudUploadTask& task, const Surroundings& around) {
  if (const auto draft = around.drafts.value(task.entryId)) return &draft->journal;
  const auto found =
      std::ranges::find_if(around.entries, [&](const auto& one) { return one->desired.id == task.entryId; });
  return found == around.entries.end() ? nullptr : &(*found)->desired;
}

// The heading is never empty, even when baby and entry are unknown, because rowOf uses an empty
// one for a row that belongs to the entry above.
static QVariantMap headingOf(const CloudUploadTask& task, const Surroundings& around) {
  const CloudJournal* const entry = entryOf(task, around);
  const QString baby = around.names.value(task.babyId, AppText::translate("宝宝档案待核对"));
  return {{"heading", baby + " · " + (entry ? entry->eventDate : AppText::translate("原日记待核对"))},
          {"entry", entry ? cloudJournalTitle(*entry) : QString()}};
}

static QVariantMap rowOf(const CloudUploadTask& task, const Surroundings& around, bool first) {
  // atWork covers the queued tasks as well as the current one. Neither can be continued again, and
  // a retired task shows neither failure nor progress.
  const bool retired = cloudUploadRetired(task), atWork = around.isAtWork(task);
  const bool current = atWork && around.activity.current == task.id;
  const auto failure = retired ? std::nullopt : around.failure(task);
  QVariantMap row = first ? headingOf(task, around) : QVariantMap{{"heading", ""}, {"entry", ""}};
  // sent is a share of at most 1: 300 of 1200 bytes give 0.25, and more bytes than declared still
  // give 1. Without a file, or for a retired task, it is -1, which means that there is no share.
  row.insert(
      {{"id", task.id},
       {"entryId", task.entryId},
       {"title", cloudUploadTitle(task)},
       {"state", cloudUploadLabel(task, current, atWork && !current)},
       {"preview", cloudUploadPreview(task, *around.store)},
       {"sent",
        task.input && !retired ? std::min(1., double(task.receivedBytes) / double(task.input->bytes)) : -1},
       {"failure", failure ? CloudFailure(*failure).message() : QString()},
       {"hasDraft", around.drafts.contains(task.entryId)},
       {"atWork", atWork},
       {"removal", task.cancelRequested},
       {"continuable", canContinue(task) && !atWork},
       {"mayGoOn", around.mayGoOn(task)},
       {"removable", task.open()}});
  return row;
}

void CloudUploadQueueScreenState::showRows() {
  // The list gets functions instead of finished rows. They share this one snapshot, so they all
  // tell of the same moment and none has to watch a provider itself.
  const auto around = std::make_shared<Surroundings>();
  around->store = watch(cloudUploadStoreProvider);
  if (!around->store && !locked()) return;  // while the account is checked, all stays as it was
  // A locked page drops its tasks instead of keeping the old ones, and the totals below fall to 0
  // with them.
  const auto tasks = locked() ? Records<CloudUploadTask>() : watch(cloudUploadTasksProvider).valueOr({});
  const auto known = data();
  const QString onlyBaby = baby();
  around->status = known.status;
  around->activity = activity();
  for (const auto& record : known.babies) around->names[record.baby.id] = record.baby.name;
  for (const auto& draft : known.drafts) around->drafts[draft->journal.id] = draft;
  around->entries = known.entries;

  open = ready = 0;
  cleanable = false;
  continuableIds.clear();
  std::vector<ListRows::Row> next;
  QString entry;
  for (const auto& task : tasks) {
    const bool retired = cloudUploadRetired(*task);
    open += !retired;
    ready += task->phase == "ready";
    cleanable |= !retired && !task->open();
    const bool attention = around->needsAttention(*task);
    // All leaves out retired tasks unless showsFinished is set. The other two never overlap: a
    // task that could continue but has failed appears under NeedAttention and not under Waiting.
    const bool filtered = filter == All       ? !retired || showsFinished
                          : filter == Waiting ? cloudUploadCanContinue(*task) && !attention
                                              : attention && !retired;
    if (!filtered || (!onlyBaby.isEmpty() && task->babyId != onlyBaby)) continue;
    // Stands after the filters, so that continuing all does not touch a task that the user does
    // not see.
    if (canContinue(*task) && around->mayGoOn(*task)) continuableIds += task->id;
    // The exchange stores this entry and gives back the one before. Tasks of the entries A, A, B
    // get true, false, true. Since hidden tasks do not come this far, the heading falls to the
    // first one that is shown.
    const bool first = std::exchange(entry, task->entryId) != task->entryId;
    next.push_back({task->id, [task, around, first] { return rowOf(*task, *around, first); }});
  }
  rows.show(std::move(next));
  // Not changed, which is connected to this very method and would call it again without end.
  emit counted();
}

// --- Actions

void CloudUploadQueueScreenState::end(std::function<QString()> text) {
  // An empty function takes the last notice away.
  notice = std::move(text);
  emit changed();
}

void CloudUploadQueueScreenState::pauseAll() { holderOf(cloudUploadActivityProvider).pauseAll(); }

void CloudUploadQueueScreenState::pause(const QString& id) {
  try {
    holderOf(cloudUploadActivityProvider).pause(scope, id);
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}

Job<> CloudUploadQueueScreenState::continueAll() {
  // Copied before the question, because showRows may fill the member anew while the dialog is
  // open. What goes on is then what the user has agreed to, in the number that was named.
  const QStringList ids = continuableIds;
  const bool agreed = co_await confirm([count = ids.size()] {
    return Question{AppText::translate("继续 {0} 项任务？", {count}),
                    tr("将继续当前筛选内的照片、视频上传；待移除项只重试清理。任务就绪后仍需保存日记。"),
                    tr("继续")};
  });
  // The page may have been locked while the question was open.
  if (!agreed || locked()) co_return;
  end({});
  co_await startCloudUploads(*this, scope, ids);
}

Job<> CloudUploadQueueScreenState::continueOne(QString id) {
  end({});
  co_await startCloudUploads(*this, scope, {id});
}

// From the draft too, where there is one: else it would wait for a photo that never comes.
static void requestRemoval(CloudUploadStore& uploads, const CloudUploadTask& task) {
  CloudSyncStore& workspace = *uploads.workspace;
  const auto draft = CloudDraftStore(workspace).draft(task.entryId);
  if (!draft) return uploads.requestCancel(task.id);
  CloudSharingStore sharing(workspace);
  // With the order a, b, c and b to be removed, the draft gets a, c along with the id b.
  QStringList order = sharing.draftMediaOrder(*draft);
  order.removeAll(task.id);
  sharing.editDraftMedia(*draft, order, task.id);
}

Job<> CloudUploadQueueScreenState::remove(QString id) {
  const bool agreed = co_await confirm([] {
    return Question{tr("移除此上传副本？"),
                    tr("该附件将从草稿移除。手机相册中的原文件和已保存日记的历史版本保留。"), tr("移除副本")};
  });
  // Read only after the answer, since the store may have been replaced or be gone by then.
  const auto uploads = read(cloudUploadStoreProvider);
  if (!agreed || locked() || !uploads) co_return;
  const auto work = startWork();
  end({});
  try {
    // The request is stored before the run starts. start may do nothing, for example while another
    // batch is running; tidy takes up a requested removal after a later sync. A task that is gone
    // already is passed over.
    if (const auto task = uploads->get(id)) requestRemoval(*uploads, *task);
    co_await holderOf(cloudUploadActivityProvider).start(scope, {id});
  } catch (const CloudFailure& failure) {
    end([failure] { return failure.message(); });
  } catch (const std::exception&) {
    end([] { return tr("移除未完成，副本仍保留。"); });
  }
}

Job<> CloudUploadQueueScreenState::clean() {
  const auto work = startWork();
  end({});
  try {
    const int count = co_await holderOf(cloudUploadActivityProvider).clean(cloudSignIn());
    // The number is copied, because the notice outlives this job and makes its text whenever the
    // message is read.
    end([count] {
      return count > 0 ? AppText::translate("已清理 {0} 项本机上传暂存，云端影像和原文件保留。", {count})
                       : tr("没有可清理的已确认暂存，尚未确认的副本继续保留。");
    });
  } catch (const CloudFailure& failure) {
    end([failure] { return failure.message(); });
  } catch (const std::exception&) {
    end([] { return tr("清理未完成，稍后可重试。"); });
  }
}

void CloudUploadQueueScreenState::openDraft(const QString& entryId) {
  // Nothing opens while there is no store.
  if (const auto workspace = store()) openCloudEditor(*this, workspace, {}, {.entryId = entryId});
}
