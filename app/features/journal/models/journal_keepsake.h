#pragma once
#include "core/db/records.h"
#include "features/journal/models/journal_entry.h"

// A month of the journal, as it is shown and printed.
struct JournalKeepsake {
  QString month;  // 2024-03
  QString name;   // of the baby
  std::optional<QDate> birth;
  Records<JournalEntry> entries;  // in the order in which it all happened

  QString heading() const;  // 豆豆的成长纪念册
  QString counts() const;   // 共 12 篇回忆 · 30 张照片 · 2 个里程碑
};
