#pragma once
#include "core/navigation/screen_state.h"
#include "features/journal/models/journal_entry.h"

// Asks, and moves an entry into the recycle bin. Whether it is there; else the screen says what was wrong.
Job<bool> moveToRecycleBin(ScreenState& screen, JournalEntry entry);
