/*
 * Cuts a search into words in lower case and looks for them in the text of an entry, lowered as
 * well; their order does not matter, and a word may be part of a longer one.
 */
#include "features/journal/models/journal_text_query.h"

#include <algorithm>

#include "features/journal/models/journal_rich_doc.h"

JournalTextQuery::JournalTextQuery(const QString& text)
    : words(text.toLower().simplified().split(' ', Qt::SkipEmptyParts)) {}

QString JournalTextQuery::searchText(const QString& body, const QString& milestone, const QString& extra) {
  return QStringList{JournalRichDoc::plainText(body), milestone, extra}.join('\n').toLower();
}

bool JournalTextQuery::allOccurIn(const QString& searchText) const {
  return std::ranges::all_of(words, [&](const QString& word) { return searchText.contains(word); });
}
