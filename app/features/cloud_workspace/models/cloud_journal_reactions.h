/*
 * Holds what is known of the reactions to an entry, and the kinds that can be read.
 */
#pragma once
#include <QStringList>

#include "core/json/json.h"

// Both fromMap() methods refuse any other kind, so a new one must be added here first.
inline const QStringList cloudReactions = {"hug", "grow", "love", "thanks"};

struct CloudJournalReactionItem {
  QString accountId, reaction;

  static CloudJournalReactionItem fromMap(const Json& map);
};

// How the family has reacted to an entry.
struct CloudJournalReactionSummary {
  QString viewerReaction;  // "" without one
  std::map<QString, qint64> counts;
  std::vector<CloudJournalReactionItem> items;

  static CloudJournalReactionSummary fromMap(const Json& map, const QString& entryId);
};
