/*
 * Tries the records page of the pregnancy, partly through its state objects alone and partly in a
 * window with simulated keys, mouse and touch. KickHistory groups sessions by day into nested
 * ListRows, which rowOf() reads. HistoryWindow shows the history in QML and finds a row by its
 * time of day, so the times stored there must differ. A deletion passes through a question, or
 * comes directly from a swipe, and the tests then follow the row, the focus, the open routes and
 * the stored count. The view reacts through the event loop, which is why many checks wait.
 */
#include "features/pregnancy/screens/pregnancy_records_screen_state.h"

#include <QtTest>

#include "core/db/database.h"
#include "core/files/private_folder.h"
#include "core/l10n/app_text.h"
#include "core/runtime/system_looks.h"
#include "core/theme/kindova_theme.h"
#include "features/mother/providers/mother_care_records_provider.h"
#include "features/pregnancy/widgets/kick_history.h"
#include "features/pregnancy/widgets/record_export.h"
#include "support/test_clock.h"
#include "support/test_window.h"

// A note left out becomes null, an empty one stays an empty text. Both must look the same on the
// page.
static void store(const char* start, int kicks, const char* end = nullptr, const char* note = nullptr) {
  const auto text = [](const char* value) { return value ? std::optional<QString>(value) : std::nullopt; };
  AppDatabase::insertSession({{"start_time", *Instant::parse(start)},
                              {"kick_count", kicks},
                              {"end_time", end ? Instant::parse(end) : std::nullopt},
                              {"note", text(note)}});
}

static QVariantMap rowOf(const ListRows& rows, int index) {
  return rows.data(rows.index(index), Qt::UserRole).toMap();
}

// The history in a window, with two days of three sessions and one.
struct HistoryWindow : TestWindow {
  // The sessions are stored when the window already exists, so the list is refreshed by hand.
  // Waiting for 08:00, the oldest, lets a test begin with its rows in place.
  HistoryWindow()
      : TestWindow(R"(
    TandriPage {
        required property var screen
        KickHistorySection { width: parent.width }
    })") {
    for (const char* start : {"2025-03-02T11:00", "2025-03-02T10:00", "2025-03-02T09:00", "2025-03-01T08:00"})
      store(start, 3);
    holderOf(sessionsProvider).refresh();
    (void)QTest::qWaitFor([this] { return row("08:00"); });
  }

  // Null when no row has this time, which is how the tests see that a session has gone.
  QQuickItem* row(const QString& time) const {
    return find(view.contentItem(),
                [&](QQuickItem* item) { return item->property("row").toMap().value("time") == time; });
  }
  // The focus sits on a button inside the row, so the search climbs the parents until an item
  // carries the row's data. The result is empty when the focus is in no row.
  QString focused() const {
    for (auto* item = view.activeFocusItem(); item; item = item->parentItem())
      if (const auto time = item->property("row").toMap().value("time"); time.isValid())
        return time.toString();
    return {};
  }
  // Counts what the provider holds, whatever the view shows at the moment.
  static int stored() { return int(read(sessionsProvider).value->size()); }

  void swipe(const QString& time, QPoint way) {  // with a finger
    auto* item = row(time);
    TestWindow::swipe(item->mapToScene({item->width() / 2, item->height() / 2}).toPoint(), way);
  }
  // The way is split into ten moves, 20 ms apart, so that the view sees a drag in progress and not
  // a single jump. A distance of -350 makes steps of 35 pixels.
  void drag(const QString& time, int distance) {  // with the mouse
    auto* item = row(time);
    const QPoint start = item->mapToScene({item->width() / 2, item->height() / 2}).toPoint();
    QTest::mousePress(&view, Qt::LeftButton, {}, start);
    for (int step = 1; step <= 10; ++step)
      QTest::mouseMove(&view, start + QPoint(distance * step / 10, 0), 20);
    QTest::mouseRelease(&view, Qt::LeftButton, {}, start + QPoint(distance, 0), 100);
  }
};

static bool isButton(QQuickItem* item) { return item->inherits("QQuickAbstractButton"); }

class PregnancyRecordsScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void sessionsStandByDay() {
    TestApp app;
    // A session belongs to the day it starts on, so this one is of March 1 though it ends on March
    // 2. From 23:50 to 01:05:05 it lasts 75分5秒.
    store("2025-03-01T23:50", 6, "2025-03-02T01:05:05", "侧躺");
    store("2025-03-01T08:05", 4, "2025-03-01T08:05:59.9", "");
    store("2025-03-02T00:00", 10);
    store("2025-02-01T08:00", 1, "2025-02-01T07:00");  // the clock was set back
    KickHistory history;
    QCOMPARE(history.days()->count(), 3);
    const auto newest = rowOf(*history.days(), 0), older = rowOf(*history.days(), 1);
    QVERIFY(newest["day"] == "2025年03月02日" && newest["kicks"] == 10);
    QVERIFY(older["day"] == "2025年03月01日" && older["kicks"] == 10);
    const auto& sessions = *older["sessions"].value<ListRows*>();
    QCOMPARE(rowOf(sessions, 0)["time"], "23:50");
    QCOMPARE(rowOf(sessions, 0)["details"], "6 次 · 75分5秒 · 侧躺");
    // 59.9 seconds are cut to 59 and not rounded up to a minute. The empty note leaves no
    // separator behind.
    QCOMPARE(rowOf(sessions, 1)["details"], "4 次 · 0分59秒");
    QCOMPARE(rowOf(*newest["sessions"].value<ListRows*>(), 0)["details"], "10 次 · 未完成");
    const auto& first = *rowOf(*history.days(), 2)["sessions"].value<ListRows*>();
    // An end before the start gives zero, not a negative time.
    QCOMPARE(rowOf(first, 0)["details"], "1 次 · 0分0秒");
  }

  void figuresAreNeverCut() {
    // Text size and language hold for the whole process, and later tests look for Chinese labels.
    // The guard is made before the window, so it runs after the window has been destroyed, and
    // also when a check returns early.
    const auto normal = qScopeGuard([] {
      SystemLooks::instance().setTextFactor(1);
      AppText::setLanguage(AppLanguage::simplified);
    });
    AppText::setLanguage(AppLanguage::english);
    TestWindow window("TandriPage { property var screen }", {360, 600});
    window.app.navigator.push(std::make_unique<PregnancyRecordsScreenState>());
    for (const double factor : {1., 1.1, 1.19, 1.6}) {
      SystemLooks::instance().setTextFactor(factor);
      QTest::qWait(50);
      // Looks for an item that QML itself reports as truncated; its text then becomes the failure
      // message.
      const auto* cut = window.find(window.view.contentItem(),
                                    [](auto* item) { return item->property("truncated").toBool(); });
      QVERIFY2(!cut, qPrintable(cut ? cut->property("text").toString() : QString()));
    }
  }

  void onlyCareOfThePregnancyIsListed() {
    TestApp app;
    auto& records = holderOf(motherCareRecordsProvider);
    PregnancyRecordsScreenState screen;
    QCOMPARE(screen.care()->count(), 0);
    records.add({.recordTime = *Instant::parse("2025-03-01T08:05"), .value = " 两碗 ", .note = "  "});
    records.add({.recordTime = *Instant::parse("2025-03-01T08:06"), .value = " ", .note = "胃口好"});
    records.add({.recordTime = Instant::now(), .stage = MotherCareStage::postpartum});
    QTRY_COMPARE(screen.care()->count(), 2);
    // The newest record stands first. A blank value leaves the title alone and a blank note leaves
    // only the time, while a value with text keeps its own spaces.
    QCOMPARE(rowOf(*screen.care(), 0),
             QVariantMap({{"title", "营养餐"}, {"details", "2025/03/01 08:06\n胃口好"}}));
    QCOMPARE(rowOf(*screen.care(), 1),
             QVariantMap({{"title", "营养餐 ·  两碗 "}, {"details", "2025/03/01 08:05"}}));
  }

  void oneExportRunsAtATimeAndAFailureIsSaid() {
    // The file name contains the time, so the clock has to be fixed for the test to know the name
    // beforehand.
    const TestClock clock("2025-03-01T10:00");
    TestApp app;
    const auto& routes = app.navigator.routes();
    RecordExport kicks;
    kicks.run();
    QVERIFY(!kicks.possible() && !kicks.property("busy").toBool());
    store("2025-03-01T08:00", 3);
    holderOf(sessionsProvider).refresh();

    const QDir files(PrivateFolder::path());
    const QString table = "tandri_kicks_20250301_1000.csv";
    // A folder that already bears the name of the table makes writing the file fail.
    QVERIFY(files.mkdir(table));
    kicks.run();
    QCOMPARE(app.navigator.snackBars()->text(), "导出失败：文件未能生成，请重试");
    QVERIFY(files.rmdir(table) && !kicks.property("busy").toBool());

    kicks.run();
    // While the first export is still asking, a second call must do nothing, so only one route is
    // open.
    kicks.run();
    QVERIFY(kicks.property("busy").toBool() && routes.size() == 1);  // it asks where to save
    // Leaving the question without an answer ends the export too; otherwise it would stay busy and
    // block the next one.
    routes.back()->close();
    QTRY_VERIFY(!kicks.property("busy").toBool());
  }

  void sessionsAreDeletedByKeyboardAndMouse() {
    HistoryWindow window;
    window.find(window.row("10:00"), isButton)->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Delete);
    window.press(Qt::Key_Return);  // in the dark it is no yes
    QTest::qWait(20);
    // Two routes are the state at rest, and an open question would be a third. Return has thus
    // closed the question without deleting, and the focus is back where it was.
    QVERIFY(window.row("10:00") && window.focused() == "10:00" && window.routes() == 2);
    window.press(Qt::Key_Delete);
    window.click("删除");
    QTRY_VERIFY(!window.row("10:00"));
    // The focus passes to the session that followed the deleted one, so the keyboard can go on
    // from there.
    QCOMPARE(window.focused(), "09:00");
    // Two sessions of three kicks are left on March 2.
    QVERIFY(window.find(window.view.contentItem(),
                        [](auto* item) { return item->property("text") == "共 6 次"; }));
    window.press(Qt::Key_Space);
    window.click("删除");
    QTRY_VERIFY(!window.row("09:00"));
    QCOMPARE(window.focused(), "08:00");  // the next day
    window.press(Qt::Key_Delete);
    window.click("删除");
    QTRY_VERIFY(!window.row("08:00"));
    QCOMPARE(window.focused(), "11:00");  // nothing follows
    QVERIFY(window.view.activeFocusItem()->property("visualFocus").toBool());

    auto* button = window.find(window.row("11:00"), isButton);
    window.clickAt(button->mapToScene({9, 9}).toPoint());
    window.click("删除");
    QTRY_COMPARE(window.stored(), 0);
    QTRY_VERIFY(!window.row("11:00"));
  }

  void theOldestOfManySessionsIsReachedByKeyboard() {
    TestWindow window("TandriPage { property var screen }");
    // One transaction for all rows, as a commit for each of the 2000 would be slow.
    AppDatabase::instance().execute("BEGIN");
    // i = 19 lies 19 days back, i = 20 already 6 + 20 = 26 and i = 1999 as many as 686. The minute
    // i % 3 keeps the sessions of one day apart.
    for (int i = 0; i < 2000; ++i)  // three a day, and of late only one
      AppDatabase::insertSession(
          {{"start_time", Instant(QDate(2025, 3, 1).addDays(i < 20 ? -i : -i / 3 - 20), {7, i % 3})},
           {"kick_count", 3}});
    AppDatabase::instance().execute("COMMIT");
    KindovaTheme::instance().duration = 100;
    window.app.navigator.push(std::make_unique<PregnancyRecordsScreenState>());
    QTRY_VERIFY(window.app.navigator.routes().front()->hidden());  // the page has come in
    const auto isFull = [](QQuickItem* item) { return item->property("contentHeight").toReal() > 50000; };
    QTRY_VERIFY(TestWindow::find(window.view.contentItem(), isFull));
    QTest::qWait(500);  // and its lists have come to rest
    window.press(Qt::Key_Tab);
    // Stepping back from the first button wraps round to the end of the page, where the oldest
    // session is.
    window.press(Qt::Key_Backtab);
    window.press(Qt::Key_Backtab);
    const auto* button = window.view.activeFocusItem();
    QTRY_VERIFY(QRectF(0, 0, 800, 600).contains(button->mapRectToScene(button->boundingRect())));
    // The button is far down in the content, so the Flickable around it must have scrolled along
    // with the focus.
    const auto* page = button->parentItem();
    while (!page->inherits("QQuickFlickable")) page = page->parentItem();
    QVERIFY(page->property("contentY").toReal() > 50000);
  }

  void aSwipeToTheStartDeletes() {
    HistoryWindow window;
    // Four movements that must not delete: the wrong way, too short a swipe, too short a drag, and
    // one that is mostly vertical.
    window.swipe("10:00", {350, 0});
    window.swipe("10:00", {-60, 0});
    window.drag("10:00", -150);          // slips off a button
    window.swipe("10:00", {-50, -200});  // scrolls
    QTest::qWait(500);                   // a page that still moves takes the next one too
    QVERIFY(window.row("10:00")->property("moved").toReal() == 0 && window.stored() == 4);
    // A long drag with the mouse only opens the question, here the third route. The same way with
    // a finger deletes at once, as the last swipe shows.
    window.drag("10:00", -350);  // may have been to select its note
    QTRY_COMPARE(window.routes(), 3);
    QTRY_COMPARE(window.row("10:00")->property("moved").toReal(), 0.);
    window.swipe("10:00", {-350, 0});  // behind the question
    QTest::qWait(500);
    QVERIFY(window.row("10:00"));
    window.click("取消");
    QTRY_VERIFY(window.row("10:00")->property("moved").toReal() == 0 && window.routes() == 2);
    QCOMPARE(window.stored(), 4);
    // A slant of ten pixels still counts as sideways.
    window.swipe("10:00", {-350, 10});
    QTRY_VERIFY(!window.row("10:00"));
    QCOMPARE(window.stored(), 3);
  }

  void whatCannotBeDeletedComesBack() {
    HistoryWindow window;
    // The trigger stops the deletion inside SQLite while reading still works, so the failure comes
    // from the write itself.
    AppDatabase::instance().execute(
        "CREATE TRIGGER broken BEFORE DELETE ON session BEGIN SELECT RAISE(ABORT, 'disk full'); END");
    window.swipe("10:00", {-350, 0});
    QTRY_COMPARE(window.state->snackBars()->text(), "删除失败，请重试");
    QTRY_COMPARE(window.row("10:00")->property("moved").toReal(), 0.);
    QCOMPARE(window.stored(), 4);
  }
};

QTEST_MAIN(PregnancyRecordsScreenTest)
#include "pregnancy_records_screen_test.moc"
