#pragma once
#include "features/cloud_exports/models/cloud_export_task.h"

QString mebibytes(qint64 bytes);  // "12.5"

// What the card of an export says: { id, baby, dates, label, look, details, changed, ready, unconfirmed,
// cancelling, ended }
QVariantMap cloudExportCard(const CloudExportTask& task, const QString& baby);
