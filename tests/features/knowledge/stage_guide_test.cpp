/*
 * Checks how calendar dates become days of pregnancy, of the baby's life and of the mother's
 * recovery, and how such a day picks the guide to show. Some tests hand dates or guides straight
 * to the functions. Others set up a TestClock and a TestApp, change preferences, stored guides or
 * the time, and read the same provider again to see that the change has reached it. Guides also go
 * through JSON in both directions and through the database, where malformed input must be refused
 * or passed over.
 */
#include <QtTest>

#include "core/db/database.h"
#include "core/l10n/app_text.h"
#include "core/runtime/preferences.h"
#include "features/knowledge/providers/knowledge_providers.h"
#include "features/profile/providers/postpartum_provider.h"
#include "support/test_app.h"
#include "support/test_clock.h"

using namespace std::chrono_literals;

// Fixed, because compute() takes the day as an argument, so the rows below hold whenever the tests
// run.
static const QDate today(2025, 3, 10);
// A missing offset stays a missing date; in(20) is 2025-03-30 and in(-10) is 2025-02-28.
static std::optional<QDate> in(std::optional<int> days) {
  return days ? std::optional(today.addDays(*days)) : std::nullopt;
}

static StageGuide guide(const QString& slug, const QString& stage, int minDay, int maxDay) {
  return {.slug = slug,
          .stage = stage,
          .minDay = minDay,
          .maxDay = maxDay,
          .stageLabel = "a",
          .title = "b",
          .summary = "c"};
}

// An empty result means that the guide was accepted. Anything thrown other than a StageGuideError
// leaves this helper and fails the test.
static QString errorOf(const char* json) {
  try {
    StageGuide::fromMap(parseJson(json));
  } catch (const StageGuideError& error) {
    return error.what();
  }
  return {};
}

class StageGuideTest : public QObject {
  Q_OBJECT

 private slots:
  void stageCoordinates_data() {
    using Days = std::optional<int>;  // from today: of the due date, the birth and the mother's start
    QTest::addColumn<Days>("due");
    QTest::addColumn<Days>("birth");
    QTest::addColumn<Days>("start");
    QTest::addColumn<Days>("pregnancyDay");
    QTest::addColumn<Days>("babyDay");
    QTest::addColumn<bool>("corrected");
    QTest::addColumn<Days>("postpartumDay");
    const Days none;
    // Fills the three inputs and hands back the row, so that each line below can append the four
    // expected values in the order of the columns.
    const auto row = [](const char* name, Days due, Days birth, Days start) -> QTestData& {
      return QTest::newRow(name) << due << birth << start;
    };
    row("nothing known", none, none, none) << none << none << false << none;
    // The pregnancy day is 280 minus the days left: 280 days ahead gives 0, and 14 days overdue
    // gives 294, the last day that counts.
    row("first day", 280, none, none) << Days(0) << none << false << none;
    row("before it", 281, none, none) << none << none << false << none;
    row("last day", -14, none, none) << Days(294) << none << false << none;
    row("after it", -15, none, none) << none << none << false << none;
    row("only the mother's start", none, none, -3) << none << none << false << Days(3);
    row("birth tomorrow", none, 1, none) << none << none << false << none;
    // A start that lies ahead is ignored and the birth, 5 days ago, takes its place.
    row("start to come", none, -5, 2) << none << Days(5) << false << Days(5);
    // Corrected age counts from the due date: 10 - 30 is -20, which is held at 0. The pregnancy
    // day goes on after the birth, here 280 - 20 = 260.
    row("30 days early, 10 days old", 20, -10, none) << Days(260) << Days(0) << true << Days(10);
    row("30 days early, 45 days old", -15, -45, none) << none << Days(15) << true << Days(45);
    row("on the due date", -5, -5, none) << Days(285) << Days(5) << false << Days(5);
    // A birth on day 139 of the pregnancy is too early to be corrected for, so the plain age of 1
    // day stays.
    row("141 days early", 140, -1, none) << Days(140) << Days(1) << false << Days(1);
    // The upper limit of the correction: at 730 days the one day is still taken off, at 731 the
    // plain age is used.
    row("two years old", -729, -730, none) << none << Days(729) << true << Days(730);
    row("older", -730, -731, none) << none << Days(731) << false << Days(731);
  }
  void stageCoordinates() {
    using Days = std::optional<int>;
    QFETCH(Days, due);
    QFETCH(Days, birth);
    QFETCH(Days, start);
    QFETCH(Days, pregnancyDay);
    QFETCH(Days, babyDay);
    QFETCH(bool, corrected);
    QFETCH(Days, postpartumDay);
    const auto found = StageCoordinate::compute(in(birth), in(due), today, in(start), true);
    QCOMPARE(found.pregnancyDay, pregnancyDay);
    QCOMPARE(found.babyDay, babyDay);
    QCOMPARE(found.corrected, corrected);
    QCOMPARE(found.postpartumDay, postpartumDay);
    const auto plain = StageCoordinate::compute(in(birth), in(due), today, in(start), false);
    // With the switch off the due date has no influence: the age is the plain one, and there is
    // none while the birth lies ahead.
    QVERIFY(!plain.corrected && plain.babyDay == (birth && *birth <= 0 ? Days(-*birth) : Days()));
  }

  void theCoordinateFollowsTheDateAndTheSwitch() {
    TestClock clock("2025-03-29T23:59", "Europe/Berlin");  // the night in which the clocks go forward
    const TestApp app;
    Preferences::instance().save(Json{{"due_date", "2025-04-10"}, {"baby_birth_date", "2025-03-20"}});
    QCOMPARE(read(stageCoordinateProvider).babyDay, 9);
    clock.pass(1min);
    QCOMPARE(read(stageCoordinateProvider).babyDay, 10);
    // The 30th has only 23 hours, so 24 hours after its midnight it is 01:00 on the 31st. What
    // counts is the date: 31 - 20 = 11.
    clock.pass(24h);
    QCOMPARE(read(stageCoordinateProvider).babyDay, 11);
    holderOf(correctedAgeEnabledProvider).setEnabled(true);
    // Born 21 days before the due date: 11 - 21 is below zero and becomes 0.
    QCOMPARE(read(stageCoordinateProvider).babyDay, 0);
    QVERIFY(read(stageCoordinateProvider).corrected);
  }

  void guidesAreReadAndWrittenBack() {
    const auto read = StageGuide::fromMap(parseJson(R"({"slug": "w1", "stage": "pregnancy", "min_day": 0,
        "max_day": 6, "stage_label": "孕 1 周", "title": "", "summary": "s", "size_analogy": null,
        "baby_changes": [1, "a", true], "care_points": [{"category": "mom", "title": "t", "body": ""}],
        "checklist": [{"id": "i", "label": "l"}], "sources": [{"name": "n"}, {"name": "m", "url": "m.org"}],
        "unknown": 5})"));
    QCOMPARE(read.babyChanges, (QStringList{"1", "a", "true"}));
    // Absent keys get their defaults, and a null text is read as an empty one.
    QVERIFY(read.sortOrder == 0 && read.version == 1 && read.sizeAnalogy == "" && read.locale == "zh-Hans");
    QVERIFY(StageGuide::fromMap(read.toMap()) == read);
    QCOMPARE(writeJson(read.toMap().at("sources")), R"([{"name":"n"},{"name":"m","url":"m.org"}])");
    // An empty analogy is left out when writing, while the review date keeps its key even without
    // a value.
    QVERIFY(!read.toMap().contains("size_analogy") && read.toMap().contains("reviewed_at"));
  }

  void whatIsNoGuideIsRefused() {
    // An object left open that lacks only the title among the required keys; each case appends its
    // own part and the closing brace.
    const QString start = R"({"slug":"a","stage":"b","min_day":0,"max_day":1,"stage_label":"","summary":"")";
    const auto error = [&](const char* rest) { return errorOf((start + rest + "}").toUtf8()); };
    QCOMPARE(error(R"(,"title":"")"), "");
    QCOMPARE(error(""), "invalid_stage_guide");
    // A wrong type is refused even in an optional field, and a version has to be written as an
    // integer, so 2.0 does not pass.
    for (const char* rest :
         {R"("title":null)", R"("title":"","version":2.0)", R"("title":"","baby_changes":"a")",
          R"("title":"","tags":{})", R"("title":"","reviewed_at":5)"})
      QCOMPARE(error(qPrintable("," + QString(rest))), "invalid_stage_guide");
    // Faults inside a nested entry are reported under that entry's own code, not the guide's.
    QCOMPARE(error(R"(,"title":"","checklist":[{"id":"a","label":""}])"), "invalid_checklist_item");
    QCOMPARE(error(R"(,"title":"","care_points":["a"])"), "invalid_care_point");
    QCOMPARE(error(R"(,"title":"","sources":[{"name":"a","url":1}])"), "invalid_source_ref");
  }

  void theGuideOfADay() {
    const QList guides{guide("a", "x", 0, 6), guide("b", "x", 7, 13), guide("c", "x", 20, 30)};
    const auto slug = [&](std::optional<qint64> day) { return matchStageGuide(guides, day)->slug; };
    // In turn: inside a, inside b, in the gap between b and c, past the end, before the beginning,
    // and no day. Past the end the last guide stays; the gap, the early day and the missing day
    // fall back to the first.
    QCOMPARE(slug(3) + slug(10) + slug(15) + slug(31) + slug(-1) + slug({}), "abacaa");
    QVERIFY(!matchStageGuide({}, 3));
  }

  void storedGuidesAreThereByLanguageAndStage() {
    const TestClock clock("2025-03-10T08:00");
    const TestApp app;
    const QList guides{guide("late", "pregnancy", 200, 294), guide("early", "pregnancy", 0, 199),
                       guide("mother", "postpartum", 0, 41)};
    // Stored with the later guide first, so that "early" below shows that the order comes from the
    // days.
    KnowledgeRepository::store("zh_HK", 12, guides);
    // A payload that is not valid JSON, under the locale that zh_HK is resolved to. It must not
    // keep the other guides from being shown.
    AppDatabase::instance().run(
        "INSERT INTO knowledge_article_cache (locale, slug, stage, min_day, max_day, payload) "
        "VALUES ('zh-Hant', 'broken', 'pregnancy', 0, 0, '{')");
    QCOMPARE(KnowledgeRepository::cachedRevision("zh-Hant-TW"), 12);
    QCOMPARE(KnowledgeRepository::cachedRevision("ja"), 0);
    QVERIFY(read(stageGuidesProvider("zh-Hans")).value->isEmpty());

    AppText::setLanguage(AppLanguage::traditional);
    // The language outlives the test, so it is put back even when a check returns early.
    const auto back = qScopeGuard([] { AppText::setLanguage(AppLanguage::simplified); });
    DerivedProvider<QString> shown{[](Observer& reader) {
      const auto found = watchGuides(reader, "pregnancy");
      return found.today ? found.today->slug : "none";
    }};
    QCOMPARE(read(shown), "early");  // no day is known
    Preferences::instance().save("due_date", "2025-03-20");
    QCOMPARE(read(shown), "late");
    Preferences::instance().save("due_date", "2025-01-20");  // it came 49 days ago
    // Day 329 lies beyond the last guide, which stays rather than giving way to the first.
    QCOMPARE(read(shown), "late");
    // Storing replaces the guides of the language, so an empty list leaves nothing to show.
    KnowledgeRepository::store("zh-Hant", 13, {});
    QCOMPARE(read(shown), "none");
  }

  void ticksStayOnThisMachine() {
    const TestApp app;
    const auto& ticked = guideChecklistProvider("early");
    QVERIFY(read(ticked).value->isEmpty());
    KnowledgeRepository::setChecklistChecked("early", "a", true);
    KnowledgeRepository::setChecklistChecked("early", "b", true);
    KnowledgeRepository::setChecklistChecked("late", "c", true);
    KnowledgeRepository::setChecklistChecked("early", "a", false);
    // Unticking removes "a", and "c" belongs to another guide.
    QCOMPARE(read(ticked).value, QSet<QString>{"b"});
  }
};

QTEST_MAIN(StageGuideTest)
#include "stage_guide_test.moc"
