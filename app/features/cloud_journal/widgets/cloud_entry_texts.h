#pragma once
#include <QVariant>

#include "features/cloud_workspace/providers/cloud_workspace_provider.h"

// What CloudAIAttributionView shows of an entry: { label, source }, or nothing.
QVariantMap attributionTexts(const CloudJournal& entry);

// Who may read it: "仅自己", "全家可见" or "指定 2 人".
QString journalVisibilityLabel(const CloudJournal& entry);
bool journalVisibilityChanged(const CloudReplica& replica);  // since the service last confirmed it

// What JournalVisibilityPanel shows: { title, details, attention, here, cloud, note }
QVariantMap visibilityTexts(const CloudReplica& replica, const CloudSyncStatus& status, bool mine);

// What CloudEntryRow shows: { id, draft, icon, title, details, text, badge, badgeIcon, pending, conflicting
// }; the page adds the month where one begins.
QVariantMap cloudEntryRow(const CloudReplica& replica, const CloudSyncStatus& status, const QString& ownId);
// Those `waiting` were copied from this device, and are there once their photos have been sent.
QVariantMap cloudDraftRow(const CloudDraft& draft, const QSet<QString>& waiting = {});
// Whose baby is not there.
QVariantMap orphanRow(const CloudReplica& replica, const CloudSyncStatus& status, const QString& ownId);
