/*
 * Builds the screens of the writing help on top of a test service. A WritingDesk signs in, gives
 * the service and the local store the same baby and saves a draft; ask() takes a request as far as
 * the named phase, and page() opens the screen on the resulting draft. The desk ends with the
 * builder, while its service stays until the next desk is made, so a shown screen can still reach
 * it.
 */
#include "cloud/service_transport.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_workspace/services/cloud_baby_store.h"
#include "features/writing_help/screens/cloud_ai_writing_screen_state.h"
#include "pictures/screens.h"
#include "support/job_result.h"

static constexpr auto own =
    "早上在公园看鸭子，豆豆一直笑，笑得停不下来，还想自己走过去。回家的路上她睡着了，手里还攥着一片树叶。";
static constexpr auto better =
    "早上，我们带豆豆去公园看鸭子。她笑得停不下来，还想自己走过去。回家路上她睡着了，小手里攥着一片树叶。";

// The drafts of somebody whose service has the writing help.
struct WritingDesk {
  WritingDesk() {
    static std::unique_ptr<CloudService> last;  // goes when the next picture is taken
    last = std::make_unique<CloudService>();
    service = last.get();
    goOnline(*service);
    const CloudSession session = service->signIn("mei@example.com");
    give(cloudAccountProvider, CloudAccountState{.session = session, .verified = true});
    cloudAIEnabledProvider.set(true);
    store = read(cloudWorkspaceProvider);
    store->configure(true, true);
    const CloudBaby baby{newCloudID(), session.accountId, "豆豆", "girl", 1, "2025-03-01", {}};
    service->state.babies[baby.id] = baby;
    const auto lease = store->acquire();
    CloudBabyStore(*store).cacheBabies(*lease, {baby});
    store->release(*lease);
    service->state.writingModels[0].privacyNotice =
        "原文只用于本次润色，不用于训练；建议稿在服务器上最多保留 24 小时。";
    CloudDraftStore drafts(*store);
    draft = drafts.openDraft(baby.id);
    draft = drafts.saveDraft(draft, draft.journal.edit({{"body", own}}, CloudJournal::Source::Draft));
  }

  // Goes on with the last request until it is in this phase.
  void ask(const char* phase) {
    // Each call prepares a new request from the current draft. "pending" stops before it is sent;
    // otherwise it is refreshed until "succeeded", with the candidate put into the service before
    // each refresh. "adopted" also replaces draft, so a second "adopted" starts from the text of
    // the first.
    CloudAIService help(store, cloudSignIn());
    const auto& model = service->state.writingModels.at(0);
    const QString id = help.tasks().prepareAI(draft, model, "natural", {true, true}).id;
    if (phase == QString("pending")) return;
    resultOf(help.submit(id, [] { return true; }));
    while (help.tasks().aiTask(id).phase != "succeeded") {
      service->state.writings[id].candidate = better;
      resultOf(help.refresh(id));
    }
    if (phase == QString("adopted")) draft = help.tasks().adoptAI(id, draft, [] { return true; });
  }

  std::unique_ptr<ScreenState> page() const {
    auto screen = std::make_unique<CloudAIWritingScreenState>(store->scope.scope, draft);
    while (screen->working()) QCoreApplication::processEvents();
    return screen;
  }

  CloudService* service;
  std::shared_ptr<CloudSyncStore> store;
  CloudDraft draft;
};

static std::unique_ptr<ScreenState> writing(std::initializer_list<const char*> phases) {
  WritingDesk desk;
  for (const char* phase : phases) desk.ask(phase);
  return desk.page();
}

Screens writingScreens() {
  return {
      {"writing_help", [] { return writing({}); }},
      {"writing_help_unsent", [] { return writing({"pending"}); }},
      {"writing_help_ready", [] { return writing({"succeeded"}); }},
      {"writing_help_adopted",
       [] {
         auto screen = writing({"adopted", "adopted"});
         // The picture test reads "press" before it shows the screen and then clicks the button
         // with that text in the current language.
         screen->setProperty("press", "更早的润色原文");
         return screen;
       }},
      {"writing_help_none",
       [] {
         WritingDesk desk;
         // The models can only go after the constructor has run, because it writes a notice into
         // the first of them.
         desk.service->state.writingModels.clear();
         return desk.page();
       }},
      {"cloud_editor_polish",
       []() -> std::unique_ptr<ScreenState> {
         const WritingDesk desk;
         return std::make_unique<CloudJournalEditorScreenState>(desk.store, desk.draft);
       }},
  };
}
