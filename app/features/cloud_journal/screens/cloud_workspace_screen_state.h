#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_journal/screens/cloud_reading_page_state.h"
#include "features/cloud_journal/widgets/cloud_browse.h"
#include "features/journal/widgets/journal_calendar.h"

// The memories of an account in the cloud, baby by baby: the entries as a timeline or month by month, the
// drafts and the recycle bin. An entry opens beside the list, or in its place.
class CloudWorkspaceScreenState : public CloudReadingPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(bool inMemoriesTab MEMBER inMemoriesTab CONSTANT)
  Q_PROPERTY(bool gone READ gone NOTIFY changed)  // what was selected was erased for good

  Q_PROPERTY(bool enabled READ enabled NOTIFY changed)
  Q_PROPERTY(QString notice READ notice NOTIFY changed)
  Q_PROPERTY(QVariantList babies READ babies NOTIFY changed)  // { value, label }
  Q_PROPERTY(QString baby READ babyId WRITE setBaby NOTIFY changed)
  Q_PROPERTY(QString babyName READ babyName NOTIFY changed)
  Q_PROPERTY(bool ownsBaby READ ownsBaby NOTIFY changed)
  Q_PROPERTY(int thisMonth MEMBER thisMonth NOTIFY listed)
  Q_PROPERTY(int withMedia MEMBER withMedia NOTIFY listed)
  Q_PROPERTY(int milestones MEMBER milestones NOTIFY listed)
  Q_PROPERTY(int pending READ pending NOTIFY changed)
  Q_PROPERTY(int conflicts READ conflicts NOTIFY changed)
  Q_PROPERTY(int blocked READ blocked NOTIFY changed)

  // What is looked for concerns the lists alone: nothing else is worked out anew with each letter of a
  // search.
  Q_PROPERTY(Section section MEMBER section WRITE setSection NOTIFY listed)
  Q_PROPERTY(int filter READ filter WRITE setFilter NOTIFY listed)
  Q_PROPERTY(View view MEMBER view WRITE setView NOTIFY listed)
  Q_PROPERTY(bool narrowed READ narrowed NOTIFY listed)
  Q_PROPERTY(int total MEMBER total NOTIFY listed)  // in this section, before anything is looked for
  Q_PROPERTY(CloudBrowse* browse READ browsing CONSTANT)
  Q_PROPERTY(ListRows* items READ items CONSTANT)
  Q_PROPERTY(ListRows* orphans READ orphans CONSTANT)  // of babies that the workspace does not have
  Q_PROPERTY(JournalCalendar* calendar READ calendar CONSTANT)

  Q_PROPERTY(ListRows* families READ families CONSTANT)  // { id, name }

 public:
  enum Section { Journal, Drafts, Trash };
  Q_ENUM(Section)
  enum Filter { All, Diary, Media, Milestones };
  Q_ENUM(Filter)
  enum View { Timeline, Wall };
  Q_ENUM(View)

  explicit CloudWorkspaceScreenState(const QString& scope, const QString& baby = {},
                                     bool inMemoriesTab = false, Section section = Journal);

  CloudBrowse* browsing() { return &browse; }
  ListRows* items() { return &itemRows; }      // see CloudEntryRow
  ListRows* orphans() { return &orphanRows; }  // the same
  ListRows* families() { return &familyRows; }
  JournalCalendar* calendar() { return &wall; }

  void setBaby(const QString& id);
  void setSection(Section wanted);
  void setFilter(int wanted);
  void setView(View wanted);
  Q_INVOKABLE void showAll();
  Q_INVOKABLE void showOnWall(const QString& month);

  Q_INVOKABLE Job<> write();
  Q_INVOKABLE void open(const QString& id, bool draft);
  Q_INVOKABLE void openFamily(const QString& id);
  Q_INVOKABLE void openFamilies();
  Q_INVOKABLE void openSync();
  Q_INVOKABLE void openExports();
  Q_INVOKABLE void sync();

 signals:
  void listed();

 private:
  using Entries = std::vector<std::shared_ptr<const CloudReplica>>;

  bool enabled() { return data().status.enabled; }
  bool gone() { return erasedIds().contains(selected); }
  QString notice();
  QVariantList babies();
  std::optional<CloudBaby> shownBaby();
  QString babyId();
  QString babyName();
  bool ownsBaby();
  int pending() { return data().pending(); }
  int conflicts() { return data().conflicts(); }
  int blocked() { return data().blocked(); }
  int filter() const { return kind; }
  bool narrowed() const { return browse.narrowed() || kind != All; }

  void showAnew();
  void sortOut();
  void count();
  void showLists();  // as what is looked for
  void showEntries(const Entries& all);
  QVariantMap entryRow(const CloudReplica& entry, bool namesMonth);
  void showWall();
  void showDrafts();
  void showOrphans();
  void showFamilies();
  bool matches(const CloudJournal& entry) const;  // in any month

  const bool inMemoriesTab;
  QString chosenBaby;
  Section section;
  Filter kind = All;
  View view = Timeline;
  QString wallMonth;
  Entries journal, trash;  // of the baby
  int thisMonth = 0, withMedia = 0, milestones = 0, total = 0;
  bool writing = false;
  CloudBrowse browse;
  ListRows itemRows, orphanRows, familyRows;
  JournalCalendar wall;
};
