#pragma once
#include "core/json/json.h"

// Readers fail with a StageGuideError when something is missing or of another kind. What is read is written
// back as it was.
struct StageGuideError : std::runtime_error {
  using runtime_error::runtime_error;  // "invalid_stage_guide", never what was read
};

struct StageCarePoint {
  QString category, title, body;

  static StageCarePoint fromMap(const Json& map);
  Json toMap() const;
  bool operator==(const StageCarePoint&) const = default;
};

struct StageChecklistItem {
  QString id, label;

  static StageChecklistItem fromMap(const Json& map);
  Json toMap() const;
  bool operator==(const StageChecklistItem&) const = default;
};

struct StageSourceRef {
  QString name, url;

  static StageSourceRef fromMap(const Json& map);
  Json toMap() const;
  bool operator==(const StageSourceRef&) const = default;
};

// One article of care knowledge, for some days of one stage, in one language.
struct StageGuide {
  QString slug, stage;            // "pregnancy", "postpartum" or "parenting"
  qint64 minDay = 0, maxDay = 0;  // both included, counted as in StageCoordinate
  qint64 sortOrder = 0, version = 1;
  QString locale = "zh-Hans", resolvedLocale = "zh-Hans";
  QString stageLabel, title, summary, sizeAnalogy;
  QStringList babyChanges;
  QList<StageCarePoint> carePoints;
  QList<StageChecklistItem> checklist;
  QStringList redFlags;
  QString actionDeeplink;
  QStringList tags;
  QList<StageSourceRef> sources;
  QString reviewedAt;

  static StageGuide fromMap(const Json& map);
  Json toMap() const;
  bool operator==(const StageGuide&) const = default;
};

// The guide for the day, out of those of one stage. The first one stands in when there is no day, or none for
// it; the last one when the day lies after them all. None only when there are no guides.
std::optional<StageGuide> matchStageGuide(const QList<StageGuide>& guides, std::optional<qint64> day);
