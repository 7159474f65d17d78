/*
 * Turns an entry's familyId and readerIds into a mode, and compares a selection with an entry
 * again. The familyId and readerIds of a selection may outlast a change of mode, so the methods
 * ask the mode before they count them.
 */
#include "features/cloud_journal/models/journal_audience.h"

#include "core/l10n/app_text.h"

using enum JournalAudienceMode;

JournalAudienceSelection JournalAudienceSelection::fromEntry(const CloudJournal& entry) {
  JournalAudienceSelection selection{
      .mode = !entry.familyId             ? Private
              : entry.readerIds.isEmpty() ? Family
                                          : Selected,
      .familyId = entry.familyId,
      .readerIds = entry.readerIds,
  };
  selection.readerIds.sort();
  return selection;
}

QStringList JournalAudienceSelection::readers() const { return mode == Selected ? readerIds : QStringList(); }

bool JournalAudienceSelection::complete() const {
  // Selected without a reader is incomplete: an entry stored like that would come back from
  // fromEntry as Family.
  return isPrivate() || (familyId && (mode == Family || !readerIds.isEmpty()));
}

bool JournalAudienceSelection::matches(const CloudJournal& entry) const {
  // A private selection that still holds a familyId counts as having none here.
  return (isPrivate() ? std::nullopt : familyId) == entry.familyId && readers() == entry.readerIds;
}

QString JournalAudienceSelection::label() const {
  if (isPrivate()) return AppText::translate("仅自己");
  return mode == Family ? AppText::translate("全家可见") : AppText::translate("指定成员");
}

QString journalAudienceLabel(const CloudJournal& entry) {
  return JournalAudienceSelection::fromEntry(entry).label();
}
