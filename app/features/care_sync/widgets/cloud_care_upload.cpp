/*
 * Uploads the care records kept here to a baby the user owns in the cloud, offers to do the same
 * with later ones, and opens the page of what is stored there. An upload goes through the choice
 * of a baby, a confirmation, the sending and then the offer to follow. These steps share babyId,
 * which is set by the choice or restored on construction and to which the preference for later
 * records refers. The running flag keeps two uploads apart, and result stays null until one has
 * come through.
 */
#include "features/care_sync/widgets/cloud_care_upload.h"

#include "core/runtime/preferences_provider.h"
#include "features/account/widgets/cloud_error.h"
#include "features/care_sync/providers/cloud_care_sync_provider.h"
#include "features/care_sync/screens/cloud_care_records_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "ui/dialogs/choice_dialog_state.h"
#include "ui/dialogs/message_dialog_state.h"

// What was allowed can always be seen, and taken back.
CloudCareUpload::CloudCareUpload() {
  try {
    // The baby is restored only if the stored binding is of the present workspace and following is
    // on for it; otherwise babyId stays empty and the page has nothing to switch off.
    const auto binding = careBinding();
    if (binding && binding->scope == scope() &&
        CloudCareAutoSyncPreferences::enabled(binding->scope, binding->babyId))
      babyId = binding->babyId;
  } catch (const DatabaseError&) {
    // The page says that nothing can be read.
  }
}

QString CloudCareUpload::scope() {
  const auto store = read(cloudWorkspaceProvider);
  return store ? store->scope.scope : QString();
}

// One of the user's own that the service has already.
Job<std::optional<CloudBaby>> CloudCareUpload::chooseBaby() {
  const auto workspace = read(cloudWorkspaceDataProvider).valueOr({}).value_or(CloudWorkspaceData());
  const auto store = read(cloudWorkspaceProvider);
  std::vector<CloudBaby> babies;
  for (const auto& known : workspace.babies)
    if (store && known.baby.ownerId == store->scope.accountId && !known.request) babies.push_back(known.baby);
  if (babies.empty()) snackBars()->showAtOnce(tr("云端还没有自己的宝宝档案。请在下方新增，或先同步。"));
  // With a single baby there is no question to ask. None at all ends here too, after the message
  // above.
  if (babies.size() <= 1) co_return babies.empty() ? std::nullopt : std::optional(babies.front());

  std::vector<Message::Answer> names;
  // The id is the answer, so two babies of the same name stay apart.
  for (const auto& baby : babies) names.push_back({baby.name, baby.id});
  const auto id = co_await choose<QString>(
      "face", [names] { return Message{.title = tr("选择宝宝档案"), .answers = names}; });
  if (!id) co_return std::nullopt;
  // The answer is one of the ids offered above, and the list lives in the coroutine's frame over
  // the wait, so find() has a hit to dereference.
  co_return *std::ranges::find(babies, *id, &CloudBaby::id);
}

// --- Sending

Job<> CloudCareUpload::upload() {
  if (running) co_return;
  // Taken before the first dialog, so the records go to the workspace in which the user began,
  // even if another becomes current meanwhile.
  const QString workspace = scope();
  const auto baby = co_await chooseBaby();
  if (!baby) co_return;
  // Set before the question: the switch for later records refers to this baby even when the user
  // then declines.
  babyId = baby->id;
  emit changed();
  const bool agreed = co_await confirm([name = baby->name] {
    return Question{
        tr("上传本机照护记录？"),
        AppText::translate("会把本机全部照护记录（含睡眠、生长体征、日常护理和补充计划）绑定并保存到“{0}”的"
                           "私密云端档案。本机照护空间只能绑定一个账号和宝宝；换机恢复不会自动开启系统提醒。",
                           {name}),
        tr("确认上传")};
  });
  // Tested once more, because another upload may have started while the dialogs were open.
  if (!agreed || running) co_return;

  running = true;
  // Cleared so that a failure can be told from success below: send() sets it only once uploadAll()
  // has returned.
  result = nullptr;
  done = all = 0;
  emit progressed();
  emit changed();
  try {
    co_await send(workspace);
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
  // Reached after a failure as well, since the handler above does not rethrow; otherwise no
  // further upload could start.
  running = false;
  emit changed();
  if (!result) co_return;
  co_await offerToFollow();
}

Job<> CloudCareUpload::send(QString workspace) {
  // This destroys the service of the upload before, which is no longer at work because upload()
  // lets only one run.
  service = cloudCareSync(workspace, babyId, [] {  // fails instead of saying no: so the user reads why
    const auto store = read(cloudWorkspaceProvider);
    if (store && !store->status().enabled) throw CloudFailure("sync_paused");
    return true;
  });
  connect(service.get(), &CloudCareSyncService::progressed, this, [this](int sent, int waiting) {
    done = sent;
    all = waiting;
    emit progressed();
  });
  const CloudCareUploadSummary summary = co_await service->uploadAll();
  // Kept as a function, so the sentence is put together anew whenever resultText() is read.
  result = [summary] {
    return AppText::translate(
        "已检查 {0} 条记录，上传 {1} 条，删除云端 {2} 条，{3} 条未变化，{4} 条需核对",
        {summary.checked, summary.uploaded, summary.deleted, summary.unchanged, summary.needsReview});
  };
}

// --- What is recorded later

bool CloudCareUpload::follows() {
  watch(preferencesProvider);
  return CloudCareAutoSyncPreferences::enabled(scope(), babyId);
}

void CloudCareUpload::setFollows(bool on) {
  try {
    CloudCareAutoSyncPreferences::setEnabled(scope(), babyId, on);
  } catch (const std::exception& failure) {
    // The switch has no field of its own: follows() reads the stored preference, so after a failed
    // write it still shows what is stored.
    cloudError(*this, failure);
  }
}

// In the workspace with which the program is used, that happens anyhow.
Job<> CloudCareUpload::offerToFollow() {
  const auto mode = read(appModeProvider).valueOr({});
  if (follows() || (mode && mode->scope == scope())) co_return;
  const bool agreed = co_await confirm([] {
    return Question{
        .title = tr("同步今后的照护记录？"),
        .text = tr("开启后，岚栖会在你回到应用前台时检查这个宝宝的新照护记录，并同步到已授权的私密云"
                   "端。不会自动公开，也不会补传其他宝宝的记录。"),
        .agree = tr("开启同步"),
        .refuse = tr("暂不开启")};
  });
  if (agreed) setFollows(true);
}

// --- What is there

Job<> CloudCareUpload::openRecords() {
  const QString workspace = scope();
  if (const auto baby = co_await chooseBaby())
    Navigator::instance().push(
        std::make_unique<CloudCareRecordsScreenState>(workspace, baby->id, baby->name));
}
