/*
 * Prepares invitations for display and signals when that display becomes outdated. The content is
 * worked out for a given moment, so it has to be asked for again once time has passed.
 * FamilyInviteValidity covers this with one timer, set for the earliest expiry among the waiting
 * invitations.
 */
#include "features/cloud_family/widgets/family_invites.h"

#include "core/l10n/app_text.h"
#include "features/cloud_family/models/cloud_family_member.h"

using namespace std::chrono_literals;

static constexpr struct {
  const char *label, *details;
} statusTexts[] = {
    // As CloudInviteStatus has them. What a waiting one says depends on its role.
    {QT_TR_NOOP("待加入"), nullptr},
    {QT_TR_NOOP("已使用"), QT_TR_NOOP("这份邀请已被使用，无需再次发送。")},
    {QT_TR_NOOP("已撤销"), QT_TR_NOOP("这份口令已撤销，无法继续加入。")},
    {QT_TR_NOOP("已过期"), QT_TR_NOOP("这份口令已过期，需要重新创建邀请。")},
};

QString familyInviteNumber(const CloudInviteInfo& invite) {
  return AppText::translate("邀请编号 {0}", {invite.inviteId.right(8)});
}

QVariantMap familyInviteContent(const CloudInviteInfo& invite, Instant now) {
  const auto status = invite.statusAt(now);
  // The status value is the index, so the table must keep the order of the enum. The first row has
  // no details, and they are not read from it while waiting is true.
  const auto& texts = statusTexts[int(status)];
  const bool waiting = status == CloudInviteStatus::waiting;
  const QString time = invite.expiresAt.toString(AppText::translate("yyyy年M月d日 HH:mm"));
  return {{"role", familyRoleLabel(invite.role)},
          {"details", waiting ? familyRoleDetails(invite.role) : AppText::translate(texts.details)},
          {"status", AppText::translate(texts.label)},
          {"waiting", waiting},
          {"care", waiting && invite.careAccess},
          {"expiry",
           waiting ? AppText::translate("有效至 {0}", {time}) : AppText::translate("原有效期至 {0}", {time})},
          {"number", familyInviteNumber(invite)}};
}

FamilyInviteValidity::FamilyInviteValidity() {
  connect(&timer, &Timer::timeout, this, [this] {
    // Cleared before the signal, so that a follow() called in answer to it starts a timer even if
    // the same moment comes out again.
    due.reset();
    emit passed();
  });
}

void FamilyInviteValidity::follow(const std::vector<CloudInviteInfo>& invites, Instant now) {
  // With expiries in 3 and 30 hours this becomes 3 hours from now; with only the one in 30 hours,
  // the cap makes it 24. It stays empty when none is waiting.
  std::optional<Instant> next;
  for (const auto& invite : invites)
    if (invite.statusAt(now) == CloudInviteStatus::waiting)
      next = std::min({next.value_or(invite.expiresAt), invite.expiresAt, now + 24h});
  // An unchanged moment leaves the running timer alone.
  if (std::exchange(due, next) == next) return;
  timer.stop();
  // Rounded up and one millisecond added, so that the timer is not set short of the expiry: 1.2 ms
  // left gives 3 ms.
  if (due) timer.once(ceil<std::chrono::milliseconds>(*due - now) + 1ms);
}
