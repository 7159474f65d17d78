/*
 * Narrows an import plan to the entries wanted and words the reasons for leaving others out. The
 * three selections share one filter and return new plans with the same scope, baby and epoch.
 * Reason codes are turned into text only when asked for, so plans carry no translated wording.
 */
#include "features/cloud_import/models/cloud_import_plan.h"

#include "core/l10n/app_text.h"
#include "features/journal/models/journal_rich_doc.h"

QString CloudImportCandidate::title() const {
  // A milestone of nothing but spaces counts as none, and the title comes from the body instead.
  return milestone && !milestone->trimmed().isEmpty() ? *milestone : JournalRichDoc::firstLineTitle(body);
}

static CloudImportPlan only(CloudImportPlan plan, const auto& wanted) {
  // plan is a copy, so removing candidates leaves the caller's plan whole.
  plan.candidates.removeIf([&](const auto& candidate) { return !wanted(*candidate); });
  return plan;
}
CloudImportPlan CloudImportPlan::select(const QSet<QString>& ids) const {
  return only(*this, [&](const auto& candidate) { return ids.contains(candidate.id); });
}
CloudImportPlan CloudImportPlan::copyable() const {
  return only(*this, [](const auto& candidate) { return !candidate.reason; });
}
CloudImportPlan CloudImportPlan::automatic() const {
  // A discarded candidate without a reason is left out here but remains in copyable(), so the user
  // can still pick it.
  return only(*this, [](const auto& candidate) { return !candidate.reason && !candidate.discarded; });
}

static constexpr struct {
  const char *code, *text;
} reasons[] = {
    {"copied", QT_TR_NOOP("已复制到此账户，不重复创建")},
    {"waiting", QT_TR_NOOP("等待照片与视频上传")},
    {"changed", QT_TR_NOOP("复制后本机又有修改，需分别保留")},
    {"different_baby", QT_TR_NOOP("已复制给另一宝宝，不重复归属")},
    {"media_missing", QT_TR_NOOP("附件索引不完整，请先修复本机记录")},
    {"media_damaged", QT_TR_NOOP("附件不完整，请重新选择后保存")},
    {"mother", QT_TR_NOOP("妈妈日记尚未授权上传")},
    {"empty", QT_TR_NOOP("没有可复制的文字内容")},
};

QString cloudImportReason(const QString& code) {
  for (const auto& [known, text] : reasons)
    if (code == known) return AppText::translate(text);
  // A code that the table lacks still gets a general text.
  return AppText::translate("暂不可复制");
}
