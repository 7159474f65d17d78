/*
 * Lays out an entry as lines of text; time, milestone, writing note and media note appear only
 * when the entry has them.
 */
#include "features/cloud_journal/services/cloud_journal_text.h"

#include "core/l10n/app_text.h"

QString cloudJournalText(const CloudJournal& entry) {
  QStringList lines{AppText::translate("岚栖 · 成长记录"),
                    entry.eventTime ? entry.eventDate + ' ' + *entry.eventTime : entry.eventDate};
  if (!entry.milestone.isEmpty()) lines += entry.milestone;
  // The empty string becomes a blank line before the body.
  lines += {QString(), entry.body};
  if (entry.aiWriting) lines += {QString(), entry.aiWriting->description(entry.body)};
  if (!entry.mediaIds.isEmpty()) lines += {QString(), AppText::translate("此文字副本不包含照片或视频。")};
  return lines.join('\n');
}
