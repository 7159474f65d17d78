/*
 * Holds an entry and the audience being chosen for it, and derives from them the families and
 * people on offer. The page's choice and the user's edits both end in the changed signal, on which
 * the two row lists are built anew. A stored family id has effect only while that family is
 * eligible, and the members are read for that family alone. User actions work on a copy of the
 * choice and hand it to one common step that compares, stores and announces it.
 */
#include "features/cloud_journal/widgets/journal_audience_form.h"

// Others, or other machines, may have changed the families since they were last looked at.
JournalAudienceForm::JournalAudienceForm() {
  if (read(cloudFamilyDataProvider).value) refreshFamilies();
  connect(this, &ViewState::changed, this, &JournalAudienceForm::showRows);
}

void JournalAudienceForm::show(const CloudJournal& of, const JournalAudienceSelection& selection) {
  // Handing back the selection that the form already has does nothing, and a new one is not
  // announced as an edit by the user.
  if (entry == of && choice == selection) return;
  entry = of;
  choice = selection;
  emit changed();
}

void JournalAudienceForm::offer(bool someFamilies, bool privacy) {
  if (offersFamilies == someFamilies && allowPrivate == privacy) return;
  offersFamilies = someFamilies;
  allowPrivate = privacy;
  emit changed();
}

// --- The families

FamilyLoad JournalAudienceForm::readingFamilies() {
  const auto read = watch(cloudFamilyDataProvider);
  if (read.failed()) return {false, tr("暂时无法读取家庭，仍可选择仅自己。")};
  // A refresh in the background is not reported while there are families to choose from.
  return {read.loading && eligible().empty(), {}};
}

std::vector<CloudFamily> JournalAudienceForm::eligible() {
  const auto read = watch(cloudFamilyDataProvider);
  // A failed read offers no family at all, which also leaves the chosen family empty.
  const auto data = read.failed() ? std::nullopt : read.valueOr({});
  std::vector<CloudFamily> some;
  if (data && offersFamilies)
    std::ranges::copy_if(data->families, std::back_inserter(some), [&](const CloudFamily& one) {
      // The user must be allowed to write there, and the family must be that of the entry's baby.
      return one.canWrite() && one.babyId == entry.babyId;
    });
  return some;
}

std::optional<CloudFamily> JournalAudienceForm::chosenFamily() {
  for (const CloudFamily& one : eligible())
    if (one.id == choice.familyId) return one;
  return {};
}
QString JournalAudienceForm::family() {
  const auto one = chosenFamily();
  return one ? one->id : QString();
}
QString JournalAudienceForm::familyName() {
  const auto one = chosenFamily();
  return one ? one->name : QString();
}

// --- Their members

const AsyncValue<std::vector<CloudFamilyMember>> JournalAudienceForm::members() {
  // An empty id stands for no family; names are needed only when single readers are picked.
  return watch(known.of(mode() == Selected ? family() : QString()));
}

FamilyLoad JournalAudienceForm::readingMembers() {
  const auto read = members();
  if (read.failed()) return {false, tr("无法读取成员，请重新读取后再选择。")};
  return {read.loading && !read.value, {}};
}

// Who has left the family stands there until the author takes him off.
std::vector<ListRows::Row> JournalAudienceForm::personRows() {
  const auto read = members();
  if (!read.value || read.failed() || mode() != Selected) return {};
  std::vector<ListRows::Row> rows;
  // Starts with all chosen ids and loses those found among the members; the rest have left. With a
  // and b chosen and a and c in the family, the rows are a ticked, c unticked, then b as a
  // departed member.
  QStringList gone = choice.readerIds;
  for (const auto& member : *read.value) {
    // The author is not offered as a reader of his own entry.
    if (member.accountId == entry.authorId) continue;
    gone.removeOne(member.accountId);
    rows.push_back({member.accountId, [member, chosen = choice.readerIds.contains(member.accountId)] {
                      return QVariantMap{{"id", member.accountId},
                                         {"title", member.label()},
                                         {"details", familyRoleLabel(member.role)},
                                         {"chosen", chosen}};
                    }});
  }
  for (const QString& id : gone)
    rows.push_back({id, [id] {
                      return QVariantMap{{"id", id},
                                         {"title", AppText::translate("已离开的成员 {0}", {id.left(8)})},
                                         {"details", tr("请取消勾选后再保存")},
                                         {"chosen", true}};
                    }});
  return rows;
}

void JournalAudienceForm::showRows() {
  std::vector<ListRows::Row> next;
  for (const CloudFamily& one : eligible())
    next.push_back({one.id, [one] { return QVariantMap{{"value", one.id}, {"label", one.name}}; }});
  familyRows.show(std::move(next));
  peopleRows.show(personRows());
}

// --- What the author does

void JournalAudienceForm::edit(const JournalAudienceSelection& next) {
  if (next == choice) return;
  choice = next;
  emit changed();
  emit edited();
}

void JournalAudienceForm::setMode(int wanted) {
  auto next = choice;
  next.mode = JournalAudienceMode(wanted);
  const auto offered = eligible();
  // Without an eligible family the first one on offer is taken, whatever the mode. The ticked
  // readers are kept, so going from Selected to Family and back does not lose them.
  if (family().isEmpty() && !offered.empty()) next.familyId = offered.front().id;
  edit(next);
}

void JournalAudienceForm::setFamily(const QString& id) {
  auto next = choice;
  next.familyId = id;
  // The readers were picked from the former family's members and mean nothing in another.
  next.readerIds.clear();
  edit(next);
}

void JournalAudienceForm::toggle(const QString& accountId) {
  auto next = choice;
  if (!next.readerIds.removeOne(accountId)) next.readerIds += accountId;
  // Sorted, so that the same people give the same list in whatever order they were ticked; ticking
  // b then a equals a then b.
  next.readerIds.sort();
  edit(next);
}
