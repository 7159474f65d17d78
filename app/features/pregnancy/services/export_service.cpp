/*
 * Builds a CSV table and a PDF from the same records and passes both to the share dialog. The two
 * public methods differ only in their builders; share() names the files. The CSV keeps notes as
 * they were typed, quoted, while the PDF takes them through ascii(). Missing numbers become empty
 * cells, so every row keeps its columns.
 */
#include "features/pregnancy/services/export_service.h"

#include "core/csv/csv.h"
#include "features/pregnancy/services/fetal_growth_service.h"
#include "features/pregnancy/services/kick_insights_service.h"
#include "features/pregnancy/services/pdf_document.h"
#include "ui/dialogs/app_file_export.h"

using namespace std::chrono;

// Both files of an export are named after the same minute.
static Job<> share(const QString& name, const QByteArray& csv, const QByteArray& pdf) {
  // The clock is read once. Two readings could fall on either side of a full minute and give the
  // pair different names.
  const QString file = name + Instant::now().toString("_yyyyMMdd_HHmm");
  return AppFileExport::share(
      {AppFileExport::prepare(file + ".csv", csv), AppFileExport::prepare(file + ".pdf", pdf)});
}

// In the tables, numbers stand as they are and texts in quotes.
static QString csvQuoted(std::optional<Instant> time) {
  // A missing time goes to the overload for texts as an empty string, so the column remains.
  return csvQuoted(time ? time->toString() : QString());
}

static QString number(std::optional<double> value, int decimals) {
  // QString::number() writes a decimal point in every locale. A decimal comma would split the
  // value into two columns. A missing value stays empty and cannot be mistaken for a measured 0.
  return value ? QString::number(*value, 'f', decimals) : QString();
}

// join() puts breaks between the lines only; the added one ends the last line.
static QByteArray csv(const QStringList& lines) { return (lines.join('\n') + '\n').toUtf8(); }

// The document's font knows nothing else.
static QByteArray ascii(QString text) {
  static const QRegularExpression breaks("[\r\n\t]+");
  // Breaks and tabs are turned into spaces before the loop, which would otherwise make question
  // marks of them. The text "a", a line break, "宝b" becomes "a ?b". A character of two UTF-16
  // units, such as an emoji, gives two question marks.
  text.replace(breaks, " ");
  for (QChar& c : text)
    if (c < ' ' || c > '~') c = '?';
  return text.trimmed().toLatin1();
}

static QByteArray buildCsv(const Records<KickSession>& sessions) {
  // The names stand in the order of the nine cells below. A new column has to be added at the same
  // place in both.
  QStringList lines{
      "start_time,end_time,mode,kick_count,hiccup_count,target_reached_at,target_minutes,strength,note"};
  for (const auto& session : sessions) {
    const auto target = session->targetDuration();
    const auto strength = session->kickStrength;
    lines += QStringList{csvQuoted(session->startTime),
                         csvQuoted(session->endTime),
                         csvQuoted(session->mode),
                         QString::number(session->kickCount),
                         QString::number(session->hiccupCount),
                         csvQuoted(session->targetReachedAt),
                         target ? QString::number(*target / minutes(1)) : QString(),
                         strength ? QString::number(*strength) : QString(),
                         csvQuoted(session->note.value_or(QString()))}
                 .join(',');
  }
  return csv(lines);
}

static QByteArray formatPdfDuration(std::optional<Instant::Duration> duration) {
  if (!duration) return "No data";
  // Below an hour the seconds are shown, from an hour on they are dropped: 3599 seconds give "59m
  // 59s", 3725 give "1h 2m".
  const auto total = qint64(*duration / seconds(1));
  const auto text = total < 3600 ? QString("%1m %2s").arg(total / 60).arg(total % 60)
                                 : QString("%1h %2m").arg(total / 3600).arg(total / 60 % 60);
  return text.toLatin1();
}

static QByteArray strengthWord(std::optional<int> strength) {
  static constexpr const char* words[]{"Very light", "Light", "Usual", "Strong", "Very strong"};
  // Valid strengths run from 1 to 5. Anything else, such as the 0 that stands for no choice while
  // counting, must not reach the array.
  if (!strength || *strength < 1 || *strength > 5) return "Not recorded";
  return words[*strength - 1];
}

static QByteArray buildPdf(const Records<KickSession>& sessions) {
  // The insights are worked out as of today, whereas the session count and the table cover the
  // whole list that was passed.
  const auto insights = KickInsightsService::fromSessions(sessions, Instant::now().date());
  PdfDocument pdf("Tandri Care Kick Movement Record");
  pdf.gap(12);
  pdf.line("Sessions: ", QByteArray::number(sessions.size()));
  pdf.line("Completed target in recent 14 days: ", QByteArray::number(insights.targetCount));
  pdf.line("Average time to 10 kicks: ", formatPdfDuration(insights.avgTimeToTarget));
  pdf.line("Average strength: ", strengthWord(insights.avgStrength));
  pdf.gap(18);
  // The cells of a row follow the columns given to table(): start, kicks, time to target,
  // strength, note. Only the note is free text and needs ascii().
  QList<QByteArrayList> rows;
  for (const auto& session : sessions) {
    rows += {session->startTime.toString("yyyy-MM-dd HH:mm").toLatin1(),
             QByteArray::number(session->kickCount), formatPdfDuration(session->targetDuration()),
             strengthWord(session->kickStrength), ascii(session->note.value_or(QString()))};
  }
  pdf.table({{"Start", 96}, {"Kicks", 42, true}, {"Target", 62}, {"Strength", 76}, {"Note"}}, rows);
  return pdf.content();
}

static QByteArray buildGrowthCsv(const Records<FetalGrowthRecord>& records) {
  // Twelve names for the twelve cells below, in the same order.
  QStringList lines{
      "exam_date,gestational_age_days,gestational_age,bpd_mm,hc_mm,ac_mm,fl_mm,efw_grams,efw_source,"
      "efw_percentile,efw_z_score,note"};
  for (const auto& record : records) {
    // The reference is worked out here from weight and age. Without one, percentile and z-score
    // are left empty.
    const auto reference = FetalGrowthService::evaluateEfw(record->efwGrams, record->gestationalAgeDays);
    lines += QStringList{csvQuoted(record->examDate),
                         QString::number(record->gestationalAgeDays),
                         csvQuoted(record->gestationalAgeLabel()),
                         number(record->bpdMm, 1),
                         number(record->hcMm, 1),
                         number(record->acMm, 1),
                         number(record->flMm, 1),
                         number(record->efwGrams, 0),
                         csvQuoted(record->efwSource),
                         reference ? number(reference->percentile, 1) : QString(),
                         reference ? number(reference->zScore, 2) : QString(),
                         csvQuoted(record->note.value_or(QString()))}
                 .join(',');
  }
  return csv(lines);
}

static QByteArray buildGrowthPdf(const Records<FetalGrowthRecord>& records) {
  PdfDocument pdf("Tandri Care Fetal Growth Record");
  pdf.gap(12);
  pdf.line("Records: ", QByteArray::number(records.size()));
  // first() needs a list that is not empty. An export without records still gets its title, the
  // count 0 and the table's head.
  if (!records.isEmpty()) {
    // Counts as the latest because the caller passes the newest first; the list is not sorted
    // here.
    const auto& latest = *records.first();
    const auto reference = FetalGrowthService::evaluateEfw(latest.efwGrams, latest.gestationalAgeDays);
    pdf.line("Latest gestational age: ", ascii(latest.gestationalAgeLabel()));
    pdf.line("Latest EFW: ", number(latest.efwGrams, 0).toLatin1() + " g");
    pdf.line("EFW percentile reference: ", reference ? reference->percentileLabel().toLatin1() : "No data");
    pdf.line("EFW z-score: ", reference ? reference->zScoreLabel().toLatin1() : "No data");
  }
  pdf.gap(18);
  QList<QByteArrayList> rows;
  for (const auto& record : records) {
    const auto reference = FetalGrowthService::evaluateEfw(record->efwGrams, record->gestationalAgeDays);
    QByteArrayList row{record->examDate.toString("yyyy-MM-dd").toLatin1(),
                       ascii(record->gestationalAgeLabel())};
    // The order is that of the columns BPD, HC, AC and FL. A size that was not measured still adds
    // an empty cell, or the later values would move to the left.
    for (const auto& size : {record->bpdMm, record->hcMm, record->acMm, record->flMm})
      row += number(size, 1).toLatin1();
    rows += row << number(record->efwGrams, 0).toLatin1()
                << (reference ? reference->percentileLabel().toLatin1() : QByteArray())
                << ascii(record->note.value_or(QString()));
  }
  pdf.table({{"Date", 63},
             {"GA", 44},
             {"BPD", 40, true},
             {"HC", 40, true},
             {"AC", 40, true},
             {"FL", 36, true},
             {"EFW", 40, true},
             {"Pctl", 38, true},
             {"Note"}},
            rows);
  return pdf.content();
}

Job<> ExportService::shareSessions(Records<KickSession> newestFirst) {
  // The order of the sessions is kept in both files.
  return share("tandri_kicks", buildCsv(newestFirst), buildPdf(newestFirst));
}

Job<> ExportService::shareGrowthRecords(Records<FetalGrowthRecord> newestFirst) {
  return share("tandri_growth", buildGrowthCsv(newestFirst), buildGrowthPdf(newestFirst));
}
