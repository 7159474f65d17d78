/*
 * Turns the kept deletion receipt into the texts and flags that a QML view shows. The getters for
 * them watch the receipt provider and take the status out through statusIn(). busy(), check() and
 * retry() go to the account provider instead, where checkDeletion() does the work for both
 * buttons.
 */
#include "features/account/widgets/cloud_deletion_progress.h"

#include "features/account/providers/cloud_account_provider.h"

static std::optional<CloudDeletionStatus> statusIn(
    const AsyncValue<std::optional<CloudDeletionReceipt>>& receipt) {
  // Nothing loaded, no receipt, and a receipt without an answer all give no status, so callers
  // cannot tell them apart.
  return receipt.value && *receipt.value ? (*receipt.value)->status : std::nullopt;
}

QString CloudDeletionProgress::title() {
  const auto status = statusIn(watch(cloudDeletionReceiptProvider));
  // No status becomes an empty state and ends at the last text below, as does a state not listed
  // here.
  const QString state = status ? status->state : QString();
  return state == "completed"    ? tr("云端账户删除已完成")
         : state == "processing" ? tr("正在清理云端内容")
         : state == "failed"     ? tr("清理正在等待重试")
         : state == "pending"    ? tr("注销申请已提交")
                                 : tr("注销申请结果待核对");
}

QStringList CloudDeletionProgress::details() {
  const auto status = statusIn(watch(cloudDeletionReceiptProvider));
  if (!status) return {tr("网络中断也可能发生在服务器受理之后。查询或重试会沿用原申请，不创建第二份申请。")};
  const auto time = [](Instant instant) { return instant.toString("yyyy-MM-dd HH:mm"); };
  const auto verified = [](bool done) { return done ? tr("已核验") : tr("等待核验"); };
  // For the live data only the presence of the time counts, and it is not shown.
  QStringList lines{AppText::translate("申请时间：{0}", {time(status->requestedAt)}),
                    AppText::translate("线上内容：{0}",
                                       {status->liveDataCleanedAt ? tr("已清理") : tr("尚未确认清理完成")}),
                    AppText::translate("备份清理：{0}", {verified(status->backupCleanupVerified)}),
                    AppText::translate("账号凭据清理：{0}", {verified(status->providerRevocationVerified)})};
  if (status->completedAt) lines += AppText::translate("完成时间：{0}", {time(*status->completedAt)});
  if (!status->completed()) lines += tr("完成时间以实际回执为准；本机与已分享副本不会被远程自动清除。");
  return lines;
}

bool CloudDeletionProgress::completed() {
  const auto status = statusIn(watch(cloudDeletionReceiptProvider));
  return status && status->completed();
}
bool CloudDeletionProgress::answered() { return statusIn(watch(cloudDeletionReceiptProvider)).has_value(); }

bool CloudDeletionProgress::busy() { return watch(cloudAccountProvider).valueOr({}).busy; }

void CloudDeletionProgress::check() { holderOf(cloudAccountProvider).checkDeletion(); }
void CloudDeletionProgress::retry() { holderOf(cloudAccountProvider).checkDeletion(true); }
