/*
 * Exports whichever kind of record is chosen, provided at least one exists and no export is
 * running. A failure ends as a message, not as an exception from run().
 */
#include "features/pregnancy/widgets/record_export.h"

#include "core/runtime/failure.h"
#include "features/pregnancy/providers/growth_records_provider.h"
#include "features/pregnancy/providers/sessions_provider.h"
#include "features/pregnancy/services/export_service.h"

bool RecordExport::possible() {
  return records == Kicks ? !watch(sessionsProvider).valueOr({}).isEmpty()
                          : !watch(growthRecordsProvider).valueOr({}).isEmpty();
}

static Job<> share(RecordExport::Records records) {
  return records == RecordExport::Kicks
             ? ExportService::shareSessions(read(sessionsProvider).valueOr({}))
             : ExportService::shareGrowthRecords(read(growthRecordsProvider).valueOr({}));
}

Job<> RecordExport::run() {
  if (busy || !possible()) co_return;
  QString reason;
  // Set before the first suspension, so a second call made while the file is shared returns at
  // once.
  busy = true;
  emit changed();
  try {
    co_await share(records);
  } catch (const std::exception& failure) {
    reason = messageOf(failure, tr("文件未能生成，请重试"));
  }
  // Reached after success and failure alike, so the export can be started again before the message
  // shows.
  busy = false;
  emit changed();
  if (!reason.isEmpty()) snackBars()->showAtOnce(AppText::translate("导出失败：{0}", {reason}));
}
