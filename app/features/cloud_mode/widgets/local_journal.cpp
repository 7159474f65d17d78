/*
 * Counts the entries of the local journal, says why some of the imports still wait, and opens the
 * journal's screen.
 */
#include "features/cloud_mode/widgets/local_journal.h"

#include "core/navigation/navigator.h"
#include "core/runtime/platform_capabilities.h"
#include "features/cloud_import/providers/cloud_import_provider.h"
#include "features/cloud_mode/screens/local_journal_screen_state.h"

int LocalJournal::entries() { return int(watch(localJournalProvider).size()); }

QString LocalJournal::waiting() {
  const auto entries = watch(cloudImportsProvider).valueOr({}).waiting.entries.size();
  if (entries == 0) return {};
  // Where media cannot be uploaded, waiting would not help, so the reason takes the place of the
  // count.
  if (!PlatformCapabilities::cloudMediaUpload) return PlatformCapabilities::mediaUploadUnavailable();
  return AppText::translate("{0} 段回忆等待上传照片与视频，文字也先留在这台设备。", {entries});
}

void LocalJournal::open() { Navigator::instance().push(std::make_unique<LocalJournalScreenState>()); }
