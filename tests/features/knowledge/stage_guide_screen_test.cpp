/*
 * Runs the stage guide page, its banner card and the places a guide's action leads to, against
 * guides written straight into the repository. Cases about state and navigation build a bare page
 * state or push one on a TestApp navigator, while cases about focus, scrolling and visibility go
 * through a TestWindow with real items. What is on show depends on the stored guides, the clock
 * and the birth and due dates in the preferences, so a case that depends on the day sets its clock
 * before anything else. Short fixed waits check that something has not happened yet, and the QTRY
 * macros wait for what must happen.
 */
#include "features/knowledge/screens/stage_guide_screen_state.h"

#include <QQmlProperty>
#include <QtTest>

#include "cloud/service_transport.h"
#include "core/db/database.h"
#include "core/runtime/preferences.h"
#include "features/mother/screens/mother_care_screen_state.h"
#include "features/pregnancy/screens/growth_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/profile/providers/app_navigation_provider.h"
#include "support/test_clock.h"
#include "support/test_window.h"

// Every guide gets two checklist items, keyed "a" and "b", and an action that leads to mother
// care. Titles, labels and summaries are built from the slug, so a test finds a button by a text
// such as "late title".
static StageGuide guide(const QString& slug, const QString& stage, int minDay, int maxDay) {
  return {.slug = slug,
          .stage = stage,
          .minDay = minDay,
          .maxDay = maxDay,
          .stageLabel = slug + " label",
          .title = slug + " title",
          .summary = slug + " summary",
          .checklist = {{"a", "first"}, {"b", "second"}},
          .actionDeeplink = "mother_care"};
}
// The list replaces what was stored before even though the revision stays 1, so an empty list
// takes all guides of this language away.
static void store(const QList<StageGuide>& guides) { KnowledgeRepository::store("zh-Hans", 1, guides); }

static constexpr auto banner = "StageGuideBannerCard { property var screen; width: 360; stage: 'parenting' }";

// A baby that came 30 days early, on its 40th day.
static void bornEarly() {
  // With the clock at 10 March the baby is 39 days past birth but only 9 days past the due date.
  // Guides for days 0 to 29 and 30 to 60 therefore swap places when corrected age is switched on.
  Preferences::instance().save({{"baby_birth_date", "2025-01-30"}, {"due_date", "2025-03-01"}});
}

class StageGuideScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void theBannerFollowsTheDayAndCountsWhatIsTicked() {
    const TestClock clock("2025-03-10T08:00");
    TestWindow window(banner, {400, 700});
    QVERIFY(!window.page);  // nothing of it is visible
    bornEarly();
    store({guide("early", "parenting", 0, 29), guide("late", "parenting", 30, 60)});
    // The wait has to stay shorter than the delay with which the card appears, because the next
    // check expects it to be still absent.
    QTest::qWait(50);
    QVERIFY(!window.button("late title"));  // the finger may be on its way
    QTRY_VERIFY(window.button("late title"));
    holderOf(correctedAgeEnabledProvider).setEnabled(true);
    QTRY_VERIFY(window.button("early title"));
    // The button is looked up anew on each call, since the card may be rebuilt between two checks.
    // It must be on show when this runs, as the property is read without a null check.
    const auto description = [&] {
      const auto* tap = window.button("early title");
      return QQmlProperty::read(tap, "Accessible.description", qmlContext(tap)).toString();
    };
    QCOMPARE(description(), "矫正月龄 · early label\n必办 0/2\nearly summary");

    window.click("early title");
    QTRY_VERIFY(window.button("second"));
    // Ticking by keyboard shows two things: the item is stored under its key "b", not its label,
    // and the focus survives the update of the list.
    window.button("second")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Space);
    QTRY_VERIFY(KnowledgeRepository::checkedItems("early").contains("b"));
    QVERIFY(window.button("second")->hasActiveFocus());
    window.back();
    QTRY_VERIFY(description().contains("必办 1/2"));

    store({});  // as in a language whose guides are still to come
    QTRY_VERIFY(!window.button("early title"));
    // A guide that returns while the card is in view is subject to the same delay as at the start,
    // so 50 ms later there is still no button.
    store({guide("early", "parenting", 0, 29)});
    QTest::qWait(50);
    QVERIFY(!window.button("early title"));

    window.app.navigator.push(std::make_unique<StageGuideScreenState>("postpartum"));  // where nobody taps it
    QTest::qWait(50);
    // The guides vanish and return while another page covers the card. Here the change needs no
    // delay: 50 ms after going back the button is there, the same span that was too short above.
    for (const auto& guides : {QList<StageGuide>(), {guide("early", "parenting", 0, 29)}}) {
      store(guides);
      QTest::qWait(50);
    }
    window.back();
    QTest::qWait(50);
    QVERIFY(window.button("early title"));
  }

  void theUserChoosesAmongTheGuidesOfTheStage() {
    const TestClock clock("2025-03-10T08:00");
    TestApp app;
    bornEarly();
    store({guide("early", "parenting", 0, 29), guide("late", "parenting", 30, 60),
           guide("mother", "postpartum", 0, 60)});
    // No stored guide has the slug "gone", so the page falls back to the guide of the day. That is
    // "late", because day 39 lies within 30 to 60.
    StageGuideScreenState page("parenting", "gone");
    QCOMPARE(page.guides().size(), 2);
    // The list leaves out the postpartum guide, and only the guide whose range holds today carries
    // the mark, whichever one is open.
    QVERIFY(page.guides()[1].toMap()["mark"] == "今天" && page.guides()[0].toMap()["mark"] == "");
    QVERIFY(page.guide()["slug"] == "late" && page.notice().isEmpty());
    page.choose("early");
    QCOMPARE(page.guide()["slug"], "early");
    holderOf(correctedAgeEnabledProvider).setEnabled(true);
    // Nine days after the due date is the tenth corrected day, as counting starts at one. The
    // notice belongs to the parenting stage, and a postpartum page stays without it under the same
    // setting.
    QVERIFY(page.notice().contains("矫正第 10 天"));
    QVERIFY(StageGuideScreenState("postpartum").notice().isEmpty());

    // Without a birth date there is no age to place among the ranges, so the mark is gone from the
    // first guide, which had become the one for today.
    Preferences::instance().save("baby_birth_date", nullptr);
    QCOMPARE(page.guides()[0].toMap()["mark"], "");
  }

  void aGuideIsWhereItWasLeftAfterAnotherPage() {
    const TestClock clock("2025-03-10T08:00");
    TestWindow window("FocusScope { property var screen }", {400, 300});
    bornEarly();
    store({guide("late", "parenting", 30, 60)});
    window.app.navigator.push(std::make_unique<StageGuideScreenState>("parenting"));
    QTRY_VERIFY(window.button("second"));
    // The scroll position belongs to the Flickable around the checklist, so the search climbs from
    // a button to it. The pointer is used again after the return, which relies on the page being
    // hidden and not rebuilt.
    QQuickItem* page = window.button("second");
    while (!page->inherits("QQuickFlickable")) page = page->parentItem();
    // In a window 300 high, content taller than 500 makes 200 a position that can really be
    // scrolled to, so it is not pulled back to a bound.
    QTRY_VERIFY(page->property("contentHeight").toReal() > 500);  // it is laid out
    page->setProperty("contentY", 200);
    window.app.navigator.push(std::make_unique<TestPageState>());
    QTRY_VERIFY(!page->isVisible());
    QTest::qWait(50);
    window.back();
    QTRY_VERIFY(page->isVisible());
    QTest::qWait(50);
    QCOMPARE(page->property("contentY"), 200);
  }

  void amongManyGuidesTheChosenOneIsInView() {
    const TestClock clock("2025-03-10T08:00");
    TestWindow window("FocusScope { property var screen }", {400, 700});
    bornEarly();
    QList<StageGuide> weeks;
    // Week n covers days 7n to 7n + 6 and has the slug w(100 + n). Day 39 falls in w105, far from
    // the requested w120, so a row left at its start or at today would fail.
    for (int week = 0; week < 30; ++week)
      weeks += guide("w" + QString::number(week + 100), "parenting", 7 * week, 7 * week + 6);
    store(weeks);
    window.app.navigator.push(std::make_unique<StageGuideScreenState>("parenting", "w120"));
    // A chip counts only if it lies wholly within the 400 wide window. One that does not exist
    // gets x = -1 and so counts as out of view.
    const auto inView = [&](const char* label) {
      const auto* chip = window.button(label);
      const qreal x = chip ? chip->mapToScene({0, 0}).x() : -1;
      return x >= 0 && x + chip->width() <= 400;
    };
    QTRY_VERIFY(inView("w120 label"));
    window.button("w120 label")->forceActiveFocus(Qt::TabFocusReason);
    // The arrow keys move the focus from w120 to w125 and scroll along with it, but the choice
    // itself is made by Space.
    for (int step = 0; step < 5; ++step) window.press(Qt::Key_Right);
    QVERIFY(window.button("w125 label")->hasActiveFocus());
    QTRY_VERIFY(inView("w125 label"));
    window.press(Qt::Key_Space);
    QTRY_VERIFY(inView("w125 label") && !inView("w120 label"));
  }

  void aCheckByHandSaysWhatCameOfIt() {
    CloudService service;
    TestApp app;
    goOnline(service);
    StageGuideScreenState page("pregnancy");
    QVERIFY(page.guides().isEmpty() && page.guide().isEmpty());
    QTRY_COMPARE(page.guides().size(), 2);
    service.next("GET").refuse(503, "busy");
    // The second call comes while the first is still running and sends nothing. That leaves two
    // requests in all: the first fetch and the refused check.
    page.check();
    page.check();
    QTRY_COMPARE(page.snackBars()->text(), "暂时无法检查更新，已保存的指南仍可查看");
    QVERIFY(page.guides().size() == 2 && service.requests.size() == 2);
    page.check();
    QTRY_COMPARE(page.snackBars()->text(), "指南已是最新");
  }

  void onlyWebPagesAreLinks() {
    TestApp app;
    auto one = guide("one", "pregnancy", 0, 294);
    one.actionDeeplink = "run_something";
    // A source whose address is not http or https with a host keeps its place in the list with an
    // empty url, so seven sources stay seven and only the first two can be opened.
    for (const char* url : {"https://who.int/a", "http://who.int", "file:///etc/passwd",
                            "javascript:alert(1)", "who.int", "https:///a", ""})
      one.sources += StageSourceRef{"source", url};
    store({one});
    StageGuideScreenState page("pregnancy");
    QStringList links;
    for (const auto& source : page.guide()["sources"].toList()) links += source.toMap()["url"].toString();
    QCOMPARE(links, (QStringList{"https://who.int/a", "http://who.int", "", "", "", "", ""}));
    // An action the app does not know comes out empty, so the page has none to offer.
    QCOMPARE(page.guide()["action"], "");
    page.openSource("file:///etc/passwd");
    QCOMPARE(page.snackBars()->text(), "暂时无法打开参考资料");
  }

  void aTickThatIsNotStoredIsSaid() {
    TestApp app;
    store({guide("one", "pregnancy", 0, 294)});
    // The trigger makes every insert into the checklist table fail, which stands for a full disk.
    // The tick must then be reported as failed and the item must stay unticked.
    AppDatabase::instance().execute(
        "CREATE TRIGGER broken BEFORE INSERT ON knowledge_checklist_state "
        "BEGIN SELECT RAISE(ABORT, 'disk full'); END");
    StageGuideScreenState page("pregnancy");
    page.tick(0);
    QCOMPARE(page.snackBars()->text(), "保存失败，请稍后重试");
    QCOMPARE(page.checklist()[0].toMap()["ticked"], false);
  }

  void motherCareOpensInTheStageOfTheGuideAndNeverTwice() {
    TestApp app;
    store({guide("baby", "parenting", 0, 60), guide("mother", "postpartum", 0, 60)});
    app.navigator.push(std::make_unique<ScreenState>());
    const auto open = [&](const char* stage) {
      // The navigator takes the page over, so a plain pointer is kept beforehand to call act() on
      // the page once it is on top.
      auto page = std::make_unique<StageGuideScreenState>(stage);
      auto* state = page.get();
      app.navigator.push(std::move(page));
      state->act();
      return qobject_cast<MotherCareScreenState*>(app.navigator.routes().back()->screen());
    };
    const auto* care = open("parenting");
    QVERIFY(care && care->stage == MotherCareStage::postpartum && !care->lockStage);
    // The second guide is pushed above the open care page, and acting goes back to that same
    // instance. What remains is the base page, the first guide and the care page.
    QCOMPARE(open("postpartum"), care);
    QCOMPARE(app.navigator.routes().size(), 3u);
  }

  void scansAreRecordedInEitherStage() {
    TestApp app;
    auto one = guide("one", "pregnancy", 0, 280);
    one.actionDeeplink = "pregnancy_checkup";
    store({one});
    app.navigator.push(std::make_unique<ScreenState>());
    const auto actIn = [&](CareStage stage) {
      holderOf(careStageProvider).save(stage);
      auto page = std::make_unique<StageGuideScreenState>("pregnancy");
      auto* state = page.get();
      app.navigator.push(std::move(page));
      state->act();
      return app.navigator.routes().back()->screen();
    };
    actIn(CareStage::pregnancy);
    // In pregnancy the action switches tabs and clears the pages above the base. In parenting it
    // opens the growth page on top instead.
    QCOMPARE(app.navigator.routes().size(), 1u);
    QVERIFY(read(shellTabProvider) == 1 && read(recordsSubTabProvider) == 1);
    QVERIFY(qobject_cast<GrowthScreenState*>(actIn(CareStage::parenting)));
  }

  void aMemoryIsWrittenWhereTheJournalIs() {
    TestApp app;
    auto one = guide("one", "parenting", 0, 60);
    one.actionDeeplink = "write_journal";
    store({one});
    app.navigator.push(std::make_unique<ScreenState>());
    const auto pagesAfterwards = [&] {
      auto page = std::make_unique<StageGuideScreenState>("parenting");
      auto* state = page.get();
      app.navigator.push(std::move(page));
      state->act();
      return app.navigator.routes().size();
    };
    // With a mode saved, writing a memory leads to a tab and leaves only the base route. With the
    // mode emptied, a page opens above the base and the guide, which makes three.
    holderOf(appModeProvider).save({"scope", "baby"});
    QCOMPARE(pagesAfterwards(), 1u);
    QCOMPARE(read(shellTabProvider), 2);
    holderOf(appModeProvider).save({});
    QCOMPARE(pagesAfterwards(), 3u);
  }

  void theWayToATabAsksForAnUnsavedNote() {
    TestWindow window("FocusScope { property var screen }", {1100, 1400});
    store({guide("mother", "postpartum", 0, 60)});
    auto care = std::make_unique<MotherCareScreenState>(MotherCareStage::postpartum, true);
    auto* noted = care.get();
    window.app.navigator.push(std::move(care));
    QTRY_VERIFY(window.button("mother title"));
    noted->setProperty("note", "tired");
    // The test macros return from the function they stand in, here the lambda, so it must not
    // return a value.
    const auto openCommunity = [&] {
      window.click("mother title");
      QTRY_VERIFY(window.button("看看同在「mother label」的妈妈们在聊什么"));
      QTest::qWait(50);
      window.click("看看同在「mother label」的妈妈们在聊什么");
    };
    openCommunity();
    // The tab and the circle are already set while the question about the note is open. Choosing
    // to go on editing only keeps the three routes, and with an empty note the same way runs
    // through to the base.
    QVERIFY(read(communityJumpCircleProvider) == "mother" && read(shellTabProvider) == 3);
    QTRY_VERIFY(window.button("继续编辑"));
    window.click("继续编辑");
    QTRY_COMPARE(window.routes(), 3u);

    noted->setProperty("note", "");
    openCommunity();
    QTRY_COMPARE(window.routes(), 1u);
  }
};

// The class with Q_OBJECT is defined in a source file, so the moc output has to be included after
// it.
QTEST_MAIN(StageGuideScreenTest)
#include "stage_guide_screen_test.moc"
