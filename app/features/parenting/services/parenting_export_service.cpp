/*
 * Writes one day as a CSV table and as a readable text, and hands both to the share dialog
 * together. The moment is taken once, so a sleep that still goes on has the same length in both,
 * and it also ends the common file name.
 */
#include "features/parenting/services/parenting_export_service.h"

#include "features/parenting/services/parenting_insights.h"
#include "ui/dialogs/app_file_export.h"

// The summary comes first, then a block for each event, with an empty line between them.
static QString buildText(const ParentingData& data, QDate day, Instant now, const QString& babyName) {
  QStringList blocks{ParentingInsights::summary(data, day, now, babyName)};
  for (const auto& event : ParentingInsights::forDay(data, day, now))
    blocks += event.time.toString("MM/dd HH:mm") + ' ' + event.title + '\n' + event.detail;
  return blocks.join("\n\n");
}

Job<> ParentingExportService::share(ParentingData data, QDate day, QString babyName) {
  const Instant now = Instant::now();
  const QString file =
      "tandri_daily_" + day.toString("yyyyMMdd") + '_' + QString::number(now.sinceEpoch().count());
  return AppFileExport::share(
      {AppFileExport::prepare(file + ".csv", ParentingInsights::csv(data, day, now).toUtf8()),
       AppFileExport::prepare(file + ".txt", buildText(data, day, now, babyName).toUtf8())});
}
