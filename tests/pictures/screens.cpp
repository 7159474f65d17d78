/*
 * Provides the starting points that several features share: the shell on a chosen tab, a counting
 * session and the guides. They write to the same providers and database that the screens read.
 */
#include "pictures/screens.h"

#include "cloud/cloud_service.h"
#include "core/db/database.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "features/shell/screens/app_mode_gate_state.h"

std::unique_ptr<ScreenState> shell(std::optional<CareStage> stage, int tab) {
  // The default mode is saved before the gate is made. Without a stage, the stage is left unset.
  holderOf(appModeProvider).save({});
  if (stage) holderOf(careStageProvider).save(*stage);
  auto gate = std::make_unique<AppModeGateState>();
  gate->inner();  // the shell listens from now on
  shellTabProvider.set(tab);
  return gate;
}

void storeSession(int kicks) {
  const Instant now = Instant::now();
  // Start and end are the same moment, so the session is finished and has no length.
  AppDatabase::insertSession({{"start_time", now}, {"kick_count", kicks}, {"end_time", now}});
}

void storeGuides() {
  for (const auto& [language, articles] : CloudService().state.guides) {
    QList<StageGuide> guides;
    for (const Json& guide : articles) guides += StageGuide::fromMap(guide);
    KnowledgeRepository::store(language, 1, guides);
  }
}
