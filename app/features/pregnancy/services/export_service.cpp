#include "features/pregnancy/services/export_service.h"

#include "features/pregnancy/services/kick_insights_service.h"
#include "features/pregnancy/services/pdf_document.h"
#include "ui/app_file_export.h"

using namespace std::chrono;

// Both files of an export are named after the same minute.
static Job<> share(const QString& name, const QByteArray& csv, const QByteArray& pdf) {
  const Instant now = Instant::now();
  const QString file = name + now.date().toString("_yyyyMMdd") + now.time().toString("_HHmm");
  return AppFileExport::share(
      {AppFileExport::prepare(file + ".csv", csv), AppFileExport::prepare(file + ".pdf", pdf)});
}

// In the tables, numbers stand as they are and texts in quotes.
static QString quoted(QString text) { return '"' + text.replace('"', "\"\"") + '"'; }
static QString quoted(std::optional<Instant> time) { return quoted(time ? time->toString() : QString()); }

static QByteArray csv(const QStringList& lines) { return (lines.join('\n') + '\n').toUtf8(); }

// The document's font knows nothing else.
static QByteArray ascii(QString text) {
  text.replace(QRegularExpression("[\r\n\t]+"), " ");
  for (QChar& c : text)
    if (c < ' ' || c > '~') c = '?';
  return text.trimmed().toLatin1();
}

static QByteArray buildCsv(const Records<KickSession>& sessions) {
  QStringList lines{
      "start_time,end_time,mode,kick_count,hiccup_count,target_reached_at,target_minutes,strength,note"};
  for (const auto& session : sessions) {
    const auto target = session->targetDuration();
    const auto strength = session->kickStrength;
    lines += QStringList{quoted(session->startTime),
                         quoted(session->endTime),
                         quoted(session->mode),
                         QString::number(session->kickCount),
                         QString::number(session->hiccupCount),
                         quoted(session->targetReachedAt),
                         target ? QString::number(*target / minutes(1)) : QString(),
                         strength ? QString::number(*strength) : QString(),
                         quoted(session->note.value_or(QString()))}
                 .join(',');
  }
  return csv(lines);
}

static QByteArray formatPdfDuration(std::optional<Instant::Duration> duration) {
  if (!duration) return "No data";
  const auto total = qint64(*duration / seconds(1));
  const auto text = total < 3600 ? QString("%1m %2s").arg(total / 60).arg(total % 60)
                                 : QString("%1h %2m").arg(total / 3600).arg(total / 60 % 60);
  return text.toLatin1();
}

static QByteArray strengthWord(std::optional<int> strength) {
  static constexpr const char* words[]{"Very light", "Light", "Usual", "Strong", "Very strong"};
  if (!strength || *strength < 1 || *strength > 5) return "Not recorded";
  return words[*strength - 1];
}

static QByteArray buildPdf(const Records<KickSession>& sessions) {
  const auto insights = KickInsightsService::fromSessions(sessions, Instant::now().date());
  PdfDocument pdf("Tandri Care Kick Movement Record");
  pdf.gap(12);
  pdf.line("Sessions: ", QByteArray::number(sessions.size()));
  pdf.line("Completed target in recent 14 days: ", QByteArray::number(insights.targetCount));
  pdf.line("Average time to 10 kicks: ", formatPdfDuration(insights.avgTimeToTarget));
  pdf.line("Average strength: ", strengthWord(insights.avgStrength));
  pdf.gap(18);
  QList<QByteArrayList> rows;
  for (const auto& session : sessions) {
    const QString start =
        session->startTime.date().toString("yyyy-MM-dd") + ' ' + session->startTime.time().toString("HH:mm");
    rows += {start.toLatin1(), QByteArray::number(session->kickCount),
             formatPdfDuration(session->targetDuration()), strengthWord(session->kickStrength),
             ascii(session->note.value_or(QString()))};
  }
  pdf.table({{"Start", 96}, {"Kicks", 42, true}, {"Target", 62}, {"Strength", 76}, {"Note"}}, rows);
  return pdf.content();
}

Job<> ExportService::shareSessions(Records<KickSession> newestFirst) {
  return share("tandri_kicks", buildCsv(newestFirst), buildPdf(newestFirst));
}

Job<> ExportService::shareGrowthRecords(Records<FetalGrowthRecord>) { return AppFileExport::share({}); }
