#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/journal/models/journal_search_texts.h"
#include "features/journal/models/journal_text_query.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/widgets/journal_calendar.h"

// The saved entries: as a timeline or month by month, all of them or those that are looked for.
class JournalScreenState : public ScreenState {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString title READ title NOTIFY changed)  // of the page; none where it is the journal itself
  Q_PROPERTY(QString elsewhere READ elsewhere NOTIFY changed)  // where to find those that are not here
  Q_PROPERTY(QString babyName READ babyName NOTIFY changed)
  Q_PROPERTY(bool loading READ loading NOTIFY changed)
  Q_PROPERTY(bool unread READ unread NOTIFY changed)  // all entries, or some
  Q_PROPERTY(int total READ total NOTIFY changed)
  Q_PROPERTY(int thisMonth READ thisMonth NOTIFY changed)
  Q_PROPERTY(int photos READ photos NOTIFY changed)
  Q_PROPERTY(int milestones READ milestones NOTIFY changed)
  Q_PROPERTY(int drafts READ drafts NOTIFY changed)
  Q_PROPERTY(bool draftsUnread READ draftsUnread NOTIFY changed)

  Q_PROPERTY(QString search MEMBER search WRITE setSearch NOTIFY changed)
  Q_PROPERTY(int filter READ filter WRITE setFilter NOTIFY changed)
  Q_PROPERTY(QString month MEMBER month WRITE setMonth NOTIFY changed)  // of the timeline; none for all
  Q_PROPERTY(QVariantList months MEMBER months NOTIFY monthsChanged)
  Q_PROPERTY(bool narrowed READ narrowed NOTIFY changed)
  Q_PROPERTY(View view MEMBER view WRITE setView NOTIFY changed)

  Q_PROPERTY(QString selected MEMBER selected NOTIFY changed)  // the id of the entry that is read, or none
  Q_PROPERTY(ScreenState* reading READ reading NOTIFY changed)

  Q_PROPERTY(ListRows* entries READ entries CONSTANT)
  Q_PROPERTY(JournalCalendar* calendar READ calendar CONSTANT)

 public:
  enum Filter { All, Diary, Photos, Videos, Milestones };
  Q_ENUM(Filter)
  enum View { Timeline, Wall };
  Q_ENUM(View)

  JournalScreenState();

  ListRows* entries() { return &rows; }  // { id, date, kind, title, milestone, media, count }
  JournalCalendar* calendar() { return &wall; }

  void setSearch(const QString& text);
  void setFilter(int filter);
  void setMonth(const QString& month);
  void setView(View view);
  Q_INVOKABLE void showAll();
  Q_INVOKABLE void showOnWall(const QString& month);

  Q_INVOKABLE Job<> write();
  Q_INVOKABLE void writeOn(QDate day);
  Q_INVOKABLE void select(const QString& id);
  Q_INVOKABLE Job<> remove(QString id);  // into the recycle bin, if the user agrees
  Q_INVOKABLE void openKeepsake();       // of the active month, with all its entries
  Q_INVOKABLE void openDrafts();
  Q_INVOKABLE void retry() { refreshJournal(); }

 signals:
  void monthsChanged();

 protected:
  virtual QString title() { return {}; }
  virtual QString elsewhere() { return {}; }
  // Those that the page is about.
  virtual const Records<JournalEntry> saved() { return watch(journalEntriesProvider).valueOr({}).entries; }
  void showEntries();

 private:
  ScreenState* reading() const { return detail.get(); }
  QString babyName();
  bool loading();
  bool unread() { return hasUnread(watch(journalEntriesProvider)); }
  int total() { return int(saved().size()); }
  int thisMonth();
  int photos();
  int milestones();
  int drafts() { return int(watch(journalDraftsProvider).valueOr({}).entries.size()); }
  bool draftsUnread() { return hasUnread(watch(journalDraftsProvider)); }
  int filter() const { return kind; }
  bool narrowed() const { return !search.trimmed().isEmpty() || !month.isEmpty() || kind != All; }

  bool matches(const JournalEntry& entry) const;  // the search and the filter
  QString activeMonth();                          // of the wall and the keepsake
  void showMonths();
  void showTimeline(const Records<JournalEntry>& found);
  void showWall(const Records<JournalEntry>& found);

  QString search, month, wallMonth;
  JournalTextQuery query;
  JournalSearchTexts<JournalEntry> texts;
  Filter kind = All;
  View view = Timeline;
  QVariantList months;  // kept: a view asks for the list anew with each of its values
  bool writing = false;
  QString selected;
  std::unique_ptr<ScreenState> detail;
  ListRows rows;
  JournalCalendar wall;
};
