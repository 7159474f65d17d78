#include "features/journal/screens/journal_detail_screen_state.h"

JournalDetailScreenState::JournalDetailScreenState(const QString& entryId, std::function<void()> onClose)
    : entryId(entryId), onClose(std::move(onClose)) {}
