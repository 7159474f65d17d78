/*
 * Shows who reads a published entry, lets its author change that, and lets the owner of the family
 * withdraw it. `base` is the copy of the entry for which the form's choice was made; dirty() and
 * save() measure against it. follow() renews both on `changed` as long as the choice is untouched.
 * save() resolves the audience before and after the author's consent and passes the revision of
 * `base` to the store. A version conflict sets `stale`, which blocks editing until reload() has
 * read the entry again.
 */
#include "features/cloud_journal/screens/cloud_journal_sharing_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/cloud_family/widgets/run_family_action.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "features/journal/models/journal_rich_doc.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"
#include "ui/dialogs/message_dialog_state.h"

CloudJournalSharingScreenState::CloudJournalSharingScreenState(const QString& scope, const QString& entryId)
    : CloudEntryPageState(scope, entryId) {
  connect(this, &ScreenState::changed, this, &CloudJournalSharingScreenState::follow);
  // An edit removes the message of an earlier failure. The signal sent here also runs follow(),
  // which leaves a choice that differs from `base` alone.
  connect(&form, &JournalAudienceForm::edited, this, [this] {
    failure = {};
    emit changed();
  });
  // Fills the form at once if the entry is known already, without waiting for a first `changed`.
  follow();
}

// --- What is shown

QString CloudJournalSharingScreenState::missing() {
  const auto shown = entry();
  if (!shown) return tr("记录已不可访问");
  return shown->desired.kind == "mother" ? tr("妈妈日记仅本人可见。") : QString();
}
bool CloudJournalSharingScreenState::mine() {
  const auto shown = entry();
  const auto workspace = store();
  // True as well while the entry or the workspace is unknown, so this alone does not prove
  // authorship; editable() and canWithdraw() ask for the entry themselves.
  return !shown || !workspace || shown->desired.authorId == workspace->scope.accountId;
}
QString CloudJournalSharingScreenState::label() {
  const auto shown = entry();
  // The author sees the label of the choice in the form, even unsaved; others see that of the
  // entry.
  if (mine()) return form.selection().label();
  return shown ? journalAudienceLabel(shown->desired) : QString();
}
QString CloudJournalSharingScreenState::name() {
  const auto shown = entry();
  if (!shown) return {};
  return shown->desired.milestone.isEmpty() ? shown->desired.eventDate : shown->desired.milestone;
}
QString CloudJournalSharingScreenState::body() {
  const auto shown = entry();
  return shown ? JournalRichDoc::plainText(shown->desired.body).left(500) : QString();
}
QVariantMap CloudJournalSharingScreenState::attribution() {
  const auto shown = entry();
  return shown ? attributionTexts(shown->desired) : QVariantMap();
}

QVariantMap CloudJournalSharingScreenState::visibility() {
  const auto shown = entry();
  return shown ? visibilityTexts(*shown, data().status, mine()) : QVariantMap();
}

// --- The author's choice

bool CloudJournalSharingScreenState::revoked() {
  const auto shown = entry();
  return shown && shown->canOnlyBeWithdrawn();
}

bool CloudJournalSharingScreenState::editable() {
  const auto shown = entry();
  // A blocked entry can be edited only when it can do nothing but be withdrawn; for other blocks
  // the choice stays closed.
  return shown && !working() && !stale && !shown->conflict && !shown->desired.deletedAt &&
         (!shown->blocked || revoked()) && !data().status.recovering;
}
bool CloudJournalSharingScreenState::canSave() {
  // The order matters: editable() is false without an entry, so entry() is not dereferenced when
  // it is null.
  return editable() && form.selection().complete() && !form.selection().matches(entry()->desired);
}

void CloudJournalSharingScreenState::take(const CloudReplica& replica) {
  // Both change together, since dirty() compares the form with `base`; renewing one alone could
  // make an untouched choice look edited.
  base = replica;
  form.show(replica.desired, JournalAudienceSelection::fromEntry(replica.desired));
}

// A choice that nobody has touched goes with the entry.
void CloudJournalSharingScreenState::follow() {
  const auto shown = entry();
  if (!shown) return;
  // Stands before the return below, so what the form offers goes with the entry even when an
  // unsaved choice is kept.
  form.offer(!revoked(), true);
  // With `base` at revision 7, an entry at 7 changes nothing and one at 8 is taken over, unless
  // the author has chosen something or work is under way. This also ends the nested call that the
  // signal below causes.
  if (base && (dirty() || working() || shown->localRevision <= base->localRevision)) return;
  take(*shown);
  emit changed();
}

void CloudJournalSharingScreenState::fail(const std::exception& error) {
  failure = audienceFailure(error);
  const auto* told = dynamic_cast<const CloudFailure*>(&error);
  // Another kind of failure leaves `stale` false, so the author can try again without reading the
  // entry anew.
  stale = told && told->code == "local_version_conflict";
}

static QString titleFor(const ResolvedJournalAudience& audience) {
  // Tested first because the last title reads the family's name, which is not there for a private
  // entry.
  if (!audience.family) return AppText::translate("改为仅自己可见？");
  if (audience.selection.mode == JournalAudienceMode::Selected)
    return AppText::translate("仅分享给选中的家人？");
  return AppText::translate("分享给 {0}？", {audience.family->name});
}

Job<> CloudJournalSharingScreenState::save() {
  if (!canSave() || !base) co_return;
  const auto work = startWork();
  failure = {};
  try {
    // change() takes both by value, so the entry and the choice it works with stay the same across
    // its waits.
    co_await change(*base, form.selection());
  } catch (const std::exception& error) {
    fail(error);
  }
  // change() can leave by an exception while `saving` is still true; this resets it on that way
  // too.
  saving = false;
}

// The family is asked about again once the author has agreed: that may have taken him a while.
Job<> CloudJournalSharingScreenState::change(CloudReplica chosenFor, JournalAudienceSelection selection) {
  saving = true;
  emit changed();
  const auto offered = co_await resolveJournalAudience(cloud(), chosenFor.desired, selection);
  // Nothing is being saved while the question waits for its answer.
  saving = false;
  emit changed();
  const bool agreed = co_await confirm([offered] {
    return Question{titleFor(offered),
                    offered.summary() + '\n' + tr("同步后生效，已下载或截图的副本无法远程收回。")};
  });
  if (!agreed) co_return;
  saving = true;
  emit changed();
  const auto audience = co_await resolveJournalAudience(cloud(), chosenFor.desired, selection);
  // Fetched after the waits, because the workspace may have gone while the author was deciding.
  const auto workspace = store();
  require(workspace != nullptr, "session_changed");
  // The revision is that of the entry the choice was made for, not of the present one. A version
  // conflict thrown here reaches fail() through save().
  CloudSharingStore(*workspace)
      .changeSharing(entryId, revisionOf(chosenFor), audience.family, selection.readers());
  holderOf(cloudSyncProvider).run();
  Navigator::instance().snackBars()->show(tr("可见范围已保存，同步完成后生效。"));
  close();
}

Job<> CloudJournalSharingScreenState::reload() {
  if (working()) co_return;
  const auto work = startWork();
  // Only an unsaved choice is worth a question; without one the entry is read at once.
  if (dirty()) {
    const bool agreed = co_await confirm([] {
      return Question{tr("重新读取已保存范围？"), tr("本页尚未保存的范围选择会放弃，日记正文不会改变。"),
                      tr("重新读取")};
    });
    if (!agreed) co_return;
  }
  try {
    const auto workspace = store();
    const auto stored = workspace ? workspace->get(entryId) : std::nullopt;
    // A missing workspace and a missing entry end alike, and before take(), so the choice on the
    // page is kept.
    require(stored.has_value(), "not_found");
    take(*stored);
    failure = {};
    stale = false;
    refreshFamilies();
  } catch (const std::exception& error) {
    failure = audienceFailure(error);
  }
}

void CloudJournalSharingScreenState::openSync() { CloudSyncScreenState::open(); }

// --- The owner of the family

bool CloudJournalSharingScreenState::canWithdraw() {
  const auto shown = entry();
  const auto known = watch(cloudFamilyDataProvider).valueOr({});
  // Owning some family is not enough: it has to be the one this entry is shared with. The author
  // is left out, as he has the form for that.
  return shown && known && !mine() && std::ranges::any_of(known->families, [&](const CloudFamily& one) {
           return one.id == shown->desired.familyId && one.role == "owner";
         });
}

Job<> CloudJournalSharingScreenState::withdraw() {
  if (working() || !canWithdraw()) co_return;
  const bool agreed = co_await confirm([] {
    return Question{tr("撤回家庭展示？"),
                    tr("家人将不能继续访问这条日记，作者保留私人副本。已下载副本无法远程收回。")};
  });
  // Read after the answer, so that the version sent is the present one; the entry may have changed
  // or lost its family meanwhile, hence the repeated tests.
  const auto shown = entry();
  if (!agreed || working() || !shown || !shown->desired.familyId) co_return;
  const auto work = startWork();
  const bool confirmed = co_await runFamilyAction(
      *this, CloudFamilyOperation::unshare(*shown->desired.familyId, entryId, shown->desired.version));
  if (confirmed) close();
}
