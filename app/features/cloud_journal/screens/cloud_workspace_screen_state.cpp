/*
 * Turns an account's cloud workspace into the lists of one baby: journal, drafts, recycle bin and
 * calendar. Two signals drive it: the page's changed runs showAnew(), which sorts the entries,
 * counts them and fills every list, while a new search, month, filter or view needs showLists()
 * alone. Both paths end in listed, which tells the view about lists, counts and filters. Selecting
 * an entry is left to the base class, whose changed signal leads back to showAnew().
 */
#include "features/cloud_journal/screens/cloud_workspace_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/time/today.h"
#include "features/cloud_exports/screens/cloud_export_screen_state.h"
#include "features/cloud_family/screens/cloud_family_screen_state.h"
#include "features/cloud_import/providers/cloud_import_provider.h"
#include "features/cloud_journal/screens/cloud_family_draft_screen_state.h"
#include "features/cloud_journal/screens/cloud_family_journal_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/journal/models/journal_month.h"
#include "features/sync_centre/screens/cloud_sync_screen_state.h"

CloudWorkspaceScreenState::CloudWorkspaceScreenState(const QString& scope, const QString& baby,
                                                     bool inMemoriesTab, Section section)
    : CloudReadingPageState(scope), inMemoriesTab(inMemoriesTab), chosenBaby(baby), section(section) {
  connect(&browse, &CloudBrowse::changed, this, &CloudWorkspaceScreenState::showLists);
  connect(this, &ScreenState::changed, this, &CloudWorkspaceScreenState::showAnew);
  // No signal has been emitted yet, so the first filling is done by hand.
  showAnew();
}

// --- At the head of the page

QString CloudWorkspaceScreenState::notice() {
  // The sync state carries the scope it belongs to; a message for another scope is not shown here.
  const auto sync = watch(cloudSyncProvider);
  return sync.scope == scope && sync.message ? sync.message() : QString();
}

QVariantList CloudWorkspaceScreenState::babies() {
  QVariantList options;
  for (const auto& one : data().babies)
    options += QVariantMap{{"value", one.baby.id}, {"label", one.baby.name}};
  return options;
}

std::optional<CloudBaby> CloudWorkspaceScreenState::shownBaby() {
  const CloudWorkspaceData all = data();
  // A chosen baby that the workspace does not have gives way to the first one, but chosenBaby is
  // kept. With babies A and B and C chosen, A is shown until C turns up.
  if (const auto chosen = all.baby(chosenBaby)) return chosen->baby;
  return all.babies.empty() ? std::nullopt : std::optional(all.babies.front().baby);
}

QString CloudWorkspaceScreenState::babyId() {
  const auto baby = shownBaby();
  return baby ? baby->id : QString();
}
QString CloudWorkspaceScreenState::babyName() {
  const auto baby = shownBaby();
  return baby ? baby->name : QString();
}
// False as well while there is no baby or no open store to compare the owner with.
bool CloudWorkspaceScreenState::ownsBaby() {
  const auto baby = shownBaby();
  const auto workspace = store();
  return baby && workspace && baby->ownerId == workspace->scope.accountId;
}

// A milestone of blanks alone counts as none.
static bool hasMilestone(const CloudJournal& entry) { return !entry.milestone.trimmed().isEmpty(); }
static bool hasMedia(const CloudJournal& entry) { return !entry.mediaIds.isEmpty(); }

// --- What is looked for

void CloudWorkspaceScreenState::setBaby(const QString& id) {
  chosenBaby = id;
  showAll();
  // With nothing selected, showAll() gets no further than showLists(), and journal and trash would
  // still hold the former baby's entries. This signal makes sortOut() run for the new one.
  emit changed();
}
void CloudWorkspaceScreenState::setSection(Section wanted) {
  section = wanted;
  select({});
  // select() returns early when nothing was selected, so the lists of the new section are filled
  // here in any case.
  showLists();
}
void CloudWorkspaceScreenState::setFilter(int wanted) {
  kind = Filter(wanted);
  showLists();
}
void CloudWorkspaceScreenState::setView(View wanted) {
  view = wanted;
  showLists();
}
void CloudWorkspaceScreenState::showAll() {
  select({});
  // Has to come before clear(), whose signal refills the lists: the other way round they would
  // still be filtered by the old kind.
  kind = All;
  browse.clear();
}
void CloudWorkspaceScreenState::showOnWall(const QString& month) {
  wallMonth = month;
  showLists();
}

bool CloudWorkspaceScreenState::matches(const CloudJournal& entry) const {
  // The kind narrows the journal only. With Media chosen, the recycle bin still lists entries
  // without media, and the choice holds again on return to the journal.
  const bool fits = section != Journal || kind == All || (kind == Diary && !entry.body.trimmed().isEmpty()) ||
                    (kind == Media && hasMedia(entry)) || (kind == Milestones && hasMilestone(entry));
  return fits && browse.finds(entry);
}

// --- The lists

void CloudWorkspaceScreenState::showAnew() {
  browse.prepare(data().entries);
  sortOut();
  // Reads what sortOut() has just filled, and comes before showLists() because listed is also the
  // notify signal of the three counts.
  count();
  showLists();
  showOrphans();
  showFamilies();
}

// Splits the baby's entries by deletedAt and leaves out those erased for good. The order of the
// workspace is kept: showEntries() needs entries of one month side by side, and showWall() takes
// the front one as the newest.
void CloudWorkspaceScreenState::sortOut() {
  const QString baby = babyId();
  const auto erased = erasedIds();
  journal.clear();
  trash.clear();
  for (const auto& replica : data().entries)
    if (const CloudJournal& entry = replica->desired; entry.babyId == baby && !erased.contains(entry.id))
      (entry.deletedAt ? trash : journal).push_back(replica);
}

void CloudWorkspaceScreenState::count() {
  // Serves as a prefix: 2025-03 takes in an entry of 2025-03-14. The counts come from the whole
  // journal, so a search or filter does not change them.
  const QString month = journalMonth(watch(todayProvider));
  thisMonth = withMedia = milestones = 0;
  for (const auto& replica : journal) {
    const CloudJournal& entry = replica->desired;
    thisMonth += entry.eventDate.startsWith(month);
    withMedia += hasMedia(entry);
    milestones += hasMilestone(entry);
  }
}

void CloudWorkspaceScreenState::showLists() {
  if (section == Drafts)
    showDrafts();
  else
    showEntries(section == Trash ? trash : journal);
  // The calendar is worked out only while it is the view; setView() comes through here, so it is
  // filled on switching to it.
  if (view == Wall) showWall();
  emit listed();
}

QVariantMap CloudWorkspaceScreenState::entryRow(const CloudReplica& entry, bool namesMonth) {
  const auto workspace = store();
  QVariantMap row = cloudEntryRow(entry, data().status, workspace ? workspace->scope.accountId : QString());
  if (namesMonth) row["month"] = journalMonthLabel(entry.desired.eventDate.left(7));
  return row;
}

// An entry that is the first of its month names it.
void CloudWorkspaceScreenState::showEntries(const Entries& all) {
  std::vector<ListRows::Row> next;
  QStringList months;
  QStringView last;
  for (const auto& replica : all) {
    const auto month = QStringView(replica->desired.eventDate).left(7);
    // Gathered before the filters, so a month stays on offer when a search hides all its entries.
    // Only neighbours are compared: 2025-03, 2025-03, 2025-02 gives two months.
    if (months.isEmpty() || months.last() != month) months += month.toString();
    if (!browse.isOfMonth(replica->desired) || !matches(replica->desired)) continue;
    // last moves on only with entries that are shown. If the newest entry of March is filtered
    // out, the next one that passes names the month instead.
    const bool first = std::exchange(last, month) != month;
    // The closure copies the shared pointer, so a row can still be built from its replica after
    // sortOut() has cleared the journal.
    next.push_back({replica->desired.id, [=, this] { return entryRow(*replica, first); }});
  }
  total = int(all.size());
  browse.offerMonths(months);
  itemRows.show(std::move(next));
}

void CloudWorkspaceScreenState::showWall() {
  const QString newest = journal.empty() ? QString() : journal.front()->desired.eventDate.left(7);
  // A month picked on the wall wins over the one browsed, and the newest entry's month is the last
  // resort. matches() leaves the month out, so the wall may show another month than the list.
  const QString month = !wallMonth.isEmpty()              ? wallMonth
                        : !browse.chosenMonth().isEmpty() ? browse.chosenMonth()
                                                          : newest;
  JournalCalendar::Days days;
  for (const auto& replica : journal) {
    const CloudJournal& entry = replica->desired;
    if (!entry.eventDate.startsWith(month) || !matches(entry)) continue;
    auto& day = days[QDate::fromString(entry.eventDate, Qt::ISODate)];
    // The first entry met on a day is the one its cell opens. Two entries on one day, the second
    // with a milestone, give entries 2, the first one's id and milestone true.
    if (day.entries++ == 0) day.entryId = entry.id;
    day.milestone |= hasMilestone(entry);
  }
  wall.show(month, days);
}

void CloudWorkspaceScreenState::showDrafts() {
  const QString baby = babyId();
  std::vector<std::shared_ptr<const CloudDraft>> all;
  const auto erased = erasedIds();
  for (const auto& draft : data().drafts)
    if (draft->journal.babyId == baby && !erased.contains(draft->journal.id)) all.push_back(draft);
  // Drafts are put in order here: a negative result of latestFirst() places a before b.
  std::ranges::sort(all,
                    [](const auto& a, const auto& b) { return latestFirst(a->journal, b->journal) < 0; });

  const auto waiting = watch(cloudImportsProvider).valueOr({}).waiting.entries;
  std::vector<ListRows::Row> next;
  QStringList months;
  for (const auto& draft : all) {
    months += draft->journal.eventDate.left(7);
    // total and months take in every draft of the baby, while rows are made only for those that
    // pass month and filters.
    if (browse.isOfMonth(draft->journal) && matches(draft->journal))
      next.push_back({draft->journal.id, [=] { return cloudDraftRow(*draft, waiting); }});
  }
  total = int(all.size());
  browse.offerMonths(months);
  itemRows.show(std::move(next));
}

// The account's own whose baby has gone from the workspace: they must not go from sight with it.
void CloudWorkspaceScreenState::showOrphans() {
  const auto workspace = store();
  const CloudWorkspaceData all = data();
  const auto erased = erasedIds();
  QSet<QString> known;
  for (const auto& one : all.babies) known += one.baby.id;
  // Only the account's own entries count, since other people's are not its to keep. deletedAt is
  // not looked at, so one in the recycle bin is listed too.
  const auto isOrphan = [&](const CloudJournal& entry) {
    return entry.authorId == workspace->scope.accountId && !known.contains(entry.babyId) &&
           !erased.contains(entry.id);
  };
  std::vector<ListRows::Row> next;
  for (const auto& replica : all.entries)
    if (isOrphan(replica->desired))
      next.push_back({replica->desired.id, [=, status = all.status, own = workspace->scope.accountId] {
                        return orphanRow(*replica, status, own);
                      }});
  const auto waiting = watch(cloudImportsProvider).valueOr({}).waiting.entries;
  // The prefix keeps row ids apart when an entry and its draft are both orphans: e1 and "draft
  // e1".
  for (const auto& draft : all.drafts)
    if (isOrphan(draft->journal))
      next.push_back({"draft " + draft->journal.id, [=] { return cloudDraftRow(*draft, waiting); }});
  orphanRows.show(std::move(next));
}

void CloudWorkspaceScreenState::showFamilies() {
  std::vector<ListRows::Row> next;
  // While locked, the family data is not even watched, and the list is shown empty.
  const auto known = locked() ? std::nullopt : watch(cloudFamilyDataProvider).valueOr({});
  if (known)
    for (const CloudFamily& one : known->families)
      next.push_back({one.id, [one] { return QVariantMap{{"id", one.id}, {"name", one.name}}; }});
  familyRows.show(std::move(next));
}

// --- What the user does

Job<> CloudWorkspaceScreenState::write() {
  const auto workspace = store();
  // A second call during the first one's wait ends here. The store is tested first, so a call
  // without one does not leave writing set.
  if (!workspace || std::exchange(writing, true)) co_return;
  co_await openCloudEditor(*this, workspace, babyId());
  writing = false;
}

void CloudWorkspaceScreenState::open(const QString& id, bool draft) {
  if (!draft) return select(id);
  // A single copy is searched, because found and end() must belong to the same list.
  const auto drafts = data().drafts;
  const auto found = std::ranges::find_if(drafts, [&](const auto& one) { return one->journal.id == id; });
  // A draft of a family opens on its own screen. One without a family, or one not found, goes to
  // the editor by its id.
  if (found != drafts.end() && (*found)->journal.familyId)
    Navigator::instance().push(std::make_unique<CloudFamilyDraftScreenState>(scope, (*found)->journal));
  else if (const auto workspace = store())
    openCloudEditor(*this, workspace, {}, {.entryId = id});
}

void CloudWorkspaceScreenState::openFamily(const QString& id) {
  Navigator::instance().push(std::make_unique<CloudFamilyJournalScreenState>(scope, id));
}
void CloudWorkspaceScreenState::openFamilies() { CloudFamilyScreenState::open(); }
void CloudWorkspaceScreenState::openExports() { CloudExportScreenState::open(scope, babyId()); }
void CloudWorkspaceScreenState::openSync() { CloudSyncScreenState::open(); }
void CloudWorkspaceScreenState::sync() { holderOf(cloudSyncProvider).run(); }
