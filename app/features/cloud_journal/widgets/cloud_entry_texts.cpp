#include "features/cloud_journal/widgets/cloud_entry_texts.h"

#include "core/l10n/app_text.h"

QVariantMap attributionTexts(const CloudJournal& entry) {
  if (!entry.aiWriting) return {};
  return {{"label", entry.aiWriting->label(entry.body)}, {"source", entry.aiWriting->source()}};
}

QString mediaText(const CloudJournal& entry) {
  if (entry.mediaIds.isEmpty()) return {};
  return AppText::translate("照片与视频 · {0} 项", {entry.mediaIds.size()});
}
