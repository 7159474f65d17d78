/*
 * Checks the translation tables against the source code, then the lookup and filling of texts, the
 * choice of a language from the system's list, and the stored setting. The first test reads the
 * app's folder as plain text and compares both directions: marked texts with Chinese characters
 * need a row, and rows need a text that uses them. The later ones call the running classes.
 */
#include <QDirIterator>
#include <QtTest>

#include "core/l10n/app_locale.h"
#include "core/runtime/preferences.h"
#include "support/test_app.h"

// A file that can't be opened reads as empty.
static QString read(const QString& path) {
  QFile file(path);
  return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

// Collects the first group of each match, so the pattern needs one.
static QStringList matches(const QString& text, const char* pattern) {
  QStringList found;
  for (auto all = QRegularExpression(pattern).globalMatch(text); all.hasNext();)
    found += all.next().captured(1);
  return found;
}

// A line break counts as one.
static QStringList placeholders(const QString& text) {
  // Matches a backslash followed by an n, as the tables spell it, not a real line break. Order and
  // repetition are dropped because languages differ in them: "{1}月{0}日" has the same placeholders
  // as "{0} {1}".
  auto found = matches(text, "(\\{[0-9]+\\}|\\\\n)");
  found.sort();
  found.removeDuplicates();
  return found;
}

class TextsTest : public QObject {
  Q_OBJECT

 private slots:
  void everyTextOfTheSourcesHasItsRowAndEveryRowItsText() {
    QSet<QString> rows;
    QDirIterator tables(testsFolder() + "/../app", {"texts.tsv"}, QDir::Files, QDirIterator::Subdirectories);
    while (tables.hasNext())
      for (const QString& line : read(tables.next()).split('\n', Qt::SkipEmptyParts)) {
        // The first cell is the key under which the code looks a text up; no cell may be empty.
        const auto cells = line.split('\t');
        QVERIFY2(cells.size() == 3 && !cells.contains(QString()), qPrintable("broken row: " + line));
        QVERIFY2(!rows.contains(cells[0]), qPrintable("a second row for: " + cells[0]));
        for (const auto& cell : cells)
          QVERIFY2(placeholders(cell) == placeholders(cells[0]), qPrintable("lost a placeholder: " + line));
        rows += cells[0];
      }

    // Takes out lines that are nothing but a comment, so a call mentioned there doesn't count as
    // use.
    static const QRegularExpression comments("^\\s*//.*$", QRegularExpression::MultilineOption);
    // \x22 is the quotation mark. The group takes in all string literals that follow the bracket,
    // whether only space or also a comma parts them.
    const char* marked =
        "\\b(?:qsTr|tr|translate|QT_TR_NOOP)\\(\\s*((?:\\x22(?:[^\\x22\\\\]|\\\\.)*\\x22,?\\s*)+)";
    // A comma between two literals sets off the meaning, mere space continues the text. So
    // tr("关闭", "a sheet") gives the key 关闭|a sheet, while "ab" "cd" gives abcd.
    static const QRegularExpression meaning("\\x22,\\s*\\x22");
    QSet<QString> used;
    QDirIterator sources(testsFolder() + "/../app", {"*.cpp", "*.h", "*.qml"}, QDir::Files,
                         QDirIterator::Subdirectories);
    while (sources.hasNext())
      for (QString& literals : matches(read(sources.next()).remove(comments), marked)) {
        literals.replace(meaning, "|");
        const QString key = matches(literals, "\\x22((?:[^\\x22\\\\]|\\\\.)*)\\x22").join(QString());
        // Texts without Chinese characters may do without a row.
        if (key.contains(QRegularExpression("[\\x{4e00}-\\x{9fff}]")))
          QVERIFY2(rows.contains(key), qPrintable(sources.filePath() + ": no row for: " + key));
        used += key;
      }
    for (const QString& key : rows) QVERIFY2(used.contains(key), qPrintable("no code shows: " + key));
  }

  void placeholdersAreFilledInEveryLanguage() {
    TestApp app;
    AppText::setLanguage(AppLanguage::simplified);
    // Filling is a single pass: the "{0}" put in for {1} isn't filled again. An empty value leaves
    // nothing, and {9}, which has no value, stays as it is.
    QCOMPARE(AppText::fill("{1}月{0}日 {2} {9} {0}", {1, "{0}", QVariant()}), "{0}月1日  {9} 1");
    QCOMPARE(AppText::translate("今天"), "今天");
    AppText::setLanguage(AppLanguage::english);
    QCOMPARE(AppText::translate("今天"), "Today");
    // Without a row the key itself is shown, with its placeholders filled.
    QCOMPARE(AppText::translate("没有这一行 {0}", {5}), "没有这一行 5");
    QCOMPARE(tr("今天"), "Today");
    // The second argument tells two meanings of one word apart, each with its own row.
    QCOMPARE(tr("关闭") + tr("关闭", "a sheet"), "OffClose");
    // Qt takes the direction from the first character that has one. An Arabic name in the text
    // must not turn the whole sentence round.
    QVERIFY(!AppText::translate("{0}的成长", {"ليلى"}).isRightToLeft());
  }

  void theSystemsLanguagesDecide_data() {
    QTest::addColumn<QStringList>("system");
    QTest::addColumn<int>("expected");
    const auto row = [](const QStringList& system, AppLanguage expected) {
      // The dot gives the row of the empty list a name too.
      QTest::newRow(qPrintable(system.join(' ') + '.')) << system << int(expected);
    };
    row({"en-US", "zh-Hans-CN"}, AppLanguage::english);
    row({"fr-FR"}, AppLanguage::english);
    row({}, AppLanguage::english);
    // A language the app doesn't have is passed over for the next in the list.
    row({"fr", "zh-HK"}, AppLanguage::traditional);
    row({"zh"}, AppLanguage::simplified);
    // The script outweighs the region, here and in the next row.
    row({"zh-Hant-CN"}, AppLanguage::traditional);
    row({"zh-Hans-TW", "en"}, AppLanguage::simplified);
  }
  void theSystemsLanguagesDecide() {
    QFETCH(const QStringList, system);
    QTEST(int(resolveAppLocale(system)), "expected");
  }

  void theChoiceIsKeptAndTheHookFollowsTheLanguage() {
    TestApp app;
    auto& locale = AppLocaleController::instance();
    // Makes the outcome independent of the machine that runs the test.
    locale.systemLanguages = [] { return QStringList{"zh-CN"}; };
    locale.load();
    locale.onLanguageChanged = [this] { return renew(); };
    // The system's zh-CN has already led to simplified Chinese, so the setting changes but the
    // language doesn't, and the hook stays silent.
    locale.select("zh-Hans");
    QCOMPARE(renewed, 0);
    locale.select("en");
    QCOMPARE(renewed, 1);
    QCOMPARE(AppText::language(), AppLanguage::english);
    QVERIFY(!locale.trySelect("fr"));
    locale.load();
    QCOMPARE(locale.languageSetting(), "en");
    // A stored value that isn't one of the choices falls back to following the system.
    QVERIFY(Preferences::instance().set("app_language", QString("zh-CN")));
    locale.load();
    QCOMPARE(locale.languageSetting(), "system");
    // The controller is shared and outlives this test, while the hook refers to the test object.
    locale.onLanguageChanged = {};
  }

 private:
  Job<> renew() {
    ++renewed;
    co_return;
  }
  int renewed = 0;
};

QTEST_MAIN(TextsTest)
#include "texts_test.moc"
