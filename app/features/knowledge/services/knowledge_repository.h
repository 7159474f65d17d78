#pragma once
#include <QSet>

#include "core/cloud/cloud_transport.h"
#include "features/knowledge/models/stage_guide.h"

// The stage guides as they were last fetched, in each language, and what the user has ticked in them.
class KnowledgeRepository {
 public:
  // The language in which guides exist for a language tag: "zh-Hant", "en" or "zh-Hans".
  static QString normalizeLocaleTag(const QString& tag);

  // Ordered by stage and day. What cannot be read is left out.
  static QList<StageGuide> loadCached(const QString& locale);
  static qint64 cachedRevision(const QString& locale);  // 0 while there is none

  // What asks the service for guides, unless it has none that are newer. Its answer takes the place of what
  // was stored; it fails, and changes nothing, when it is not sound as a whole.
  static CloudRequest request(const QUrl& origin, const QString& locale);
  static void storeReply(const QString& locale, const CloudResponse& reply);

  // Takes the place of all guides of the language.
  static void store(const QString& locale, qint64 revision, const QList<StageGuide>& guides);

  // Ticks stay for a new version of the guide, and for another language. They never leave this machine.
  static QSet<QString> checkedItems(const QString& slug);
  static void setChecklistChecked(const QString& slug, const QString& item, bool checked);
};
