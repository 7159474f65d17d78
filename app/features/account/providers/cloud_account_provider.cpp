/*
 * Holds who is signed in to the cloud and runs the actions that change it. An action that changes
 * the sign-in tests the present state, draws a number with begin(), waits for the store and the
 * service, and publishes through finish(), which drops the outcome once a later load or action has
 * raised `newest`. The receipt of a deletion outranks a stored session: while one is unfinished,
 * no session is read. The providers at the end derive from the state what other code may do in the
 * cloud.
 */
#include "features/account/providers/cloud_account_provider.h"

#include "core/l10n/app_text.h"
#include "features/account/services/cloud_session_store.h"
#include "features/profile/providers/app_mode_provider.h"

using namespace std::chrono_literals;
using Message = std::function<QString()>;

static CloudSessionStore& sessions() { return holderOf(cloudSessionStoreProvider); }
static CloudDeletionReceiptStore& receipts() { return holderOf(cloudDeletionReceiptStoreProvider); }

static CloudFailure cloudFailure(const std::exception& failure) {
  if (const auto* known = dynamic_cast<const CloudFailure*>(&failure)) return *known;
  // Only the type goes to the log, not the text of the failure.
  qWarning("the cloud account: %s", typeid(failure).name());
  return CloudFailure("operation_failed");
}

static Message messageOf(const CloudFailure& failure) {
  return [failure] { return failure.message(); };
}

CloudAccountNotifier::CloudAccountNotifier() {
  connect(&expiry, &Timer::timeout, this, &CloudAccountNotifier::expire);
}

Job<CloudAccountState> CloudAccountNotifier::load() {
  // Raising the number first silences whatever still runs: a login that holds 4 can't publish once
  // this load has made it 5.
  const int mine = ++newest;
  pendingLogin.reset();
  expiry.stop();
  const auto endpoint = watch(cloudEndpointProvider);
  if (!endpoint) co_return CloudAccountState();
  try {
    const auto receipt = co_await receipts().read(*endpoint);
    if (receipt && !receipt->completed()) {
      // If the program ended after deleteAccount() had kept its request but before the session was
      // cleared, the removal is made up for here.
      co_await sessions().clear(receipt->restrictedSession);
      co_return CloudAccountState{
          .locked = true,
          .message = [] { return tr("本机保留了注销申请，请在下方查询或重试原申请。本机记录未删除。"); }};
    }
    const CloudAccountState state{.session = co_await sessions().read(*endpoint, isNewest(mine))};
    // load() returns its state instead of passing it to show(), so it must start the timer itself.
    // An overtaken load must not, or it would replace the timer of the newer state.
    if (mine == newest) watchExpiry(state);
    co_return state;
  } catch (const CloudFailure& failure) {
    // "session_changed" only says that something newer came, so it is no sign of credentials left
    // behind. Other kinds of exception leave the job, and known() is then empty.
    co_return CloudAccountState{.locked = true,
                                .credentialResidue = failure.code != "session_changed",
                                .message = messageOf(failure)};
  }
}

// --- Signing in

Job<> CloudAccountNotifier::login(QString email, QString password) {
  const auto before = idle();
  const auto api = read(cloudApiProvider);
  // A state that is locked by a pending deletion, without a session or residue, gets past this
  // line; the receipt read below turns it away with a message.
  if (!before || before->credentialResidue || before->session || !api) co_return;
  const int mine = begin({});
  std::optional<CloudSession> session;
  std::optional<CloudFailure> failure;
  try {
    const auto receipt = co_await receipts().read(api->endpoint);
    if (receipt && !receipt->completed()) throw CloudFailure("deletion_receipt_pending");
    // Each wait may let a newer load or action in. Throwing here leads to the cleanup below, which
    // also takes back a session the service has just given.
    requireNewest(mine);
    session = co_await api->emailSignIn(loginWrite(*api, email, password));
    requireNewest(mine);
    pendingLogin.reset();
    co_await api->verify(*session);
    requireNewest(mine);
    co_await sessions().save(*session, isNewest(mine));
    requireNewest(mine);
    show({.session = session, .verified = true});
    co_return;
  } catch (const std::exception& other) {
    // C++ allows no co_await in a handler, so the failure is carried out of it and the cleanup
    // follows after.
    failure = cloudFailure(other);
  }

  // An overtaken login leaves pendingLogin alone, as a newer one may be using it by now.
  if (mine == newest) pendingLogin.fail(*failure);
  // Once the service has given a session, every failure takes it back, whether or not save() was
  // reached.
  if (session) {
    co_await failureOf(sessions().clear(session));
    failureOf(api->logout(*session));  // nobody waits for it: the line may be bad
  }
  // With this code login() refuses until clearCredentials() or a new load has settled what is
  // stored. After another failure, such as a wrong password, the user can try again at once.
  const bool residue = failure->code == "secure_storage_failed";
  finish(mine, {.locked = residue, .credentialResidue = residue, .message = messageOf(*failure)});
}

CloudWrite CloudAccountNotifier::loginWrite(const CloudApi& api, const QString& email,
                                            const QString& password) {
  Json body{{"email", email.trimmed().toLower()}, {"password", password}};
  if (api.options.sendsDeviceDetails) {
    body["device_id"] = cloudInstallationId();
    body["device_name"] = "Windows PC";
    body["platform"] = "unknown";
    body["app_version"] = "1.0.0+13";
  }
  return pendingLogin.begin("/v1/auth/email/login", body);
}

Job<> CloudAccountNotifier::verify(bool background) {
  const auto before = idle();
  const auto api = read(cloudApiProvider);
  if (!before || before->locked || !before->session || !api) co_return;
  // No new number is drawn: an action that begins while the service is asked wins, and this answer
  // is dropped.
  const int mine = newest;
  const CloudSession session = *before->session;
  if (!background) show({.session = session, .busy = true});
  // Say `newest` is 3 and a background check runs, so `verifying` is 3. A check by the user then
  // shows the busy state and ends here, and the finish(3) of the first one clears it.
  if (std::exchange(verifying, mine) == mine) co_return;  // the answer that is on its way is for this one too
  const auto failure = co_await failureOf(api->verify(session));
  // A later check may have put its own number here, which must stay. 0 matches none, since a load
  // has raised `newest` before there is a session.
  if (verifying == mine) verifying = 0;
  // After a failure the session stays usable and only loses `verified`: a bad line signs nobody
  // out.
  if (!failure)
    finish(mine, {.session = session, .verified = true});
  else  // unless it has ended the session: then that is newer
    finish(mine, {.session = session, .message = messageOf(*failure)});
}

// --- The end of a session: it goes from this machine first

Job<> CloudAccountNotifier::resume() {
  auto now = known();
  if (now && !now->session && !now->locked && !now->busy && expectsCloudSession()) {
    refresh();  // the program may run twice, and be signed in there
    try {
      now = co_await settled();
    } catch (const std::exception&) {  // the state says so
      co_return;
    }
  }
  if (!now || !now->session || now->locked) co_return;
  // A session that has run out by this machine's clock is ended without asking the service.
  co_await (now->session->expired() ? rejectSession(*now->session, CloudFailure("session_expired"))
                                    : verify(true));
}

// The arguments are copies because the coroutine goes on after the signal that brought them has
// returned.
Job<> CloudAccountNotifier::rejectSession(CloudSession session, CloudFailure failure) {
  const auto before = known();
  // A late refusal of an old session must not end the one that has replaced it. known() instead of
  // idle() lets a refusal through while a check is still busy; a locked state is already on its
  // way out.
  if (!before || before->locked || !before->session || !before->session->sameCredential(session)) co_return;
  const int mine =
      begin({.session = session, .locked = true, .credentialResidue = true, .message = messageOf(failure)});
  const auto left = co_await failureOf(sessions().clear(session));
  // If the removal fails, the state keeps the session, so that clearCredentials() knows which one
  // to clear.
  if (left)
    finish(mine, {.session = session, .locked = true, .credentialResidue = true, .message = [failure, left] {
                    return failure.message() + "\n" + left->message();
                  }});
  else
    finish(mine, {.message = messageOf(failure)});
  // If a session is still expected after the removal, this reads the store again, where another
  // running instance may have put a newer one. If the removal failed, the state is locked and
  // resume() returns at once.
  resume();
}

Job<> CloudAccountNotifier::logout() {
  const auto before = idle();
  const auto api = read(cloudApiProvider);
  if (!before || before->locked || !before->session || !api) co_return;
  const CloudSession session = *before->session;
  // Locking comes first, so that work which asks whether its sign-in is current stops before the
  // keyring or the service has answered.
  const int mine = begin({.session = session, .locked = true});
  auto clearing = failureOf(sessions().clear(session));
  auto leaving = failureOf(api->logout(session));  // the keyring may ask the user, who may not answer
  const auto left = co_await std::move(clearing);
  const auto unconfirmed = co_await std::move(leaving);
  // Credentials that are left weigh more than a logout that was not confirmed. A refusal for which
  // requiresLogin() holds counts as done, as there is no session left to revoke.
  if (left)
    finish(mine,
           {.session = session, .locked = true, .credentialResidue = true, .message = messageOf(*left)});
  else if (unconfirmed && !unconfirmed->requiresLogin())
    finish(mine, {.message = [] {
             return tr("已退出本机。尚未确认服务器会话撤销，该会话到期后失效。本机记录未删除。");
           }});
  else
    finish(mine, {.message = [] { return tr("已退出登录。本机记录未删除。"); }});
}

Job<> CloudAccountNotifier::clearCredentials() {
  const auto before = idle();
  if (!before || !before->credentialResidue) co_return;
  // The old state stays on show, message and session included, and is only marked busy. The
  // session may be empty, for instance after a load that failed.
  const int mine = begin(*before);
  const auto left = co_await failureOf(sessions().clear(before->session));
  if (left)
    finish(
        mine,
        {.session = before->session, .locked = true, .credentialResidue = true, .message = messageOf(*left)});
  else
    finish(mine, {.message = [] { return tr("登录凭证已清除，本机记录未删除。"); }});
}

void CloudAccountNotifier::forgetMessage() {
  auto now = idle();
  if (!now || !now->message) return;
  now->message = nullptr;
  // The number is not raised, so a background check that is still running can publish its answer.
  show(*now);
}

// A session that was to be removed is not read again.
void CloudAccountNotifier::readAgain() {
  // A locked state that still names a session comes from a removal that failed or from a refused
  // one, and is left to clearCredentials(). Without a session, a new load can find out whether a
  // receipt or the keyring still stands in the way.
  const auto now = value();
  if (now.failed() ||
      (!now.loading && now.value && now.value->locked && !now.value->busy && !now.value->session))
    refresh();
  holderOf(cloudDeletionReceiptProvider).refresh();
}

// --- Deleting the account: the request is kept before it is sent, and asked about until it is done

static Message messageOf(const CloudDeletionStatus& status) {
  if (status.completed())
    return [] {
      return CloudAccountNotifier::tr(
          "云端账户删除已完成，回执已保存，受限查询凭据已清除。本机和已分享副本不受此操作删除。");
    };
  // Not completed, but with this time set, means that only backups and credentials are still being
  // checked.
  if (!status.liveDataCleanedAt)
    return [] {
      return CloudAccountNotifier::tr(
          "注销申请已记录，正常会话已停止。正在等待清理结果，完成时间以实际回执为准。");
    };
  return [] {
    return CloudAccountNotifier::tr("线上内容已清理，备份和账号凭据清理仍在核验。完成时间以实际回执为准。");
  };
}

// The credential no longer reaches the request, and never will again.
static bool outOfReach(const CloudFailure& failure) {
  // A 503 or a lost line is not among these; checkDeletion() then shows the message of the failure
  // itself.
  return failure.status == 401 || failure.status == 404 || failure.status == 410 ||
         failure.code == "restore_generation_mismatch" ||
         failure.code == "account_deletion_confirmation_expired" ||
         failure.code == "account_deletion_not_requested";
}

// With `submit` the kept request is sent, otherwise its status is asked for. The receipt must
// still hold its restricted session, and for sending also its request, as both are used unchecked.
Job<CloudAccountState> CloudAccountNotifier::askAboutDeletion(std::shared_ptr<CloudApi> api,
                                                              CloudDeletionReceipt receipt, bool submit) {
  const CloudDeletionStatus status =
      co_await (submit ? api->submitAccountDeletionReceipt(*receipt.restrictedSession, *receipt.request)
                       : api->accountDeletionStatus(*receipt.restrictedSession));
  // The answer is stored before it is shown. If storing throws, the caller reports the result as
  // unconfirmed and the account stays locked.
  co_await receipts().accept(receipt, status);
  co_return CloudAccountState{.locked = !status.completed(), .message = messageOf(status)};
}

Job<> CloudAccountNotifier::deleteAccount(CloudDeletionPreview preview) {
  const auto before = idle();
  const auto api = read(cloudApiProvider);
  // The preview was fetched before the user was asked, and somebody else may have signed in since.
  if (!before || before->locked || !before->session || !api ||
      preview.accountId != before->session->accountId)
    co_return;
  const CloudSession session = *before->session;
  // A preview that expires at this very instant is already too old. This is tested before anything
  // is changed, so the user stays signed in and can ask for a new one.
  if (preview.expiresAt <= Instant::now()) {
    show({.session = session, .message = messageOf(CloudFailure("account_deletion_requires_confirmation"))});
    co_return;
  }
  const int mine = begin({.session = session, .locked = true});
  try {
    const Json body{{"confirmation_token", preview.confirmationToken}, {"confirm", true}};
    // The order matters: keep the request, remove the session, then send. Were it sent first and
    // the program ended, nothing here could ask about the deletion or repeat it.
    const CloudDeletionReceipt receipt =
        co_await receipts().prepare(session, CloudWrite::make("POST", "/v1/account/delete", body));
    co_await sessions().clear(session);
    // If a newer load or action has come, the request is not sent from here; it stays in the
    // receipt, and checkDeletion(true) can send it.
    if (mine == newest) {
      finish(mine, co_await askAboutDeletion(api, receipt, true));
    }
  } catch (const std::exception& other) {
    // Locked, as it is not known how far the request got. If nothing was kept, a later load finds
    // no receipt and reads the session again.
    finish(mine, {.locked = true, .message = [failure = cloudFailure(other)] {
                    return AppText::translate("注销结果尚未确认。原申请已保留时可在下方查询或重试。\n{0}",
                                              {failure.message()});
                  }});
  }
  // The receipt provider still has what it read before prepare(), so it must read again after
  // success and failure alike.
  holderOf(cloudDeletionReceiptProvider).refresh();
}

Job<> CloudAccountNotifier::checkDeletion(bool retry) {
  const auto api = read(cloudApiProvider);
  if (!idle() || !api) co_return;
  const int mine = begin({.locked = true});
  try {
    const auto receipt = co_await receipts().read(api->endpoint);
    if (!receipt) throw CloudFailure("deletion_receipt_invalid");
    // A completed receipt carries its final status, so the service is not asked again.
    if (receipt->completed()) {
      finish(mine, {.message = messageOf(*receipt->status)});
    } else {
      co_await sessions().clear(receipt->restrictedSession);
      if (mine == newest) {
        finish(mine, co_await askAboutDeletion(api, *receipt, retry));
      }
    }
  } catch (const std::exception& other) {
    const CloudFailure failure = cloudFailure(other);
    finish(mine, {.locked = true, .message = [failure] {
                    if (outOfReach(failure))
                      return tr(
                          "原注销申请暂时无法由此凭据核对，可能已超过查询期限或服务经历恢复。申请资料仍"
                          "保留，请联系支持核验；不会重新创建账号或删除申请。");
                    return AppText::translate("注销结果尚未确认，原申请保留。\n{0}", {failure.message()});
                  }});
  }
  holderOf(cloudDeletionReceiptProvider).refresh();
}

// --- What all actions share

std::optional<CloudAccountState> CloudAccountNotifier::known() {
  const auto now = value();
  // A value from before may still be there during a load or after an error; it doesn't count as
  // known.
  return now.loading || now.error ? std::nullopt : now.value;
}

std::optional<CloudAccountState> CloudAccountNotifier::idle() {
  const auto now = known();
  return now && now->busy ? std::nullopt : now;
}

void CloudAccountNotifier::show(CloudAccountState state) {
  // The timer follows each state that is shown, so a locked or signed-out one also stops it.
  watchExpiry(state);
  setData(std::move(state));
}

int CloudAccountNotifier::begin(CloudAccountState meanwhile) {
  // The number is raised before the state is shown, so whoever reacts to that state already finds
  // the older actions outdated.
  const int mine = ++newest;
  meanwhile.busy = true;
  show(std::move(meanwhile));
  return mine;
}

void CloudAccountNotifier::finish(int mine, CloudAccountState outcome) {
  if (mine == newest) show(std::move(outcome));
}

std::function<bool()> CloudAccountNotifier::isNewest(int mine) const {
  // The store can ask this at the moment it reads or writes. It holds `this`, so it must not
  // outlive the notifier.
  return [this, mine] { return mine == newest; };
}

void CloudAccountNotifier::requireNewest(int mine) const {
  if (mine != newest) throw CloudFailure("session_changed");
}

// A failure becomes a value, so that logout() can wait for two jobs in turn and hear how both
// ended, and a cleanup can't throw over the failure that led to it.
Job<std::optional<CloudFailure>> CloudAccountNotifier::failureOf(Job<> work) {
  try {
    co_await std::move(work);
  } catch (const std::exception& failure) {
    co_return cloudFailure(failure);
  }
  co_return std::nullopt;
}

// A timer knows no more than 24 days.
void CloudAccountNotifier::watchExpiry(const CloudAccountState& state) {
  expiry.stop();
  if (!state.session || state.locked) return;
  // Rounded up, or the timer could fire just before the end: 0.4 ms left becomes 1 ms, not 0.
  const auto left = ceil<std::chrono::milliseconds>(state.session->expiresAt - Instant::now());
  // A time that has passed gives 0 and fires at once. With 30 days left it fires after 20;
  // expire() then finds 10 left and sets the timer again.
  expiry.once(std::clamp<std::chrono::milliseconds>(left, 0ms, 20 * 24h));
}

void CloudAccountNotifier::expire() {
  // During a load nothing is known and this returns; the load sets the timer anew.
  const auto now = known();
  if (!now || !now->session) return;
  if (now->session->expired())
    rejectSession(*now->session, CloudFailure("session_expired"));
  else
    watchExpiry(*now);
}

const Provider<CloudAccountNotifier> cloudAccountProvider;

std::shared_ptr<CloudSignIn> cloudSignIn(std::function<bool()> wanted) {
  const auto api = read(cloudApiProvider);
  const auto session = read(cloudAccountProvider).valueOr({}).session;
  if (!api || !session) return {};
  // The session is held as it was at the call, so signing out and in again doesn't revive older
  // work, unless the credential is the same.
  const auto isCurrent = [session, wanted = std::move(wanted)] {
    const auto now = read(cloudAccountProvider).valueOr({});
    // While the account is only being checked, it still is.
    return now.session && !now.locked && now.session->sameCredential(*session) && wanted();
  };
  return std::make_shared<CloudSignIn>(api, *session, isCurrent);
}

const DerivedProvider<bool> cloudModeLockedProvider{[](Observer& reader) {
  const auto mode = reader.watch(appModeProvider).valueOr({});
  if (!mode || !mode->cloud()) return false;
  const auto endpoint = reader.watch(cloudEndpointProvider);
  const auto account = reader.watch(cloudAccountProvider);
  // Without a value, loading leaves the screen open, while a read that failed locks it.
  if (!account.value) return !account.loading;
  const auto& session = account.value->session;
  // A session for the right service is not enough: the workspace belongs to one scope, and another
  // account's gives a different one.
  return !endpoint || !session || account.value->locked || !session->belongsTo(*endpoint) ||
         CloudScope(*endpoint, *session).scope != mode->scope;
}};

Job<std::optional<CloudDeletionReceipt>> CloudDeletionReceiptNotifier::load() {
  // Watching the endpoint makes the receipt load again when the service changes, as receipts are
  // kept by endpoint.
  const auto endpoint = watch(cloudEndpointProvider);
  if (!endpoint) co_return std::nullopt;
  co_return co_await holderOf(cloudDeletionReceiptStoreProvider).read(*endpoint);
}
const Provider<CloudDeletionReceiptNotifier> cloudDeletionReceiptProvider;

const Provider<CloudBabiesNotifier> cloudBabiesProvider;
const Provider<CloudDeviceSessionsNotifier> cloudDeviceSessionsProvider;
