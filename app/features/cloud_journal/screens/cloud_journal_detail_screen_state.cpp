/*
 * Shows one cloud entry and carries out what its reader may do with it. Small predicates over the
 * entry and the workspace data tell whose it is, whether the cloud has it and whether two versions
 * conflict; texts and actions are chosen by them. Moving and saving as new remember the entry, ask
 * the user, change the store with the revision that was seen and then start a sync. erase() goes
 * through the service instead, which first reports what would be lost. Questions take time, so
 * state is remembered or read again around them.
 */
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/navigation/navigator.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_journal/providers/cloud_erasure_provider.h"
#include "features/cloud_journal/screens/cloud_conflict_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_sharing_screen_state.h"
#include "features/cloud_journal/services/cloud_journal_text.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_journal/widgets/journal_audience_names.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_journal_api.h"
#include "features/cloud_workspace/services/cloud_recovery_store.h"
#include "features/journal/models/journal_entry.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"
#include "ui/dialogs/message_dialog_state.h"

// --- What is shown

const CloudJournal& CloudJournalDetailScreenState::shown() {
  // Lets callers read fields without a null check; it is static because a reference to it is
  // returned. For a known entry the reference points into that entry, so do not hold it across a
  // co_await.
  static const CloudJournal nothing{};
  const auto known = entry();
  return known ? known->desired : nothing;
}

QString CloudJournalDetailScreenState::about() {
  // A stored kind that is not recognised is shown as baby.
  const auto kind = fromStored<JournalKind>(shown().kind).value_or(JournalKind::baby);
  // Of a time such as 14:30:00 only 14:30 is shown.
  return shown().eventTime ? label(kind) + " · " + shown().eventTime->left(5) : label(kind);
}

QVariantMap CloudJournalDetailScreenState::attribution() { return attributionTexts(shown()); }

QVariantMap CloudJournalDetailScreenState::visibility() {
  const auto known = entry();
  QVariantMap texts = known ? visibilityTexts(*known, data().status, mine()) : QVariantMap();
  if (conflicting() && texts.contains("note"))  // here it can be done, without the sync centre
    texts["note"] = tr("请对照两份修改，在那之前按上次确认的范围分享。");
  return texts;
}

QVariantMap CloudJournalDetailScreenState::audience() {
  // Only the author is told who may read the entry, and not while it lies in the trash.
  return mine() && !trashed() ? journalAudience(shown(), shown().authorId) : QVariantMap();
}

QString CloudJournalDetailScreenState::family() {
  return trashed() || shown().kind == "mother" ? QString() : shown().familyId.value_or(QString());
}

QString CloudJournalDetailScreenState::sharedFamily() {
  // Goes by remote, the cloud's version, where family() goes by desired, the local one. After a
  // change that is not synced yet the two can differ.
  const auto known = entry();
  return known && known->remote ? known->remote->familyId.value_or(QString()) : QString();
}

bool CloudJournalDetailScreenState::mine() {
  const auto workspace = store();
  // known() is needed because shown() falls back to an empty journal, whose author says nothing.
  return workspace && known() && shown().authorId == workspace->scope.accountId;
}

bool CloudJournalDetailScreenState::ownBaby() {
  const auto workspace = store();
  const auto known = data().baby(shown().babyId);
  return workspace && known && known->baby.ownerId == workspace->scope.accountId;
}

bool CloudJournalDetailScreenState::babyKnown() { return data().baby(shown().babyId).has_value(); }

bool CloudJournalDetailScreenState::conflicting() {
  const auto known = entry();
  // A conflict counts only with a remote version at hand, as there is nothing to compare
  // otherwise.
  return known && known->conflict && known->remote;
}

bool CloudJournalDetailScreenState::missing() {
  const auto known = entry();
  return known && known->blocked == "cloud_record_missing";
}

bool CloudJournalDetailScreenState::inCloud() {
  const auto known = entry();
  return known && known->remote && !missing();
}

// About somebody else's baby: only what the cloud does not have, and does not take, which is of no use here.
bool CloudJournalDetailScreenState::movable() {
  if (!mine() || conflicting()) return false;
  // For somebody else's baby, an entry the cloud has cannot be moved, while one that is blocked
  // and never got there can. entry() is used unchecked because mine() has already ruled out an
  // unknown entry.
  return ownBaby() ? !missing() : !inCloud() && (entry()->blocked || trashed());
}

// The cloud can only erase what it has.
bool CloudJournalDetailScreenState::erasable() { return mine() && trashed() && inCloud(); }

bool CloudJournalDetailScreenState::shareable() {
  // The user's own entry may be shared even without a family; somebody else's must already belong
  // to one.
  return known() && shown().kind != "mother" && !trashed() && (mine() || shown().familyId);
}

// --- What the reader does

void CloudJournalDetailScreenState::leave() {
  if (onClose)
    onClose();
  else
    close();
}

Job<> CloudJournalDetailScreenState::edit() {
  const auto workspace = store();
  // exchange() stands last, so opening is set only when the other checks have passed. Placed
  // earlier, a refused call would leave it true and block later ones.
  if (!workspace || !editable() || std::exchange(opening, true)) co_return;
  co_await openCloudEditor(*this, workspace, {}, {.entryId = entryId});
  opening = false;
}

void CloudJournalDetailScreenState::share() {
  Navigator::instance().push(std::make_unique<CloudJournalSharingScreenState>(scope, entryId));
}
void CloudJournalDetailScreenState::openSync() { CloudSyncScreenState::open(); }
void CloudJournalDetailScreenState::compare() {
  Navigator::instance().push(std::make_unique<CloudConflictScreenState>(scope, entryId));
}

Job<> CloudJournalDetailScreenState::saveAsNew() {
  // Kept across the question: the copy is asked for with the revision the user had before him, not
  // with a later one.
  const auto seen = entry();
  if (!seen) co_return;
  const bool agreed = co_await confirm([] {
    return Question{tr("另存为新的私密日记？"),
                    tr("保留当前本机副本，并建立一条新日记。新日记会按照你的同步授权上传，"
                       "不会恢复原云端记录。")};
  });
  const bool copied = agreed && perform([&](CloudSyncStore& store) {
                        CloudRecoveryStore(store).copyMissingRecord(entryId, revisionOf(*seen));
                      });
  if (!copied) co_return;
  holderOf(cloudSyncProvider).run();
  // Shown through the navigator and not through this page, which leave() is about to close.
  Navigator::instance().snackBars()->show(tr("已另存为新的私密日记"));
  leave();
}

Job<> CloudJournalDetailScreenState::move() {
  const auto seen = entry();
  if (!seen) co_return;
  // Settled before the question, so that the store does what the user agreed to even if the entry
  // is moved meanwhile.
  const bool toTrash = !seen->desired.deletedAt;
  const bool agreed = co_await confirm([toTrash] {
    if (toTrash) return Question{tr("移入回收站？"), tr("同步后将撤回家人的访问，仍可在回收站恢复。")};
    return Question{tr("恢复这条记录？"),
                    tr("会向云端提交明确的恢复请求；若家庭权限已变更，仅恢复私密副本。")};
  });
  const bool moved = agreed && perform([&](CloudSyncStore& store) {
                       store.setDeleted(entryId, toTrash, revisionOf(*seen));
                     });
  if (moved) holderOf(cloudSyncProvider).run();
}

static Message erasureQuestion(const CloudErasurePreview& preview) {
  // Fills {4} in the text below. With no retained media it is empty; otherwise it brings its own
  // blank line.
  const QString kept = preview.mediaRetainedCount < 1
                           ? QString()
                           : AppText::translate("\n\n另有 {0} 个影像仍被其他日记使用，会被保留。",
                                                {preview.mediaRetainedCount});
  return {
      AppText::translate("永久删除这条云端日记？"),
      AppText::translate(
          "将删除 {0} 个历史版本、{1} 个不再被其他日记使用的影像、{2} 个导出副本和 {3} 个 AI "
          "任务。{4}\n\n服务器备份、其他设备已经保存的副本和分享出去的内容不能由本次操作远程收回。",
          {preview.revisionCount, preview.mediaDeleteCount, preview.exportCount, preview.aiTaskCount, kept}),
      {{AppText::translate("先不删除"), {}}, {AppText::translate("继续"), true, ButtonVariant::Primary}}};
}

// The service says first what goes with the entry.
Job<> CloudJournalDetailScreenState::erase() {
  if (working()) co_return;
  const auto work = startWork();
  try {
    require(data().status.enabled, "sync_paused");  // before two questions that lead to nothing
    const auto preview = co_await journalErasurePreview(cloud(), entryId);
    const bool understood = co_await ask([preview] { return erasureQuestion(preview); });
    // Declining the first question leaves this false without asking the second.
    const bool sure =
        understood && co_await confirm([] {
          return Question{
              .title = tr("最后确认永久删除"),
              .text = tr("这项操作不可恢复。仅会处理云端日记及其关联任务，本机其他独立记录不会因此被删除。"),
              .agree = tr("永久删除"),
              .variant = ButtonVariant::Ghost};
        });
    if (!sure) co_return;
    // Set only after both answers, so the page does not look busy erasing while the user still
    // decides.
    erasing = true;
    emit changed();
    // Passes on the very preview the questions were based on, so the request refers to what the
    // user was told.
    co_await holderOf(cloudErasuresProvider).erase(preview);
    leave();
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
    holderOf(cloudSyncProvider).run();  // it may be erased, and only the answer lost
  }
  // Reached after success and failure alike. A refusal returns earlier, when erasing has not been
  // set yet.
  erasing = false;
  emit changed();
}

Job<> CloudJournalDetailScreenState::copyText() {
  const auto seen = entry();
  if (!seen || !mine()) co_return;
  const bool agreed = co_await confirm([] {
    return Question{
        .title = tr("复制文字副本？"),
        .text = tr("副本包含正文和已有的 AI "
                   "辅助标识，不包含照片、视频，也不会额外附上历史原文。离开岚栖后，副本无法撤回。"),
        .agree = tr("复制")};
  });
  // The account may have signed out while the question was open, so the store is asked for again.
  if (!agreed || !store()) co_return;
  try {
    const auto now = entry();
    // What is copied must be what the user agreed to. If the entry has vanished or says something
    // else by now, nothing reaches the clipboard and the conflict is reported.
    require(now && now->desired.sameIntent(seen->desired), "local_version_conflict");
    QGuiApplication::clipboard()->setText(cloudJournalText(now->desired));
    snackBars()->show(tr("已复制文字副本"));
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}
