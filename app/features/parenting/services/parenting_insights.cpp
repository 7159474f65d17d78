#include "features/parenting/services/parenting_insights.h"

std::vector<ParentingEvent> ParentingInsights::latest(const ParentingData&, int) { return {}; }
std::vector<ParentingEvent> ParentingInsights::ofKind(const ParentingData&, ParentingKind) { return {}; }
std::optional<ParentingEvent> ParentingInsights::find(const ParentingData&, ParentingKind, qint64) {
  return {};
}
std::vector<ParentingEvent> ParentingInsights::forDay(const ParentingData&, QDate, Instant) { return {}; }
int ParentingInsights::countOf(const ParentingData&, QDate, Instant) { return 0; }
Instant::Duration ParentingInsights::sleepDuration(const ParentingData&, QDate, Instant) { return {}; }
QString ParentingInsights::summary(const ParentingData&, QDate, Instant, const QString&) { return {}; }
QString ParentingInsights::csv(const ParentingData&, QDate, Instant) { return {}; }
QStringList ParentingInsights::playIdeas(std::optional<QDate>, QDate) { return {}; }
