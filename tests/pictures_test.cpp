// Opens every screen and every page of the gallery, fails on any warning, and leaves a picture of each in
// build/checked/pictures. A new screen joins by one line below, a new page of the gallery by its file.
#include <QDir>
#include <QQuickView>
#include <QtTest>

#include "cloud/cloud_service.h"
#include "core/db/database.h"
#include "core/db/database_file.h"
#include "core/l10n/app_text.h"
#include "core/runtime/preferences.h"
#include "core/runtime/system_looks.h"
#include "core/theme/kindova_theme.h"
#include "features/account_sync/screens/me_screen_state.h"
#include "features/account_sync/screens/settings_screen_state.h"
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
#include "features/knowledge/screens/stage_guide_screen_state.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/providers/postpartum_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/mother/screens/postpartum_safety_screen_state.h"
#include "features/mother/screens/postpartum_screen_state.h"
#include "features/parenting/providers/nursing_timer_provider.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_record_editor_state.h"
#include "features/parenting/screens/parenting_records_screen_state.h"
#include "features/parenting/screens/supplement_plan_editor_state.h"
#include "features/parenting/widgets/parenting_quick_sheets.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/screens/counting_screen_state.h"
#include "features/pregnancy/screens/growth_screen_state.h"
#include "features/pregnancy/screens/home_screen_state.h"
#include "features/pregnancy/screens/movement_alert_screen_state.h"
#include "features/pregnancy/screens/pregnancy_history_screen_state.h"
#include "features/pregnancy/screens/pregnancy_records_screen_state.h"
#include "features/shell/providers/app_mode_provider.h"
#include "features/shell/providers/app_navigation_provider.h"
#include "features/shell/screens/app_mode_gate_state.h"
#include "features/shell/screens/parenting_transition_screen_state.h"
#include "features/shell/screens/stage_onboarding_screen_state.h"
#include "features/shell/widgets/stage_switch.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_journal.h"
#include "support/test_media.h"
#include "ui/dialogs/date_picker_state.h"
#include "ui/dialogs/open_file_dialog_state.h"
#include "ui/dialogs/progress_dialog_state.h"
#include "ui/dialogs/save_file_dialog_state.h"
#include "ui/dialogs/time_picker_state.h"
#include "ui/looks/crisp_image.h"
#include "ui/media/photo.h"
#include "ui/media/video.h"

using Screen = std::function<std::unique_ptr<ScreenState>()>;

static std::unique_ptr<ScreenState> shell(std::optional<CareStage> stage, int tab = 0) {
  holderOf(appModeProvider).save({});
  if (stage) holderOf(careStageProvider).save(*stage);
  auto gate = std::make_unique<AppModeGateState>();
  gate->inner();  // the shell listens from now on
  shellTabProvider.set(tab);
  return gate;
}

static void storeSession(int kicks) {
  const Instant now = Instant::now();
  AppDatabase::insertSession({{"start_time", now}, {"kick_count", kicks}, {"end_time", now}});
}

static void storeGuides() {
  for (const auto& [language, articles] : CloudService().state.guides) {
    QList<StageGuide> guides;
    for (const Json& guide : articles) guides += StageGuide::fromMap(guide);
    KnowledgeRepository::store(language, 1, guides);
  }
}

// Of a baby that came 40 days early, or is still to come.
static std::unique_ptr<ScreenState> stageGuide(const char* stage) {
  storeGuides();
  const QDate today = Instant::now().date();
  const bool born = QByteArray(stage) != "pregnancy";
  Preferences::instance().save({{"due_date", Instant(today.addDays(born ? -5 : 60)).toString()},
                                {"hospital_name", "市一医院"},
                                {"hospital_phone", "021-555 0100"},
                                {"tandri_use_corrected_age", true}});
  if (born) Preferences::instance().save("baby_birth_date", Instant(today.addDays(-45)).toString());
  auto screen = std::make_unique<StageGuideScreenState>(stage);
  if (screen->checklist().size() > 1) screen->tick(1);
  return screen;
}

static std::unique_ptr<ScreenState> postpartum(std::optional<int> day) {
  if (day) holderOf(postpartumStartDateProvider).save(Instant::now().date().addDays(-*day));
  return std::make_unique<PostpartumScreenState>();
}

static std::unique_ptr<ScreenState> motherCare(MotherCareStage stage) {
  storeGuides();
  for (int type = 0; type < 5; ++type)
    holderOf(motherCareRecordsProvider)
        .add({.recordTime = Instant::now(),
              .stage = stage,
              .type = MotherCareType(type),
              .note = "睡了一小时，想吃清淡一点"});
  const bool born = stage == MotherCareStage::postpartum;
  return std::make_unique<MotherCareScreenState>(stage, born, born ? [] {} : std::function<void()>());
}

static std::unique_ptr<ScreenState> settings(CareStage stage) {
  const QDate today = Instant::now().date();
  holderOf(careStageProvider).save(stage);
  Preferences::instance().save({{"baby_name", "豆豆"},
                                {"due_date", Instant(today.addDays(100)).toString()},
                                {"hospital_name", "市一医院"},
                                {"hospital_phone", "021-555 0100"},
                                {"reminder_enabled", true},
                                {"abnormal_enabled", true}});
  if (stage == CareStage::parenting)
    Preferences::instance().save("baby_birth_date", Instant(today.addDays(-45)).toString());
  for (const int kicks : {3, 12, 7, 10, 11}) storeSession(kicks);
  return std::make_unique<SettingsScreenState>();
}

static void storeExam(int week, double bpd, double hc, double ac, double fl) {
  GrowthForm form;
  form.setProperty("weeks", QString::number(week));
  form.setProperty("days", "3");
  const std::pair<const char*, double> measures[]{{"bpd", bpd}, {"hc", hc}, {"ac", ac}, {"fl", fl}};
  for (const auto& [name, value] : measures) form.setProperty(name, QString::number(value));
  auto exam = form.record();
  exam.examDate = Instant(Instant::now().date().addDays(7 * (week - 36)));
  if (week == 36) exam.note = "医生建议两周后复查";
  AppDatabase::insertGrowthRecord(exam.toMap());
}

static std::unique_ptr<ScreenState> pregnancyRecords(int view) {
  using namespace std::chrono_literals;
  const auto store = [](Instant::Duration ago, int kicks, Instant::Duration length,
                        const char* note = nullptr) {
    const Instant start = Instant::now() - ago;
    AppDatabase::insertSession({{"start_time", start},
                                {"kick_count", kicks},
                                {"end_time", length > 0s ? std::optional(start + length) : std::nullopt},
                                {"note", note ? std::optional<QString>(note) : std::nullopt},
                                {"kick_strength", kicks % 5 + 1}});
  };
  store(10min, 3, 0s);
  for (int i = 0; i < 20; ++i)
    store(i * 17h + 30min, 3 + i * 5 % 11, i * 4min + 25s, i % 4 ? nullptr : "晚饭后，侧躺着数的");
  auto& care = holderOf(motherCareRecordsProvider);
  for (int i = 0; i < 12; ++i)
    care.add({.recordTime = Instant::now() - i * 9h,
              .type = MotherCareType(i % 5),
              .value = i % 3 ? std::optional<QString>() : "300 ml",
              .note = i % 4 ? std::optional<QString>() : "散步半小时，腰有点酸"});
  auto screen = std::make_unique<PregnancyRecordsScreenState>();
  screen->view = view;
  return screen;
}

// A full day and the night before it. The baby has just fallen asleep.
static void storeBabysDay() {
  using namespace std::chrono_literals;
  storeGuides();
  const Instant now = Instant::now();
  auto& records = holderOf(parentingDataProvider);
  Preferences::instance().save({{"baby_name", "豆豆"},
                                {"baby_birth_date", Instant(now.date().addDays(-59)).toString()},
                                {"due_date", Instant(now.date().addDays(-29)).toString()},
                                {"tandri_use_corrected_age", true}});
  for (int i = 11; i >= 0; --i) {
    const Instant time = now - i * 170min - 40min;
    const bool bottle = i % 4 == 3;
    records.save(ParentingKind::feeding,
                 BabyFeedingRecord{.feedTime = time,
                                   .type = bottle ? FeedingType::formula : FeedingType(i % 2),
                                   .amountMl = bottle ? std::optional(120.) : std::nullopt,
                                   .durationMinutes = bottle ? std::nullopt : std::optional(18),
                                   .createdAt = time}
                     .toMap());
    records.save(
        ParentingKind::diaper,
        BabyDiaperRecord{.recordTime = time + 20min, .type = DiaperType(i % 3), .createdAt = time}.toMap());
    BabySleepRecord sleep{.startTime = time + 35min};
    if (i > 0) sleep.endTime = sleep.startTime + i * 9min;
    records.save(ParentingKind::sleep, sleep.toMap());
  }
  records.savePlan({.name = "维生素 D", .dose = 400, .unit = "IU", .reminder = true});
}

static std::unique_ptr<ScreenState> babysGrowth() {
  using namespace std::chrono_literals;
  const Instant now = Instant::now();
  auto& records = holderOf(parentingDataProvider);
  storeBabysDay();
  for (int i = 0; i < 9; ++i)
    records.save(ParentingKind::measurement,
                 BabyMeasurement{.recordTime = now - i * 8 * 24h,
                                 .value = (560 - i * 27 + i % 3 * 6) / 100.,
                                 .note = i % 4 ? std::optional<QString>() : "穿着衣服称的"}
                     .toMap());
  for (const char* title : {"第一次微笑", "自己抓住了小摇铃"})
    records.save(ParentingKind::milestone, BabyDailyRecord{.recordTime = now - 3h,
                                                           .kind = ParentingKind::milestone,
                                                           .title = title,
                                                           .note = "对着奶奶笑了好久"}
                                               .toMap());
  recordsSubTabProvider.set(1);
  return shell(CareStage::parenting, 1);
}

static const BabySupplementPlan vitaminPlan{
    .name = "维生素 D3", .dose = 0.5, .unit = "ml", .note = "早餐后，医生建议到两岁", .reminder = true};

// Filled, and with what went wrong.
static std::unique_ptr<ScreenState> recordEditor(ParentingKind kind) {
  const Instant now = Instant::now();
  std::optional<ParentingEvent> event;
  if (kind == ParentingKind::feeding)
    event =
        eventOf(BabyFeedingRecord{1, now, FeedingType::formula, 120, 15, "喝得很慢，中间拍了一次嗝", now});
  if (kind == ParentingKind::diaper)
    event = eventOf(BabyDiaperRecord{1, now, DiaperType::both, "黄色", "像粥", {}, {}, now});
  if (kind == ParentingKind::sleep)
    event = eventOf(BabySleepRecord{1, now - std::chrono::hours(20), now, {}});
  holderOf(parentingDataProvider).savePlan(vitaminPlan);
  auto screen = std::make_unique<ParentingRecordEditorState>(kind, ParentingEditorStart{.event = event});
  if (kind == ParentingKind::measurement || kind == ParentingKind::intake) screen->save();
  return screen;
}

static std::unique_ptr<ScreenState> quickFeeding(FeedingType last) {
  const Instant time = Instant::now() - std::chrono::minutes(165);
  const BabyFeedingRecord feeding{.feedTime = time, .type = last, .amountMl = 90, .createdAt = time};
  holderOf(parentingDataProvider).save(ParentingKind::feeding, feeding.toMap());
  return std::make_unique<QuickFeedingSheetState>();
}

static JournalMedia storedPhoto(const char* illustration) {
  const QString path = qEnvironmentVariable("XDG_DATA_HOME") + "/photo.png";
  if (!QFile::copy(QString(":/assets/illustrations/") + illustration, path)) qFatal("no picture");
  const JournalMedia photo = resultOf(read(journalMediaStoreProvider)->importPhoto(path));
  QFile::remove(path);
  return photo;
}

static std::unique_ptr<ScreenState> journalMedia(bool video) {
  JournalMedia edited = storedPhoto("tandri_memory_book.png");
  const JournalMedia first = storedPhoto("tandri_baby_growth.png");
  edited.provenance = JournalProvenance::editedPhoto;
  edited.source = std::make_shared<const JournalMedia>(first);
  edited.sourceMediaId = first.id;
  edited.recipe = PhotoEditRecipe();
  const QString path = qEnvironmentVariable("XDG_DATA_HOME") + "/video.mp4";
  writeVideo(path, 2, true);
  const JournalMedia film = resultOf(read(journalMediaStoreProvider)->importVideo(path));
  return std::make_unique<JournalMediaScreenState>(QList{first, edited, film}, video ? 2 : 1);
}

// A spring and the summer before it.
static void storeMemories() {
  const QDate today = Instant::now().date();
  Preferences::instance().save(
      {{"baby_name", "豆豆"}, {"baby_birth_date", Instant(today.addDays(-340)).toString()}});
  const auto store = [&](int daysAgo, const char* body, int photos, const char* milestone = "",
                         JournalKind kind = JournalKind::baby) {
    auto entry = newEntry(today.addDays(-daysAgo));
    entry.kind = kind;
    entry.body = body;
    entry.milestone = milestone;
    for (int i = 0; i < photos; ++i) entry.media += storePhoto(daysAgo + 40 * i);
    storeEntry(entry);
  };
  store(0, "早上在公园看鸭子\n她一直笑，还想自己走过去。", 2);
  store(2, "她**自己翻身**了，我们都愣了一下", 5, "第一次翻身");
  store(2, "午睡醒来，抱着小熊不放手。", 0);
  store(9, "", 1, "第一颗牙");
  store(16, "外婆来看她，带了一大袋草莓。晚上她睡得很早，我们终于一起看完了一部电影。", 0);
  for (int i = 20; i < 330; i += i < 70 ? 2 : 7) store(i, "今天也很好", i % 3 ? 1 : 0, i % 5 ? "" : "第一次");
  store(350, "今天胎动特别多", 0, "", JournalKind::pregnancy);
}

static std::unique_ptr<JournalScreenState> memories(JournalScreenState::View view,
                                                    const QString& search = {}) {
  storeMemories();
  auto screen = std::make_unique<JournalScreenState>();
  screen->setView(view);
  screen->setSearch(search);
  screen->showOnWall(screen->calendar()->turned(-1));
  return screen;
}

static std::unique_ptr<ScreenState> archive(JournalArchiveScreenState::Kind kind) {
  for (const char* text : {"今天带她去打疫苗", "给豆豆的第一封信", "# 满月小记"}) {
    auto entry = newEntry(Instant::now().date());
    entry.body = text;
    if (kind == JournalArchiveScreenState::Drafts) {
      read(journalRepositoryProvider)->saveDraft(entry);
    } else {
      entry.deletedAt = Instant::now();
      storeEntry(entry);
    }
  }
  return std::make_unique<JournalArchiveScreenState>(kind);
}

static std::unique_ptr<ScreenState> journalEditor(const QString& body, const QList<JournalMedia>& media) {
  const auto draft = read(journalRepositoryProvider)->createDraft();
  return std::make_unique<JournalEditorScreenState>(
      draft.edit({.body = body, .media = media, .milestone = "第一次翻身"}));
}

static std::unique_ptr<ScreenState> journalEntry(const char* body, int photos, bool hasVideo = false,
                                                 const char* milestone = nullptr) {
  const QDate today = Instant::now().date();
  Preferences::instance().save("baby_birth_date", Instant(today.addDays(-45)).toString());
  auto entry = newEntry(today);
  entry.body = body;
  if (milestone) entry.milestone = milestone;
  for (int i = 0; i < photos; ++i) entry.media += storePhoto(i, i % 2 ? QSize(900, 1200) : QSize(1200, 900));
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

static std::unique_ptr<ScreenState> photoEditor(JournalPhotoEditorScreenState::Tool tool) {
  const JournalMedia photo = storedPhoto("tandri_baby_growth.png");
  const auto draft = read(journalRepositoryProvider)->createDraft().edit({.media = QList{photo}});
  auto screen = std::make_unique<JournalPhotoEditorScreenState>(draft, photo);
  while (!screen->property("loaded").toBool()) QCoreApplication::processEvents();
  screen->cropTo(1);
  screen->addMask();
  screen->choose(JournalPhotoEditorScreenState::Adjust);
  screen->pull(1, 0.6);
  screen->choose(tool);
  return screen;
}

static const QList<QPair<const char*, Screen>> screens{
    {"date_picker",
     [] {
       return std::make_unique<DatePickerState>(DateQuestion{{2025, 3, 8}, {2026, 5, 14}, {2026, 5, 20}});
     }},
    {"time_picker", [] { return std::make_unique<TimePickerState>(QTime(20, 5), false); }},
    {"app_mode_choice", [] { return std::make_unique<AppModeGateState>(); }},
    {"stage_onboarding", [] { return shell({}); }},
    {"stage_details",
     [] {
       auto screen = std::make_unique<StageOnboardingScreenState>();
       screen->choose(true);
       return screen;
     }},
    {"parenting_transition", [] { return std::make_unique<ParentingTransitionScreenState>(); }},
    {"parenting_transition_unread",
     [] {
       const QString path =
           QStandardPaths::writableLocation(QStandardPaths::AppDataLocation) + "/preferences.json";
       QDir().mkpath(path);
       auto screen = std::make_unique<ParentingTransitionScreenState>();
       QDir().rmdir(path);
       return screen;
     }},
    {"care_stage_sheet", [] { return std::make_unique<CareStageSheetState>(CareStage::parenting); }},
    {"shell_pregnancy", [] { return shell(CareStage::pregnancy); }},
    {"home_full",
     [] {
       storeGuides();
       for (const int kicks : {3, 12, 7, 10, 11}) storeSession(kicks);
       return shell(CareStage::pregnancy);
     }},
    {"home_damaged",
     [] {
       QFile file(DatabaseFile::path());
       if (!file.open(QFile::WriteOnly) || file.write("no database") < 0) qFatal("no file");
       file.close();
       auto screen = shell(CareStage::pregnancy);
       read(sessionsProvider);
       read(motherCareRecordsProvider);
       for (const auto& guides : CloudService().state.guides) read(stageGuidesProvider(guides.first));
       return screen;
     }},
    {"counting_ten", [] { return std::make_unique<CountingScreenState>("ten"); }},
    {"counting_twelve", [] { return std::make_unique<CountingScreenState>("twelve"); }},
    {"counting_mode_sheet", [] { return std::make_unique<CountingModeSheetState>(); }},
    {"movement_alert",
     [] {
       Preferences::instance().save({{"hospital_name", "市一医院"}, {"hospital_phone", "+86 021-555 0100"}});
       return std::make_unique<MovementAlertScreenState>();
     }},
    {"mother_care_pregnancy", [] { return motherCare(MotherCareStage::pregnancy); }},
    {"mother_care_postpartum", [] { return motherCare(MotherCareStage::postpartum); }},
    {"postpartum_empty", [] { return postpartum({}); }},
    {"postpartum", [] { return postpartum(22); }},
    {"postpartum_safety",
     [] {
       Preferences::instance().save({{"hospital_name", "市一医院"}, {"hospital_phone", "+86 021-555 0100"}});
       return std::make_unique<PostpartumSafetyScreenState>();
     }},
    {"guide_pregnancy", [] { return stageGuide("pregnancy"); }},
    {"guide_postpartum", [] { return stageGuide("postpartum"); }},
    {"guide_parenting", [] { return stageGuide("parenting"); }},
    {"growth", [] { return std::make_unique<GrowthScreenState>(); }},
    {"growth_full",
     [] {
       storeGuides();
       storeExam(20, 48, 177, 152, 33);
       storeExam(24, 60, 222, 195, 44);
       storeExam(28, 71, 262, 240, 54);
       storeExam(32, 81, 296, 285, 62);
       storeExam(36, 89, 322, 322, 69);
       recordsSubTabProvider.set(1);
       return shell(CareStage::pregnancy, 1);
     }},
    {"shell_parenting", [] { return shell(CareStage::parenting); }},
    {"today_full",
     [] {
       storeBabysDay();
       return shell(CareStage::parenting);
     }},
    {"records_nursing",
     [] {
       holderOf(nursingTimerProvider).toggleSide(FeedingType::breastRight);
       return shell(CareStage::parenting, 1);
     }},
    {"records_sleep",
     [] {
       const BabySleepRecord sleep{.startTime = Instant::now() - std::chrono::minutes(125)};
       holderOf(parentingDataProvider).save(ParentingKind::sleep, sleep.toMap());
       return shell(CareStage::parenting, 1);
     }},
    {"parenting_records_full",
     [] {
       storeBabysDay();
       auto screen = std::make_unique<ParentingRecordsScreenState>();
       screen->goBy(-1);  // a whole day, at any hour
       return screen;
     }},
    {"parenting_kind_sheet", [] { return std::make_unique<ParentingKindSheetState>("2026/05/14"); }},
    {"parenting_growth",
     [] {
       recordsSubTabProvider.set(1);
       return shell(CareStage::parenting, 1);
     }},
    {"parenting_growth_full", babysGrowth},
    {"journal_entry", [] { return journalEntry(longEntry, 3, true, "第一次看海"); }},
    {"journal_versions",
     [] {
       JournalEntries versions{.unreadable = 1};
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
    {"records_pregnancy", [] { return shell(CareStage::pregnancy, 1); }},
    {"pregnancy_records_history", [] { return pregnancyRecords(0); }},
    {"pregnancy_records_trend", [] { return pregnancyRecords(1); }},
    {"pregnancy_records_care", [] { return pregnancyRecords(2); }},
    {"quick_feeding_bottle", [] { return quickFeeding(FeedingType::formula); }},
    {"quick_feeding_solid", [] { return quickFeeding(FeedingType::solid); }},
    {"quick_feeding_breast", [] { return quickFeeding(FeedingType::breastLeft); }},
    {"quick_feeding_timer",
     [] {
       holderOf(nursingTimerProvider).toggleSide(FeedingType::breastRight);
       return quickFeeding(FeedingType::breastLeft);
     }},
    {"quick_diaper", [] { return std::make_unique<QuickDiaperSheetState>(); }},
    {"quick_diaper_stool",
     [] {
       auto sheet = std::make_unique<QuickDiaperSheetState>();
       sheet->choose(int(DiaperType::both));
       sheet->setProperty("refusal", "保存失败，请稍后重试");
       return sheet;
     }},
    {"editor_feeding", [] { return recordEditor(ParentingKind::feeding); }},
    {"editor_diaper", [] { return recordEditor(ParentingKind::diaper); }},
    {"editor_sleep", [] { return recordEditor(ParentingKind::sleep); }},
    {"editor_measurement", [] { return recordEditor(ParentingKind::measurement); }},
    {"editor_intake", [] { return recordEditor(ParentingKind::intake); }},
    {"editor_sleep_check", [] { return recordEditor(ParentingKind::sleepCheck); }},
    {"editor_plan", [] { return std::make_unique<SupplementPlanEditorState>(vitaminPlan); }},
    {"memories_none", [] { return shell(CareStage::pregnancy, 2); }},
    {"memories_tab",
     [] {
       storeMemories();
       read(journalRepositoryProvider)->createDraft();
       return shell(CareStage::parenting, 2);
     }},
    {"memories_reading",
     [] {
       auto screen = memories(JournalScreenState::Timeline);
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
    {"me", [] { return shell(CareStage::pregnancy, 4); }},
    {"me_parenting", [] { return shell(CareStage::parenting, 4); }},
    {"pregnancy_history", [] { return std::make_unique<PregnancyHistoryScreenState>(); }},
    {"settings_pregnancy", [] { return settings(CareStage::pregnancy); }},
    {"settings_parenting", [] { return settings(CareStage::parenting); }},
    {"journal_media", [] { return journalMedia(false); }},
    {"journal_media_video", [] { return journalMedia(true); }},
    {"photo_editor_crop", [] { return photoEditor(JournalPhotoEditorScreenState::Crop); }},
    {"photo_editor_light", [] { return photoEditor(JournalPhotoEditorScreenState::Adjust); }},
    {"photo_editor_masks", [] { return photoEditor(JournalPhotoEditorScreenState::Mask); }},
    {"open_file",
     [] {
       static const QTemporaryDir folder("/tmp/XXXXXX");  // whose name fits into a line
       const QString home = folder.path();
       qputenv("HOME", home.toUtf8());
       QDir().mkpath(home + "/Pictures/豆豆满月");
       for (const char* name : {"tandri_memory_book.png", "tandri_baby_growth.png"})
         QFile::copy(QString(":/assets/illustrations/") + name, home + "/Pictures/" + name);
       auto screen =
           std::make_unique<OpenFileDialogState>(FileQuestion{"选择照片", "照片", {"image/png"}, true});
       screen->tap(home + "/Pictures/tandri_memory_book.png");
       return screen;
     }},
    {"journal_editor",
     [] {
       return std::make_unique<JournalEditorScreenState>(read(journalRepositoryProvider)->createDraft());
     }},
    {"journal_editor_text",
     [] {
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
       const QString body = "早上在公园里。\n\n![第一次看到鸭子](media:1)\n\n回家的路上她睡着了。";
       return journalEditor(body,
                            {storedPhoto("tandri_memory_book.png"), storedPhoto("tandri_baby_growth.png")});
     }},
    {"save_file", [] { return std::make_unique<SaveFileDialogState>("tandri_kicks_20250308_2005.csv"); }},
};

struct Look {
  const char* name;
  int width;
  bool night;
  AppLanguage language;
  qreal textFactor = 1;
};
// Each width, look and language at least once.
static constexpr Look looks[]{
    {"400-day-hans", 400, false, AppLanguage::simplified},
    {"400-night-en", 400, true, AppLanguage::english},
    {"800-night-hant", 800, true, AppLanguage::traditional},
    {"1300-day-en", 1300, false, AppLanguage::english},
    {"360-large-en", 360, false, AppLanguage::english, 1.6},
};

static bool sticksOut(QQuickItem* item, int width) {
  if (!item->isVisible()) return false;
  if (qobject_cast<CrispImage*>(item) && item->mapRectToScene(item->boundingRect()).right() > width)
    return true;
  return std::ranges::any_of(item->childItems(), [&](auto* child) { return sticksOut(child, width); });
}

// Texts that end in an ellipsis, and words that are longer than their line.
static QStringList cutTexts(const QQuickItem* item) {
  if (!item->isVisible() || item->opacity() == 0) return {};
  QStringList found;
  if (item->inherits("QQuickText") && item->objectName() != "beginning") {
    static const QRegularExpression letters("[A-Za-z]+");
    const QString text = item->property("text").toString();
    const bool shrinks = item->property("fontSizeMode").toInt() != 0;
    const QFontMetricsF metrics(item->property("font").value<QFont>());
    bool cut = item->property("truncated").toBool();
    for (auto word = letters.globalMatch(text); word.hasNext() && !shrinks;)
      cut |= metrics.horizontalAdvance(word.next().captured()) > item->width() + 1;
    if (cut) found += text;
  }
  for (const auto* child : item->childItems()) found += cutTexts(child);
  return found;
}

// CTest runs this program four times, each for a part of the pictures. Started by hand it takes all.
static bool isMine(int index) {
  const int part = qEnvironmentVariableIntValue("PICTURES_PART");
  return !part || index % 4 == part - 1;
}

static bool isLoading(const QQuickItem* item) {
  const bool loads = qobject_cast<const Photo*>(item) || qobject_cast<const Video*>(item);
  return (item->isVisible() && item->width() > 0 && loads && item->property("status").toInt() == 0) ||
         std::ranges::any_of(item->childItems(), isLoading);
}

class PicturesTest : public QObject {
  Q_OBJECT

 private slots:
  void initTestCase() {
    KindovaTheme::instance().duration = 0;
    QVERIFY(QDir().mkpath("pictures"));
  }

  void screen_data() {
    QTest::addColumn<int>("index");
    for (int i = 0; i < screens.size(); ++i)
      if (isMine(i)) QTest::newRow(screens[i].first) << i;
  }
  void screen() {
    QFETCH(const int, index);
    for (const Look& look : looks) {
      TestApp app;
      app.navigator.push(screens[index].second());
      take(QUrl("qrc:/Tandri/app/KindovaApp.qml"), screens[index].first, look, 780);
    }
  }

  void gallery_data() {
    QTest::addColumn<QString>("file");
    const QDir folder(testsFolder() + "/gallery");
    const auto files = folder.entryList({"*.qml"});
    for (int i = 0; i < files.size(); ++i)
      if (isMine(i)) QTest::newRow(qPrintable(QFileInfo(files[i]).baseName())) << folder.filePath(files[i]);
  }
  void gallery() {
    QFETCH(const QString, file);
    for (const Look& look : looks) {
      TestApp app;
      take(QUrl::fromLocalFile(file), QFileInfo(file).baseName(), look, 0);
    }
  }

 private:
  // A height of 0 takes the content's own.
  void take(const QUrl& source, const QString& name, const Look& look, int height) {
    const Warnings warnings;
    KindovaTheme::instance().setNight(look.night);
    SystemLooks::instance().setTextFactor(look.textFactor);
    AppText::setLanguage(look.language);
    QQuickView view;
    view.engine()->addImportPath("qrc:/");
    view.setResizeMode(QQuickView::SizeRootObjectToView);
    view.resize(look.width, height ? height : 800);
    view.setSource(source);
    QVERIFY(view.rootObject());
    view.show();
    QVERIFY(QTest::qWaitForWindowExposed(&view));
    QTest::qWait(20);
    if (!height) view.resize(look.width, int(view.rootObject()->implicitHeight()));
    QTest::qWait(20);
    QTRY_VERIFY(!isLoading(view.rootObject()));
    QVERIFY2(!sticksOut(view.rootObject(), look.width), "a picture reaches out of the window");
    QVERIFY(view.grabWindow().save(QString("pictures/%1-%2.png").arg(name, look.name)));
    if (height) QCOMPARE(cutTexts(view.rootObject()), QStringList());
    QCOMPARE(Warnings::all(), QStringList());
  }
};

QTEST_MAIN(PicturesTest)
#include "pictures_test.moc"
