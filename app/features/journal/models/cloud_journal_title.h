#pragma once
#include "features/account_sync/models/cloud_journal.h"

// What an entry of the cloud's journal is called: its milestone, else how it begins.
QString cloudJournalTitle(const CloudJournal& entry);
