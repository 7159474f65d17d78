#pragma once
#include <QStringList>

// What somebody looks for in a list of entries: each word of it must occur.
class JournalTextQuery {
 public:
  explicit JournalTextQuery(const QString& text = {});

  // What is searched of an entry; `extra` is its date. Work it out once for each entry, not at each key.
  static QString searchText(const QString& body, const QString& milestone, const QString& extra);
  bool matches(const auto& entry) const { return words.isEmpty() || allOccurIn(entry.searchText()); }

 private:
  bool allOccurIn(const QString& searchText) const;

  QStringList words;
};
