#pragma once
#include "features/cloud_workspace/models/cloud_journal.h"

// An entry as plain text, for whoever takes it out of the program.
QString cloudJournalText(const CloudJournal& entry);
