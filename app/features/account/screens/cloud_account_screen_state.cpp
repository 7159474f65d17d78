/*
 * Turns the account, the deletion receipt and the list of babies into what the page shows, and
 * hands the user's wishes to the account provider. settled() keeps the last state that was not
 * busy, so the view and the details stand still during an action, while busy() and message()
 * follow the live state. In setup mode the page closes itself once the account is usable. Deleting
 * the account first fetches a preview, then asks, then acts.
 */
#include "features/account/screens/cloud_account_screen_state.h"

#include "core/cloud/secure_store.h"
#include "core/navigation/navigator.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"
#include "ui/dialogs/message_dialog_state.h"

Job<QVariant> CloudAccountScreenState::open(bool setupMode) {
  return Navigator::instance().push(std::make_unique<CloudAccountScreenState>(setupMode),
                                    {.name = "/cloud/account"});
}

CloudAccountScreenState::CloudAccountScreenState(bool setupMode)
    : LoadingScreenState(cloudAccountProvider), setupMode(setupMode) {
  if (!setupMode) {
    holderOf(cloudAccountProvider).resume();  // another machine may have changed what is listed here
    readBabies();                             // at once, however long that takes
    return;
  }
  listen(this, cloudAccountProvider, [this](const auto&, const auto&) { finishSetup(); });
  // The account may be usable already, and then no change would come to call this.
  finishSetup();
}

// In the next turn, when the page stands in its place.
void CloudAccountScreenState::finishSetup() {
  // The state may change again before the queued close runs; `finished` keeps it from being queued
  // twice.
  if (finished || !read(cloudAccountProvider).valueOr({}).usable()) return;
  finished = true;
  const auto close = [this] {
    // Looked at only when the call runs, as the page has no route yet while it is being
    // constructed. The first page has nothing to go back to and stays.
    if (route() && !route()->first()) route()->close(true);
  };
  QMetaObject::invokeMethod(this, close, Qt::QueuedConnection);
}

// While something is being done with the account, the page stands as it was: nothing moves under the mouse.
const CloudAccountState& CloudAccountScreenState::settled() {
  const auto account = watch(cloudAccountProvider).valueOr({});
  // If the very first state is busy, there is none to hold on to, and the busy one is taken.
  if (lastSettled && account.busy) return *lastSettled;
  const auto idOf = [](const CloudAccountState& state) {
    return state.session ? state.session->accountId : QString();
  };
  // This must come before emplace(), which overwrites the account to compare with. Signing out
  // counts as a change too, since the id becomes empty.
  if (lastSettled && idOf(account) != idOf(*lastSettled)) lastBabies.reset();
  return lastSettled.emplace(account);
}

// The first case that fits wins, so the order is the rule. An unfinished deletion comes before
// residue and the sign-in form, which its state without a session would otherwise lead to; a
// completed receipt falls through to them.
CloudAccountScreenState::View CloudAccountScreenState::view() {
  const auto account = settled();
  const auto receipt = watch(cloudDeletionReceiptProvider);
  if (setupMode && account.usable()) return Finishing;
  if (!watch(cloudEndpointProvider)) return NoService;
  if (!account.session && !holderOf(secureStoreProvider).exists()) return NoKeyring;
  // A receipt that is already known stays on show while it is read again. Only without one, or
  // after an error, does the page say that it is reading.
  if (receipt.loading && (receipt.error || !hasReceipt())) return ReadingReceipt;
  if (receipt.error) return ReceiptUnread;
  if (hasReceipt() && !(*receipt.value)->completed()) return BeingDeleted;
  if (account.credentialResidue) return Residue;
  return account.session ? SignedIn : SignedOut;
}

bool CloudAccountScreenState::hasReceipt() {
  return watch(cloudDeletionReceiptProvider).valueOr({}).has_value();
}

bool CloudAccountScreenState::busy() { return watch(cloudAccountProvider).valueOr({}).busy; }
QString CloudAccountScreenState::message() {
  const auto account = watch(cloudAccountProvider).valueOr({});
  return account.message ? account.message() : QString();
}

void CloudAccountScreenState::readAgain() {
  holderOf(cloudAccountProvider).readAgain();
  emit changed();  // there may be a keyring now
}
void CloudAccountScreenState::clearCredentials() { holderOf(cloudAccountProvider).clearCredentials(); }

// --- Signed in

bool CloudAccountScreenState::verified() { return settled().verified; }
QString CloudAccountScreenState::account() {
  const auto& session = settled().session;
  return session ? session->accountId : QString();
}
QString CloudAccountScreenState::expiry() {
  const auto& session = settled().session;
  return session ? session->expiresAt.toString("yyyy-MM-dd HH:mm") : QString();
}
void CloudAccountScreenState::verify() { holderOf(cloudAccountProvider).verify(); }

bool CloudAccountScreenState::usable() { return watch(cloudAccountProvider).valueOr({}).usable(); }

// Whoever signs out has locked the workspace already, also of the right account.
bool CloudAccountScreenState::syncsAnother() {
  // A locked account is not usable, so this is false after a failed removal too.
  if (!busy()) another = usable() && watch(cloudModeLockedProvider);
  return another;
}

Job<> CloudAccountScreenState::openSync() {
  co_await CloudSyncScreenState::open();
  readBabies();  // some may be new
}

bool CloudAccountScreenState::showsBabies() { return settled().verified && settled().usable(); }

const std::optional<std::vector<CloudBaby>>& CloudAccountScreenState::knownBabies() {
  const auto babies = watch(cloudBabiesProvider);
  // An empty list that is being read again is not taken as "no babies": unless an earlier list was
  // kept, the page shows loading until the answer is there. A list with one baby stays visible
  // meanwhile.
  const bool outdated = babies.loading && babies.value && babies.value->empty();  // the first one may be new
  // In all other cases the last list stands; settled() drops it when the account changes.
  if (!busy() && babies.value && !outdated && showsBabies()) lastBabies = babies.value;
  return lastBabies;
}
bool CloudAccountScreenState::babiesLoading() { return !knownBabies() && !babiesFailed(); }
// A list that was read before stays in lastBabies, so babies() can still return it after a
// failure.
bool CloudAccountScreenState::babiesFailed() { return watch(cloudBabiesProvider).failed(); }
QVariantList CloudAccountScreenState::babies() {
  QVariantList shown;
  for (const auto& baby : knownBabies().value_or(std::vector<CloudBaby>()))
    shown += QVariantMap{{"name", baby.name},
                         {"details", baby.ownerId == account() ? tr("本人档案") : tr("家庭档案")}};
  return shown;
}
void CloudAccountScreenState::readBabies() { invalidate(cloudBabiesProvider); }

Job<> CloudAccountScreenState::signOut() {
  const bool agreed = co_await confirm([] {
    return Question{.title = tr("退出此账户？"),
                    .text = tr("将移除本机登录凭证，不会删除本机日记或照护记录，也不会删除云端内容。"),
                    .agree = tr("退出登录"),
                    .variant = ButtonVariant::Ghost};
  });
  if (agreed) holderOf(cloudAccountProvider).logout();
}

// --- Deleting the account

bool CloudAccountScreenState::offersDeletion() { return watch(cloudAccountDeletionEnabledProvider); }

static QString deletionText(const CloudImpact& impact) {
  QStringList parts;
  // Counts of zero are left out: 3 of one kind and 0 of another give one part. If none is left,
  // the text says that there is nothing to count.
  for (const auto& [what, count] : impact)
    if (count > 0) parts += AppText::translate("{0}：{1}", {what, count});
  return AppText::translate(
      "此操作会立即停止所有设备会话，并提交不可逆的账户删除申请。仍由你管理的家庭将关闭；如需保留家庭，请先取"
      "消并转移管理权。他人的私密记录会保留。{0}"
      "\n\n备份、已下载副本和已分享副本不会被假定为已立即清除，完成回执会标明实际状态。",
      {parts.isEmpty() ? AppText::translate("当前预览没有可计数的内容。")
                       : AppText::translate("\n\n影响预览：{0}", {parts.join(AppText::translate("、"))})});
}

Job<> CloudAccountScreenState::deleteAccount() {
  const auto session = read(cloudAccountProvider).valueOr({}).session;
  const auto api = read(cloudApiProvider);
  if (!api || !session) co_return;
  std::optional<CloudDeletionPreview> preview;
  try {
    // The preview brings the counts for the question and the token that confirms the request, so
    // it must be there before the user is asked.
    preview = co_await api->accountDeletionPreview(*session);
  } catch (const std::exception& failure) {
    snackBars()->show(messageOf(failure, tr("注销预览暂不可用，请重试")));
    co_return;
  }
  const bool agreed = co_await confirm([impact = preview->impact] {
    return Question{.title = tr("注销并删除云端账户？"),
                    .text = deletionText(impact),
                    .agree = tr("确认注销"),
                    .variant = ButtonVariant::Destructive};
  });
  // The question may stay open for long. The provider tests the account and the expiry of the
  // preview again before it acts.
  if (agreed) holderOf(cloudAccountProvider).deleteAccount(*preview);
}
