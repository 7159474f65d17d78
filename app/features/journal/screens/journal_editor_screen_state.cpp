#include "features/journal/screens/journal_editor_screen_state.h"

#include "core/navigation/navigator.h"

void openJournalEditor() { Navigator::instance().push(std::make_unique<JournalEditorScreenState>()); }
