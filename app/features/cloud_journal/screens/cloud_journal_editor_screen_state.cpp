/*
 * Holds the page on which a journal draft is written, from opening the draft to publishing,
 * keeping or discarding it. An edit is made on a copy of `content` and handed to note(); steps
 * that need the stored draft run write() first, and what a store gives back comes in through
 * take(). Actions that store or copy the text call takeInComposedWord() before that. followEntry()
 * runs on the page's own `changed` signal and brings in changes made elsewhere. A failed publish()
 * passes through waitsForMedia() and judge(), which decide whether the draft waits, follows its
 * entry or becomes a new one.
 */
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/navigation/navigator.h"
#include "core/runtime/composed_word.h"
#include "core/runtime/platform_capabilities.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_journal/screens/cloud_draft_audience_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_journal/widgets/cloud_draft_media.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_journal/widgets/journal_audience_names.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/cloud_workspace/services/cloud_sharing_store.h"
#include "features/journal/services/daily_memory_stamp.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/writing_help/screens/cloud_ai_writing_screen_state.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/dialogs/message_dialog_state.h"

using namespace std::chrono_literals;

Job<QVariant> openCloudEditor(const ViewState& page, std::shared_ptr<CloudSyncStore> store,
                              const QString& babyId, const CloudDraftStore::Opening& opening) {
  try {
    const CloudDraft draft = CloudDraftStore(*store).openDraft(babyId, opening);
    return Navigator::instance().push(std::make_unique<CloudJournalEditorScreenState>(store, draft));
  } catch (const std::exception& failure) {
    cloudError(page, failure);
  }
  // The page has shown the failure already. The caller gets a job that is complete at once with an
  // empty value, since one that never completes would leave it waiting.
  Completer<QVariant> nothing;
  nothing.complete({});
  return nothing.job();
}

// CloudDraftMedia gets the page while it is still being built. `draftMedia` is declared last, so
// the base and the other members exist by then, but attachments() is still null inside that
// constructor.
CloudJournalEditorScreenState::CloudJournalEditorScreenState(std::shared_ptr<CloudSyncStore> store,
                                                             const CloudDraft& draft)
    : CloudDraftPageState(std::move(store), draft), draftMedia(std::make_unique<CloudDraftMedia>(*this)) {
  // followEntry() emits `changed` itself and so is entered again from within. The nested call ends
  // when the pair in `followed` is the same or the stored draft equals the one here.
  connect(this, &ViewState::changed, this, &CloudJournalEditorScreenState::followEntry);
}

// Defined here because the header only declares CloudDraftMedia, and unique_ptr needs the complete
// type to delete it.
CloudJournalEditorScreenState::~CloudJournalEditorScreenState() = default;

// --- What is shown

bool CloudJournalEditorScreenState::ownBaby() {
  // A baby that the data does not hold counts as not the writer's own.
  const auto known = data().baby(content.babyId);
  return known && known->baby.ownerId == own->scope.accountId;
}

QVariantList CloudJournalEditorScreenState::kinds() {
  // With a family chosen, or a baby of somebody else, "mother" stays in the list but is disabled.
  const bool mother = !content.familyId && ownBaby();  // hers is read by nobody else
  const auto option = [](const char* value, const QString& label, bool enabled = true) {
    return QVariantMap{{"value", value}, {"label", label}, {"enabled", enabled}};
  };
  return {option("baby", tr("宝宝")), option("pregnancy", tr("孕期")), option("mother", tr("妈妈"), mother)};
}

bool CloudJournalEditorScreenState::hasWritingHelp() { return watch(cloudAIEnabledProvider); }

QVariantMap CloudJournalEditorScreenState::attribution() const { return attributionTexts(content); }

QString CloudJournalEditorScreenState::readers() const { return journalAudienceLabel(content); }
QVariantMap CloudJournalEditorScreenState::audience() const {
  return journalAudience(content, own->scope.accountId);
}

// A new entry about somebody else's baby has to be shared.
bool CloudJournalEditorScreenState::mayBePrivate() {
  // An entry of version 3 about somebody else's baby may stay private; once `saveAsNew` is set it
  // counts as new, and this turns false.
  return ownBaby() || (content.version > 0 && !saveAsNew);
}
bool CloudJournalEditorScreenState::canPublish() {
  return editable() && (content.familyId || mayBePrivate());
}

QString CloudJournalEditorScreenState::message() {
  // Stale has to be told first: it makes editable() and so canPublish() false, and the last text
  // would then ask for readers although these are not the trouble.
  if (stale) return tr("草稿已在别处更新。当前文字仍在此页，不会覆盖较新的草稿。");
  if (!saveAsNew) return {};
  return canPublish() ? tr("原记录已变化，草稿仍保留。可另存为新日记。")
                      : tr("为家人的宝宝新建日记时，请选择全家或指定成员；发布后作者可撤回分享。");
}

// --- What the writer does

void CloudJournalEditorScreenState::setBody(const QString& text) {
  CloudJournal edited = content;
  edited.body = text;
  note(edited);
}
void CloudJournalEditorScreenState::setMilestone(const QString& name) {
  CloudJournal edited = content;
  edited.milestone = name;
  note(edited);
}
void CloudJournalEditorScreenState::setKind(const QString& kind) {
  CloudJournal edited = content;
  edited.kind = kind;
  note(edited);
}

QString CloudJournalEditorScreenState::stamp() const {
  // The stamp is made for the day of the entry, which need not be today.
  return composeDailyMemoryStamp(QDate::fromString(content.eventDate, Qt::ISODate));
}

Job<> CloudJournalEditorScreenState::chooseDate() {
  const auto chosen =
      co_await showTandriDatePicker({.firstDate = QDate(1900, 1, 1),
                                     .initialDate = QDate::fromString(content.eventDate, Qt::ISODate),
                                     .lastDate = Instant::now().date()});
  if (chosen) {
    // The copy is taken after the picker has closed, so what was edited while it stood open is not
    // put back.
    CloudJournal edited = content;
    edited.eventDate = chosen->toString(Qt::ISODate);
    note(edited);
  }
}

Job<> CloudJournalEditorScreenState::editAudience() {
  if (ended || locked() || !editable() || content.kind == "mother") co_return;
  // The audience page is given `draft.journal`, so the text written here is to be stored before
  // that page opens.
  takeInComposedWord();
  writeSoon();
  if (unkept) co_return;  // the page says why
  // The audience page holds this callback and may call it after the editor is gone. The QPointer
  // is null then, and the choice fails with an error instead of reaching a deleted page.
  const auto keep = [self = QPointer(this)](const ResolvedJournalAudience& audience) {
    require(self, "session_changed");
    self->share(audience);
  };
  co_await Navigator::instance().push(
      std::make_unique<CloudDraftAudienceScreenState>(scope, draft.journal, keep, mayBePrivate()));
}

void CloudJournalEditorScreenState::share(const ResolvedJournalAudience& audience) {
  // Asked again here because the page may have ended or been locked while the audience was being
  // chosen.
  require(!ended && !locked() && !erased(), "session_changed");
  // Unsaved text is stored first, because take() then puts the store's draft in place of what is
  // here.
  write();
  take(CloudSharingStore(*own).changeDraftSharing(draft, audience.family, audience.selection.readers()));
  emit changed();
}

bool CloudJournalEditorScreenState::editMedia(const QStringList& order,
                                              const std::optional<QString>& removed) {
  takeInComposedWord();
  try {
    write();
    // Read after write() and compared after take(), to see whether editing the media has changed
    // the text too. Only then is begunAnew emitted, so a mere change of order leaves the writing
    // field alone.
    const QString before = content.body;
    take(CloudSharingStore(*own).editDraftMedia(draft, order, removed));
    emit changed();
    if (content.body != before) emit begunAnew();
    return true;
  } catch (const std::exception& failure) {
    writeSoon();  // says what stands in the way
    cloudError(*this, failure);
    return false;
  }
}

// --- When another machine or window has changed the entry

// Where nothing was written yet, that is what there is to edit. Else the draft stays as it is.
void CloudJournalEditorScreenState::followEntry() {
  // Taking over a stored draft now would replace text that is not kept or a word still being
  // composed. `followed` is not touched on this way out, so the same change is looked at again on
  // a later signal.
  if (ended || unkept || stale || isWordComposed() || locked()) return;
  const auto now = entry();
  const std::pair compared(now, draft.draftVersion);
  // With the same entry object and draft version 4 as last time it returns without asking the
  // store; version 5 or another entry object goes on. An unknown entry returns before `followed`
  // is replaced.
  if (!now || std::exchange(followed, compared) == compared) return;
  try {
    const CloudDraft stored = CloudDraftStore(*own).openDraft({}, {.entryId = entryId});
    if (stored == draft) return;
    take(stored);
    saveAsNew = false;
    emit changed();
    emit begunAnew();
  } catch (const std::exception&) {
    // It has gone meanwhile: whoever saves hears of it.
  }
}

// --- When another window has changed the draft

void CloudJournalEditorScreenState::copyText() {
  takeInComposedWord();
  QStringList parts{content.eventDate, content.milestone, content.body};
  // Without a milestone, the date and the body are copied with one blank line between them, not
  // with a gap for the missing part.
  parts.removeIf([](const QString& part) { return part.trimmed().isEmpty(); });
  QGuiApplication::clipboard()->setText(parts.join("\n\n"));
  copied = true;
  emit changed();
}

// What is stored takes the place of what is here.
Job<> CloudJournalEditorScreenState::reload() {
  const bool agreed = co_await confirm([] {
    return Question{
        .title = tr("重新读取草稿？"),
        .text = tr("此页尚未保存的文字会被替换。可先复制当前文字；已保存的草稿和影像不会被删除。"),
        .agree = tr("重新读取")};
  });
  if (!agreed) co_return;
  try {
    take(CloudDraftStore(*own).openDraft({}, {.entryId = entryId}));  // it may have been ended there
    // Cleared only after the draft could be read. If that fails, `stale` stays set and editable()
    // goes on being false.
    stale = saveAsNew = copied = false;
    emit changed();
  } catch (const std::exception& failure) {
    cloudError(*this, failure);
  }
}

// --- The writing help

Job<> CloudJournalEditorScreenState::polish() {
  if (ended || !editable() || locked() || erased() || !hasWritingHelp()) co_return;
  takeInComposedWord();
  try {
    // The writing help is given `draft`, not `content`, so it would work on older text if this
    // were left out.
    write();
  } catch (const std::exception& failure) {
    writeSoon();  // shows what stands in the way
    cloudError(*this, failure);
    co_return;
  }
  auto page = std::make_unique<CloudAIWritingScreenState>(scope, draft);
  connect(page.get(), &CloudAIWritingScreenState::draftChanged, this,
          &CloudJournalEditorScreenState::showPolished);
  co_await Navigator::instance().push(std::move(page), {.name = "/cloud/ai-writing"});
}

// The field tells of it as of any change, but it is stored already.
void CloudJournalEditorScreenState::showPolished(const CloudDraft& stored) {
  // Sent before take(): if the field answers through setBody(), that counts as an edit, and the
  // stored draft put in place afterwards settles it.
  emit bodyReplaced(stored.journal.body);
  take(stored);
  emit changed();
}

// --- Publishing

void CloudJournalEditorScreenState::publish() {
  if (ended || locked() || !canPublish()) return;
  takeInComposedWord();
  try {
    publishDraft();
  } catch (const CloudFailure& failure) {
    // True means the user has been told already, be it of the waiting or of a failure, so nothing
    // more is shown.
    if (waitsForMedia(failure)) return;
    writeSoon();
    cloudError(*this, judge(failure));
  } catch (const std::exception& failure) {
    writeSoon();
    cloudError(*this, failure);
  }
}

void CloudJournalEditorScreenState::publishDraft() {
  // If this or the publishing throws, end() is not reached: the page stays open and publish()
  // handles the failure.
  write();
  const CloudSyncStatus sync = own->status();
  const CloudReplica published = CloudPublicationStore(*own).publishDraft(draft, saveAsNew);
  holderOf(cloudSyncProvider).run();
  showPublished(published, sync);
  end();
}

void CloudJournalEditorScreenState::showPublished(const CloudReplica& published,
                                                  const CloudSyncStatus& sync) {
  const QString id = published.desired.id;
  // Consent counts only for an entry that requires it. A blocked entry and paused sync are told
  // before it, so the consent text appears only when neither applies.
  const bool allowed = sync.motherConsent || !published.requiresMotherConsent();
  const QString text = published.blocked ? CloudFailure(*published.blocked).message()
                       : !sync.enabled   ? tr("已保存到回忆，自动同步已暂停。")
                       : allowed         ? tr("已保存到回忆，等待云端同步。")
                                         : tr("已保存到回忆。妈妈日记在你授权前只留在本机。");
  // The button can be pressed after this page has closed, so the action holds copies of the scope
  // and the id and not `this`.
  Navigator::instance().snackBars()->showWithAction(text, tr("查看"), [scope = scope, id] {
    // Somebody else may have signed in by then; the entry opens only in the workspace it was
    // published from.
    const auto signedIn = read(cloudWorkspaceProvider);
    if (signedIn && signedIn->scope.scope == scope)
      Navigator::instance().push(std::make_unique<CloudJournalDetailScreenState>(scope, id),
                                 {.name = "/cloud/journal"});
  });
}

// It is published by itself once they are in the cloud, where this platform can send them at all.
bool CloudJournalEditorScreenState::waitsForMedia(const CloudFailure& failure) {
  // Two optionals are made one here: a mode that is not loaded and one that is absent both end as
  // empty, and the draft is not queued.
  const auto mode = read(appModeProvider).value.value_or(std::nullopt);
  if (failure.code != "media_upload_pending" || saveAsNew || !mode || mode->scope != scope) return false;
  try {
    CloudPublicationStore(*own).queueDraftPublication(draft);
    Navigator::instance().snackBars()->show(PlatformCapabilities::cloudMediaUpload
                                                ? tr("本机已保存，影像准备完成后自动同步")
                                                : PlatformCapabilities::mediaUploadUnavailable());
    end();
  } catch (const std::exception& other) {
    cloudError(*this, other);
  }
  // Also true when queueing failed, since cloudError() has shown that; false would make publish()
  // show a second message.
  return true;
}

// Whose version has moved on: that of the draft, that of its entry, or only who may read it?
CloudFailure CloudJournalEditorScreenState::judge(const CloudFailure& failure) {
  if (failure.code != "local_version_conflict" && failure.code != "record_in_trash") return failure;
  // Assumed until the store shows otherwise. If followEntry() gives a draft, this is taken back
  // and the user hears that the readers changed; if it gives none, the first failure is returned.
  saveAsNew = true;
  try {
    take(CloudSharingStore(*own).limitDraftSharing(draft));
    if (const auto edit = CloudPublicationStore(*own).followEntry(draft)) {
      take(*edit);
      saveAsNew = false;
    }
  } catch (const std::exception&) {
    // `saveAsNew` is still true here, so the first failure is what the user sees, while `stale`
    // stops further editing.
    stale = true;
  }
  emit changed();
  return saveAsNew ? failure : CloudFailure("journal_readers_changed");
}

// --- The ways out

void CloudJournalEditorScreenState::end() {
  // Set before close(), so that followEntry(), publish() and leave() return at once if closing
  // sets them off.
  ended = true;
  unkept = false;
  close();
}

Job<> CloudJournalEditorScreenState::leave() {
  if (ended) co_return;
  if (stale) {
    const bool agreed = co_await confirm([] {
      return Question{.title = tr("离开当前编辑？"),
                      .text = tr("较新的草稿会保留，此页尚未保存的文字不会写入。可先取消并复制当前文字。"),
                      .agree = tr("返回草稿列表")};
    });
    // Nothing is written on this way out, because the stored draft is the newer one.
    if (agreed) end();
    co_return;
  }
  const QVariant keeps = co_await Navigator::instance().showDialog(std::make_unique<MessageDialogState>([] {
    return Message{
        tr("离开这篇日记？"),
        {},
        {{tr("继续写"), {}}, {tr("丢弃草稿"), false}, {tr("保留草稿"), true, ButtonVariant::Primary}}};
  }));
  // "Keep writing" carries an empty value, discarding false and keeping true, so validity is
  // tested before toBool(). The page may also have ended while the dialog stood open.
  if (!keeps.isValid() || ended) co_return;
  takeInComposedWord();
  try {
    // Keeping writes to the stored draft, or puts the text beside it through keepBeside() if that
    // draft is gone. Discarding a draft that is gone needs no step, and the page just ends.
    CloudDraftStore drafts(*own);
    const bool stored = drafts.draft(entryId).has_value();  // else another window has discarded it
    if (keeps.toBool())
      stored ? write() : drafts.keepBeside(content);
    else if (stored)
      drafts.discardDraft(draft);
    end();
  } catch (const std::exception& failure) {
    writeSoon();
    cloudError(*this, failure);
  }
}
