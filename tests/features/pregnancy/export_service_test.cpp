// Reads the exported files as the doctor's programs do.
#include "features/pregnancy/services/export_service.h"

#include <QProcess>
#include <QtTest>

#include "core/files/private_folder.h"
#include "core/l10n/app_text.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// Dereferences the parsed result without a check, so the text must be one that Instant::parse
// accepts. A time with a trailing Z stays marked as such in the exported CSV, while one without it
// is written without it.
static Instant at(const char* time) { return *Instant::parse(time); }

// Copies each record into a shared const object and keeps the order of the list, which is the
// order of the rows in the expected files.
template<class T>
static Records<T> records(std::initializer_list<T> list) {
  Records<T> shared;
  for (const T& record : list) shared += std::make_shared<const T>(record);
  return shared;
}

static QString exported(const char* name) { return PrivateFolder::path() + '/' + name; }

// Opens the file without text mode, so a "\r\n" inside a note reaches the comparison unchanged. A
// file that cannot be opened gives a null string, and the comparison then fails instead of the
// helper.
static QString csv(const char* name) {
  QFile file(exported(name));
  return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

// The lines in the order in which they were written.
static QStringList pdf(const char* name) {
  // pdftotext has to be on the path. "-raw" keeps the order of the content stream, "-nopgbrk"
  // leaves out the form feeds between pages, and the last "-" sends the text to standard output.
  // If the tool does not start, does not finish in time or reports an error, its error text
  // becomes the only line, so the failed comparison shows the reason.
  QProcess reader;
  reader.start("pdftotext", {"-raw", "-nopgbrk", exported(name), "-"});
  if (!reader.waitForFinished() || reader.exitCode()) return {reader.readAllStandardError()};
  return QString::fromUtf8(reader.readAllStandardOutput()).split('\n', Qt::SkipEmptyParts);
}

class ExportServiceTest : public QObject {
  Q_OBJECT

 private slots:
  // Runs before each test function. growth() switches to English, and without this reset the
  // functions after it would see that language.
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  void kicks() {
    // The 59 seconds are there to be dropped: the file names below end in 0830, not 0831.
    TestClock clock("2026-03-01T08:30:59");
    TestApp app;
    // One session that is finished and has microseconds, one still open with another mode, and one
    // finished 28 days before the clock's date, outside the 14 days that the summary counts.
    ExportService::shareSessions(records<KickSession>({
        {.startTime = at("2026-02-28T20:00:00.000001"),
         .endTime = at("2026-02-28T20:10:00Z"),
         .kickCount = 10,
         .hiccupCount = 2,
         .note = "说 \"踢\"\r\n\tok, it's fine ",
         .targetReachedAt = at("2026-02-28T20:09:59.000001"),
         .kickStrength = 4},
        {.startTime = at("2026-02-27T21:00"), .kickCount = 4, .mode = "twelve", .kickStrength = 6},
        {.startTime = at("2026-02-01T09:00"),
         .endTime = at("2026-02-01T10:05"),
         .kickCount = 11,
         .targetReachedAt = at("2026-02-01T10:02"),
         .kickStrength = 1},
    }));
    // Quotes inside a note are doubled, and its line break stays within the quoted field. Missing
    // times and notes become "", a missing number becomes nothing at all. Target minutes are cut,
    // not rounded: 9m 59s gives 9, and 09:00 to 10:02 gives 62.
    QCOMPARE(
        csv("tandri_kicks_20260301_0830.csv"),
        "start_time,end_time,mode,kick_count,hiccup_count,target_reached_at,target_minutes,strength,note\n"
        "\"2026-02-28T20:00:00.000001\",\"2026-02-28T20:10:00.000Z\",\"ten\",10,2,"
        "\"2026-02-28T20:09:59.000001\",9,4,\"说 \"\"踢\"\"\r\n\tok, it's fine \"\n"
        "\"2026-02-27T21:00:00.000\",\"\",\"twelve\",4,0,\"\",,6,\"\"\n"
        "\"2026-02-01T09:00:00.000\",\"2026-02-01T10:05:00.000\",\"ten\",11,0,\"2026-02-01T10:02:00.000\",62,"
        "1,"
        "\"\"\n");
    // The average leaves out the old session: 9m 59s together with 1h 2m would give about 36
    // minutes. Chinese characters print as "?" and the line break and tab in the note shrink to
    // one space. Strength 6 reads "Not recorded" here, though the CSV keeps the number.
    QCOMPARE(
        pdf("tandri_kicks_20260301_0830.pdf"),
        QStringList({"Tandri Care Kick Movement Record", "Sessions: 3",
                     "Completed target in recent 14 days: 1", "Average time to 10 kicks: 9m 59s",
                     "Average strength: Strong", "Start Kicks Target Strength Note",
                     "2026-02-28 20:00 10 9m 59s Strong ? \"?\" ok, it's fine",
                     "2026-02-27 21:00 4 No data Not recorded", "2026-02-01 09:00 11 1h 2m Very light"}));
  }

  void growth() {
    TestClock clock("2026-03-01T08:30");
    TestApp app;
    // The values sit at rounding limits: 290.25 becomes 290.3, 270.04 becomes 270.0 and 1999.5
    // becomes 2000. An age of 213 days is 30 weeks and 3 days. The second exam, at 98 days, is too
    // early for the weight reference, so its percentile and z-score stay empty.
    const Records<FetalGrowthRecord> exams = records<FetalGrowthRecord>({
        {.examDate = at("2026-03-01"),
         .gestationalAgeDays = 213,
         .bpdMm = 80,
         .hcMm = 290.25,
         .acMm = 270.04,
         .flMm = 60,
         .efwGrams = 1999.5,
         .efwSource = "hadlock4",
         .note = "复查 in \"2\" weeks"},
        {.examDate = at("2025-11-08"), .gestationalAgeDays = 98, .efwGrams = 90, .efwSource = "manual"},
    });
    ExportService::shareGrowthRecords(exams);
    QCOMPARE(csv("tandri_growth_20260301_0830.csv"),
             "exam_date,gestational_age_days,gestational_age,bpd_mm,hc_mm,ac_mm,fl_mm,efw_grams,efw_source,"
             "efw_percentile,efw_z_score,note\n"
             "\"2026-03-01T00:00:00.000\",213,\"30周+3天\",80.0,290.3,270.0,60.0,2000,\"hadlock4\",93.2,1.49,"
             "\"复查 in \"\"2\"\" weeks\"\n"
             "\"2025-11-08T00:00:00.000\",98,\"14周+0天\",,,,,90,\"manual\",,,\"\"\n");
    // The PDF rounds the percentile to 93% where the CSV has 93.2. Empty cells leave no trace in
    // the extracted text, so the second row ends after its weight.
    QCOMPARE(pdf("tandri_growth_20260301_0830.pdf"),
             QStringList({"Tandri Care Fetal Growth Record", "Records: 2", "Latest gestational age: 30?+3?",
                          "Latest EFW: 2000 g", "EFW percentile reference: 93%", "EFW z-score: +1.49",
                          "Date GA BPD HC AC FL EFW Pctl Note",
                          "2026-03-01 30?+3? 80.0 290.3 270.0 60.0 2000 93% ?? in \"2\" weeks",
                          "2025-11-08 14?+0? 90"}));

    AppText::setLanguage(AppLanguage::english);
    // mid(1) leaves the early exam alone. The clock has not moved, so the same file name is
    // written again and must hold the new content. The English age has no character that prints as
    // "?".
    ExportService::shareGrowthRecords(exams.mid(1));
    QCOMPARE(pdf("tandri_growth_20260301_0830.pdf").mid(1, 5),
             QStringList({"Records: 1", "Latest gestational age: 14w 0d", "Latest EFW: 90 g",
                          "EFW percentile reference: No data", "EFW z-score: No data"}));
  }

  void nothingYet() {
    TestClock clock("2026-03-01T08:30");
    TestApp app;
    ExportService::shareGrowthRecords({});
    // One line break means that the header row is there and no data row follows.
    QCOMPARE(csv("tandri_growth_20260301_0830.csv").count('\n'), 1);
    QCOMPARE(pdf("tandri_growth_20260301_0830.pdf").mid(1),
             QStringList({"Records: 0", "Date GA BPD HC AC FL EFW Pctl Note"}));
    ExportService::shareSessions({});
    QCOMPARE(csv("tandri_kicks_20260301_0830.csv").count('\n'), 1);
    // Without sessions the summary lines remain, with zero or a "no data" text. The growth PDF
    // above drops its summary except for the count.
    QCOMPARE(pdf("tandri_kicks_20260301_0830.pdf").mid(1),
             QStringList({"Sessions: 0", "Completed target in recent 14 days: 0",
                          "Average time to 10 kicks: No data", "Average strength: Not recorded",
                          "Start Kicks Target Strength Note"}));
  }

  void tenYearsAndALongNoteFillPages() {
    TestClock clock("2026-03-01T08:30");
    TestApp app;
    Records<KickSession> sessions;
    for (int day = 0; day < 3650; ++day)
      sessions += std::make_shared<const KickSession>(
          KickSession{.startTime = Instant::now() - 24h * day, .kickCount = 10, .note = "after dinner"});
    // A word of 9000 characters without a space offers no place to wrap and is longer than a page,
    // so it has to be broken across lines and pages.
    const QString word(9000, u'踢');
    sessions += std::make_shared<const KickSession>(
        KickSession{.startTime = at("2010-01-01"), .kickCount = 3, .note = "last " + word});
    ExportService::shareSessions(sessions);

    const auto lines = pdf("tandri_kicks_20260301_0830.pdf");
    // The table heading is repeated on every page, so counting it counts the pages.
    const auto pages = lines.count("Start Kicks Target Strength Note");
    QVERIFY2(pages > 100 && pages < 150, qPrintable(QString::number(pages)));
    QCOMPARE(lines.filter("after dinner").size(), 3650);
    const auto last = lines.indexOf(QRegularExpression("^2010-01-01 00:00 3 No data Not recorded last"));
    // Each character of the word prints as one "?", and nothing else in the table does. Joined
    // without separators, the lines give 9000 only if no character was lost or doubled at a break.
    QCOMPARE(lines.mid(last).join("").count('?'), word.size());
  }

  void aFailureComesBeforeAnythingIsOffered() {
    TestClock clock("2026-03-01T08:30");
    TestApp app;
    const auto routes = app.navigator.routes().size();
    // A folder that bears the name of the PDF makes writing that file fail.
    QVERIFY(QDir().mkpath(exported("tandri_kicks_20260301_0830.pdf")));
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, ExportService::shareSessions({}));
    // An unchanged number of routes shows that the exception came before any screen or dialog was
    // opened.
    QCOMPARE(app.navigator.routes().size(), routes);
    QVERIFY(QDir().rmdir(exported("tandri_kicks_20260301_0830.pdf")));
  }
};

QTEST_MAIN(ExportServiceTest)
#include "export_service_test.moc"
