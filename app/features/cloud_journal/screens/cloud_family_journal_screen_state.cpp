/*
 * Prepares the two lists of a family's page: the entries it shares and the drafts the user has
 * begun for it. A change of the page or of either browse runs showLists(), which rebuilds both
 * lists from the workspace data and then emits listed. Filters are applied during that pass, while
 * the months, authors and visible ids are gathered before them, so the choices do not shrink with
 * the result. write() asks the service about the family before it opens the editor.
 */
#include "features/cloud_journal/screens/cloud_family_journal_screen_state.h"

#include "core/navigation/navigator.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/widgets/cloud_error.h"
#include "features/cloud_family/services/cloud_family_api.h"
#include "features/cloud_journal/screens/cloud_family_draft_screen_state.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/journal/models/journal_month.h"

CloudFamilyJournalScreenState::CloudFamilyJournalScreenState(const QString& scope, const QString& familyId)
    : CloudReadingPageState(scope), familyId(familyId) {
  for (auto* const one : {&browse, &draftBrowse})
    connect(one, &CloudBrowse::changed, this, &CloudFamilyJournalScreenState::showLists);
  // showShared() emits changed in its turn, so the two call each other. It does so only when
  // visible or writers differ; the second pass finds them equal and the circle ends.
  connect(this, &ScreenState::changed, this, &CloudFamilyJournalScreenState::showLists);
  connect(&AppLifecycle::instance(), &AppLifecycle::resumed, this, [this] {
    // Coming back to the app is not a wish of the reader, so readingFamily() hides this reload as
    // long as the family is known.
    asked = false;
    refreshFamilies();
  });
  showLists();
}

// --- The family

FamilyLoad CloudFamilyJournalScreenState::readingFamily() {
  const auto load = FamilyLoad::of(watch(cloudFamilyDataProvider));
  return isMember() && !asked ? FamilyLoad() : load;
}
std::optional<CloudFamily> CloudFamilyJournalScreenState::family() {
  // While the page is locked no family is given, so canWrite(), name() and shared() come out false
  // or empty along with it.
  const auto known = locked() ? std::nullopt : watch(cloudFamilyDataProvider).valueOr({});
  if (!known) return {};
  const auto found = std::ranges::find(known->families, familyId, &CloudFamily::id);
  return found == known->families.end() ? std::nullopt : std::optional(*found);
}

QString CloudFamilyJournalScreenState::ownId() {
  const auto workspace = store();
  return workspace ? workspace->scope.accountId : QString();
}

QString CloudFamilyJournalScreenState::nameOf(const QString& accountId) {
  if (accountId == ownId()) return tr("我");
  const auto known = watch(members.of(familyId)).valueOr({});
  const auto found = std::ranges::find(known, accountId, &CloudFamilyMember::accountId);
  // Used until the members have been read, and for an account that is not among them: the first 8
  // characters of its id stand for the name.
  return found == known.end() ? AppText::translate("成员 {0}", {accountId.left(8)}) : found->label();
}

// --- What it reads

CloudFamilyJournalScreenState::Entries CloudFamilyJournalScreenState::shared() {
  Entries all;
  const auto home = family();
  if (!home) return all;
  const auto erased = erasedIds();
  const QString own = ownId();
  for (const auto& replica : data().entries) {
    const CloudJournal& entry = replica->desired;
    // Empty readerIds mean the whole family. With readers a and b, the entry is listed for a, b
    // and its author, and for no other member.
    const bool readable = entry.authorId == own || entry.readerIds.isEmpty() || entry.readerIds.contains(own);
    if (entry.familyId == home->id && entry.babyId == home->babyId && !entry.deletedAt &&
        entry.kind != "mother" && readable && !erased.contains(entry.id))
      all.push_back(replica);
  }
  return all;
}

bool CloudFamilyJournalScreenState::matches(const CloudJournal& entry) const {
  // Compares two yes-or-no answers: WholeFamily (true) fits an entry without named readers (true),
  // SomeMembers (false) fits one that names them (false).
  const bool fits = audience == Everybody || (audience == WholeFamily) == entry.readerIds.isEmpty();
  return fits && (author.isEmpty() || entry.authorId == author) && browse.isOfMonth(entry) &&
         browse.finds(entry);
}

void CloudFamilyJournalScreenState::showLists() {
  // Has to come before showShared(), which searches through browse in matches().
  browse.prepare(data().entries);
  showShared();
  showDrafts();
  emit listed();
}

// An entry that is the first of its month names it.
void CloudFamilyJournalScreenState::showShared() {
  const CloudSyncStatus status = data().status;
  const QString own = ownId();
  std::vector<ListRows::Row> next;
  QStringList months;
  QSet<QString> all;
  QStringList authors;
  QHash<QString, QString> names;
  QString last;
  for (const auto& replica : shared()) {
    const CloudJournal& entry = replica->desired;
    all += entry.id;
    if (!names.contains(entry.authorId)) {
      authors += entry.authorId;
      names[entry.authorId] = nameOf(entry.authorId);
    }
    const QString month = entry.eventDate.left(7);
    // Looks only at the month before, so it counts on entries sorted by date: 2024-05, 2024-05,
    // 2024-04 give two months.
    if (months.isEmpty() || months.last() != month) months += month;
    if (!matches(entry)) continue;
    // last moves only with entries that passed matches(). If the first entry of May is filtered
    // out, the next one shown carries the name of the month.
    const bool first = std::exchange(last, month) != month;
    // The row is built when the list asks for it, after this function has returned. The copied
    // shared pointer keeps the entry alive until then.
    next.push_back({entry.id, [=, name = names[entry.authorId]] {
                      QVariantMap row = cloudEntryRow(*replica, status, own);
                      row["author"] = name;
                      if (first) row["month"] = journalMonthLabel(month);
                      return row;
                    }});
  }
  browse.offerMonths(months);
  itemRows.show(std::move(next));
  const bool same = visible == all && writers == authors;
  visible = all;
  writers = authors;
  // visible and writers must be stored before this: the signal runs showLists() again at once,
  // which would otherwise see the same difference without end.
  if (!same) emit changed();
}

QVariantList CloudFamilyJournalScreenState::authors() {
  QStringList ids = writers;
  // The user's own id is taken out here and comes back below with its own label, right after the
  // option for all authors.
  const bool wrote = ids.removeOne(ownId());
  // The chosen author stays among the options even when nothing by him is left, so that the choice
  // can still be seen and undone.
  if (!author.isEmpty() && author != ownId() && !ids.contains(author)) ids += author;

  const auto option = [](const QString& id, const QString& label) {
    return QVariantMap{{"value", id}, {"label", label}};
  };
  QVariantList options{option({}, tr("全部作者"))};
  if (wrote || (!author.isEmpty() && author == ownId())) options += option(ownId(), tr("我写的"));
  for (const QString& id : ids) options += option(id, nameOf(id));
  return options;
}

void CloudFamilyJournalScreenState::setView(View wanted) {
  view = wanted;
  select({});
  emit changed();
}
void CloudFamilyJournalScreenState::setAuthor(const QString& id) {
  author = id;
  // Emits changed although the property notifies through listed: changed runs showLists(), which
  // rebuilds the rows and then emits listed. setAudience() works the same way.
  emit changed();
}
void CloudFamilyJournalScreenState::setAudience(int wanted) {
  audience = wanted;
  emit changed();
}
void CloudFamilyJournalScreenState::showAll() {
  select({});
  author.clear();
  audience = Everybody;
  // Comes last, so that a rebuild set off by it finds author and audience already reset.
  browse.clear();
}

// --- What the user has begun to write for it

void CloudFamilyJournalScreenState::showDrafts() {
  const auto home = family();
  const auto erased = erasedIds();
  const QString own = ownId();
  std::vector<ListRows::Row> next;
  QStringList months;
  for (const auto& draft : data().drafts) {
    const CloudJournal& entry = draft->journal;
    // Unlike shared(), this works without a known family, so drafts remain in reach of a user who
    // has left it. The baby is compared only when the family is known.
    if (entry.authorId != own || entry.familyId != familyId || (home && entry.babyId != home->babyId) ||
        entry.kind == "mother" || entry.deletedAt || erased.contains(entry.id))
      continue;
    // Taken before the filter, so months that the present choice hides can still be chosen.
    months += entry.eventDate.left(7);
    if (draftBrowse.isOfMonth(entry) && draftBrowse.finds(entry))
      next.push_back({entry.id, [draft] {
                        QVariantMap row = cloudDraftRow(*draft);
                        row["details"] = draft->journal.eventDate + " · " + tr("草稿保存在此设备");
                        return row;
                      }});
  }
  draftBrowse.offerMonths(months);
  draftRows.show(std::move(next));
}

void CloudFamilyJournalScreenState::openDraft(const QString& id) {
  for (const auto& draft : data().drafts)
    if (draft->journal.id == id) {
      Navigator::instance().push(std::make_unique<CloudFamilyDraftScreenState>(scope, draft->journal));
      return;
    }
}

// The service is asked first: whoever may only read by now would write in vain.
Job<> CloudFamilyJournalScreenState::write() {
  const auto home = family();
  const auto workspace = store();
  if (working() || !workspace || !home || !home->canWrite()) co_return;
  const auto work = startWork();
  try {
    const auto now = co_await writableFamily(cloud(), familyId, home->babyId);
    // No answer means the rights known here are out of date, so the families are read again before
    // require() ends the attempt with an error.
    if (!now) refreshFamilies();
    require(now.has_value(), "read_only");
    if (route()->top())  // else the user has gone on to something else meanwhile
      openCloudEditor(*this, workspace, now->babyId, {.family = now});
  } catch (const std::exception& failure) {
    // If the page was locked during the wait, the error is dropped.
    if (!locked()) cloudError(*this, failure);
  }
}

void CloudFamilyJournalScreenState::refresh() {
  // Set before the reload, so that readingFamily() shows its progress this time.
  asked = true;
  refreshFamilies();
}

void CloudFamilyJournalScreenState::sync() {
  holderOf(cloudSyncProvider).run();
  refresh();
}
