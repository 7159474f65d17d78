#include "features/cloud_mode/widgets/local_journal.h"

#include "core/navigation/navigator.h"
#include "features/cloud_mode/screens/local_journal_screen_state.h"

int LocalJournal::entries() { return int(watch(localJournalProvider).size()); }

QString LocalJournal::waiting() { return {}; }

void LocalJournal::open() { Navigator::instance().push(std::make_unique<LocalJournalScreenState>()); }
