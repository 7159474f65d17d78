/*
 * Keeps an edited journal in step with its stored draft without a save button. note() takes in
 * each edit and starts the timers; a timer, the app being left or a change of workspace then leads
 * to writeSoon(), which calls write() and turns its exceptions into a state. The destructor makes
 * a last attempt for whatever is still unkept.
 */
#include "features/cloud_journal/screens/cloud_draft_page_state.h"

#include "core/cloud/cloud_failure.h"
#include "core/runtime/app_lifecycle.h"
#include "core/runtime/composed_word.h"

using namespace std::chrono_literals;

CloudDraftPageState::CloudDraftPageState(std::shared_ptr<CloudSyncStore> store, const CloudDraft& draft)
    : CloudEntryPageState(store->scope.scope, draft.journal.id),
      own(std::move(store)),
      draft(draft),
      content(draft.journal) {
  connect(&pause, &Timer::timeout, this, &CloudDraftPageState::writeSoon);
  connect(&longest, &Timer::timeout, this, &CloudDraftPageState::writeSoon);
  connect(&AppLifecycle::instance(), &AppLifecycle::left, this, &CloudDraftPageState::keep);
  listen(this, cloudWorkspaceProvider, [this](const auto&, const auto&) { keep(); });
}

// The program itself may close the page at any time.
CloudDraftPageState::~CloudDraftPageState() {
  if (!unkept) return;
  try {
    CloudDraftStore drafts(*own);
    if (stale)  // nobody was there to choose between these words and those of another window
      drafts.keepBeside(content);
    else
      drafts.saveDraft(draft, content);
  } catch (const std::exception& failure) {
    // Logs the type of the failure but no words of the draft. An exception that left the
    // destructor would end the program.
    qWarning("the last words of a draft are lost: %s", typeid(failure).name());
  }
}

QString CloudDraftPageState::status() const {
  switch (state) {
    case Kept:
      return tr("草稿已保存在本机");
    case Changed:
      return tr("正在保存草稿");
    case Failed:
      break;
  }
  return tr("草稿尚未保存，请重试");
}

void CloudDraftPageState::note(const CloudJournal& edited) {
  if (ended || edited == content) return;
  content = edited;
  unkept = true;
  state = stale ? Failed : Changed;
  if (!stale) pause.once(400ms);
  // The pause starts anew with each edit, this timer does not. With an edit every 300 ms the pause
  // of 400 ms would not run out, yet a write still comes 5 s after the first one.
  if (!stale && !longest.running()) longest.once(5s);
  emit changed();
}

void CloudDraftPageState::take(const CloudDraft& stored) {
  draft = stored;
  content = stored.journal;
  unkept = false;
  state = Kept;
}

void CloudDraftPageState::write() {
  if (ended) return;
  pause.stop();
  longest.stop();
  require(!stale, "local_version_conflict");
  // An edit that was taken back leaves nothing to store, so the draft is not written again.
  if (content.sameIntent(draft.journal)) {
    unkept = false;
    state = Kept;
  } else {
    take(CloudDraftStore(*own).saveDraft(draft, content));
  }
  emit changed();
}

void CloudDraftPageState::writeSoon() {
  if (!unkept || stale) return;
  try {
    write();
  } catch (const CloudFailure& failure) {
    if (failure.code == "record_erased") return;  // the page says so
    state = Failed;
    stale = failure.code == "local_version_conflict";
    emit changed();
  } catch (const std::exception&) {
    state = Failed;
    // unkept is still true here, because take() did not run, so writeSoon() tries again after 5 s.
    // A CloudFailure gets no such retry.
    pause.once(5s);
    emit changed();
  }
}

void CloudDraftPageState::keep() {
  if (ended) return;
  // Comes before the write, so that the word still being composed can be part of it.
  commitComposedWord();
  writeSoon();
}
