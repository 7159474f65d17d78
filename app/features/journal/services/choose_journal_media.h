#pragma once
#include "core/async/job.h"
#include "features/journal/models/journal_media.h"

// Lets the user choose photos, or one video, to be imported. None when the dialog is dismissed.
Job<QStringList> chooseJournalMedia(JournalMediaKind kind);
