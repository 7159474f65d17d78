/*
 * Reads the reactions to one entry: the viewer's own, a count for each kind, and the single
 * reactions with their accounts. A kind outside cloudReactions fails the whole summary, wherever
 * it appears.
 */
#include "features/cloud_workspace/models/cloud_journal_reactions.h"

#include "core/cloud/cloud_map.h"

CloudJournalReactionItem CloudJournalReactionItem::fromMap(const Json& map) {
  const CloudMap from(map);
  CloudJournalReactionItem item{.accountId = from.id("account_id"), .reaction = from.text("reaction")};
  // The time must be readable, but it is not kept.
  from.require(cloudReactions.contains(item.reaction) && Instant::parse(from.text("updated_at")));
  return item;
}

CloudJournalReactionSummary CloudJournalReactionSummary::fromMap(const Json& map, const QString& entryId) {
  const CloudMap from(map);
  from.require(from.text("entry_id") == entryId);
  CloudJournalReactionSummary summary{.viewerReaction = from.text("viewer_reaction")};
  from.require(summary.viewerReaction.isEmpty() || cloudReactions.contains(summary.viewerReaction));
  const CloudMap counts(from.object("counts"));
  // A kind that the service does not list gets no key in `counts`, so look it up with find()
  // rather than at().
  for (const auto& [reaction, count] : from.object("counts").items()) {
    from.require(cloudReactions.contains(QString::fromStdString(reaction)));
    summary.counts[QString::fromStdString(reaction)] = counts.integer(reaction.c_str(), 0);
  }
  for (const Json& item : from.list("items", 200))
    summary.items.push_back(CloudJournalReactionItem::fromMap(item));
  return summary;
}
