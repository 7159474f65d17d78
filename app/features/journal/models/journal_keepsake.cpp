/*
 * Words the heading of a month and adds up its entries, photos and milestones.
 */
#include "features/journal/models/journal_keepsake.h"

QString JournalKeepsake::heading() const { return AppText::translate("{0}的成长纪念册", {name}); }

QString JournalKeepsake::counts() const {
  qsizetype photos = 0, milestones = 0;
  for (const auto& entry : entries) {
    photos += entry->count(JournalMediaKind::photo);
    // Adds 1 or 0; a milestone of blanks does not count.
    milestones += entry->hasMilestone();
  }
  return AppText::translate("共 {0} 篇回忆 · {1} 张照片 · {2} 个里程碑",
                            {entries.size(), photos, milestones});
}
