/*
 * Starts a batch that the user has asked for. It counts what would be sent, asks about mobile data
 * unless the preference is Wi-Fi only, and hands the ids and the answer to the activity. A batch
 * of removals alone starts without a question and without leave to use mobile data.
 */
#include "features/cloud_uploads/widgets/start_cloud_uploads.h"

#include "features/account/providers/cloud_account_provider.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/services/cloud_upload_network.h"
#include "ui/dialogs/message_dialog_state.h"

struct Batch {
  int count = 0;
  qint64 bytes = 0;
};

// What there is to send; removals send nothing.
static Batch toSend(CloudUploadStore& store, const QStringList& ids) {
  const QSet<QString> wanted(ids.begin(), ids.end());
  Batch batch;
  const auto tasks = store.tasks();
  for (const auto& task : tasks) {
    if (!wanted.contains(task->id) || task->cancelRequested || !task->open() || task->phase == "ready")
      continue;
    ++batch.count;
    // A task without an input counts as an item but adds no bytes, as its size is not known yet.
    if (task->input) batch.bytes += task->input->bytes;
  }
  return batch;
}

static Question questionAbout(const Batch& batch) {
  // In units of 1,048,576 bytes, with one decimal: 5,767,168 bytes show as 5.5.
  const QString megabytes = QString::number(double(batch.bytes) / (1 << 20), 'f', 1);
  return {
      AppText::translate("本次允许移动网络？"),
      AppText::translate(
          "{0} 项影像副本，共 {1} MB。续传可能减少本次发送量，重试可能增加流量。\n\n"
          "本批任务可使用移动网络或个人热点；全部暂停、离开前台或更换账号后授权结束。低数据模式下仍暂停。",
          {batch.count, megabytes}),
      AppText::translate("本次允许")};
}

Job<> startCloudUploads(ViewState& page, QString scope, QStringList ids) {
  const auto store = read(cloudUploadStoreProvider);
  const auto cloud = cloudSignIn();
  // The page may belong to another workspace than the one that is open now; its ids must not be
  // looked up there.
  if (!store || store->scope() != scope || !cloud) co_return;
  CloudUploadRun::Options options;
  try {
    const CloudUploadNetworkPreference preference(store->installation, scope);
    const Batch batch = toSend(*store, ids);
    if (batch.count > 0 && !preference.wifiOnly()) {
      const bool agreed = co_await confirm([batch] { return questionAbout(batch); });
      // A refusal starts nothing, not even the removals among the ids.
      if (!agreed || !cloud->isCurrent()) co_return;
      // The account and the preference can both change while the question is open, so both are
      // looked at again after the answer.
      require(!preference.wifiOnly(), "upload_mobile_confirmation_required");
      options.allowCellular = true;
    }
  } catch (const CloudFailure& failure) {
    cloudError(page, failure);
    co_return;
  }
  co_await holderOf(cloudUploadActivityProvider).start(scope, ids, options);
}
