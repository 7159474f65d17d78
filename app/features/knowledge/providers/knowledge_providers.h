#pragma once
#include "core/db/local_records_notifier.h"
#include "features/knowledge/models/stage_coordinate.h"
#include "features/knowledge/services/knowledge_repository.h"

// Whether a baby that came early is seen as if it had been born on its due date.
class CorrectedAgeNotifier : public DerivedHolder<bool> {
 public:
  CorrectedAgeNotifier();
  void setEnabled(bool on);  // fails when the disk does not take it
};
extern const Provider<CorrectedAgeNotifier> correctedAgeEnabledProvider;

extern const DerivedProvider<StageCoordinate> stageCoordinateProvider;

// Where the guides come from; none in a build that knows no cloud service.
extern const DerivedProvider<std::optional<QUrl>> knowledgeBaseOriginProvider;

// The guides of a language: those stored on this machine at once, newer ones as soon as the service has sent
// them. It is asked once, and again whenever the user comes back while there are none.
class StageGuidesNotifier : public DatabaseNotifier<QList<StageGuide>> {
 public:
  explicit StageGuidesNotifier(const QString& localeTag);
  Job<bool> check();  // asks now, in place of a request that still runs; false when there was no sound answer

 private:
  QList<StageGuide> readDatabase() override;
  void checkAgain();

  const QString locale;
  Instant asked;
  Cancellation asking;
};
extern const ProviderFamily<StageGuidesNotifier, QString> stageGuidesProvider;  // by AppText::languageTag()

// The guides of one stage, and the one for today's day, in the language of the program.
struct GuidesOfStage {
  QList<StageGuide> guides;
  std::optional<qint64> day;  // none is known
  std::optional<StageGuide> today;
};
GuidesOfStage watchGuides(Observer& reader, const QString& stage);

// The ids of the ticked items, by the slug of their guide.
class GuideChecklistNotifier : public DatabaseNotifier<QSet<QString>> {
 public:
  explicit GuideChecklistNotifier(const QString& slug);

 private:
  QSet<QString> readDatabase() override;

  const QString slug;
};
extern const ProviderFamily<GuideChecklistNotifier, QString> guideChecklistProvider;
