#pragma once
#include "core/cloud/cloud_sign_in.h"
#include "features/cloud_workspace/models/cloud_erasure.h"
#include "features/cloud_workspace/models/cloud_journal_reactions.h"
#include "features/cloud_workspace/models/cloud_snapshot.h"

// What the service is asked about the journal: its changes, its recovery from a snapshot, erasing an entry,
// the family's reactions.

Job<CloudSyncPage> journalChanges(CloudSignIn& cloud, std::optional<QString> cursor);
Job<CloudJournal> journalEntry(CloudSignIn& cloud, QString id);
Job<std::optional<CloudJournal>> settleJournalWrite(CloudSignIn& cloud, QString id, QString operation,
                                                    CloudWrite write);  // none: it was never done

Job<CloudSnapshot> startSnapshot(CloudSignIn& cloud, CloudWrite write);
Job<CloudSnapshotPage> snapshotPage(CloudSignIn& cloud, CloudSnapshot snapshot, qint64 offset);

Job<std::optional<CloudErasureStatus>> journalErasure(CloudSignIn& cloud, QString id);
Job<CloudErasurePreview> journalErasurePreview(CloudSignIn& cloud, QString id);
Job<CloudErasureStatus> eraseJournal(CloudSignIn& cloud, CloudErasurePreview preview);

Job<CloudJournalReactionSummary> journalReactions(CloudSignIn& cloud, QString id);
Job<CloudJournalReactionSummary> setJournalReaction(CloudSignIn& cloud, QString id, QString reaction);
