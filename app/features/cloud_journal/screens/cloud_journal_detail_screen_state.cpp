#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/cloud_journal/screens/cloud_conflict_screen_state.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"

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

void CloudJournalDetailScreenState::compare() {
  Navigator::instance().push(std::make_unique<CloudConflictScreenState>(scope, entryId));
}

void CloudJournalDetailScreenState::leave() {
  if (onClose)
    onClose();
  else
    close();
}
