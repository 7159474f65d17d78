/*
 * Shows the kept family change and lets the user send it again or put it away. The provider of the
 * pending change decides what is shown; for a successful invitation, a second value, record, holds
 * its current state as read from the service. Each changed signal leads to followInvite(), which
 * keeps record matched to the kept change and the expiry timer matched to record. Retrying,
 * dismissing and copying check or mark that work is going on, and report failures on this page.
 */
#include "features/cloud_family/widgets/pending_family_action.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/runtime/app_lifecycle.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_family/widgets/run_family_action.h"
#include "ui/dialogs/message_dialog_state.h"

PendingFamilyAction::PendingFamilyAction() {
  connect(&validity, &FamilyInviteValidity::passed, this, &ViewState::changed);
  // An invitation may be used or revoked while the program is in the background, so its state is
  // read again on return.
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, &record, &Node::invalidate);
  connect(this, &ViewState::changed, this, &PendingFamilyAction::followInvite);
}

QString PendingFamilyAction::title() {
  const auto known = action();
  if (!known) return {};
  return known->operation.label() + " · " + (known->settled() ? tr("结果已确认") : tr("结果待核对"));
}
QString PendingFamilyAction::message() {
  const auto known = action();
  if (!known) return {};
  // The action keeps only the failure's code, so a CloudFailure is built from it to get the
  // message.
  if (known->failure) return CloudFailure(*known->failure).message();
  if (!known->result) return tr("原操作可能已完成。重试会使用相同请求，不会重复创建。");
  return known->is("invite") ? tr("邀请仅可使用一次，有效期 24 小时。口令仅交给信任的家人。")
                             : tr("已保留这次操作的回执。");
}

// --- The invitation that it has made

Job<CloudInviteInfo> PendingFamilyAction::readRecord() {
  const auto known = action();
  require(known && known->is("invite") && known->result);
  // Noted as the reading starts, so that followInvite() can tell for which change record was read.
  recordOf = known->key();
  // familyInvite() takes the sign-in by reference and its job outlives this method; the member
  // keeps the service, and with it the sign-in, alive meanwhile.
  service = cloudFamilyService();
  return familyInvite(*service->cloud, known->operation.familyId(),
                      known->result->at("invite_id").get<QString>());
}

FamilyLoad PendingFamilyAction::readingInvite() {
  // record is watched only when there is an invitation, because readRecord() fails its
  // precondition otherwise.
  return invites() ? FamilyLoad::of(watch(record)) : FamilyLoad();
}
QVariantMap PendingFamilyAction::invite() {
  const auto known = invites() ? watch(record).value : std::nullopt;
  return known ? familyInviteContent(*known, Instant::now()) : QVariantMap();
}
bool PendingFamilyAction::codeUsable() {
  const auto known = invites() ? watch(record).value : std::nullopt;
  return known && action()->offers(*known);
}

void PendingFamilyAction::followInvite() {
  // If record was read for change A and B is kept now, it is invalidated, so that A's invitation
  // is not taken for B's.
  if (invites() && recordOf != action()->key()) record.invalidate();
  const auto known = invites() ? watch(record).value : std::nullopt;
  // An empty list makes follow() stop the timer, so it does not run on for an invitation that is
  // gone.
  validity.follow(known ? std::vector{*known} : std::vector<CloudInviteInfo>(), Instant::now());
}

Job<> PendingFamilyAction::copyCode() {
  const auto known = action();
  if (working() || !known) co_return;
  const auto work = startWork();
  try {
    // The local pointer keeps the service alive while its coroutine is suspended.
    const auto family = cloudFamilyService();
    const QString code = co_await family->invitationCode(*known);
    QGuiApplication::clipboard()->setText(code);
    snackBars()->showAtOnce(tr("邀请口令已复制"));
  } catch (const std::exception& failure) {
    // The failure may mean that the invitation is no longer usable, so its shown state is read
    // again.
    record.invalidate();
    tellFamilyFailure(*this, failure);
  }
}

// --- The way on

void PendingFamilyAction::readAgain() { holderOf(cloudFamilyPendingProvider).refresh(); }

Job<> PendingFamilyAction::proceed() {
  const auto known = action();
  if (working() || !known) co_return;
  // A settled change has nothing left to send and is dismissed; an unsettled one may only be sent
  // again.
  co_await (known->settled() ? putAway(*known) : sendAgain(*known));
}

Job<> PendingFamilyAction::sendAgain(CloudFamilyAction action) {
  // The operation is captured by value, so the question does not depend on this coroutine's
  // parameter.
  const bool agreed = co_await confirm([operation = action.operation] {
    return Question{AppText::translate("继续{0}？", {operation.label()}),
                    tr("将核对或执行先前已确认的原操作。尚未确认结果前不会新建另一项操作。"),
                    tr("重试原操作")};
  });
  if (!agreed) co_return;
  // Work starts only after the answer, so a cancelled question leaves no trace.
  const auto work = startWork();
  // Only the key is passed on: the service sends what is kept under it, not this copy.
  const bool confirmed = co_await retryFamilyAction(*this, action.key());
  if (confirmed && action.is("accept")) emit joined();
}

Job<> PendingFamilyAction::putAway(CloudFamilyAction action) {
  const auto work = startWork();
  bool gone = false;
  try {
    const auto family = cloudFamilyService();
    co_await family->dismiss(action.key());
    gone = true;
  } catch (const std::exception& failure) {
    tellFamilyFailure(*this, failure);
  }
  refreshFamilies();  // also when another window has put it away
  // A refused acceptance can be put away as well, but it has no result and so nobody has joined.
  if (gone && action.result && action.is("accept")) emit joined();
}
