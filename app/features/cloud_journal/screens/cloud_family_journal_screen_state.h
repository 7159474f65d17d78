#pragma once
#include "core/state/list_rows.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/widgets/family_load.h"
#include "features/cloud_journal/screens/cloud_reading_page_state.h"
#include "features/cloud_journal/widgets/cloud_browse.h"

// What a family reads together, and what the user has begun to write for it.
class CloudFamilyJournalScreenState : public CloudReadingPageState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("")
  Q_PROPERTY(FamilyLoad readingFamily READ readingFamily NOTIFY changed)
  Q_PROPERTY(bool member READ isMember NOTIFY changed)  // the account still belongs to it
  Q_PROPERTY(bool canWrite READ canWrite NOTIFY changed)
  Q_PROPERTY(QString name READ name NOTIFY changed)
  Q_PROPERTY(bool gone READ gone NOTIFY changed)  // what was selected is not read here any more

  Q_PROPERTY(View view MEMBER view WRITE setView NOTIFY changed)
  Q_PROPERTY(CloudBrowse* browse READ browsing CONSTANT)
  Q_PROPERTY(QString author MEMBER author WRITE setAuthor NOTIFY listed)  // an id, or none
  Q_PROPERTY(QVariantList authors READ authors NOTIFY changed)            // { value, label }
  Q_PROPERTY(int audience MEMBER audience WRITE setAudience NOTIFY listed)
  Q_PROPERTY(bool narrowed READ narrowed NOTIFY listed)
  Q_PROPERTY(ListRows* items READ items CONSTANT)  // see CloudEntryRow

  Q_PROPERTY(CloudBrowse* draftBrowse READ browsingDrafts CONSTANT)
  Q_PROPERTY(bool draftsNarrowed READ draftsNarrowed NOTIFY listed)
  Q_PROPERTY(ListRows* drafts READ drafts CONSTANT)  // the same

 public:
  enum View { Shared, Drafts };
  Q_ENUM(View)
  enum Audience { Everybody, WholeFamily, SomeMembers };
  Q_ENUM(Audience)

  CloudFamilyJournalScreenState(const QString& scope, const QString& familyId);

  CloudBrowse* browsing() { return &browse; }
  CloudBrowse* browsingDrafts() { return &draftBrowse; }
  ListRows* items() { return &itemRows; }
  ListRows* drafts() { return &draftRows; }

  void setView(View wanted);
  void setAuthor(const QString& id);
  void setAudience(int wanted);
  Q_INVOKABLE void showAll();
  Q_INVOKABLE void showAllDrafts() { draftBrowse.clear(); }

  Q_INVOKABLE Job<> write();
  Q_INVOKABLE void openDraft(const QString& id);
  Q_INVOKABLE void refresh();
  Q_INVOKABLE void sync();

 signals:
  void listed();  // the lists are new, also when only something else is looked for

 private:
  using Entries = std::vector<std::shared_ptr<const CloudReplica>>;

  FamilyLoad readingFamily();
  std::optional<CloudFamily> family();
  bool isMember() { return family().has_value(); }
  bool canWrite() { return isMember() && family()->canWrite(); }
  QString name() { return isMember() ? family()->name : QString(); }
  bool gone() const { return !selected.isEmpty() && !visible.contains(selected); }
  QVariantList authors();
  bool narrowed() const { return browse.narrowed() || !author.isEmpty() || audience != Everybody; }
  bool draftsNarrowed() const { return draftBrowse.narrowed(); }

  QString ownId();
  QString nameOf(const QString& accountId);
  Entries shared();
  bool matches(const CloudJournal& entry) const;
  void showLists();
  void showShared();
  void showDrafts();

  const QString familyId;
  bool asked = false;  // by the reader, to read the family again: else nothing moves meanwhile
  View view = Shared;
  QString author;
  int audience = Everybody;
  CloudBrowse browse, draftBrowse;
  ListRows itemRows, draftRows;
  QSet<QString> visible;  // all that the family reads, before anything is looked for
  QStringList writers;    // of that, the latest first
  FamilyMembersNotifier members;
};
