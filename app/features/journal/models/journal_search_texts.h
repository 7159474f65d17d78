#pragma once
#include <QDeadlineTimer>
#include <QTimer>

#include "core/db/records.h"

// Has entries work out what a search looks through before somebody searches, a few at a time: for thousands
// of them together, the first letter would hold up the window.
template<class Entry>
class JournalSearchTexts {
 public:
  JournalSearchTexts() {
    turn.callOnTimeout([this] { workOut(); });
  }

  void prepare(const Records<Entry>& all) {
    if (all.isSharedWith(entries)) return;
    entries = all;
    next = 0;
    turn.start(0);
  }

 private:
  void workOut() {
    const QDeadlineTimer end(4);
    while (next < entries.size() && !end.hasExpired()) entries.at(next++)->searchText();
    if (next == entries.size()) turn.stop();
  }

  Records<Entry> entries;
  qsizetype next = 0;
  QTimer turn;
};
