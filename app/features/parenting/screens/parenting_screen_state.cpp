/*
 * Holds what the pages of the baby do alike: reading the records, turning events into rows,
 * opening the editor and writing a moment to the journal. data() and refresh() work on the
 * provider the page was constructed with, so the same code serves pages of all records and of
 * recent ones. Actions that get an id begin with find() and stop when it gives none. A milestone
 * goes on to writeToJournal(), which opens the local editor or, in cloud mode, fills and saves a
 * cloud draft first.
 */
#include "features/parenting/screens/parenting_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_workspace/providers/cloud_workspace_provider.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/mother/screens/postpartum_safety_screen_state.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/screens/parenting_growth_screen_state.h"
#include "features/parenting/screens/parenting_records_screen_state.h"
#include "features/parenting/screens/parenting_today_screen_state.h"
#include "features/parenting/services/parenting_insights.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"
#include "features/profile/widgets/family_dates.h"

// The caller owns the new page. Growth is the fallback for any view not named above it.
std::unique_ptr<ParentingScreenState> ParentingScreenState::of(ParentingView view) {
  if (view == ParentingView::today) return std::make_unique<ParentingTodayScreenState>();
  if (view == ParentingView::records) return std::make_unique<ParentingRecordsScreenState>();
  return std::make_unique<ParentingGrowthScreenState>();
}

ParentingData ParentingScreenState::data() { return watch(records()).valueOr({}); }
QString ParentingScreenState::babyName() { return watch(babyProfileProvider).displayName(); }

QString ParentingScreenState::withCorrectedAge(const QString& age) {
  const auto coordinate = watch(stageCoordinateProvider);
  if (!coordinate.corrected) return age;
  // A corrected coordinate must come with a babyDay, and from 30 days on with a birth date as
  // well, as both are dereferenced unchecked.
  const int day = *coordinate.babyDay;
  // babyDay counts from 0 and the text from 1, so day 0 reads as day 1 and day 29 as day 30.
  if (day < 30) return age + " · " + AppText::translate("矫正月龄 出生第 {0} 天", {day + 1});
  // Months of 30 days go faster than those of the calendar, by which the real age is counted.
  const int months = std::min(day / 30, babyAgeMonths(*watch(babyBirthDateProvider), watch(todayProvider)));
  // The smaller of the two counts is shown. Corrected day 65 gives 65 / 30 = 2 months; day 360
  // gives 12, but with a real age of 11 calendar months it stays at 11, so the corrected age does
  // not overtake the real one.
  return age + " · " + AppText::translate("矫正月龄 {0} 月龄", {months});
}

void ParentingScreenState::refresh() {
  // Done before the reload, so that the reload comes after changes made elsewhere have been looked
  // for.
  AppDatabase::instance().lookForForeignChanges();
  records().refresh();
}

QString ParentingScreenState::iconOf(ParentingKind kind) {
  // In the order of ParentingKind, by which entryFor() picks. A new kind needs its icon at the
  // same position.
  static constexpr const char* icons[]{"local_cafe",     "water_drop", "bedtime",
                                       "monitor_weight", "favorite",   "toys_and_games",
                                       "auto_awesome",   "pill",       "verified_user"};
  return entryFor(kind, icons);
}

std::vector<ListRows::Row> ParentingScreenState::rowsOf(std::vector<ParentingEvent> events) {
  std::vector<ListRows::Row> rows;
  for (auto& event : events) {
    // Taken before the event is moved into the closure, after which the one in the vector is
    // spent.
    const qint64 key = event.key();
    rows.push_back({key, [event = std::move(event)] {
                      const QString time = event.time.toString("MM/dd HH:mm");
                      return QVariantMap{
                          {"kind", int(event.kind)},
                          {"id", event.id},
                          {"icon", iconOf(event.kind)},
                          {"title", event.title},
                          {"details", event.detail.isEmpty() ? time : time + "\n" + event.detail}};
                    }});
  }
  return rows;
}

std::optional<ParentingEvent> ParentingScreenState::find(ParentingKind kind, qint64 id) {
  const auto event = ParentingInsights::find(data(), kind, id);
  if (!event) snackBars()->showAtOnce(tr("记录已变化，请刷新后重试。"));
  return event;
}

void ParentingScreenState::openRecord(int kind, qint64 id) {
  // The outcome is not waited for: unlike changeRecord() of the records page, nothing here has to
  // follow the record to another day.
  if (const auto event = find(ParentingKind(kind), id)) writeParentingRecord(event->kind, {.event = event});
}

void ParentingScreenState::writeMilestoneToJournal(qint64 id) {
  if (const auto moment = find(ParentingKind::milestone, id)) writeToJournal(*moment);
}
void ParentingScreenState::writeToJournal(const ParentingEvent& moment) {
  JournalEntry::Changes memory{.body = moment.detail.trimmed(), .eventDate = moment.time.date()};
  // Counted in code points, not in the UTF-16 units of QString::size(), so an emoji that takes two
  // units counts once. A title that is too long becomes the first line of the body, and no text is
  // lost.
  if (moment.title.toUcs4().size() <= JournalEntry::mostMilestoneCharacters)
    memory.milestone = moment.title;
  else
    memory.body = (moment.title + '\n' + *memory.body).trimmed();
  // While the mode is not loaded this is none, and the moment goes to the local journal.
  const auto mode = read(appModeProvider).valueOr({});
  if (mode && mode->cloud()) return writeToCloudJournal(memory, *mode);
  openJournalEditor({}, memory);
}

void ParentingScreenState::writeToCloudJournal(const JournalEntry::Changes& memory, const AppMode& mode) {
  if (read(cloudModeLockedProvider)) return shellTabProvider.set(2);  // which says what it needs
  const auto store = read(cloudWorkspaceProvider);
  if (!store) return snackBars()->showAtOnce(tr("暂时无法打开草稿，请重试"));  // the account is being checked
  // The date is dereferenced unchecked, so the caller must have set it, as writeToJournal() does.
  // Milestone and body are left out when there is nothing to say, so the edit does not touch those
  // fields of the draft.
  Json content{{"event_date", memory.eventDate->toString(Qt::ISODate)}};
  if (memory.milestone) content["milestone"] = *memory.milestone;
  if (!memory.body->isEmpty()) content["body"] = *memory.body;
  try {
    CloudDraftStore drafts(*store);
    // The draft is filled and saved before the editor exists, and the editor gets the saved one.
    // If opening, filling or saving throws, no page is pushed and the user sees the message.
    const CloudDraft draft = drafts.openDraft(*mode.baby);
    const auto filled = draft.journal.edit(content, CloudJournal::Source::Draft);
    Navigator::instance().push(
        std::make_unique<CloudJournalEditorScreenState>(store, drafts.saveDraft(draft, filled)));
  } catch (const std::exception&) {
    snackBars()->showAtOnce(tr("暂时无法打开草稿，请重试"));
  }
}

Job<> ParentingScreenState::askBirthDate() {
  const auto picked = co_await pickBirthDate(read(babyBirthDateProvider));
  // Closing the picker without a choice keeps the date as it was.
  if (!picked) co_return;
  try {
    holderOf(babyBirthDateProvider).save(*picked);
  } catch (const std::exception&) {
    snackBars()->showAtOnce(tr("出生日期保存失败，请重试"));
  }
}

void ParentingScreenState::openSafety() {
  Navigator::instance().push(std::make_unique<PostpartumSafetyScreenState>());
}
