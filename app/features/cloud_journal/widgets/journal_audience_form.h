/*
 * State of the form in which an author picks a mode, a family and single readers for an entry. The
 * page passes in the entry with its selection, limits what is on offer, and can read the selection
 * back when the user has edited it. Everything else that the view sees is derived from that
 * selection and from the families and members read.
 */
#pragma once
#include "core/navigation/screen_state.h"
#include "core/state/list_rows.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/widgets/family_load.h"
#include "features/cloud_journal/models/journal_audience.h"

// Where an author chooses who may read an entry. JournalAudienceFields shows it.
class JournalAudienceForm : public ViewState {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("made by the state of a page")
  Q_PROPERTY(int mode READ mode WRITE setMode NOTIFY changed)
  Q_PROPERTY(bool allowPrivate READ mayBePrivate NOTIFY changed)
  Q_PROPERTY(FamilyLoad readingFamilies READ readingFamilies NOTIFY changed)
  Q_PROPERTY(
      ListRows* families READ families CONSTANT)  // that the entry can be shared with: { value, label }
  Q_PROPERTY(QString family READ family WRITE setFamily NOTIFY changed)  // the chosen one, or none
  Q_PROPERTY(QString familyName READ familyName NOTIFY changed)
  Q_PROPERTY(FamilyLoad readingMembers READ readingMembers NOTIFY changed)
  Q_PROPERTY(ListRows* people READ people CONSTANT)  // { id, title, details, chosen }
  Q_PROPERTY(int chosen READ chosen NOTIFY changed)

 public:
  // The values are cast to and from JournalAudienceMode as plain integers, so both enums must keep
  // the same order.
  enum Mode { Private, Family, Selected };  // as JournalAudienceMode
  Q_ENUM(Mode)

  JournalAudienceForm();

  void show(const CloudJournal& of, const JournalAudienceSelection& choice);
  const JournalAudienceSelection& selection() const { return choice; }
  // Without someFamilies the list of families is empty. The current choice is not altered, even if
  // it no longer fits.
  void offer(bool someFamilies, bool privacy);

  Q_INVOKABLE void toggle(const QString& accountId);
  Q_INVOKABLE void readAgain() { refreshFamilies(); }

 signals:
  // Comes after changed, and only if the choice really differs; show() does not emit it.
  void edited();  // by the user

 private:
  int mode() const { return int(choice.mode); }
  void setMode(int wanted);
  bool mayBePrivate() const { return allowPrivate; }
  FamilyLoad readingFamilies();
  ListRows* families() { return &familyRows; }
  QString family();
  void setFamily(const QString& id);
  QString familyName();
  FamilyLoad readingMembers();
  ListRows* people() { return &peopleRows; }
  // Counts departed members too, as their ids stay in the choice until they are unticked.
  int chosen() const { return int(choice.readerIds.size()); }

  std::vector<CloudFamily> eligible();
  // Empty if the stored family is not eligible; the id itself stays in the choice, and selection()
  // still returns it.
  std::optional<CloudFamily> chosenFamily();
  const AsyncValue<std::vector<CloudFamilyMember>> members();
  void edit(const JournalAudienceSelection& next);
  void showRows();
  std::vector<ListRows::Row> personRows();

  CloudJournal entry;
  JournalAudienceSelection choice;
  bool offersFamilies = true, allowPrivate = true;
  FamilyMembersNotifier known;
  ListRows familyRows, peopleRows;
};
