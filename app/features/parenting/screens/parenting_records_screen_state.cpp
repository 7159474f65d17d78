/*
 * Turns the baby's records into the figures, week counts and rows of a single day, and carries out
 * what the user does there. Moving to another day or filter only stores `chosen` or `only` and
 * emits `changed`; readDay() hangs on that signal, reads the records again, refills `events` and
 * both lists, and ends with dayRead. The figures are counted from `events`, so they hold once
 * readDay() has run. Adding and changing go through the shared editor, whose result decides which
 * day is shown next.
 */
#include "features/parenting/screens/parenting_records_screen_state.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/navigation/navigator.h"
#include "core/runtime/failure.h"
#include "core/time/today.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/parenting/models/parenting_texts.h"
#include "features/parenting/providers/parenting_data_provider.h"
#include "features/parenting/services/parenting_export_service.h"
#include "features/parenting/services/parenting_insights.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "ui/dialogs/date_picker_state.h"

// The lower limit of the page: hasPrevious() turns false on this day, and the date picker is given
// it too.
static const QDate firstDay(2000, 1, 1);

ParentingRecordsScreenState::ParentingRecordsScreenState()
    : ParentingScreenState(parentingDataProvider, motherCareRecordsProvider) {
  // readDay() answers `changed` with dayRead, not with `changed` again, which would call it
  // without end.
  connect(this, &ScreenState::changed, this, &ParentingRecordsScreenState::readDay);
  // Tab 1 is the one openRecords() of the today page asks for. The filter is cleared first,
  // because goToToday() emits `changed` and the day is read at once with whatever filter is set.
  listen(this, shellTabProvider, [this](const auto&, std::optional<int> wanted) {
    if (wanted != 1) return;
    only.reset();  // "See all", and the figures of today, lead here
    goToToday();
  });
  // Nothing has emitted `changed` yet, so the first reading is done by hand.
  readDay();
}

// ---- The day

QDate ParentingRecordsScreenState::day() { return chosen.value_or(watch(todayProvider)); }
bool ParentingRecordsScreenState::isToday() { return day() == watch(todayProvider); }
bool ParentingRecordsScreenState::hasPrevious() { return day() > firstDay; }
bool ParentingRecordsScreenState::hasNext() { return day() < watch(todayProvider); }

QString ParentingRecordsScreenState::date() { return day().toString("yyyy/MM/dd"); }
QString ParentingRecordsScreenState::dayName() {
  return isToday() ? AppText::translate("今天 · {0}", {day().toString("MM/dd")}) : date();
}

void ParentingRecordsScreenState::show(QDate next) {
  // Today is stored as none, not as its date. Chosen on 5 May, 5 May becomes 6 May after midnight,
  // while 4 May stays 4 May.
  chosen = next == watch(todayProvider) ? std::nullopt : std::optional(next);
  emit changed();
}
void ParentingRecordsScreenState::goBy(int days) { show(day().addDays(days)); }
void ParentingRecordsScreenState::goToToday() { show(watch(todayProvider)); }

Job<> ParentingRecordsScreenState::pickDay() {
  if (const auto picked = co_await showTandriDatePicker({firstDay, day(), watch(todayProvider)}))
    show(*picked);
}

QStringList ParentingRecordsScreenState::weekDates() {
  QStringList dates;
  // Oldest first, in the same order as weekCounts, so that an index means the same day in both.
  // For 10 May it runs from 05/04 to 05/10.
  for (int ago = 6; ago >= 0; --ago) dates += day().addDays(-ago).toString("MM/dd");
  return dates;
}

// ---- What it holds

// Whatever has changed: the records, the day, the minute, the language.
void ParentingRecordsScreenState::readDay() {
  const ParentingData records = data();
  // One moment serves the whole reading, so that figures and rows agree on how long a running
  // sleep has lasted.
  const Instant now = Instant::now();
  events = ParentingInsights::forDay(records, day(), now);
  sleep = durationShortLabel(ParentingInsights::sleepDuration(records, day(), now));
  weekCounts.clear();
  for (int ago = 6; ago >= 0; --ago)
    weekCounts += ParentingInsights::countOf(records, day().addDays(-ago), now);
  // Needs `events` filled above, from which it takes its rows.
  showTimeline(now);
  showCare();
  emit dayRead();
}

// Counts before the filter: `events` holds all kinds of the day, and only the timeline leaves some
// out.
int ParentingRecordsScreenState::countOf(ParentingKind kind) const {
  return int(std::ranges::count(events, kind, &ParentingEvent::kind));
}

QVariantMap ParentingRecordsScreenState::optionOf(ParentingKind kind) {
  return {{"value", int(kind)}, {"label", label(kind)}, {"icon", iconOf(kind)}};
}

QVariantList ParentingRecordsScreenState::kinds() const {
  QVariantList options{QVariantMap{{"value", -1}, {"label", tr("全部")}}};
  // The kind being filtered by is offered even at a count of zero. Otherwise, moving to a day
  // without diapers while only diapers are shown would take the current choice out of the list.
  for (size_t kind = 0; kind < wordsOf<ParentingKind>.size(); ++kind)
    if (only == ParentingKind(kind) || countOf(ParentingKind(kind)) > 0)
      options += optionOf(ParentingKind(kind));
  return options;
}

void ParentingRecordsScreenState::showKind(int kind) {
  // The reverse of shownKind(): -1 stands for no filter.
  only = kind < 0 ? std::nullopt : std::optional(ParentingKind(kind));
  emit changed();
}

static QString dotOf(const ParentingEvent& event) {
  using enum ParentingKind;
  // Must come before the last line, which would give this diaper "body". Only a diaper of pure pee
  // gets that far.
  if (event.kind == diaper && BabyDiaperRecord::fromMap(event.values).type != DiaperType::pee) return "stool";
  if (event.kind == care || event.kind == milestone) return "care";
  return event.kind == diaper || event.kind == intake ? "body" : "day";
}

// From when to when, and how much of it falls on this day.
static QString sleepDetails(const ParentingEvent& event, QDate day, Instant now) {
  const auto sleep = BabySleepRecord::fromMap(event.values);
  QStringList lines{spanText(sleep)};
  if (const QString note = sleep.note.value_or(QString()).trimmed(); !note.isEmpty()) lines += note;
  // A sleep from 22:00 to 06:00 counts 2 hours on the first day and 6 on the second, so the span
  // alone would not explain the day's total.
  lines += AppText::translate("当天计入 {0}", {durationLabel(sleep.withinDay(day, now))});
  return lines.join('\n');
}

void ParentingRecordsScreenState::showTimeline(Instant now) {
  std::vector<ListRows::Row> rows;
  for (const auto& event : events) {
    if (only && event.kind != *only) continue;
    // The closure holds copies of the event, the moment and the day, so it does not depend on
    // `events`, which the next readDay() replaces.
    rows.push_back({event.key(), [event, now, day = day()] {
                      const bool sleeps = event.kind == ParentingKind::sleep;
                      // The date stays empty for a record that began on the shown day. A sleep
                      // begun the evening before carries its own date.
                      return QVariantMap{
                          {"kind", int(event.kind)},
                          {"id", event.id},
                          {"time", event.time.toString("HH:mm")},
                          {"date", event.time.date() == day ? QString() : event.time.toString("MM/dd")},
                          {"title", event.title},
                          {"details", sleeps ? sleepDetails(event, day, now) : event.detail},
                          {"dot", dotOf(event)}};
                    }});
  }
  timelineRows.show(std::move(rows));
}

void ParentingRecordsScreenState::showCare() {
  const auto all = watch(motherCareRecordsProvider).valueOr({});
  std::vector<ListRows::Row> rows;
  for (const auto& record : ParentingInsights::onDay(all, &MotherCareRecord::recordTime, day()))
    if (record->stage == MotherCareStage::postpartum)
      rows.push_back({*record->id, [record] {
                        return QVariantMap{{"title", record->title()}, {"details", record->details("HH:mm")}};
                      }});
  careRows.show(std::move(rows));
}

// ---- Changing it

Job<> ParentingRecordsScreenState::addRecord() {
  // A page filtered to one kind adds that kind without asking.
  auto kind = only;
  if (!kind) {
    const QVariant answer =
        co_await Navigator::instance().showSheet(std::make_unique<ParentingKindSheetState>(date()));
    // An invalid answer means that the sheet was closed without a choice.
    if (!answer.isValid()) co_return;
    kind = ParentingKind(answer.toInt());
  }
  ParentingEditorStart start;
  // On today the time is left out and the editor takes now. On another day it is that day at the
  // present hour and minute: at 14:37:20, looking at 3 May, it is 3 May 14:37.
  if (!isToday()) {
    const QTime now = Instant::now().time();
    start.initialTime = Instant(day(), QTime(now.hour(), now.minute()));
  }
  const auto result = co_await writeParentingRecord(*kind, start);
  if (result && !result->deleted) show(result->time.date());
}

// The page follows a record to the day to which it was moved.
Job<> ParentingRecordsScreenState::changeRecord(int kind, qint64 id) {
  const auto event = find(ParentingKind(kind), id);
  if (!event) co_return;
  const auto result = co_await writeParentingRecord(event->kind, {.event = event});
  if (!result || result->deleted) co_return;
  // Read anew, since the editor has changed the records. The key is sought in the whole day
  // without the filter, so the page stays where it is as long as the record still touches the day,
  // as a sleep begun the day before may do.
  const auto here = ParentingInsights::forDay(data(), day(), Instant::now());
  if (std::ranges::none_of(here, [&](const auto& other) { return other.key() == event->key(); }))
    show(result->time.date());
}

void ParentingRecordsScreenState::openMotherCare() {
  Navigator::instance().push(std::make_unique<MotherCareScreenState>(MotherCareStage::postpartum, true));
}

// ---- Handing it on

void ParentingRecordsScreenState::copySummary() {
  // Made from all records of the day, whatever the filter shows; exportDay() does the same.
  QGuiApplication::clipboard()->setText(
      ParentingInsights::summary(data(), day(), Instant::now(), babyName()));
  snackBars()->showAtOnce(tr("已复制当天摘要"));
}

Job<> ParentingRecordsScreenState::exportDay() {
  // A second tap during an export does nothing. The flag is raised before the first wait, so there
  // is no gap between check and set.
  if (exporting) co_return;
  exporting = true;
  emit changed();
  try {
    co_await ParentingExportService::share(data(), day(), babyName());
  } catch (const std::exception& failure) {
    snackBars()->showAtOnce(messageOf(failure, tr("导出失败，请重试")));
  }
  // Reached after a caught failure as well, so the user can try again.
  exporting = false;
  emit changed();
}

// ---- What is to be recorded

QVariantList ParentingKindSheetState::kinds() const {
  // Unlike the filter of the page, this offers every kind, also those without records, and no -1,
  // because addRecord() casts the answer straight to a ParentingKind.
  QVariantList options;
  for (size_t kind = 0; kind < wordsOf<ParentingKind>.size(); ++kind)
    options += ParentingRecordsScreenState::optionOf(ParentingKind(kind));
  return options;
}
