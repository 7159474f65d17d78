/*
 * Shows one family with its members and runs the changes that the account may make there. The
 * family comes from a provider that is shared with other pages, the members from a list that this
 * page reads itself; whenever the state announces a change, the rows are built anew from both.
 * Each change to the family passes through one coroutine, which asks the user first and then runs
 * the operation while the page counts as working. Choices that need input open a dialog before
 * that question.
 */
#include "features/cloud_family/screens/cloud_family_detail_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/app_lifecycle.h"
#include "features/cloud_family/screens/cloud_family_invites_screen_state.h"
#include "features/cloud_family/screens/family_role_dialog_state.h"
#include "features/cloud_family/screens/member_profile_dialog_state.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_family/widgets/run_family_action.h"
#include "features/cloud_journal/screens/cloud_family_journal_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "ui/dialogs/message_dialog_state.h"

CloudFamilyDetailScreenState::CloudFamilyDetailScreenState(const QString& scope, const QString& familyId)
    : CloudPageState(scope), familyId(familyId), all([this] { return readMembers(); }) {
  // The members property is CONSTANT, so the page holds one list object for good: its rows have to
  // be refilled here on each change.
  connect(this, &ScreenState::changed, this, &CloudFamilyDetailScreenState::showRows);
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, [this] {
    // Set before the two invalidations, so that standing() already answers with an empty
    // FamilyLoad while the old values are read again. Otherwise coming back to the app would show
    // the page as loading.
    back = true;
    ::invalidate(cloudFamilyDataProvider);
    all.invalidate();
  });
  showRows();
}

void CloudFamilyDetailScreenState::refresh() {
  // This read was asked for, so standing() has to report its progress again instead of hiding it
  // behind the old value.
  back = false;
  refreshFamilies();
}

// Empty when the page is locked, when nothing has been read yet, or when the id is no longer among
// the families. The getters in the header all build on this: without a family there is no name, no
// role and no member row.
std::optional<CloudFamily> CloudFamilyDetailScreenState::family() {
  const auto known = locked() ? std::nullopt : watch(cloudFamilyDataProvider).valueOr({});
  if (!known) return {};
  const auto found = std::ranges::find(known->families, familyId, &CloudFamily::id);
  // A copy, since the list it was found in ends with this call.
  return found == known->families.end() ? std::nullopt : std::optional(*found);
}

// --- The members

// They also tell what the account may do by now: the family may have been handed over to it.
Job<std::vector<CloudFamilyMember>> CloudFamilyDetailScreenState::readMembers() {
  const auto members = co_await familyMembers(cloud(), familyId);
  // Asked for after the await, so that the members are compared with the families as they are
  // known once the answer is here.
  const auto known = family();
  // True only if the account is among the members with the role that the family list gives it. If
  // the list says "owner" and the members say "caregiver", or the account is missing, it is false.
  // Testing known first also keeps store() untouched while the page is locked.
  const bool same = std::ranges::any_of(members, [&](const CloudFamilyMember& member) {
    return known && member.accountId == store()->scope.accountId && member.role == known->role;
  });
  // The two answers disagree, so the shared family data is out of date and is read again, quietly,
  // as after a return to the app.
  if (known && !same) {
    back = true;
    ::invalidate(cloudFamilyDataProvider);
  }
  co_return members;
}

// Others go by their label; the account's own row says "me", behind the name if there is one.
static QString titleOf(const CloudFamilyMember& member, bool own) {
  if (!own) return member.label();
  const QString name = member.name();
  return name.isEmpty() ? AppText::translate("我") : AppText::translate("{0}（我）", {name});
}
// The role always stands here, behind the relationship unless that is "unspecified". A nameless
// account is also told which label the family sees in place of a name.
static QString detailsOf(const CloudFamilyMember& member, bool own) {
  QStringList details{familyRoleLabel(member.role)};
  if (member.relationship != "unspecified") details.prepend(familyRelationshipLabel(member.relationship));
  if (own && member.name().isEmpty()) details += AppText::translate("家人看到的是「{0}」", {member.label()});
  return details.join(" · ");
}

// An account without a family gets an empty list, even if members were read earlier. That
// isMember() holds also means the page is not locked, so store() can be used for the comparison.
void CloudFamilyDetailScreenState::showRows() {
  std::vector<ListRows::Row> next;
  if (isMember())
    for (const auto& member : watch(all).valueOr({}))
      next.push_back({member.accountId, [member, own = member.accountId == store()->scope.accountId] {
                        // The content is made when the row asks for it, after the loop has ended:
                        // hence the copies of member and own.
                        return QVariantMap{{"id", member.accountId},
                                           {"title", titleOf(member, own)},
                                           {"details", detailsOf(member, own)},
                                           {"owner", member.role == "owner"},
                                           {"own", own}};
                      }});
  rows.show(std::move(next));
}

// Finds only members that have been read. For an unknown id the callers end without a question;
// the copy they get stays valid across their dialogs, even if the list is read again.
std::optional<CloudFamilyMember> CloudFamilyDetailScreenState::memberOf(const QString& accountId) {
  const auto known = watch(all).valueOr({});
  const auto found = std::ranges::find(known, accountId, &CloudFamilyMember::accountId);
  return found == known.end() ? std::nullopt : std::optional(*found);
}

// Two may have the same name, and a name can be changed: the id stands beside it.
static QString calledFor(const CloudFamilyMember& member) {
  constexpr QChar leftToRight(0x200E);  // else the id's digits would go to the other side of Arabic letters
  const QString name = member.name();
  return name.isEmpty() ? member.shortId() : name + leftToRight + " · " + member.shortId();
}

// --- Its journal

void CloudFamilyDetailScreenState::write() {
  const auto home = family();
  const auto workspace = store();
  // The entry is about the family's baby and begins with this family set.
  if (home && workspace) openCloudEditor(*this, workspace, home->babyId, {.family = home});
}
void CloudFamilyDetailScreenState::openJournal() {
  Navigator::instance().push(std::make_unique<CloudFamilyJournalScreenState>(scope, familyId));
}

// --- Changes: each is asked for first

Job<bool> CloudFamilyDetailScreenState::change(CloudFamilyOperation operation,
                                               std::function<QString()> consequences) {
  // False means that nothing was run. True means that the user agreed and the operation was run,
  // not that it succeeded: the result of runFamilyAction() is not passed on.
  if (working() || !mayChangeFamily(*this)) co_return false;
  const bool agreed = co_await confirm([operation, consequences] {
    return Question{AppText::translate("{0}？", {operation.label()}), consequences()};
  });
  // Asked a second time, because other work may have begun while the question was open.
  if (!agreed || working()) co_return false;
  // Held in a local so that the page counts as working across the await, until the coroutine ends.
  const auto work = startWork();
  back = false;
  co_await runFamilyAction(*this, operation);
  co_return true;
}

Job<> CloudFamilyDetailScreenState::editProfile() {
  const auto own = locked() ? std::nullopt : memberOf(store()->scope.accountId);
  if (!own || !mayChangeFamily(*this)) co_return;
  // Starts with the stored values and later holds what was typed. If the name is "A", the user
  // types "B" and declines the question, the dialog opens again with "B", still compared with the
  // stored "A".
  MemberProfile profile{own->displayName, own->relationship};
  for (bool agreed = false; !agreed;) {  // a click beside the question leads back to what was typed
    const auto typed = co_await Navigator::instance().askDialog<MemberProfile>(
        std::make_unique<MemberProfileDialogState>(*own, profile));
    // Leaving the dialog without a result is the way out of the loop.
    if (!typed) co_return;
    profile = *typed;
    agreed = co_await change(
        CloudFamilyOperation::profile(familyId, *own, profile.displayName, profile.relationship),
        [] { return tr("称呼和与宝宝的关系会显示给当前家庭成员，不改变操作权限。"); });
  }
}

Job<> CloudFamilyDetailScreenState::invite() {
  if (!mayChangeFamily(*this)) co_return;
  const auto role =
      co_await Navigator::instance().askDialog<QString>(std::make_unique<FamilyRoleDialogState>());
  if (!role) co_return;
  // The role is copied into the function, as the text is made only when the question is shown.
  co_await change(CloudFamilyOperation::invite(familyId, *role), [role = *role] {
    return AppText::translate("创建“{0}”邀请。妈妈日记、健康与照护记录不会随邀请共享。",
                              {familyRoleLabel(role)});
  });
}

void CloudFamilyDetailScreenState::openInvites() {
  Navigator::instance().push(std::make_unique<CloudFamilyInvitesScreenState>(scope, familyId, name()));
}

// The id is taken by value here and below, since a coroutine may go on after the caller's string
// has gone.
Job<> CloudFamilyDetailScreenState::changeRole(QString accountId) {
  const auto member = memberOf(accountId);
  if (!member || !mayChangeFamily(*this)) co_return;
  const auto role = co_await Navigator::instance().askDialog<QString>(
      std::make_unique<FamilyRoleDialogState>(member->label(), member->role));
  // Choosing the role that is already in force ends here, without a question.
  if (!role || *role == member->role) co_return;
  co_await change(CloudFamilyOperation::setRole(familyId, *member, *role), [reads = *role == "viewer"] {
    return reads ? tr("改为只读后不能继续发布共享内容。本人已有日记和离线草稿保留，照护权限同时关闭。")
                 : tr("允许查看家庭成长记录，发布和修改自己的日记。不授权查看妈妈或孕期健康资料。");
  });
}

Job<> CloudFamilyDetailScreenState::handOver(QString accountId) {
  const auto member = memberOf(accountId);
  if (!member) co_return;
  // The name is fixed before the question opens, so its text does not depend on the list being
  // read again meanwhile. Whether the family may be changed is checked in change(), as no dialog
  // comes before it.
  co_await change(CloudFamilyOperation::transfer(familyId, accountId), [name = calledFor(*member)] {
    return AppText::translate("将管理权交给成员 {0}。你将成为共同照护者，私人日记的归属不变。", {name});
  });
}

Job<> CloudFamilyDetailScreenState::removeMember(QString accountId) {
  const auto member = memberOf(accountId);
  if (!member) co_return;
  co_await change(CloudFamilyOperation::remove(familyId, accountId), [name = calledFor(*member)] {
    return AppText::translate(
        "移除成员 {0}，撤回其家庭访问。其本人日记保留为私人内容；已下载副本无法远程收回。", {name});
  });
}

Job<> CloudFamilyDetailScreenState::leaveFamily() {
  // The operation needs only the family's id, so the member list does not have to be read for it.
  co_await change(CloudFamilyOperation::leave(familyId), [] {
    return tr("退出后无法再查看家人的共享记录。你的日记保留为私人内容，本机未上传修改和草稿不会删除。");
  });
}

Job<> CloudFamilyDetailScreenState::closeFamily() {
  co_await change(CloudFamilyOperation::close(familyId), [] {
    return tr(
        "所有成员将失去家庭访问，未使用邀请会撤销。每位作者的日记保留为私人内容；已下载副本无法远程收回。");
  });
}
