#pragma once
#include "features/cloud_workspace/models/cloud_journal.h"

// What an entry of the cloud's journal is called: its milestone, else how it begins.
QString cloudJournalTitle(const CloudJournal& entry);
