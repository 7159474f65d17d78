/*
 * Shows one page of a family's invitations and lets the user withdraw one. Each page is read with
 * its own cursor, and the next one opens as a new screen on top. The rows are split by whether an
 * invitation can still be used at this moment, and split again when one expires, without another
 * read. A withdrawal is confirmed, checked against a fresh copy from the service, and only then
 * run.
 */
#include "features/cloud_family/screens/cloud_family_invites_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/app_lifecycle.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_family/widgets/run_family_action.h"
#include "ui/dialogs/message_dialog_state.h"

CloudFamilyInvitesScreenState::CloudFamilyInvitesScreenState(const QString& scope, const QString& familyId,
                                                             const QString& name,
                                                             const std::optional<QString>& cursor)
    : CloudPageState(scope), familyId(familyId), name(name), cursor(cursor), page([this] {
        // The members are meant, not the constructor's parameters of the same name, which are
        // references and do not outlive it.
        return familyInvites(cloud(), this->familyId, this->cursor);
      }) {
  // An invitation that expires moves to the ended ones by this alone: passed leads to changed, and
  // changed to showRows().
  connect(&validity, &FamilyInviteValidity::passed, this, &ScreenState::changed);
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, &page, &Node::invalidate);
  connect(this, &ScreenState::changed, this, &CloudFamilyInvitesScreenState::showRows);
  showRows();
}

void CloudFamilyInvitesScreenState::showRows() {
  const auto invites = known().invites;
  // One moment for both the validity and the sorting, so that they cannot disagree about an
  // invitation that is just expiring.
  const Instant now = Instant::now();
  validity.follow(invites, now);
  std::vector<ListRows::Row> open, over;
  for (const auto& invite : invites) {
    QVariantMap content = familyInviteContent(invite, now);
    content["id"] = invite.inviteId;
    auto& rows = content["waiting"].toBool() ? open : over;
    rows.push_back({invite.inviteId, [content] { return content; }});
  }
  waitingRows.show(std::move(open));
  endedRows.show(std::move(over));
}

bool CloudFamilyInvitesScreenState::revocable() {
  // held() is also false while the pending change has not been read. Only done() tells "there is
  // none" from "not known yet".
  return !working() && !held() && FamilyLoad::of(watch(cloudFamilyPendingProvider)).done();
}

void CloudFamilyInvitesScreenState::openMore() {
  // Call it only while more() is true: without a next cursor the new screen would be a first page
  // again.
  Navigator::instance().push(
      std::make_unique<CloudFamilyInvitesScreenState>(scope, familyId, name, known().next));
}

Job<> CloudFamilyInvitesScreenState::revoke(QString id) {
  const auto invites = known().invites;
  const auto invite = std::ranges::find(invites, id, &CloudInviteInfo::inviteId);
  if (!revocable() || invite == invites.end()) co_return;
  if (!invite->active()) {  // it has expired under the user's hand
    // Enough to move the row, as showRows() compares with the present time.
    emit changed();
    co_return;
  }
  // Keeps what the user was shown, for the question and for the comparison in withdraw().
  const CloudInviteInfo chosen = *invite;
  const bool agreed = co_await confirm([chosen] {
    return Question{tr("撤销这份邀请？"),
                    AppText::translate("撤销后，这份“{0}”口令将失效，已经加入的成员会保留。",
                                       {familyRoleLabel(chosen.role)}) +
                        '\n' + familyInviteNumber(chosen),
                    tr("撤销邀请")};
  });
  if (!agreed || working()) co_return;
  const auto work = startWork();
  try {
    co_await withdraw(chosen);
  } catch (const std::exception& failure) {
    tellFamilyFailure(*this, failure);
    refresh();
  }
}

// What the user has seen may be out of date: somebody may have joined meanwhile.
Job<> CloudFamilyInvitesScreenState::withdraw(CloudInviteInfo invite) {
  const auto now = co_await familyInvite(cloud(), familyId, invite.inviteId);
  // If it has ended, or its role or care access differs from what was confirmed, nothing is
  // revoked; the failure goes to revoke(), which tells it and reads the page again.
  require(now.active() && now.role == invite.role && now.careAccess == invite.careAccess,
          "invitation_inactive");
  co_await runFamilyAction(*this, CloudFamilyOperation::revoke(familyId, invite.inviteId));
}
