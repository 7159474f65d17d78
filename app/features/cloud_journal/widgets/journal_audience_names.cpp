/*
 * Resolves the ids of an audience to names and tells whether these are still being read or cannot
 * be had. The families and members are looked up afresh on each call, and the line of names,
 * reading and unavailable all rest on those two lookups. Each change also checks whether the
 * family is missing from a finished read, and if so asks for the families again.
 */
#include "features/cloud_journal/widgets/journal_audience_names.h"

QVariantMap journalAudience(const CloudJournal& entry, const QString& ownId) {
  if (!entry.familyId || entry.authorId != ownId) return {};
  return {{"family", *entry.familyId}, {"baby", entry.babyId}, {"readers", entry.readerIds}};
}

JournalAudienceNames::JournalAudienceNames() {
  connect(this, &ViewState::changed, this, &JournalAudienceNames::seekFamily);
}

// It may have been founded on another machine since the families were read.
void JournalAudienceNames::seekFamily() {
  const auto home = family();
  // The value holds an optional of its own: the outer test asks whether the families were read,
  // the inner one whether this family was among them.
  if (home.loading || !home.value || *home.value || audience.isEmpty()) return;
  const QString id = audience["family"].toString();
  // The id is stored before the refresh, so each further change finds it already sought. Without
  // this a family that stays missing would be asked for again after every read.
  if (std::exchange(sought, id) != id) refreshFamilies();
}

void JournalAudienceNames::setAudience(const QVariantMap& next) {
  if (next == audience) return;
  audience = next;
  emit changed();
}

AsyncValue<std::optional<CloudFamily>> JournalAudienceNames::family() {
  if (audience.isEmpty()) return {.value = std::optional<CloudFamily>()};
  return watch(cloudFamilyDataProvider).map([&](const auto& data) -> std::optional<CloudFamily> {
    if (data)
      for (const CloudFamily& one : data->families)
        if (one.id == audience["family"] && one.babyId == audience["baby"]) return one;
    return {};
  });
}
AsyncValue<std::vector<CloudFamilyMember>> JournalAudienceNames::members() {
  // With no single readers the line names only the family, so no member list is asked for.
  return watch(known.of(readers().isEmpty() ? QString() : audience["family"].toString()));
}

QString JournalAudienceNames::nameOf(const QString& accountId) {
  const auto read = members();
  const auto all = read.valueOr({});
  const auto found = std::ranges::find(all, accountId, &CloudFamilyMember::accountId);
  if (found != all.end()) return found->label();
  // Only a list that was read without error proves that somebody has left; until then the neutral
  // wording is used, with the first eight characters of the id.
  return AppText::translate(read.value && !read.error ? "已离开的成员 {0}" : "成员 {0}", {accountId.left(8)});
}

QString JournalAudienceNames::names() {
  if (audience.isEmpty()) return {};
  const auto shown = family().valueOr({});
  const QString name = shown ? shown->name : tr("原家庭");
  if (readers().isEmpty()) return AppText::translate("{0} · 全家可见", {name});
  QStringList people;
  for (const QString& id : readers()) people += nameOf(id);
  return name + " · " + people.join(AppText::translate("、"));
}

bool JournalAudienceNames::reading() {
  const auto home = family();
  const auto people = members();
  // What is already known stays valid during a refresh, so only a loading read that has no family
  // or no members yet counts.
  return (home.loading && !home.valueOr({})) || (people.loading && !people.value);
}
bool JournalAudienceNames::unavailable() {
  const auto home = family();
  return !reading() && (home.failed() || members().failed() || !home.valueOr({}));
}
