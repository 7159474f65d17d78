/*
 * Builds the journal's screen states with something to show, from the memories tab and the editor
 * to the export dialogs. A static helper usually first puts photos, entries or preferences where
 * the state will read them, and constructs the state last. The helpers share the preferences, the
 * journal repository and the media store, so the order of their steps matters. Most dates count
 * back from today. The list at the end ties a picture name to a call of such a helper or to a
 * small function of its own.
 */
#include "core/runtime/preferences.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/export_journal.h"
#include "features/journal/screens/journal_archive_screen_state.h"
#include "features/journal/screens/journal_detail_screen_state.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/journal/screens/journal_keepsake_screen_state.h"
#include "features/journal/screens/journal_media_screen_state.h"
#include "features/journal/screens/journal_photo_editor_screen_state.h"
#include "features/journal/screens/journal_screen_state.h"
#include "features/journal/screens/journal_versions_state.h"
#include "pictures/screens.h"
#include "support/job_result.h"
#include "support/test_journal.h"
#include "support/test_media.h"
#include "ui/dialogs/progress_dialog_state.h"

// Turns a bundled illustration into media of the store. The import takes a file path, so the
// resource is first copied to a real file, and the result is awaited before that file goes.
static JournalMedia storedPhoto(const char* illustration) {
  const QString path = qEnvironmentVariable("XDG_DATA_HOME") + "/photo.png";
  // QFile::copy does not overwrite, so a photo.png left in the data folder ends the run here as
  // surely as a missing illustration does.
  if (!QFile::copy(QString(":/assets/illustrations/") + illustration, path)) qFatal("no picture");
  const JournalMedia photo = resultOf(read(journalMediaStoreProvider)->importPhoto(path));
  // Frees the name for the next call. journalMedia calls this twice, and the second copy would
  // fail if the first were still there.
  QFile::remove(path);
  return photo;
}

// Shows three media: a photo, its edited form and a film. The edited one is really a second
// illustration, imported on its own and then marked as derived from the first.
static std::unique_ptr<ScreenState> journalMedia(bool video) {
  JournalMedia edited = storedPhoto("tandri_memory_book.png");
  const JournalMedia first = storedPhoto("tandri_baby_growth.png");
  edited.provenance = JournalProvenance::editedPhoto;
  // The source and its id must name the same photo, so both are taken from the one imported just
  // above.
  edited.source = std::make_shared<const JournalMedia>(first);
  edited.sourceMediaId = first.id;
  edited.recipe = PhotoEditRecipe();
  const QString path = qEnvironmentVariable("XDG_DATA_HOME") + "/video.mp4";
  writeVideo(path, 2, true);
  const JournalMedia film = resultOf(read(journalMediaStoreProvider)->importVideo(path));
  // The number is the position in this list at which the viewer opens: 1 is the edited photo, 2
  // the film.
  return std::make_unique<JournalMediaScreenState>(QList{first, edited, film}, video ? 2 : 1);
}

// A spring and the summer before it.
static void storeMemories() {
  const QDate today = Instant::now().date();
  // The birth lies 340 days back, so entries up to 340 days old belong to the baby and the one
  // stored at 350 falls ten days before it.
  Preferences::instance().save(
      {{"baby_name", "豆豆"}, {"baby_birth_date", Instant(today.addDays(-340)).toString()}});
  const auto store = [&](int daysAgo, const char* body, int photos, const char* milestone = "",
                         JournalKind kind = JournalKind::baby) {
    auto entry = newEntry(today.addDays(-daysAgo));
    entry.kind = kind;
    entry.body = body;
    entry.milestone = milestone;
    // The photo numbers are 40 apart within an entry, so it never uses one twice: five photos from
    // 2 days ago get 2, 42, 82, 122 and 162.
    for (int i = 0; i < photos; ++i) entry.media += storePhoto(daysAgo + 40 * i);
    storeEntry(entry);
  };
  store(0, "早上在公园看鸭子\n她一直笑，还想自己走过去。", 2);
  // Shares its day with the next entry, so one date holds two, one with photos and one without.
  store(2, "她**自己翻身**了，我们都愣了一下", 5, "翻身了");
  store(2, "午睡醒来，抱着小熊不放手。", 0);
  // An entry without text, held up by its milestone and one photo alone.
  store(9, "", 1, "第一颗牙");
  store(16, "外婆来看她，带了一大袋草莓。晚上她睡得很早，我们终于一起看完了一部电影。", 0);
  // Goes back in steps of 2 days up to 70, then of 7: 68, 70, 77 and so on to 329. Multiples of 3
  // get no photo and multiples of 5 a milestone, so 20 has both, 24 neither and 30 only the
  // milestone.
  for (int i = 20; i < 330; i += i < 70 ? 2 : 7) store(i, "今天也很好", i % 3 ? 1 : 0, i % 5 ? "" : "第一次");
  store(350, "今天胎动特别多", 0, "", JournalKind::pregnancy);
}

// Stores the entries before the state is made, then sets view and search. The search "自己" occurs
// in the texts of today and of 2 days ago, "大象" in none.
static std::unique_ptr<JournalScreenState> memories(JournalScreenState::View view,
                                                    const QString& search = {}) {
  storeMemories();
  auto screen = std::make_unique<JournalScreenState>();
  screen->setView(view);
  screen->setSearch(search);
  // Turned back by one step from where the calendar stands, in the timeline pictures too.
  screen->showOnWall(screen->calendar()->turned(-1));
  return screen;
}

// The same three texts serve both kinds. What differs is where they go: into the drafts, or among
// the entries with a time of deletion.
static std::unique_ptr<ScreenState> archive(JournalArchiveScreenState::Kind kind) {
  for (const char* text : {"今天带她去打疫苗", "给豆豆的第一封信", "# 满月小记"}) {
    auto entry = newEntry(Instant::now().date());
    entry.body = text;
    if (kind == JournalArchiveScreenState::Drafts) {
      read(journalRepositoryProvider)->saveDraft(entry);
    } else {
      // The deletion time has to be set before storing, as it is what sets this entry apart from a
      // living one.
      entry.deletedAt = Instant::now();
      storeEntry(entry);
    }
  }
  return std::make_unique<JournalArchiveScreenState>(kind);
}

static std::unique_ptr<ScreenState> journalEditor(const QString& body, const QList<JournalMedia>& media) {
  const auto draft = read(journalRepositoryProvider)->createDraft();
  // The draft is const, so edit returns a changed one. That goes straight to the editor and is not
  // saved here.
  return std::make_unique<JournalEditorScreenState>(
      draft.edit({.body = body, .media = media, .milestone = "翻身了"}));
}

// Stores an entry written today about a baby of 45 days and opens it by its id. The screen gets no
// entry, only that id, so storing comes first.
static std::unique_ptr<ScreenState> journalEntry(const char* body, int photos, bool hasVideo = false,
                                                 const char* milestone = nullptr) {
  const QDate today = Instant::now().date();
  Preferences::instance().save("baby_birth_date", Instant(today.addDays(-45)).toString());
  auto entry = newEntry(today);
  entry.body = body;
  if (milestone) entry.milestone = milestone;
  // Wide and tall photos alternate: three of them come out as wide, tall, wide.
  for (int i = 0; i < photos; ++i) entry.media += storePhoto(i, i % 2 ? QSize(900, 1200) : QSize(1200, 900));
  // The film is only described, with a length of 21.4 seconds; no video file is written here. It
  // comes after the photos, so with three of them it is the fourth medium.
  if (hasVideo)
    entry.media += {.id = "video",
                    .relativePath = "video.mp4",
                    .kind = JournalMediaKind::video,
                    .width = 1920,
                    .height = 1080,
                    .durationMs = 21'400,
                    .provenance = JournalProvenance::copiedVideo};
  storeEntry(entry);
  return std::make_unique<JournalDetailScreenState>(entry.id, [] {});
}

// Holds one of nearly every mark the journal knows, with lines long enough to wrap and a numbered
// list that jumps from 2 to 10. It names media 1 and 2, so in journal_entry, which has four, two
// are left without a place in the text.
static constexpr auto longEntry = R"(# 第一次去海边

今天我们带豆豆去了海边。风有一点大，他**第一次**听见海浪，睁大眼睛看了*很久很久*，然后笑了。==这个笑我想记一辈子。==

![海浪来的时候](media:1)
## 带了什么
- 小帽子和防晒衣
- 奶奶织的毯子，路上睡着的时候盖，比我们想的还要有用，一直盖到回家
1. 先喝奶
2. 再出门，路上大约四十分钟，中间停了一次换尿布
10. ~~游泳~~ 下次吧
- [x] 买防晒霜
- [ ] 把照片寄给外婆，还有住在很远的地方的舅舅和舅妈
- [ ] 洗掉毯子上的沙子
> 海是很多很多水在一起玩。
> 爸爸说的，他当时很认真，谁也没有笑。

---
路线在 https://example.com/beach/walk?from=home&with=a-very-long-name-of-a-place 可以找到。
![](media:2)
)";

// The three pictures of the editor get the same crop, mask and adjustment and differ only in the
// tool chosen last.
static std::unique_ptr<ScreenState> photoEditor(JournalPhotoEditorScreenState::Tool tool) {
  const JournalMedia photo = storedPhoto("tandri_baby_growth.png");
  // The photo is passed on twice, inside the draft and as the one to edit, and must be the same in
  // both.
  const auto draft = read(journalRepositoryProvider)->createDraft().edit({.media = QList{photo}});
  auto screen = std::make_unique<JournalPhotoEditorScreenState>(draft, photo);
  while (!screen->property("loaded").toBool()) QCoreApplication::processEvents();
  // These steps work on the loaded picture, so they wait for the loop above, which runs the event
  // loop until the state reports it.
  screen->cropTo(1);
  screen->addMask();
  screen->choose(JournalPhotoEditorScreenState::Adjust);
  screen->pull(1, 0.6);
  screen->choose(tool);
  return screen;
}

// Building the list stores nothing. A function fills the stores only when it is called, so a
// picture's data does not depend on the list being read.
Screens journalScreens() {
  return {
      {"journal_entry", [] { return journalEntry(longEntry, 3, true, "第一次看海"); }},
      {"journal_versions",
       [] {
         // Beside the three versions below, one more is counted as unreadable.
         JournalEntries versions{.unreadable = 1};
         // Counts down, so the newest version comes first. Versions 3 and 2 share a text and
         // version 1 has a shorter one.
         for (int version = 3; version > 0; --version) {
           auto entry = newEntry(Instant::now().date());
           entry.body = version == 1 ? "睡得很好。" : "# 第一次去海边\n- [x] 买防晒霜";
           entry.version = version;
           versions.entries += std::make_shared<JournalEntry>(entry);
         }
         return std::make_unique<JournalVersionsSheetState>(versions);
       }},
      {"journal_version",
       [] {
         auto entry = newEntry(Instant::now().date());
         entry.body = longEntry;
         return std::make_unique<JournalVersionDialogState>(entry);
       }},
      {"journal_entry_short", [] { return journalEntry("睡得很好。", 0); }},
      {"memories_none", [] { return shell(CareStage::pregnancy, 2); }},
      {"memories_tab",
       [] {
         storeMemories();
         // Leaves a draft open in the repository, next to the stored memories.
         read(journalRepositoryProvider)->createDraft();
         return shell(CareStage::parenting, 2);
       }},
      {"memories_reading",
       [] {
         auto screen = memories(JournalScreenState::Timeline);
         // Row 1 is the second entry of the list; its id is read from the row's data because
         // select takes an id.
         const QString first = screen->entries()->index(1).data(Qt::UserRole).toMap()["id"].toString();
         screen->select(first);
         return screen;
       }},
      {"memories_timeline", [] { return memories(JournalScreenState::Timeline, "自己"); }},
      {"memories_wall", [] { return memories(JournalScreenState::Wall); }},
      {"memories_no_match", [] { return memories(JournalScreenState::Timeline, "大象"); }},
      {"keepsake",
       [] {
         Preferences::instance().save("baby_name", "豆豆");
         // Fixed days, both inside the month "2024-03" named below. The entries are handed over
         // directly, the later one first, and are not stored.
         auto first = newEntry({2024, 3, 2}), last = newEntry({2024, 3, 30});
         first.milestone = "第一次看海";
         first.media = {storePhoto(1), storePhoto(2, {900, 1200})};
         last.body = "她会自己翻身了。";
         return std::make_unique<JournalKeepsakeScreenState>(
             "2024-03", Records<JournalEntry>{std::make_shared<JournalEntry>(last),
                                              std::make_shared<JournalEntry>(first)});
       }},
      {"export_journal",
       [] {
         auto entry = newEntry(Instant::now().date());
         entry.media += storePhoto(1);
         // Gives the photo another one as its source, so a single entry brings two pictures to the
         // export.
         entry.media[0].source = std::make_shared<const JournalMedia>(storePhoto(2));
         return std::make_unique<JournalExportDialogState>(
             Records<JournalEntry>{std::make_shared<const JournalEntry>(entry)});
       }},
      {"export_progress",
       [] {
         auto dialog = std::make_unique<ProgressDialogState>("正在准备导出文件，请稍候");
         dialog->show(0.4);
         return dialog;
       }},
      {"drafts", [] { return archive(JournalArchiveScreenState::Drafts); }},
      {"recycle_bin", [] { return archive(JournalArchiveScreenState::RecycleBin); }},
      {"recycle_bin_empty",
       [] { return std::make_unique<JournalArchiveScreenState>(JournalArchiveScreenState::RecycleBin); }},
      {"journal_media", [] { return journalMedia(false); }},
      {"journal_media_video", [] { return journalMedia(true); }},
      {"photo_editor_crop", [] { return photoEditor(JournalPhotoEditorScreenState::Crop); }},
      {"photo_editor_light", [] { return photoEditor(JournalPhotoEditorScreenState::Adjust); }},
      {"photo_editor_masks", [] { return photoEditor(JournalPhotoEditorScreenState::Mask); }},
      {"journal_editor",
       [] {
         return std::make_unique<JournalEditorScreenState>(read(journalRepositoryProvider)->createDraft());
       }},
      {"journal_editor_text",
       [] {
         // The pieces are joined into one string, so a line of the text ends only at \n and not
         // where a piece does.
         return journalEditor(
             "# "
             "今天解锁的新本领\n\n早上她**自己翻身**了，我们都愣了一下，==然后一起笑出声来==。她看着我们，*"
             "好像也很得意*，"
             "~~差点忘了拍照~~。\n\n## 小清单\n- 先往左边\n- [x] 给外婆打电话\n- [ ] 把视频发给爸爸\n1. "
             "第一次\n> "
             "按自己的节奏来，每一步都算数。\n\n---\nThe quick brown fox jumps over the lazy dog. 3 kg",
             {});
       }},
      {"journal_editor_photos",
       [] {
         // Only one of the two photos is named in the text; the other has no place in it.
         const QString body = "早上在公园里。\n\n![第一次看到鸭子](media:1)\n\n回家的路上她睡着了。";
         return journalEditor(body,
                              {storedPhoto("tandri_memory_book.png"), storedPhoto("tandri_baby_growth.png")});
       }},
  };
}
