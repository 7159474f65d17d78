#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/cloud_journal/screens/cloud_conflict_screen_state.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/cloud_workspace/providers/cloud_sync_provider.h"
#include "features/cloud_workspace/services/cloud_recovery_store.h"

QString CloudJournalDetailScreenState::date() {
  const auto shown = entry();
  return shown ? shown->desired.eventDate : QString();
}
QString CloudJournalDetailScreenState::status() {
  const auto shown = entry();
  return shown ? cloudRecordStatus(*shown, data().status) : QString();
}
QString CloudJournalDetailScreenState::milestone() {
  const auto shown = entry();
  return shown ? shown->desired.milestone : QString();
}
QString CloudJournalDetailScreenState::body() {
  const auto shown = entry();
  return shown ? shown->desired.body : QString();
}
QVariantMap CloudJournalDetailScreenState::attribution() {
  const auto shown = entry();
  return shown ? attributionTexts(shown->desired) : QVariantMap();
}
bool CloudJournalDetailScreenState::conflicting() {
  const auto shown = entry();
  return shown && shown->conflict && shown->remote;
}

bool CloudJournalDetailScreenState::missing() {
  const auto shown = entry();
  return shown && shown->blocked == "cloud_record_missing" && !shown->desired.deletedAt;
}

void CloudJournalDetailScreenState::saveAsNew() {
  const auto shown = entry();
  const bool copied = shown && perform([&](CloudSyncStore& store) {
                        CloudRecoveryStore(store).copyMissingRecord(entryId, shown->localRevision);
                      });
  if (!copied) return;
  holderOf(cloudSyncProvider).run();
  leave();
}

void CloudJournalDetailScreenState::compare() {
  Navigator::instance().push(std::make_unique<CloudConflictScreenState>(scope, entryId));
}

void CloudJournalDetailScreenState::leave() {
  if (onClose)
    onClose();
  else
    close();
}
