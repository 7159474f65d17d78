#pragma once
#include <QCoroTask>
#include <QTemporaryDir>
#include <stop_token>

#include "core/async/progress.h"
#include "core/db/records.h"
#include "features/journal/models/journal_entry.h"
#include "features/journal/services/journal_media_store.h"

struct JournalExportResult {
  std::shared_ptr<const QTemporaryDir> folder;  // goes with the last copy of the result
  QString archive;
  int missingCount = 0;  // photos and videos that are not in it
};

// The journal as a ZIP archive that every computer opens: photos and videos, all records as JSON, and the
// texts as a table.
class JournalExportService {
 public:
  // Works beside the UI thread. A photo that is missing or damaged is named in the archive and does not stop
  // the others; any other failure leaves no file behind. So does a cancelled export, which fails too: ask the
  // token before you show its failure.
  static QCoro::Task<JournalExportResult> exportEntries(const Records<JournalEntry>& entries,
                                                        bool photoSources, const JournalMediaStore& store,
                                                        std::stop_token cancelled = {},
                                                        Progress progress = {});
};
