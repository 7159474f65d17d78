/*
 * Turns an entry, or the pair of its desired and last confirmed states, into the translated
 * strings and keyed maps that the views show. Nothing is kept between calls. The lists share one
 * base row, whose keys the row functions then replace or add to, and the panel's map draws its
 * scope wording from the same label function as the rows' badges. Trash counts as private
 * throughout, so a trashed entry never shows its old readers.
 */
#include "features/cloud_journal/widgets/cloud_entry_texts.h"

#include "core/l10n/app_text.h"
#include "features/cloud_journal/models/cloud_journal_title.h"
#include "features/journal/models/journal_rich_doc.h"

QVariantMap attributionTexts(const CloudJournal& entry) {
  if (!entry.aiWriting) return {};
  return {{"label", entry.aiWriting->label(entry.body)}, {"source", entry.aiWriting->source()}};
}

// In the trash it is its author's alone, whatever is written in it.
static bool isPrivate(const CloudJournal& entry) { return !entry.familyId || entry.deletedAt; }

QString journalVisibilityLabel(const CloudJournal& entry) {
  if (isPrivate(entry)) return AppText::translate("仅自己");
  if (entry.readerIds.isEmpty()) return AppText::translate("全家可见");
  return AppText::translate("指定 {0} 人", {entry.readerIds.size()});
}

// False as well when nothing has been confirmed yet, so callers have to test for a missing remote
// themselves. Only the family and the readers are compared; moving an entry to the trash is no
// change here.
bool journalVisibilityChanged(const CloudReplica& replica) {
  return replica.remote && (replica.remote->familyId != replica.desired.familyId ||
                            replica.remote->readerIds != replica.desired.readerIds);
}

QVariantMap visibilityTexts(const CloudReplica& replica, const CloudSyncStatus& status, bool mine) {
  const bool trashed = replica.desired.deletedAt.has_value(), confirmed = replica.remote.has_value();
  const bool changed = mine && journalVisibilityChanged(replica);
  const bool needsReview = mine && (status.recovering || replica.conflict || replica.blocked);
  // A conflict while the scope does not differ from a confirmed one, so the title speaks of the
  // memory and not of its visibility.
  const bool textDiffers = mine && replica.conflict && !status.recovering && !changed;
  const bool attention = mine && (changed || !confirmed || needsReview);
  const QString label = journalVisibilityLabel(replica.desired);
  // The order of these tests is their precedence: an own entry in the trash that also has a
  // conflict is titled as trash, and one with both a conflict and a changed scope asks for a check
  // rather than announcing a pending sync.
  QVariantMap texts{{"title", !mine         ? AppText::translate("家人的记录 · 只读")
                              : trashed     ? AppText::translate("回收站中的回忆")
                              : textDiffers ? AppText::translate("这篇回忆需要核对")
                              : needsReview ? AppText::translate("可见范围需要核对")
                              : changed     ? AppText::translate("可见范围待同步")
                              : !confirmed  ? AppText::translate("本机范围：{0}", {label})
                                            : AppText::translate("我的记录 · {0}", {label})},
                    {"details", cloudRecordStatus(replica, status)},
                    {"attention", attention}};
  // Past this point the entry is the reader's own, not trashed and in need of attention; otherwise
  // the keys here, cloud and note stay out of the map.
  if (!mine || trashed || !attention) return texts;
  if (!confirmed)
    texts["details"] = AppText::translate("尚无云端确认") + '\n' + texts["details"].toString();
  else {
    // Reached only with a confirmed state, which is why remote may be dereferenced below.
    texts["here"] = label;
    // The trash is tested first because the label function would call a trashed entry private,
    // which hides why nobody else could read it.
    texts["cloud"] = replica.remote->deletedAt ? AppText::translate("上次在回收站中")
                                               : journalVisibilityLabel(*replica.remote);
  }
  texts["note"] = needsReview  ? AppText::translate("请在同步中心核对结果，页面保留上次确认的范围。")
                  : !confirmed ? AppText::translate("上传并同步确认后，才会按本机设置分享。")
                               : AppText::translate("同步确认后，新的可见范围才会生效。");
  return texts;
}

static QVariantMap rowOf(const CloudJournal& entry, const QString& details) {
  const char* const icon = isPrivate(entry) ? "lock" : entry.readerIds.isEmpty() ? "group" : "person";
  return {{"id", entry.id},
          {"icon", "auto_stories"},
          {"title", cloudJournalTitle(entry)},
          {"details", details},
          {"badge", journalVisibilityLabel(entry)},
          {"badgeIcon", icon}};
}

QVariantMap cloudEntryRow(const CloudReplica& replica, const CloudSyncStatus& status, const QString& ownId) {
  const CloudJournal& entry = replica.desired;
  QStringList details{entry.eventDate + " · " + cloudRecordStatus(replica, status)};
  if (!entry.mediaIds.isEmpty()) details += AppText::translate("影像 · {0} 项", {entry.mediaIds.size()});
  if (entry.aiWriting) details += AppText::translate("曾使用 AI 辅助");
  QVariantMap row = rowOf(entry, details.join('\n'));
  // Only the author's own rows can be pending. A badge "全家可见" then becomes "待同步：全家可见", while its
  // icon still shows the desired scope.
  if (entry.authorId == ownId && (!replica.remote || journalVisibilityChanged(replica))) {
    row["badge"] = AppText::translate("待同步：{0}", {row["badge"]});
    row["pending"] = true;
  }
  // The excerpt is added only when a milestone is set, and is cut to 200 UTF-16 units.
  if (!entry.milestone.trimmed().isEmpty()) row["text"] = JournalRichDoc::plainText(entry.body).left(200);
  if (replica.conflict) row["icon"] = "compare_arrows";
  row["conflicting"] = replica.conflict.has_value();
  return row;
}

QVariantMap cloudDraftRow(const CloudDraft& draft, const QSet<QString>& waiting) {
  const CloudJournal& entry = draft.journal;
  QVariantMap row = rowOf(entry, waiting.contains(entry.id)
                                     ? AppText::translate("{0} · 照片或视频还没有上传", {entry.eventDate})
                                     : AppText::translate("{0} · 本机草稿", {entry.eventDate}));
  // Wraps the badge that the base row has already set, so it must come after that call.
  row["badge"] = AppText::translate("草稿：{0}", {row["badge"]});
  row["icon"] = "edit_note";
  row["draft"] = true;
  return row;
}

QVariantMap orphanRow(const CloudReplica& replica, const CloudSyncStatus& status, const QString& ownId) {
  QVariantMap row = cloudEntryRow(replica, status, ownId);
  // Replaces all the details, including the lines on media and AI; the badge, the icon and the
  // conflict mark stay as they were built.
  row["details"] = AppText::translate("{0} · 本机副本", {replica.desired.eventDate});
  return row;
}
