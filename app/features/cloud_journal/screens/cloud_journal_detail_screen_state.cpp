#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"

#include "core/navigation/navigator.h"
#include "features/cloud_journal/models/cloud_journal_title.h"
#include "features/cloud_journal/screens/cloud_conflict_screen_state.h"
#include "features/cloud_journal/widgets/cloud_entry_texts.h"
#include "features/journal/models/journal_rich_doc.h"

QString CloudJournalDetailScreenState::title() {
  const auto shown = entry();
  return shown ? cloudJournalTitle(shown->desired) : QString();
}
QString CloudJournalDetailScreenState::status() {
  const auto shown = entry();
  return shown ? cloudRecordStatus(*shown, data().status) : QString();
}
QString CloudJournalDetailScreenState::body() {
  const auto shown = entry();
  return shown ? JournalRichDoc::plainText(shown->desired.body) : QString();
}
QString CloudJournalDetailScreenState::media() {
  const auto shown = entry();
  return shown ? mediaText(shown->desired) : QString();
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
