#pragma once
#include "features/journal/models/journal_entry.h"

// Entries and photos as the journal keeps them, without the time that saving takes.
JournalEntry newEntry(QDate day);
QImage paintHills(int look, QSize size);
JournalMedia storePhoto(int look, QSize size = {1200, 900});  // the same look gives the same photo
void storeEntry(const JournalEntry& entry);
