#include "features/cloud_journal/widgets/cloud_entry_texts.h"

QVariantMap attributionTexts(const CloudJournal& entry) {
  if (!entry.aiWriting) return {};
  return {{"label", entry.aiWriting->label(entry.body)}, {"source", entry.aiWriting->source()}};
}
