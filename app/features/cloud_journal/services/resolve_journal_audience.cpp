/*
 * Checks a choice of readers against the family service and puts the outcome into words. A private
 * choice needs no request, a whole family needs the family, and selected readers need its member
 * list too. summary() relies on the family and members filled in on that way.
 */
#include "features/cloud_journal/services/resolve_journal_audience.h"

#include "core/l10n/app_text.h"
#include "features/cloud_family/providers/cloud_family_provider.h"
#include "features/cloud_family/services/cloud_family_api.h"

static constexpr qsizetype mostReaders = 100;

Job<ResolvedJournalAudience> resolveJournalAudience(CloudSignIn& cloud, CloudJournal entry,
                                                    JournalAudienceSelection selection) {
  cloud.guard();
  require(selection.complete(), "journal_readers_required");
  ResolvedJournalAudience resolved{.selection = selection, .family = {}, .members = {}};
  if (selection.isPrivate()) co_return resolved;
  require(entry.kind != "mother", "read_only");

  resolved.family = co_await writableFamily(cloud, *selection.familyId, entry.babyId);
  require(resolved.family.has_value(), "journal_readers_changed");
  if (selection.mode == JournalAudienceMode::Family) co_return resolved;

  const auto members = co_await familyMembers(cloud, resolved.family->id);
  std::ranges::copy_if(members, std::back_inserter(resolved.members), [&](const CloudFamilyMember& member) {
    return member.accountId != entry.authorId && selection.readerIds.contains(member.accountId);
  });
  // The counts differ when a chosen reader has left: three ids and two members found fail. The
  // author's own id among the readers fails too, as the copy above skips the author.
  require(selection.readerIds.size() <= mostReaders &&
              resolved.members.size() == size_t(selection.readerIds.size()),
          "journal_readers_changed");
  co_return resolved;
}

QString ResolvedJournalAudience::summary() const {
  if (!family) return AppText::translate("只有你可以查看这篇日记及其中的照片、视频。");
  if (selection.mode == JournalAudienceMode::Family)
    return AppText::translate("「{0}」的当前及以后加入的成员可以查看这篇日记及其影像。", {family->name});
  QStringList names;
  for (const auto& member : members) names += member.label();
  return AppText::translate("仅分享给：{0}。其他家人无法查看这篇日记及其影像。",
                            {names.join(AppText::translate("、"))});
}

std::function<QString()> audienceFailure(const std::exception& failure) {
  if (const auto* told = dynamic_cast<const CloudFailure*>(&failure)) {
    if (told->code == "journal_readers_changed") refreshFamilies();
    // The closure holds a copy, since the exception itself is gone by the time the page asks; the
    // text is made anew with each call.
    return [told = *told] { return told.message(); };
  }
  qWarning("the readers of an entry were not stored: %s", typeid(failure).name());
  return [] { return AppText::translate("可见范围未保存，请重试。"); };
}
