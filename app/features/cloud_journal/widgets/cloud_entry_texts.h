#pragma once
#include <QVariant>

#include "features/cloud_workspace/models/cloud_journal.h"

// What CloudAIAttributionView shows of an entry: { label, source }, or nothing.
QVariantMap attributionTexts(const CloudJournal& entry);
