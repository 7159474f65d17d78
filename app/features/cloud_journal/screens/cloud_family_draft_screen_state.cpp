/*
 * Shows a draft meant for a family and lets its author go on with it. The draft itself is not held
 * here: draft() looks it up at each call, so texts and flags follow the stored data. resume() asks
 * the cloud whether the family can still be written for; if not, keepToSelf() may offer to make
 * the draft private, and the editor opens only when one of the two has worked out. The result
 * stays in allowed, from which message() takes its words.
 */
#include "features/cloud_journal/screens/cloud_family_draft_screen_state.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/navigation/navigator.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_journal/screens/cloud_workspace_screen_state.h"
#include "features/cloud_journal/services/cloud_journal_text.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_journal/widgets/journal_audience_names.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "ui/dialogs/message_dialog_state.h"

// Gives null without a workspace, and also for a draft written by another account. The shared
// pointer keeps the draft alive for the caller even if the data is replaced meanwhile.
std::shared_ptr<const CloudDraft> CloudFamilyDraftScreenState::draft() {
  const auto workspace = store();
  if (workspace)
    for (const auto& one : data().drafts)
      if (one->journal.id == entryId && one->journal.authorId == workspace->scope.accountId) return one;
  return nullptr;
}

bool CloudFamilyDraftScreenState::inPlace() {
  const auto shown = draft();
  // Compared with the family and baby the page was opened for. A draft since moved to another
  // family fails here, though exists() still holds.
  return shown && shown->journal.familyId == familyId && shown->journal.babyId == babyId &&
         shown->journal.kind != "mother" && !shown->journal.deletedAt;
}
bool CloudFamilyDraftScreenState::published() {
  const auto known = entry();
  return known && known->desired.authorId == store()->scope.accountId && !known->desired.deletedAt;
}
bool CloudFamilyDraftScreenState::isNew() {
  const auto shown = draft();
  return shown && shown->baseRevision < 1 && !published();
}

QString CloudFamilyDraftScreenState::date() { return exists() ? draft()->journal.eventDate : QString(); }
QString CloudFamilyDraftScreenState::milestone() { return exists() ? draft()->journal.milestone : QString(); }
QString CloudFamilyDraftScreenState::body() { return exists() ? draft()->journal.body : QString(); }
QVariantMap CloudFamilyDraftScreenState::row() { return exists() ? cloudDraftRow(*draft()) : QVariantMap(); }
QVariantMap CloudFamilyDraftScreenState::audience() {
  const auto shown = draft();
  return shown ? journalAudience(shown->journal, shown->journal.authorId) : QVariantMap();
}

QString CloudFamilyDraftScreenState::message() const {
  if (allowed == Fine) return {};
  return allowed == NotAllowed ? tr("当前没有家庭发布权限。草稿仍保存在此设备。")
                               : tr("暂时无法确认家庭权限。草稿仍保存在此设备，可稍后重试。");
}

// The family may have been closed, or the user has left it: what is about his own baby is his all the same.
Job<bool> CloudFamilyDraftScreenState::keepToSelf() {
  const auto workspace = store();
  const auto known = data().baby(babyId);
  // Only the owner of the baby gets the offer, and only while this page is on top; otherwise
  // resume() treats it as a refusal.
  if (!workspace || !known || known->baby.ownerId != workspace->scope.accountId || !route()->top())
    co_return false;
  const bool agreed = co_await confirm(
      [] { return Question{tr("改为仅自己可见？"), tr("当前没有家庭发布权限。草稿仍保存在此设备。")}; });
  // Looked up again after the answer, since the draft may have been changed or removed while the
  // question was open.
  const auto shown = draft();
  if (!agreed || !shown) co_return false;
  co_return perform([&](CloudSyncStore& store) { CloudSharingStore(store).changeDraftSharing(*shown, {}); });
}

Job<> CloudFamilyDraftScreenState::resume() {
  if (working() || !inPlace()) co_return;
  const auto work = startWork();
  allowed = Fine;
  try {
    const auto family = co_await writableFamily(cloud(), *familyId, babyId);
    // With a family, the draft must still be in place after the wait. Without one, inPlace() is
    // not asked: a draft kept to oneself is no longer one for this family.
    const bool open = family ? inPlace() : co_await keepToSelf();
    // If the family is fine but the draft was moved meanwhile, the editor stays closed and no
    // message about rights appears.
    if (!family && !open) allowed = NotAllowed;
    const auto workspace = store();
    if (open && workspace && !erased() && route()->top())  // else the user has gone on to something else
      openCloudEditor(*this, workspace, {}, {.entryId = entryId});
  } catch (const std::exception&) {
    // A failed request is no refusal, so it gets its own state, whose message suggests trying
    // later.
    allowed = NotKnown;
  }
}

void CloudFamilyDraftScreenState::copyText() {
  const auto shown = draft();
  if (!shown) return;
  QGuiApplication::clipboard()->setText(cloudJournalText(shown->journal));
  snackBars()->showAtOnce(tr("已复制文字副本"));
}

void CloudFamilyDraftScreenState::openPersonalDrafts() {
  const auto shown = draft();
  if (!shown) return;
  // Takes the place of this page, so going back does not lead to it again. The baby is that of the
  // stored draft, which may differ by now from the one the page was opened for.
  Navigator::instance().replace(
      route(), std::make_unique<CloudWorkspaceScreenState>(scope, shown->journal.babyId, false,
                                                           CloudWorkspaceScreenState::Drafts));
}
void CloudFamilyDraftScreenState::openPublished() {
  Navigator::instance().replace(route(), std::make_unique<CloudJournalDetailScreenState>(scope, entryId),
                                {.name = "/cloud/journal"});
}
