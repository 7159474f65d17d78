/*
 * Prepares the cloud screens for the picture test. syncScreens pairs a picture name with a
 * function that builds the screen, so nothing is set up until the test calls it. Apart from the
 * plain choice dialog, a builder signs in through a Workspace, writes babies, entries, drafts or
 * uploads into its store, replaces a notifier where a run should only be shown, and creates the
 * screen state last. That order matters, since the Workspace is a local that ends with the builder
 * and the screen must find what was written.
 */
#include "core/runtime/preferences.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/care_sync/screens/cloud_preferences_screen_state.h"
#include "features/cloud_import/screens/cloud_import_screen_state.h"
#include "features/cloud_journal/screens/cloud_conflict_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_journal/screens/cloud_workspace_screen_state.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_uploads/screens/cloud_upload_queue_screen_state.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_draft_store.h"
#include "features/journal/providers/journal_provider.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/sync_centre/screens/cloud_baby_dialog_state.h"
#include "features/sync_centre/screens/cloud_baby_profile_screen_state.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"
#include "pictures/screens.h"
#include "support/job_result.h"
#include "support/test_journal.h"
#include "ui/dialogs/choice_dialog_state.h"

// Sign-in overwrites this and photoIds, so own() and entry() only work once a Workspace has been
// made.
static QString accountId;  // of whoever is signed in
static QStringList photoIds;
static constexpr auto longName = "豆豆 Maximilian Alexander 小满满满";

// The workspace of somebody who is signed in.
struct Workspace {
  Workspace() : store(signIn()), babies(*store) { store->configure(true, false); }

  static std::shared_ptr<CloudSyncStore> signIn() {
    const CloudJournal& album = signInToAlbum();
    accountId = album.authorId;
    photoIds = album.mediaIds;
    return read(cloudWorkspaceProvider);
  }

  // What the service answers to a request that was sent.
  void refuse(const CloudBabyRecord& baby, const char* code) {
    const auto lease = store->acquire();
    babies.rejectBaby(*lease, baby, code);
    store->release(*lease);
  }
  // cacheBabies gets the whole list and not just the new baby, so known keeps the earlier ones:
  // after own("豆豆") and own(longName) the second call passes two. Babies made with createBaby are
  // not in known.
  CloudBaby received(CloudBaby baby) {
    auto all = known;
    all.push_back(baby);
    const auto lease = store->acquire();
    babies.cacheBabies(*lease, known = all);
    store->release(*lease);
    return baby;
  }
  CloudBaby own(const QString& name) {
    return received({newCloudID(), accountId, name, "girl", 3, "2025-03-01", {}});
  }

  // Writes an entry that differs between the two sides: both copies share the id and version 4 but
  // not the body. With deleted set, only the cloud's copy carries a deletion time. Returns the id
  // by which a screen finds it.
  QString entry(const QString& here, const QString& cloud, bool deleted = false, int photos = 0) {
    CloudJournal entry{.id = newCloudID(),
                       .authorId = accountId,
                       .babyId = newCloudID(),
                       .kind = "baby",
                       .body = cloud,
                       .eventDate = "2025-03-01",
                       .timezoneName = "Asia/Shanghai",
                       .version = 4};
    // last() needs photos to lie between 0 and the number of ids from sign-in; 0 gives an empty
    // list.
    entry.mediaIds = photoIds.last(photos);
    CloudReplica replica{.desired = entry, .remote = entry, .dirty = true, .conflict = "version_conflict"};
    replica.desired.body = here;
    if (deleted) replica.remote->deletedAt = Instant::now();
    Transaction transaction(store->database());
    store->persist(replica, "conflict");
    transaction.commit();
    return entry.id;
  }
  // Gives the cloud's copy of an entry a new family id, so the two sides differ in readers as well
  // as in text. The id must come from entry(), because the replica is dereferenced without a test.
  QString shareAgain(const QString& id) {  // by a backup of the service
    CloudReplica replica = *store->replica(id);
    replica.remote->familyId = newCloudID();
    replica.conflict = "cloud_readers_changed";
    ++replica.localRevision;
    Transaction transaction(store->database());
    store->persist(replica, "recovery_conflict");
    transaction.commit();
    return id;
  }

  // Must stay above babies, because members are built in the order of declaration and babies is
  // constructed from *store.
  const std::shared_ptr<CloudSyncStore> store;
  CloudBabyStore babies;
  std::vector<CloudBaby> known;
};

// Hands over the scope and not the Workspace, which is gone by the time the screen is shown.
// profile() and comparison() do the same and add the id of the record to open.
static std::unique_ptr<ScreenState> centre(const Workspace& workspace) {
  return std::make_unique<CloudSyncScreenState>(workspace.store->scope.scope);
}
static std::unique_ptr<ScreenState> profile(const Workspace& workspace, const QString& id) {
  return std::make_unique<CloudBabyProfileScreenState>(workspace.store->scope.scope, id);
}
static std::unique_ptr<ScreenState> comparison(const Workspace& workspace, const QString& id) {
  return std::make_unique<CloudConflictScreenState>(workspace.store->scope.scope, id);
}

// Both texts agree up to "她一直笑" in the second line and then part, so a comparison has equal and
// differing passages to show.
static constexpr auto here = "早上在公园看鸭子\n她一直笑，还想自己走过去。晚上睡得很早。";
static constexpr auto inCloud = "早上在公园看鸭子\n她一直笑。外婆也来了，带了一大袋草莓。";

// Photos of two drafts, each in another state.
struct Uploads : Workspace {
  // Every phase is added to both drafts, one draft after the other: {"uploading", "prepared",
  // "failed"} gives six tasks, 0 to 2 for the draft with a milestone and 3 to 5 for the one
  // without. An empty list leaves two saved drafts and no task.
  explicit Uploads(const QStringList& phases) {
    const QString baby = own("豆豆").id;
    own(longName);
    for (const char* milestone : {"翻身了", ""}) {
      CloudDraft draft = CloudDraftStore(*store).openDraft(baby);
      const Json texts = {{"milestone", milestone}, {"body", here}};
      draft =
          CloudDraftStore(*store).saveDraft(draft, draft.journal.edit(texts, CloudJournal::Source::Draft));
      for (const QString& phase : phases) add(draft, phase);
    }
  }

  void add(const CloudDraft& draft, const QString& phase) {
    const auto photo = storePhoto(++look);
    const auto preparation = read(cloudUploadPreparationProvider);
    const QString path = read(journalMediaStoreProvider)->fileFor(photo);
    const auto task = resultOf(preparation->add({.path = path, .record = photo, .draft = draft}));
    Transaction transaction(store->database());
    // A third of the file for an upload under way, rounded down (1000 bytes give 333), the whole
    // file for "ready" and 0 for the other phases.
    const qint64 sent = phase == "uploading" ? photo.byteSize / 3 : phase == "ready" ? photo.byteSize : 0;
    // The phase is written straight into the stored task, so the middle of an upload can be shown
    // without a run that would move on.
    preparation->store->change(task.id, "phase = ?, received_bytes = ?", phase, sent);
    if (phase == "failed") preparation->store->change(task.id, "error = 'media_file_changed'");
    transaction.commit();
    tasks += task.id;
  }
  std::unique_ptr<ScreenState> queue() const {
    return std::make_unique<CloudUploadQueueScreenState>(store->scope.scope);
  }

  int look = 0;
  QStringList tasks;
};

// The override comes before the screen is created, and its function holds a copy of activity
// because it can be called after this one has returned. Task 0 is the current one and mid(1, 1)
// queues just task 1, so the second draft's tasks are outside the run although they have the same
// phases.
static std::unique_ptr<ScreenState> uploadsUnderWay() {
  const Uploads uploads({"uploading", "prepared", "failed"});
  struct Shown : CloudUploadActivityNotifier {
    explicit Shown(const CloudUploadActivity& activity) { publish(activity); }
  };
  const CloudUploadActivity activity{.scope = uploads.store->scope.scope,
                                     .current = uploads.tasks[0],
                                     .queued = uploads.tasks.mid(1, 1),
                                     .running = true};
  Container::root().override(cloudUploadActivityProvider,
                             [activity] { return std::make_unique<Shown>(activity); });
  return uploads.queue();
}

// Here the notifier is really started with all six tasks. The screen is created after its result
// is in and shows what that run left behind.
static std::unique_ptr<ScreenState> uploadsRefused() {
  const Uploads uploads({"prepared", "ready", "linked"});
  resultOf(holderOf(cloudUploadActivityProvider).start(uploads.store->scope.scope, uploads.tasks));
  return uploads.queue();
}

// In place of a run.
static void showSync(const CloudSyncUiState& state) {
  // The state is published in the constructor, so whoever first reads the provider already finds
  // it. The override has to be installed before the screen that reads it is created.
  struct Shown : CloudSyncNotifier {
    explicit Shown(const CloudSyncUiState& state) { publish(state); }
  };
  Container::root().override(cloudSyncProvider, [state] { return std::make_unique<Shown>(state); });
}

static std::unique_ptr<ScreenState> newcomer() {
  Workspace workspace;
  workspace.store->configure(false, false);
  return centre(workspace);
}

static std::unique_ptr<ScreenState> manyToCheck() {
  Workspace workspace;
  workspace.refuse(workspace.babies.createBaby({.name = longName, .gender = "boy"}), "invalid_baby");
  workspace.babies.createBaby({.name = "小满", .gender = "unknown"});
  workspace.own("豆豆");
  for (int i = 0; i < 300; ++i) workspace.entry(here, inCloud);
  holderOf(appModeProvider).save({.scope = workspace.store->scope.scope, .baby = newCloudID()});
  // The message is a function, so it can be worded again when the picture test changes the
  // language between looks; a ready text would keep the old one.
  showSync({.scope = workspace.store->scope.scope,
            .message = [] { return CloudFailure("baby_setup_pending").message(); }});
  return centre(workspace);
}

// While all is compared with the service after it came back from a backup.
static std::unique_ptr<ScreenState> recovering() {
  Workspace workspace;
  const auto lease = workspace.store->acquire();
  CloudRecoveryStore(*workspace.store).beginRecovery(*lease);
  workspace.store->release(*lease);
  showSync({.scope = workspace.store->scope.scope, .busy = true});
  return centre(workspace);
}

static std::unique_ptr<ScreenState> refusedBaby() {
  Workspace workspace;
  // The id exists before the service has answered, so the profile can be opened by it though the
  // baby was refused.
  const auto baby = workspace.babies.createBaby({.name = longName, .gender = "boy"});
  workspace.refuse(baby, "invalid_baby");
  return profile(workspace, baby.baby.id);
}

static std::unique_ptr<ScreenState> conflictingBaby() {
  Workspace workspace;
  const auto baby = workspace.own("豆豆");
  workspace.babies.editBaby(baby, {.name = longName, .gender = "girl", .birthDate = "2025-03-02"});
  // Read again after the edit, so the refused record carries the change. at(0) is enough because
  // this workspace holds one baby.
  workspace.refuse(workspace.babies.babies().at(0), "version_conflict");
  return profile(workspace, baby.id);
}

static std::unique_ptr<ScreenState> babyDialog(bool known) {
  Workspace workspace;
  return std::make_unique<CloudBabyDialogState>(
      workspace.store->scope.scope, known ? std::optional(workspace.own(longName)) : std::nullopt);
}

// What waits is the other machine's set of settings; "history_missing" when the cloud has lost it.
static std::unique_ptr<ScreenState> preferences(const std::optional<QString>& waiting,
                                                bool showsAll = false) {
  Workspace workspace;
  const QString& scope = workspace.store->scope.scope;
  const QString babyId = workspace.own("豆豆").id;
  holderOf(appModeProvider).save({.scope = scope, .baby = babyId});
  Preferences::instance().save({{"baby_name", "豆豆"},
                                {"baby_gender", "girl"},
                                {"due_date", "2025-06-01"},
                                {"hospital_name", "市妇幼保健院 · 产科门诊三楼"},
                                {"hospital_phone", "021-555 0100"},
                                {"reminder_enabled", true},
                                {"reminder_hour", 20}});
  workspace.store->database().run(
      "INSERT INTO cloud_mode_preferences (scope, baby_id, conflict) VALUES (?, ?, ?)", scope, babyId,
      waiting);
  // The constructor takes neither scope nor baby, so the mode, the settings and the row are in
  // place before it runs.
  auto screen = std::make_unique<CloudPreferencesScreenState>();
  screen->setProperty("showsAll", showsAll);
  return screen;
}

// Of the seven settings saved by preferences() three differ here, due_date, hospital_name and
// reminder_enabled, and four are equal. The line break falls between two JSON members, where it is
// only white space.
static constexpr auto otherSettings =
    R"({"payload":{"baby_name":"豆豆","baby_gender":"girl","due_date":"2025-06-03","hospital_name":"市一医院",
        "hospital_phone":"021-555 0100","reminder_enabled":false,"reminder_hour":20}})";

// What is copied from the local journal, and what stays there.
static std::unique_ptr<ScreenState> history(int entries, bool selected = false) {
  Workspace workspace;
  const QString babyId = workspace.own("豆豆").id;
  for (int i = 0; i < entries; ++i) {
    // Entries go back one day each, so 300 of them reach from 2025-03-01 to 2024-05-06.
    auto entry = newEntry(QDate(2025, 3, 1).addDays(-i));
    // Every third body is the short one, starting with the first. Entry 2 alone is of the mother's
    // kind, and entries 1, 5, 9 and so on get a photo: five among 20, 75 among 300.
    entry.body = i % 3 ? here : "第一次自己坐稳";
    if (i == 2) entry.kind = JournalKind::mother;
    if (i % 4 == 1) entry.media += storePhoto(i, {40, 30});
    storeEntry(entry);
  }
  auto screen = std::make_unique<CloudImportScreenState>(workspace.store->scope.scope, babyId, longName);
  screen->selectAll(selected);
  return screen;
}

static std::unique_ptr<ScreenState> editor(const QString& body, int photos = 0, bool stale = false) {
  Workspace workspace;
  CloudDraftStore drafts(*workspace.store);
  const auto draft = drafts.openDraft(workspace.own("豆豆").id);
  CloudJournal content = draft.journal;
  content.body = body;
  content.mediaIds = photoIds.last(photos);
  // The editor gets the draft that saveDraft returns, with text and photos already in it. stale is
  // set on the screen itself, so no second machine has to change the entry.
  auto screen =
      std::make_unique<CloudJournalEditorScreenState>(workspace.store, drafts.saveDraft(draft, content));
  if (stale) {
    screen->setProperty("stale", true);
    screen->setProperty("saveAsNew", true);
  }
  return screen;
}

// A journal of some months, one of its entries read by the family.
static std::unique_ptr<ScreenState> memories(CloudWorkspaceScreenState::Section section,
                                             CloudWorkspaceScreenState::View view = {}) {
  Workspace workspace;
  const QString baby = workspace.own("豆豆").id;
  Transaction transaction(workspace.store->database());
  // The different remainders let the features overlap: ten entries have a milestone, 14 a photo,
  // and six are deleted (3, 10, 17, 24, 31, 38), of which 31 also has a family id. Steps of three
  // days lead from 2025-03-08 back to 2024-11-11.
  for (int i = 0; i < 40; ++i) {
    CloudJournal entry{.id = newCloudID(),
                       .authorId = accountId,
                       .babyId = baby,
                       .kind = "baby",
                       .body = here,
                       .milestone = i % 4 == 1 ? "第一次去公园" : "",
                       .eventDate = QDate(2025, 3, 8).addDays(-3 * i).toString(Qt::ISODate),
                       .timezoneName = "Asia/Shanghai",
                       .version = 1};
    if (i % 3 == 0) entry.mediaIds += newCloudID();
    if (i % 5 == 1) entry.familyId = newCloudID();
    if (i % 7 == 3) entry.deletedAt = Instant::now();
    workspace.store->persist({.desired = entry, .remote = entry, .localRevision = 1}, "sync");
  }
  transaction.commit();
  CloudDraftStore(*workspace.store).openDraft(baby);
  auto screen =
      std::make_unique<CloudWorkspaceScreenState>(workspace.store->scope.scope, baby, true, section);
  screen->setView(view);
  return screen;
}

// The name becomes the first part of the picture's file name, so a second screen of the same name
// would overwrite the pictures of the first.
Screens syncScreens() {
  return {
      {"cloud_import_none", [] { return history(0); }},
      {"cloud_import", [] { return history(300); }},
      {"cloud_import_waiting",
       [] {
         auto screen = history(20, true);
         auto* page = static_cast<CloudImportScreenState*>(screen.get());
         page->setProperty("confirmed", true);
         // Started only after "confirmed" is set. The loop below sleeps until an event arrives and
         // then looks again, so the screen is handed on once copying has ended.
         const auto copied = page->copy();
         while (!copied.done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
         return screen;
       }},
      {"cloud_import_selected", [] { return history(300, true); }},
      {"sync_centre_off", newcomer},
      {"sync_centre", manyToCheck},
      {"sync_centre_recovering", recovering},
      {"cloud_baby",
       [] {
         Workspace workspace;
         return profile(workspace, workspace.own("豆豆").id);
       }},
      {"cloud_baby_refused", refusedBaby},
      {"cloud_baby_conflict", conflictingBaby},
      {"cloud_baby_of_family",
       [] {
         Workspace workspace;
         return profile(workspace, workspace
                                       .received({.id = newCloudID(),
                                                  .ownerId = newCloudID(),
                                                  .name = "小满",
                                                  .gender = "boy",
                                                  .version = 1})
                                       .id);
       }},
      {"cloud_baby_new", [] { return babyDialog(false); }},
      {"cloud_baby_edit", [] { return babyDialog(true); }},
      {"cloud_conflict",
       [] {
         Workspace workspace;
         return comparison(workspace, workspace.entry(here, inCloud));
       }},
      {"cloud_conflict_readers",
       [] {
         Workspace workspace;
         return comparison(workspace, workspace.shareAgain(workspace.entry(here, inCloud)));
       }},
      {"cloud_conflict_deleted",
       [] {
         Workspace workspace;
         return comparison(workspace, workspace.entry(here, inCloud, true, 3));
       }},
      {"cloud_preferences", [] { return preferences({}); }},
      {"cloud_preferences_missing", [] { return preferences("history_missing"); }},
      {"cloud_preferences_two", [] { return preferences(otherSettings); }},
      {"cloud_preferences_two_all", [] { return preferences(otherSettings, true); }},
      {"cloud_uploads", uploadsUnderWay},
      {"cloud_uploads_refused", uploadsRefused},
      {"cloud_uploads_none", [] { return Uploads({}).queue(); }},
      {"cloud_journal_detail",
       []() -> std::unique_ptr<ScreenState> {
         // entry() leaves the record in conflict, so the detail is shown in that state too.
         Workspace workspace;
         return std::make_unique<CloudJournalDetailScreenState>(workspace.store->scope.scope,
                                                                workspace.entry(here, inCloud, false, 3));
       }},
      {"cloud_memories", [] { return memories(CloudWorkspaceScreenState::Journal); }},
      {"cloud_memories_wall",
       [] { return memories(CloudWorkspaceScreenState::Journal, CloudWorkspaceScreenState::Wall); }},
      {"cloud_memories_drafts", [] { return memories(CloudWorkspaceScreenState::Drafts); }},
      {"cloud_memories_trash", [] { return memories(CloudWorkspaceScreenState::Trash); }},
      {"cloud_editor_new", [] { return editor({}); }},
      {"cloud_editor", [] { return editor(here, 3); }},
      {"cloud_editor_stale", [] { return editor(here, 0, true); }},
      {"choice",
       []() -> std::unique_ptr<ScreenState> {
         return std::make_unique<ChoiceDialogState>("face", [] {
           return Message{.title = AppText::translate("家庭档案"), .answers = {{"豆豆", 1}, {longName, 2}}};
         });
       }},
  };
}
