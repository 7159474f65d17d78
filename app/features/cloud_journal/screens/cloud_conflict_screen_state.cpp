/*
 * Shows the local and the cloud version of an entry in conflict and carries the user's choice to
 * the store. The getters read the current pair through seen, which gives nothing unless there is
 * both a conflict and a remote version. The getter here also keeps its pair in shown, and resolve
 * works from that one, so a choice applies to what was displayed and not to what has arrived
 * since. Once the store has accepted it, a sync is started and the page closes.
 */
#include "features/cloud_journal/screens/cloud_conflict_screen_state.h"

#include "core/runtime/composed_word.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_journal/widgets/journal_audience_names.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "ui/dialogs/message_dialog_state.h"
#include "ui/dialogs/unsaved_changes_guard.h"

std::shared_ptr<const CloudReplica> CloudConflictScreenState::seen() {
  const auto known = entry();
  return known && known->conflict && known->remote ? known : nullptr;
}

// --- The two versions

// The one in the trash has no readers, whatever is written in it, and none when it is brought back.
static bool readersDiffer(const CloudReplica& both) {
  return both.asksForReaders() || journalVisibilityChanged(both) ||
         both.desired.hasReadersBeyond(*both.remote);
}

static QVariantMap versionTexts(const CloudReplica& both, const CloudJournal& entry, QString caption) {
  const bool named = readersDiffer(both) && !entry.deletedAt;
  if (named) caption += " · " + journalVisibilityLabel(entry);
  const bool chosen = named && !entry.readerIds.isEmpty();  // as many there may be other people
  return {{"caption", caption},
          {"audience", chosen ? journalAudience(entry, entry.authorId) : QVariantMap()},
          {"title", entry.milestone},
          {"body", entry.body},
          {"attribution", attributionTexts(entry)}};
}

QVariantMap CloudConflictScreenState::here() {
  // Nothing else sets shown. When the conflict is gone it becomes null, and resolve then does
  // nothing.
  const auto both = shown = seen();
  if (!both) return {};
  const auto& entry = both->desired;
  return versionTexts(*both, entry,
                      entry.eventDate + " · " + (entry.deletedAt ? tr("回收站") : tr("未删除")));
}

QVariantMap CloudConflictScreenState::cloud() {
  const auto both = seen();
  if (!both) return {};
  const auto& entry = *both->remote;
  return versionTexts(
      *both, entry,
      AppText::translate("{0} · {1} · 版本 {2}",
                         {entry.eventDate, entry.deletedAt ? tr("已删除") : tr("未删除"), entry.version}));
}

QString CloudConflictScreenState::readers() {
  const auto both = seen();
  if (!both || !readersDiffer(*both)) return {};
  // A conflict that asks for readers explains itself by its own message, so no common audience is
  // worked out for it.
  if (both->asksForReaders()) return CloudFailure(*both->conflict).message();
  const auto left = both->remote->sharedAtMostAs(both->desired);
  if (both->desired.deletedAt && left == *both->remote) return {};  // each as it is
  return AppText::translate("两份的可见范围不同。无论选哪一份，之后都是：{0}。",
                            {journalVisibilityLabel(left)});
}

bool CloudConflictScreenState::deletedInCloud() {
  const auto both = seen();
  return both && both->remote->deletedAt;
}

// A newer version asks anew.
bool CloudConflictScreenState::restores() {
  const auto both = seen();
  // Confirmed at version 7, this turns false when the remote reaches 8. Unconfirmed,
  // restoredVersion is empty and equals no version.
  return both && restoredVersion == both->remote->version;
}
void CloudConflictScreenState::setRestores(bool confirmed) {
  const auto both = seen();
  restoredVersion = confirmed && both ? std::optional(both->remote->version) : std::nullopt;
  emit changed();
}

bool CloudConflictScreenState::mergeable() {
  const auto both = seen();
  // A local version in the trash can be merged only if the cloud has deleted its own too, and then
  // keepable also demands the confirmed restore.
  return keepable() && (!both->desired.deletedAt || deletedInCloud());
}

// Until somebody edits it, it is the text of this machine.
QString CloudConflictScreenState::merged() {
  const auto both = seen();
  // While text equals beforeMerging, both follow the local body, so a newer one replaces text that
  // nobody has touched. After an edit the typed text stays. Until this has run once with a
  // conflict, beforeMerging is empty and edited is false.
  if (both && !edited()) beforeMerging = text = both->desired.body;
  return text;
}
void CloudConflictScreenState::setMerged(const QString& now) {
  text = now;
  emit changed();
}

// --- The choice

// No page shows the other one afterwards. Whoever has deleted that does not miss it.
static bool losesStory(const CloudReplica& both, CloudConflictChoice choice) {
  const auto story = [](const CloudJournal& entry) {
    return std::tie(entry.milestone, entry.body, entry.mediaIds);
  };
  const auto& other = choice == CloudConflictChoice::local ? *both.remote : both.desired;
  // Only milestone, body and media count as the story. Versions that differ merely in their date,
  // for example, need no confirmation.
  return !other.deletedAt && story(both.desired) != story(*both.remote);
}

static Job<bool> confirmChoice(CloudConflictChoice choice) {
  return confirm([choice] {
    return Question{choice == CloudConflictChoice::local ? AppText::translate("采用本机这份？")
                                                         : AppText::translate("采用云端这份？"),
                    AppText::translate("另一份不会保留。可先把需要的文字写进合并正文。")};
  });
}

Job<> CloudConflictScreenState::resolve(CloudConflictChoice choice, bool merges) {
  // Comes first, so that a word still being composed is counted in text and edited below.
  takeInComposedWord();
  const auto both = shown;  // the store refuses a choice between others
  if (!both) co_return;
  // Put together before the questions, so a change to the text or to the restore confirmation
  // while a dialog is open does not alter what was chosen.
  const CloudSyncStore::Resolution resolution{.choice = choice,
                                              .remoteVersion = both->remote->version,
                                              .mergedBody = merges ? std::optional(text) : std::nullopt,
                                              .restoreConfirmed = restores()};
  // At most one question is asked. With an edited text, keeping one version asks only whether to
  // discard the edit, and merging asks nothing. Without an edit, even a merge asks if the other
  // story would be lost.
  if (!merges && edited() && !co_await confirmDiscard()) co_return;
  if (!edited() && losesStory(*both, choice) && !co_await confirmChoice(choice)) co_return;
  const bool resolved =
      perform([&](auto& store) { store.resolve(entryId, resolution, both->localRevision); });
  // A choice that did not go through leaves the page open and starts no sync.
  if (!resolved) co_return;
  holderOf(cloudSyncProvider).run();
  close();
}
