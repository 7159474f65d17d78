// What a family takes away: the archive of the journal, and the page of a month.
#include <quazip/quazip.h>
#include <quazip/quazipfile.h>
#include <sys/resource.h>

#include <QCoroTimer>
#include <QRegularExpression>
#include <QtTest>
#include <csignal>

#include "core/files/private_folder.h"
#include "core/json/json.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/export_journal.h"
#include "features/journal/screens/journal_keepsake_screen_state.h"
#include "features/journal/services/journal_export_service.h"
#include "features/journal/services/journal_keepsake_page.h"
#include "support/job_result.h"
#include "support/test_journal.h"
#include "support/test_media.h"
#include "support/test_window.h"
#include "ui/dialogs/progress_dialog_state.h"

// A photo that was edited once or several times.
static JournalMedia edited(const JournalMedia& source, int look) {
  // Each edit is stored as a picture of its own and holds its source. Called on its own result
  // this builds a chain: the third look leads to the second, and that one to the first.
  JournalMedia photo = storePhoto(look, {40, 30});
  photo.provenance = JournalProvenance::editedPhoto;
  photo.source = std::make_shared<const JournalMedia>(source);
  photo.sourceMediaId = source.id;
  photo.recipe = PhotoEditRecipe();
  return photo;
}

static std::shared_ptr<const JournalEntry> entryOf(QDate day, const QString& body,
                                                   const QList<JournalMedia>& media = {}) {
  auto entry = newEntry(day);
  entry.body = body;
  entry.media = media;
  return std::make_shared<const JournalEntry>(entry);
}

// Read anew from the provider at each call, so a TestApp or TestWindow has to be running.
static const JournalMediaStore& store() { return *read(journalMediaStoreProvider); }
static QByteArray content(const QString& path) {
  QFile file(path);
  return file.open(QFile::ReadOnly) ? file.readAll() : QByteArray();
}

// Keeps the order of the archive, since callers pick files by place: media first, then
// manifest.json, and journal.csv last.
static QList<std::pair<QString, QByteArray>> filesIn(const QString& archive) {
  QList<std::pair<QString, QByteArray>> files;
  QuaZip zip(archive);
  zip.open(QuaZip::mdUnzip);
  // QuaZipFile reads the file the archive stands on, so each round is done with its reader before
  // goToNextFile moves on.
  for (bool more = zip.goToFirstFile(); more; more = zip.goToNextFile()) {
    QuaZipFile file(&zip);
    file.open(QFile::ReadOnly);
    files.emplace_back(file.getActualFileName(), file.readAll());
  }
  return files;
}

// Each file says in local time when it was written.
static bool isOfThisHour(const QString& archive) {
  QuaZip zip(archive);
  zip.open(QuaZip::mdUnzip);
  const auto files = zip.getFileInfoList64();
  // The span counts in both directions. A time stored in UTC would be off by the whole zone
  // offset, 28800 seconds at eight hours.
  return std::ranges::all_of(files, [](const QuaZipFileInfo64& file) {
    return std::abs(file.dateTime.secsTo(QDateTime::currentDateTime())) < 3600;
  });
}

class JournalExportTest : public QObject {
  Q_OBJECT

 private slots:
  // Exports the same two entries without and with the pictures from before editing. Only third and
  // plain hang on the entries; second and first are reached through third alone. Both entries use
  // plain, yet the archive holds it once.
  void anArchiveHoldsAllThatWasAskedFor() {
    TestApp app;
    AppText::setLanguage(AppLanguage::simplified);
    const auto first = storePhoto(1, {40, 30}), second = edited(first, 2), third = edited(second, 3);
    const auto plain = storePhoto(4, {40, 30});
    // Hard cases for the table: the body begins with a tab and holds quotes and a line break, the
    // milestone has an equals sign behind two spaces.
    auto quoted = *entryOf({2024, 3, 5}, "\tsaid \"Mama\"\nat noon", {third, plain});
    quoted.milestone = "  =first word";
    const Records<JournalEntry> entries{std::make_shared<const JournalEntry>(quoted),
                                        entryOf({2024, 3, 4}, "", {plain})};

    for (const bool sources : {false, true}) {
      const auto made = resultOf(JournalExportService::exportEntries(entries, sources, store()));
      QCOMPARE(made.missingCount, 0);
      QVERIFY(isOfThisHour(made.archive));
      const auto files = filesIn(made.archive);
      QStringList names;
      for (const auto& [name, bytes] : files) names += name;
      QStringList expected;
      // With sources, an edit is followed by what it was made from, newest first, before the next
      // photo of the entry.
      for (const auto& photo : sources ? QList{third, second, first, plain} : QList{third, plain})
        expected += "media/" + photo.relativePath;
      QCOMPARE(names, expected + QStringList({"manifest.json", "journal.csv"}));
      QCOMPARE(files[0].second, content(store().fileFor(third)));

      // The raw text is checked first, because its indentation is lost in parsing. Of the changing
      // export time only the first two digits are compared.
      const QByteArray text = files[files.size() - 2].second;
      QVERIFY(text.startsWith(
          "{\n  \"format\": \"tandri-journal\",\n  \"version\": 2,\n  \"exported_at\": \"20"));
      QVERIFY(text.contains(",\n  \"missing_media\": [],\n  \"notice\": \"Photos are decoded copies, "));
      const Json manifest = parseJson(text);
      QCOMPARE(manifest["photo_sources_included"].get<bool>(), sources);
      // Only the photo at index 0 was edited. Without sources its snapshot drops both the source
      // and the recipe, and all else stays.
      Json snapshot = quoted.toSnapshot();
      if (!sources) snapshot["media"][0].erase("source_snapshot");
      if (!sources) snapshot["media"][0].erase("edit_recipe");
      QCOMPARE(writeJson(manifest["entries"][0]), writeJson(snapshot));

      // The same in both runs, as sources don't show in the table. Text that starts with a tab, or
      // with an equals sign after spaces, gets an apostrophe in front, so that a spreadsheet takes
      // it as text. Quotes are doubled, the line break in the body stays a bare \n, and rows are
      // parted by \r\n with none after the last.
      const QString table =
          "\uFEFF\"id\",\"date\",\"time\",\"timezone\",\"type\",\"milestone\",\"body\",\"media\"\r\n"
          "\"" +
          quoted.id +
          "\",\"2024-03-05\",\"\",\"CST\",\"宝宝日记\",\"'  =first word\","
          "\"'\tsaid \"\"Mama\"\"\nat noon\",\"media/" +
          third.relativePath + ";media/" + plain.relativePath + "\"\r\n\"" + entries[1]->id +
          "\",\"2024-03-04\",\"\",\"CST\",\"宝宝日记\",\"\",\"\",\"media/" + plain.relativePath + "\"";
      QCOMPARE(QString::fromUtf8(files.back().second), table);
    }
  }

  // One sound photo among three bad ones still comes out. The deleted one is used by both entries
  // and counts twice: gone, changed, outside and gone again make 4.
  void whatIsDamagedIsNamedAndStopsNothing() {
    TestApp app;
    const auto gone = storePhoto(1, {40, 30}), changed = storePhoto(2, {40, 30}),
               sound = storePhoto(3, {40, 30});
    auto outside = storePhoto(4, {40, 30});
    outside.relativePath = "..\\outside.png";
    QFile::remove(store().fileFor(gone));
    QFile file(store().fileFor(changed));
    // Overwriting a byte leaves the length as recorded, so only the content gives the change away.
    QVERIFY(file.open(QFile::ReadWrite) && file.seek(60) && file.write("x") == 1);
    file.close();
    const auto made = resultOf(JournalExportService::exportEntries(
        {entryOf({2024, 3, 5}, "", {gone, changed, sound, outside}), entryOf({2024, 3, 4}, "", {gone})},
        false, store()));
    const auto files = filesIn(made.archive);
    // The sound photo, then the manifest at index 1, then the table.
    QCOMPARE(files.size(), 3);
    QCOMPARE(files[0].first, "media/" + sound.relativePath);
    QCOMPARE(made.missingCount, 4);
    const Json missing = parseJson(files[1].second)["missing_media"];
    QCOMPARE(missing[1]["media_id"].get<QString>(), changed.id);
    for (const Json& one : missing) QCOMPARE(one["reason"].get<QString>(), "file_integrity_failed");
  }

  void aFailedExportLeavesNothingBehind() {
    TestApp app;
    const Records<JournalEntry> entries{entryOf({2024, 3, 5}, "", {storePhoto(1, {900, 900})})};
    // The second pattern also finds a page under a temporary name with something behind its
    // ending.
    const auto leftBehind = [] {
      return QDir(PrivateFolder::path() + "/journal_exports")
                 .entryList(QDir::AllEntries | QDir::NoDotAndDotDot) +
             QDir(PrivateFolder::path()).entryList({"*.html*"});
    };
    const JournalKeepsake month{.month = "2024-03", .name = "a", .entries = entries};
    const auto exportAll = [&](const std::stop_token& cancelled) {
      QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(JournalExportService::exportEntries(
                                                       entries, false, store(), cancelled)));
      QVERIFY_THROWS_EXCEPTION(std::runtime_error,
                               resultOf(JournalKeepsakePage::write(month, store(), cancelled)));
    };
    std::stop_source stop;
    stop.request_stop();
    exportAll(stop.get_token());
    QCOMPARE(leftBehind(), QStringList());

    // Beyond the limit the system sends SIGXFSZ, which by default ends the program. Once it is
    // ignored, the write returns an error instead.
    const auto before = std::signal(SIGXFSZ, SIG_IGN);  // as a full disk, for every file beyond 4 KiB
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // Only the soft limit is lowered, since an ordinary process could not raise the hard one
    // again.
    const rlimit tight{4096, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &tight);
    exportAll({});
    // Restored before the comparison, which leaves the test when it fails and would keep the limit
    // on for later tests.
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, before);
    QCOMPARE(leftBehind(), QStringList());

    auto huge = storePhoto(2, {40, 30});  // more than there is room for
    // 1 << 42 is 4 TiB. Growing a file this way takes no such space where the file system knows
    // sparse files, and record and file agree on the size.
    huge.byteSize = 1ll << 42;
    QVERIFY(QFile::resize(store().fileFor(huge), huge.byteSize));
    QVERIFY_THROWS_EXCEPTION(std::runtime_error, resultOf(JournalExportService::exportEntries(
                                                     {entryOf({2024, 3, 5}, "", {huge})}, false, store())));
    QCOMPARE(leftBehind(), QStringList());
  }

  void thePageOfAMonthShowsTextsAsTheyWereWritten() {
    TestApp app;
    AppText::setLanguage(AppLanguage::simplified);
    const auto small = storePhoto(1, {40, 30}), large = storePhoto(2, {2400, 1200}),
               gone = storePhoto(3, {40, 30});
    QFile::remove(store().fileFor(gone));
    // The numbers behind media: count from one along the list, so media:2 is the large photo and
    // media:3 the deleted one. The list number with twenty digits exceeds 64 bits and comes out as
    // 1.
    auto entry = *entryOf({2024, 3, 5},
                          "# <b>A</b>\n## B\n- [x] c\n- [ ] d\n- e\n99999999999999999999. f\n> g\n---\n\n"
                          "**h** *i* ==j== ~~k~~\n![ <l> ](media:1)\n![](media:3)\n![m](media:2)",
                          {small, large, gone});
    entry.milestone = " \"n\" ";
    const QString path =
        resultOf(JournalKeepsakePage::write({.month = "2024-03",
                                             .name = "</title>&'",
                                             .birth = QDate(2024, 3, 6),
                                             .entries = {std::make_shared<JournalEntry>(entry)}},
                                            store()));
    QCOMPARE(QFileInfo(path).fileName(), "tandri_keepsake_2024-03.html");
    const QString html = QString::fromUtf8(content(path));
    QVERIFY(html.startsWith("<!DOCTYPE html>\n<html lang=\"zh-CN\">\n<head>\n<meta charset=\"utf-8\" />\n"));
    QVERIFY(html.contains("<title>&lt;&#47;title&gt;&amp;&#39; · 2024-03 月度纪念册</title>"));
    // Three photos are counted though one file is gone: the sum follows the entry, not what could
    // be read.
    QVERIFY(html.contains("<div class=\"stats\">共 1 篇回忆 · 3 张照片 · 1 个里程碑</div></section>"));

    QString article = html.mid(html.indexOf("<article"));
    static const QRegularExpression jpeg("data:image/jpeg;base64,([^\"]+)");
    // The long side comes down from 2400 to 2000, and the other with it from 1200 to 1000.
    const auto reduced = jpeg.match(article);
    QCOMPARE(QImage::fromData(QByteArray::fromBase64(reduced.captured(1).toLatin1())).size(),
             QSize(2000, 1000));
    article.replace(reduced.captured(), "large");
    // Matches only if the page carries the stored PNG unchanged. With both pictures reduced to a
    // word, the rest can be compared letter by letter.
    article.replace("data:image/png;base64," + content(store().fileFor(small)).toBase64(), "small");
    // An entry from the day before the birth is marked 出生前, milestone and captions lose their
    // outer spaces, and the deleted photo leaves no figure.
    QCOMPARE(article,
             "<article class=\"sheet\">\n<header><span class=\"date\">2024-03-05</span>"
             "<span class=\"meta\">宝宝日记 · 出生前</span></header>\n"
             "<div class=\"milestone\">✦ &quot;n&quot;</div>\n<div class=\"content\">\n"
             "<h2>&lt;b&gt;A&lt;&#47;b&gt;</h2>\n<h3>B</h3>\n<p class=\"check\">☑ c</p>\n<p "
             "class=\"check\">☐ d</p>\n"
             "<p class=\"bullet\">• e</p>\n<p class=\"bullet\">1. f</p>\n<blockquote>g</blockquote>\n<hr />\n"
             "<p><strong>h</strong> <em>i</em> <mark>j</mark> <del>k</del></p>\n"
             "<figure><img src=\"small\" alt=\"\" /><figcaption>&lt;l&gt;</figcaption></figure>\n"
             "<figure><img src=\"large\" alt=\"\" /><figcaption>m</figcaption></figure>\n"
             "</div>\n</article>\n</div>\n</body>\n</html>\n");
  }

  // Neither side is beyond the 2000 pixels seen above, so the size stays; the weight over
  // mostBytes alone turns the photo into a JPEG.
  void aHeavyPhotoIsLightOnThePage() {
    TestApp app;
    const QString file = app.folder.filePath("photo.png");
    const QSize size(1500, 1900);
    QVERIFY(testPhoto(size).save(file));
    const auto photo = resultOf(read(journalMediaStoreProvider)->importPhoto(file));
    QVERIFY(photo.byteSize > JournalKeepsakePage::mostBytes);
    const QByteArray page = content(resultOf(JournalKeepsakePage::write(
        {.month = "2024-03", .entries = {entryOf({2024, 3, 5}, "", {photo})}}, store())));
    // 18 is the length of the text searched for, so the cut starts at the first letter of the
    // data.
    const QByteArray jpeg = page.mid(page.indexOf("image/jpeg;base64,") + 18);
    QCOMPARE(QImage::fromData(QByteArray::fromBase64(jpeg.left(jpeg.indexOf('"')))).size(), size);
  }

  void aFamilyTakesItsMemoriesAway() {
    QTemporaryDir home;
    // Set before the window is made, so that files are saved below the temporary folder and not in
    // the real Downloads.
    qputenv("HOME", QFile::encodeName(home.path()));
    QVERIFY(QDir(home.path()).mkpath("Downloads"));
    TestWindow w("Item { property var screen }");
    AppText::setLanguage(AppLanguage::simplified);
    const auto photo = storePhoto(1, {40, 30}), again = edited(photo, 2), gone = storePhoto(3, {40, 30});
    QFile::remove(store().fileFor(gone));
    const auto done = exportJournal(*w.state, {entryOf({2024, 3, 5}, "a", {again, gone})});
    // The export waits in its dialogs while the test clicks through them. The third step is there
    // because one photo is gone.
    for (const char* step : {"同时备份编辑前照片", "生成导出包", "导出其余内容", "保存"}) {
      QTRY_VERIFY(w.button(step));
      w.click(step);
    }
    QTRY_VERIFY(done.done());
    // The edited photo, its source as chosen in the first step, the manifest and the table.
    QCOMPARE(filesIn(home.filePath("Downloads/tandri-memories.zip")).size(), 4);
    QCOMPARE(w.routes(), 2);
    w.app.navigator.snackBars()->hide();  // it lies over the next button

    w.app.navigator.push(std::make_unique<JournalKeepsakeScreenState>(
        "2024-03", Records<JournalEntry>{entryOf({2024, 3, 5}, "a")}));
    for (const char* step : {"导出纪念册", "保存"}) {
      QTRY_VERIFY(w.button(step));
      w.click(step);
    }
    QTRY_VERIFY(content(home.filePath("Downloads/tandri_keepsake_2024-03.html")).contains("<p>a</p>"));
  }

  void longWorkIsStoppedByTheUser() {
    TestWindow w("Item { property var screen }");
    // Both arguments are taken by value, since a coroutine goes on after the call that started it.
    // The short sleeps let the event loop draw the dialog and take keys.
    const auto endless = [](std::stop_token cancelled, Progress progress) -> QCoro::Task<int> {
      progress(0.5);
      while (!cancelled.stop_requested()) co_await QCoro::sleepFor(std::chrono::milliseconds(1));
      co_return 1;
    };
    const auto stopped = withProgress<int>(*w.state, "导出", endless);
    QTRY_VERIFY(w.button("取消") && w.button("取消")->isVisible());
    w.press(Qt::Key_Escape);
    QTRY_VERIFY(stopped.done());
    // The 1 returned after the stop is dropped: a cancelled job gives no value.
    QCOMPARE(resultOf(stopped), std::nullopt);
    QTRY_COMPARE(w.routes(), 2);
  }
};

QTEST_MAIN(JournalExportTest)
#include "journal_export_test.moc"
