/*
 * Shows the saved entries as a timeline and a calendar wall, with counts, search and filters over
 * them. The setters store a wish and emit changed(), on which showEntries() filters the entries
 * once and fills both views and the month list from the result or from the full set. The timeline
 * then narrows by its month and the wall by activeMonth(), which also picks the month of the
 * keepsake.
 */
#include "features/journal/screens/journal_screen_state.h"

#include <numeric>

#include "core/navigation/navigator.h"
#include "core/time/today.h"
#include "features/journal/models/journal_month.h"
#include "features/journal/screens/journal_archive_screen_state.h"
#include "features/journal/screens/journal_detail_screen_state.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "features/journal/screens/journal_keepsake_screen_state.h"
#include "features/journal/screens/move_to_recycle_bin.h"
#include "features/journal/widgets/journal_attachment.h"
#include "features/profile/providers/baby_birth_date_provider.h"
#include "features/profile/providers/baby_profile_provider.h"

JournalScreenState::JournalScreenState() {
  connect(this, &ScreenState::changed, this, &JournalScreenState::showEntries);
  // saved() is virtual, and during this constructor the version of this class runs. A subclass
  // with its own entries has to call showEntries() in its own constructor to show them before the
  // next change.
  showEntries();
}

// --- At the head of the page

static int monthOf(QDate day) { return 12 * day.year() + day.month(); }

QString JournalScreenState::babyName() { return watch(babyProfileProvider).displayName(); }

bool JournalScreenState::loading() {
  const auto entries = watch(journalEntriesProvider);
  // A failure ends the loading too, and a value that is already there counts as loaded.
  return !entries.value && !entries.failed();
}

int JournalScreenState::thisMonth() {
  // monthOf() makes one number of year and month, so the same month of another year does not
  // match: December 2023 is 24288 and January 2024 is 24289.
  return int(std::ranges::count_if(saved(), [month = monthOf(watch(todayProvider))](const auto& entry) {
    return monthOf(entry->eventDate) == month;
  }));
}

int JournalScreenState::photos() {
  const auto entries = saved();
  return std::accumulate(entries.begin(), entries.end(), 0, [](int sum, const auto& entry) {
    return sum + int(entry->count(JournalMediaKind::photo));
  });
}

int JournalScreenState::milestones() {
  return int(std::ranges::count_if(saved(), [](const auto& entry) { return entry->hasMilestone(); }));
}

// --- What is looked for

void JournalScreenState::setSearch(const QString& text) {
  search = text;
  // The query is renewed before changed(), since the entries are matched against it in response.
  query = JournalTextQuery(text);
  emit changed();
}

void JournalScreenState::setFilter(int filter) {
  kind = Filter(filter);
  emit changed();
}

void JournalScreenState::setMonth(const QString& wanted) {
  month = wanted;
  emit changed();
}

void JournalScreenState::setView(View wanted) {
  view = wanted;
  emit changed();
}

void JournalScreenState::showAll() {
  month.clear();
  kind = All;
  // The month and the kind are cleared first, so the one changed() from setSearch() covers all
  // three.
  setSearch({});
}

void JournalScreenState::showOnWall(const QString& wanted) {
  // The wall has a month of its own, so leafing through it does not narrow the timeline.
  wallMonth = wanted;
  emit changed();
}

void JournalScreenState::showMonths() {
  QStringList named;
  // The chosen month is named even when no entry falls in it, so that the choice does not drop out
  // of the list.
  if (!month.isEmpty()) named += month;
  int last = 0;
  // Entries of one month follow each other, so comparing with the last one is enough: March,
  // March, February gives March, February.
  for (const auto& entry : saved())  // one after another
    if (monthOf(entry->eventDate) != std::exchange(last, monthOf(entry->eventDate)))
      named += journalMonth(entry->eventDate);
  const auto next = journalMonthOptions(named);
  // Without this, each change of the page would announce a new list to the view, even with the
  // same months.
  if (next == months) return;
  months = next;
  emit monthsChanged();
}

static bool isOf(JournalScreenState::Filter kind, const JournalEntry& entry) {
  switch (kind) {
    case JournalScreenState::Diary:
      // A body of mere white space does not count as a diary entry.
      return !entry.body.trimmed().isEmpty();
    case JournalScreenState::Photos:
      return entry.count(JournalMediaKind::photo) > 0;
    case JournalScreenState::Videos:
      return entry.count(JournalMediaKind::video) > 0;
    case JournalScreenState::Milestones:
      return entry.hasMilestone();
    case JournalScreenState::All:
      break;
  }
  return true;
}

bool JournalScreenState::matches(const JournalEntry& entry) const {
  return query.matches(entry) && isOf(kind, entry);
}

void JournalScreenState::showEntries() {
  const auto all = saved();
  texts.prepare(all);
  Records<JournalEntry> found;
  for (const auto& entry : all)
    if (matches(*entry)) found += entry;
  // The entries found have passed the search and the filter but not the month, since each view has
  // its own. The month list comes from the saved entries, so a search does not shorten it.
  showTimeline(found);
  showWall(found);
  showMonths();
}

// --- The timeline

static QVariantMap entryRow(const JournalEntry& entry, std::optional<QDate> birth) {
  QStringList when{journalDate(entry.eventDate), journalAgeLabel(birth, entry.eventDate)};
  // An empty age label is dropped, as joining it would leave a separator with nothing after it.
  when.removeAll(QString());
  // A row holds at most three media but counts them all: an entry with five gives three and the
  // number 5.
  return {{"id", entry.id},
          {"date", when.join(" · ")},
          {"kind", label(entry.kind)},
          {"title", entry.title()},
          {"milestone", entry.milestone.value_or(QString()).trimmed()},
          {"media", JournalAttachment::listOf(entry.media.mid(0, 3))},
          {"count", entry.media.size()}};
}

void JournalScreenState::showTimeline(const Records<JournalEntry>& found) {
  const auto birth = watch(babyBirthDateProvider);
  // Without a month this number is not used, because the check for an empty month comes first.
  const int wanted = monthOf(firstOfJournalMonth(month));
  std::vector<ListRows::Row> next;
  for (const auto& entry : found)
    if (month.isEmpty() || monthOf(entry->eventDate) == wanted)
      next.push_back({entry->id, [=] { return entryRow(*entry, birth); }});
  rows.show(std::move(next));
}

// --- The wall

static void add(JournalCalendarDaySummary& day, const JournalEntry& entry) {
  // Entries come newest first, so the first one added to a day gives its id. The preview is the
  // first photo met: if the newest entry has none, an older one of that day supplies it.
  if (day.entries++ == 0) day.entryId = entry.id;  // the latest
  day.milestone |= entry.hasMilestone();
  const auto photo = std::ranges::find(entry.media, JournalMediaKind::photo, &JournalMedia::kind);
  if (!day.preview && photo != entry.media.end()) day.preview = *photo;
}

QString JournalScreenState::activeMonth() {
  if (view == Timeline && !month.isEmpty()) return month;  // what is seen counts
  const auto all = saved();
  const QDate today = watch(todayProvider), newest = all.isEmpty() ? today : all.first()->eventDate;
  // On the wall its own month goes first, then the timeline's, then that of the newest entry, or
  // today's when there are no entries. A timeline without a month takes the same path, so its
  // keepsake can be of the month last shown on the wall.
  return !wallMonth.isEmpty() ? wallMonth : !month.isEmpty() ? month : journalMonth(newest);
}

void JournalScreenState::showWall(const Records<JournalEntry>& found) {
  const QString shown = activeMonth();
  const int wanted = monthOf(firstOfJournalMonth(shown));
  JournalCalendar::Days days;
  for (const auto& entry : found)
    if (monthOf(entry->eventDate) == wanted) add(days[entry->eventDate], *entry);
  wall.show(shown, days);
}

// --- What the user does

Job<> JournalScreenState::write() {
  // The exchange tests and sets the flag in one step, so a second tap while the editor is open
  // does nothing.
  if (std::exchange(writing, true)) co_return;
  co_await openJournalEditor();
  writing = false;
}

void JournalScreenState::writeOn(QDate day) { openJournalEditor({}, {.eventDate = day}); }

void JournalScreenState::select(const QString& id) {
  if (id == selected) return;
  selected = id;
  // The former detail may be what called this, through the closure passed to it, so it must not be
  // destroyed here. It outlives changed(), during which the view moves to the new one, and is
  // deleted later by the event loop.
  auto before = std::move(detail);
  if (!id.isEmpty()) detail = std::make_unique<JournalDetailScreenState>(id, [this] { select({}); });
  emit changed();
  if (before) before.release()->deleteLater();  // after its view
}

// The id is taken by value because the coroutine goes on after its caller's argument may be gone.
Job<> JournalScreenState::remove(QString id) {
  // This local list keeps the entry alive while the user is asked.
  const auto entries = saved();
  const auto found = std::ranges::find(entries, id, &JournalEntry::id);
  if (found == entries.end()) co_return;
  const bool moved = co_await moveToRecycleBin(*this, **found);
  // The selection is compared after the wait, as another entry may have been opened meanwhile;
  // that one stays open.
  if (moved && id == selected) select({});
}

void JournalScreenState::openKeepsake() {
  const QString month = activeMonth();
  Records<JournalEntry> entries;
  // The order of the saved entries is kept, newest first, as the keepsake's constructor expects
  // before it reverses them.
  for (const auto& entry : saved())
    if (journalMonth(entry->eventDate) == month) entries += entry;
  Navigator::instance().push(std::make_unique<JournalKeepsakeScreenState>(month, entries));
}

void JournalScreenState::openDrafts() {
  Navigator::instance().push(std::make_unique<JournalArchiveScreenState>(JournalArchiveScreenState::Drafts));
}
