/*
 * Drives the journal's screens from outside: the tests store entries, build a screen state and
 * check its rows and properties, some of them through a window with keys and clicks. Rows are read
 * as maps and the screen's values by property name, as QML reads them. A TestClock comes first
 * where the date matters, then the TestApp or TestWindow, then entries and screens, and locals are
 * destroyed in the reverse order. What a window shows can arrive later than the call that causes
 * it, so it is waited for with the QTRY macros.
 */
#include "features/journal/screens/journal_screen_state.h"

#include <QQmlComponent>
#include <QtTest>

#include "features/journal/screens/journal_archive_screen_state.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "support/test_clock.h"
#include "support/test_journal.h"
#include "support/test_window.h"

// Returns the stored entry so that a test can compare its id. An empty milestone means none; the
// string is read through its pointer, so it must not be null.
static JournalEntry store(const char* day, const char* body, const char* milestone = "",
                          std::optional<JournalMediaKind> media = {}) {
  auto entry = newEntry(QDate::fromString(day, Qt::ISODate));
  entry.body = body;
  if (*milestone) entry.milestone = milestone;
  // Id and path of the media are derived from the entry's id. No picture is written to that path
  // here.
  if (media)
    entry.media += {.id = entry.id + "-1",
                    .relativePath = entry.id + ".png",
                    .kind = *media,
                    .provenance = JournalProvenance::decodedPhoto,
                    .createdAt = Instant::now()};
  storeEntry(entry);
  return entry;
}

static QVariantMap row(ListRows* rows, int index) {
  return rows->data(rows->index(index), Qt::UserRole).toMap();
}
// Joined into one string, the titles check at once which rows are there and in what order.
static QString titles(ListRows* rows) {
  QStringList found;
  for (int i = 0; i < rows->count(); ++i) found += row(rows, i)["title"].toString();
  return found.join(' ');
}

class JournalScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void findsWhatIsLookedFor() {
    TestClock clock("2024-04-10T09:00");
    TestApp app;
    // The days run from new to old, the order in which the list is expected. A milestone serves as
    // title before the body does, and the entry with neither shows 一段小日常.
    store("2024-04-09", "海边", "", JournalMediaKind::photo);
    store("2024-03-20", "Sea and sand", "第一次看海");
    store("2024-03-02", "", "", JournalMediaKind::video);
    store("2023-03-01", "下雪");
    JournalScreenState screen;
    QCOMPARE(titles(screen.entries()), "海边 第一次看海 一段小日常 下雪");
    // One choice more than the three months that have entries.
    QCOMPARE(screen.property("months").toList().size(), 4);
    QVERIFY(!screen.property("narrowed").toBool());

    // The screen keeps its limits from one row to the next, so each row sets all three. They work
    // together: 雪 is in the entry of 2023, but the month shuts it out. The words of a search may
    // be in different fields and in another letter case, as SAND is in the body and 看海 in the
    // milestone.
    const struct {
      const char* search;
      JournalScreenState::Filter filter;
      const char* month;
      const char* found;
    } cases[]{
        {"  ", JournalScreenState::All, "", "海边 第一次看海 一段小日常 下雪"},
        {"SAND 看海", JournalScreenState::All, "", "第一次看海"},
        {"2024-03", JournalScreenState::All, "", "第一次看海 一段小日常"},
        {"", JournalScreenState::All, "2024-03", "第一次看海 一段小日常"},
        {"", JournalScreenState::Diary, "", "海边 第一次看海 下雪"},
        {"", JournalScreenState::Photos, "", "海边"},
        {"", JournalScreenState::Videos, "2024-03", "一段小日常"},
        {"", JournalScreenState::Milestones, "", "第一次看海"},
        {"雪", JournalScreenState::All, "2024-03", ""},
    };
    for (const auto& wanted : cases) {
      screen.setSearch(wanted.search);
      screen.setFilter(wanted.filter);
      screen.setMonth(wanted.month);
      QCOMPARE(titles(screen.entries()), wanted.found);
    }
    // This rests on the last row, which leaves a search and a month set.
    QVERIFY(screen.property("narrowed").toBool());
    screen.showAll();
    QCOMPARE(screen.entries()->count(), 4);
  }

  // The view's count is a binding, which is worked out again only when the screen signals a
  // change. The month is set after the view is made, so without the signal the old count would
  // remain. The journal is empty, yet the chosen month is in the list.
  void theChoiceOfMonthsIsNeverLate() {
    TestApp app;
    JournalScreenState screen;
    QQmlEngine engine;
    QQmlComponent component(&engine);
    component.setData(
        "import QtQml\nQtObject { property var screen; property int count: screen.months.length }", {});
    // The created object belongs to the caller. Being declared last, it is destroyed before the
    // engine and the screen it is bound to.
    const std::unique_ptr<QObject> view(
        component.createWithInitialProperties({{"screen", QVariant::fromValue(&screen)}}));
    screen.setMonth("2020-02");
    QCOMPARE(view->property("count"), 2);
  }

  void theWallShowsAMonthWithItsPhotos() {
    TestClock clock("2024-04-10T09:00");
    TestApp app;
    const auto photo = store("2024-02-29", "早上", "", JournalMediaKind::photo);
    // The hour makes the second entry the newer one of the day. The day's cell is expected to open
    // that entry but to show the photo of the earlier one.
    clock.pass(std::chrono::hours(1));
    const auto latest = store("2024-02-29", "晚上", "第一颗牙");
    JournalScreenState screen;
    auto& wall = *screen.calendar();
    QCOMPARE(wall.property("month"), "2024-02");  // that of the newest entry
    // The week starts on Monday, so three cells stay empty before the first day.
    QCOMPARE(wall.property("blanks"), 3);         // it began on a Thursday
    QCOMPARE(wall.property("daysKept"), 1);
    auto* days = wall.property("days").value<ListRows*>();
    QCOMPARE(days->count(), 29);
    const auto last = row(days, 28);
    QCOMPARE(last["entryId"], latest.id);
    QVERIFY(last["hasMilestone"].toBool() && last["photo"].isValid());
    QVERIFY(!row(days, 27)["hasEntries"].toBool());
    // The language is put back before the comparison, because a failing QCOMPARE returns at once
    // and would skip the line that restores it.
    AppText::setLanguage(AppLanguage::english);
    const QString spoken = row(days, 28)["name"].toString();
    AppText::setLanguage(AppLanguage::simplified);
    QCOMPARE(spoken, "Thursday, February 29, 2024 memories: 2 including a milestone");

    // The filter narrows the wall too, so the same day now opens the earlier entry, the one with
    // the photo.
    screen.setFilter(JournalScreenState::Photos);
    QCOMPARE(row(days, 28)["entryId"], photo.id);
    // This is the month of the clock, so no next one is offered. Rows count from 0: 10 April,
    // today, is row 9, and row 10 is the first day to come.
    screen.showOnWall("2024-04");
    QVERIFY(!wall.property("hasNext").toBool());
    QVERIFY(row(days, 9)["isToday"].toBool() && row(days, 10)["isFuture"].toBool());
    QCOMPARE(wall.turned(-4), "2023-12");
    screen.showOnWall("2024-13");  // no month
    QCOMPARE(wall.property("month"), "2024-04");
  }

  void theKeepsakeIsOfTheMonthThatIsSeen() {
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    for (const char* day : {"2024-04-09", "2024-03-20", "2024-02-01"}) store(day, "日子");
    JournalScreenState screen;
    // Each call puts another keepsake on top of the navigator, and the month is read from that
    // topmost screen.
    const auto keepsake = [&] {
      screen.openKeepsake();
      return app.navigator.routes().back()->screen()->property("month").toString();
    };
    QCOMPARE(keepsake(), "2024-04");
    screen.showOnWall("2024-03");
    // The list and the wall each keep a month of their own, and the view that is open decides
    // which one the keepsake gets. Choosing February here leaves the wall at March, which the last
    // check relies on.
    screen.setMonth("2024-02");
    QCOMPARE(keepsake(), "2024-02");
    screen.setView(JournalScreenState::Wall);
    QCOMPARE(keepsake(), "2024-03");
  }

  void anUnreadableEntryHidesNoOther() {
    TestApp app;
    store("2024-02-01", "一");
    store("2024-02-02", "二");
    // Written straight into the table to get a date that cannot be parsed. The entry is left out
    // of the list, and unread tells that something is missing.
    AppDatabase::instance().run("UPDATE journal_entry SET event_date = 'soon' WHERE body = '一'");
    JournalScreenState screen;
    QCOMPARE(titles(screen.entries()), "二");
    QVERIFY(screen.property("unread").toBool());
  }

  void worksByKeysAlone() {
    TestWindow window("TandriPage {}", {1000, 700});
    for (int i = 1; i <= 30; ++i) store(qPrintable(QString("2024-01-%1").arg(i, 2, 10, QChar('0'))), "日子");
    auto shown = std::make_unique<JournalScreenState>();
    // The navigator takes over the pointer, so the reference has to be taken before the move.
    auto& screen = *shown;
    window.app.navigator.push(std::move(shown));
    QTRY_VERIFY(window.button("日子"));
    window.button("日子")->forceActiveFocus(Qt::TabFocusReason);
    const auto id = [&](int index) { return row(screen.entries(), index)["id"]; };

    // The focus starts on row 0, so twenty steps down and one up end on row 19.
    for (int i = 0; i < 20; ++i) window.press(Qt::Key_Down);
    window.press(Qt::Key_Up);
    window.press(Qt::Key_Return);
    QCOMPARE(screen.property("selected"), id(19));

    window.press(Qt::Key_Delete);
    window.click("取消");
    QCOMPARE(screen.entries()->count(), 30);
    window.press(Qt::Key_Delete);
    window.click("移入回收站");
    QTRY_COMPARE(screen.entries()->count(), 29);
    QCOMPARE(screen.property("selected"), "");
    window.press(Qt::Key_Return);  // what followed it has the focus
    // id reads the list anew, so this is the entry that stood in row 20 before the deletion.
    QCOMPARE(screen.property("selected"), id(19));

    screen.setView(JournalScreenState::Wall);
    auto* days = screen.calendar()->property("days").value<ListRows*>();
    const auto day = [&](int index) { return row(days, index); };
    QTRY_VERIFY(window.button(day(0)["name"].toString()));
    window.button(day(0)["name"].toString())->forceActiveFocus(Qt::TabFocusReason);
    // Down and Up move by a week, so the focus goes through rows 0, 1, 8, 15, 14 and 7.
    for (const auto key :
         {Qt::Key_Right, Qt::Key_Down, Qt::Key_Down, Qt::Key_Left, Qt::Key_Up, Qt::Key_Return})
      window.press(key);
    QCOMPARE(screen.property("selected"), day(7)["entryId"]);
    window.press(Qt::Key_PageUp);
    QCOMPARE(screen.calendar()->property("month"), "2023-12");
  }

  void whatIsWrittenStandsOnTheTimeline() {
    TestClock clock("2024-04-10T09:00");
    TestWindow window("TandriPage {}", {1000, 1000});
    auto shown = std::make_unique<JournalScreenState>();
    auto& screen = *shown;
    window.app.navigator.push(std::move(shown));
    QTRY_VERIFY(window.button("写一条记录"));
    window.doubleClick("写一条记录");  // its second half leaves the cursor in the text
    QTRY_VERIFY(window.view.activeFocusItem()->inherits("QQuickTextArea"));
    // The cast is unchecked and needs the editor to be the topmost screen; the wait for a focused
    // text area comes first for that reason.
    auto& editor = static_cast<JournalEditorScreenState&>(*window.app.navigator.routes().back()->screen());
    editor.setText(0, "今天下雨");
    editor.save();
    QTRY_VERIFY(window.button("今天下雨"));
    QCOMPARE(screen.property("drafts"), 0);

    screen.writeOn(QDate(2024, 3, 1));
    QCOMPARE(window.app.navigator.routes().back()->screen()->property("date"), "2024-03-01");
    // Nothing was typed in this second editor, yet opening it for a day counts as a draft.
    QTRY_COMPARE(screen.property("drafts"), 1);
  }

  // No language is set here, so the side has to follow from the letters of the title. The item is
  // looked up at each call, as it may not exist yet when the wait begins.
  void arabicBeginsAtTheRight() {
    TestWindow window("TandriPage {}", {1000, 1000});
    store("2024-03-01", "نامت أخيرًا");
    window.app.navigator.push(std::make_unique<JournalScreenState>());
    const auto title = [&] {
      return TestWindow::find(window.view.contentItem(), [](QQuickItem* item) {
        return item->inherits("QQuickText") && item->property("text") == "نامت أخيرًا";
      });
    };
    QTRY_VERIFY(title());
    QCOMPARE(title()->property("effectiveHorizontalAlignment").toInt(), int(Qt::AlignRight));
  }

  void keepsItsPlaceWhenTheWindowGetsNarrow() {
    TestWindow window("TandriPage {}", {1000, 700});
    // All entries are of one day, and the one stored last stands on top. From 日子59, thirty steps
    // down reach 日子29.
    for (int i = 0; i < 60; ++i) store("2024-01-01", qPrintable(QString("日子%1").arg(i)));
    auto shown = std::make_unique<JournalScreenState>();
    auto& screen = *shown;
    window.app.navigator.push(std::move(shown));
    QTRY_VERIFY(window.button("日子59"));
    window.button("日子59")->forceActiveFocus(Qt::TabFocusReason);
    for (int i = 0; i < 30; ++i) window.press(Qt::Key_Down);
    // A QPointer turns null when its item is destroyed, so the test cannot go on with a dangling
    // card if the list drops it.
    const QPointer card = window.button("日子29");
    QVERIFY(card);
    window.press(Qt::Key_Return);
    window.press(Qt::Key_F6);  // to what is read, and back
    QVERIFY(!card->hasActiveFocus());
    window.press(Qt::Key_Tab);
    QVERIFY(window.view.activeFocusItem()->inherits("QQuickTextArea"));
    window.press(Qt::Key_F6);
    QVERIFY(card->hasActiveFocus());
    window.press(Qt::Key_F6);
    window.back();  // there is nothing to read any more
    QVERIFY(card->hasActiveFocus());
    window.press(Qt::Key_Return);

    // The narrow window has room for either the list or what is read. Going back has to bring the
    // list out again at the same card, with the focus on it and nothing selected.
    window.view.resize(500, 700);
    QTRY_VERIFY(!card->isVisible());  // what is read has the window for itself
    window.back();
    QTRY_VERIFY(card->isVisible());
    QCOMPARE(screen.property("selected"), "");
    // A visible item can still be scrolled out of the window, so a point near the card's corner is
    // checked against the window's area.
    QTRY_VERIFY(QRectF(0, 0, 500, 700).contains(card->mapToScene({100, 10})));
    QVERIFY(card->hasActiveFocus());
  }

  // A draft has the id of its saved entry, so discarding it must leave the saved body as it was.
  // Both discarding a draft and taking an entry out of the bin wait for an answer: 取消 keeps the
  // draft, and 确认 carries the action out.
  void draftsAreDiscardedAndEntriesComeBackOnlyWhenTheUserAgrees() {
    TestWindow window("TandriPage {}");
    auto& journal = *read(journalRepositoryProvider);
    const auto saved = store("2024-02-01", "原来的");
    journal.saveDraft(saved.edit({.body = "改过的"}));
    window.app.navigator.push(std::make_unique<JournalArchiveScreenState>(JournalArchiveScreenState::Drafts));
    QTRY_VERIFY(window.button("改过的"));
    window.button("改过的")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Delete);
    window.click("取消");
    QVERIFY(journal.hasDraft(saved.id));
    window.press(Qt::Key_Delete);
    window.click("确认");
    QTRY_VERIFY(!journal.hasDraft(saved.id));
    QCOMPARE(journal.entries().entries.first()->body, "原来的");

    journal.setDeleted(saved, true);
    // Built after the deletion, so that the entry is there from the start. This screen is not
    // given to the navigator, but its question still appears in the window, where the click
    // answers it.
    JournalArchiveScreenState bin(JournalArchiveScreenState::RecycleBin);
    QCOMPARE(titles(bin.entries()), "原来的");
    bin.takeOut(saved.id);
    window.click("确认");
    QTRY_COMPARE(bin.entries()->count(), 0);
    QCOMPARE(journal.entries().entries.size(), 1);
  }
};

// Windows, focus and key presses need a GUI application object, which the guiless macro would not
// create.
QTEST_MAIN(JournalScreenTest)
#include "journal_screen_test.moc"
