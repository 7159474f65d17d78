#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_media/models/cloud_journal_media.h"

// What another member of the family has put into this version of an entry.
Job<CloudJournalMedia> journalMedia(CloudSignIn& cloud, CloudJournal entry);

// The photos and videos of any entry that may be read, in its order. For an own one they must all be ready.
Job<std::vector<CloudAttachment>> journalAttachments(CloudSignIn& cloud, CloudJournal entry);
