// Writes an entry as a user would, and looks at what is stored meanwhile.
#include <QtTest>

#include "core/db/database.h"
#include "core/runtime/app_lifecycle.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/journal_editor_screen_state.h"
#include "support/test_clock.h"
#include "support/test_journal.h"
#include "support/test_window.h"

using namespace std::chrono_literals;

// Writes into the journal editor by keys and clicks and compares what stands on the page with the
// drafts and entries in the repository. The first two tests cut and join a JournalEditedEntry
// without a window; the others build an Editor, which stores a draft, opens the page on it and
// finds its text areas and buttons. Where the moment of storing matters, a TestClock made before
// the Editor is moved by hand; elsewhere real time passes and the QTRY_ macros wait. The photos
// made here are mere ids and paths with no file behind them, so tests that need a real picture
// write one first. After each test cleanup() demands an empty list of warnings.
static QList<JournalMedia> photos(const QStringList& ids) {
  QList<JournalMedia> all;
  for (const auto& id : ids) all += JournalMedia{.id = id, .relativePath = id + ".png"};
  return all;
}

// "text [first] text", as the entry is cut.
static QString partsOf(const JournalEditedEntry& entry) {
  // Texts and attachments take turns, beginning with a text, so two photos in a row show as
  // "[1][2]" with an empty text between them. The caption follows the id without a gap: "[2two]"
  // is photo 2 with the caption "two".
  QString all;
  for (int i = 0; i < entry.texts().size(); ++i) {
    all += entry.texts()[i];
    if (i < entry.attachments().size()) all += "[" + entry.attachments()[i].id + entry.caption(i) + "]";
  }
  return all;
}

// The page in a window, above another one, on a draft.
struct Editor : TestWindow {
  // The base comes first because createDraft() already reads the repository through it. The draft
  // is stored before the page opens on it, so the page and the repository start from the same
  // words. The short wait lets the event loop build the page before a test looks for its items.
  explicit Editor(const JournalEntry::Changes& changes = {})
      : TestWindow("FocusScope { property var screen }", {800, 1200}), draft(repository()->createDraft()) {
    draft = draft.edit(changes);
    repository()->saveDraft(draft);
    closed = openJournalEditor(draft);
    screen = static_cast<JournalEditorScreenState*>(app.navigator.routes().back()->screen());
    QTest::qWait(50);
  }
  std::shared_ptr<JournalRepository> repository() { return read(journalRepositoryProvider); }

  // The predicate gathers the areas on its way and answers false, so the search does not stop at
  // the first match. The list is made anew at each call, in the order of the visit; an index taken
  // before a photo is added, moved or removed may mean another text afterwards.
  QList<QQuickItem*> texts() {
    QList<QQuickItem*> all;
    find(view.contentItem(), [&](QQuickItem* item) {
      if (item->inherits("QQuickTextArea")) all += item;
      return false;
    });
    return all;
  }
  // Sends one key for each char, so it suits plain ASCII only; a Chinese character would fall
  // apart into its bytes. compose() is used for those.
  void type(const char* text) {
    for (; *text; ++text) QTest::keyClick(&view, *text);
  }
  void removePhoto() {  // the first one
    auto* const button =
        find(view.contentItem(), [](auto* item) { return item->property("tooltip") == "移除附件"; });
    clickAt(button->mapToScene({10, 10}).toPoint());
  }
  // "no draft" tells a draft that is gone from one that is there with an empty body, which gives
  // "". Looks at the first draft alone, so it is of use while a test has no more than one.
  QString stored() {
    const auto drafts = repository()->drafts().entries;
    return drafts.isEmpty() ? "no draft" : drafts.first()->body;
  }
  QString saved() {
    const auto entries = repository()->entries().entries;
    return entries.isEmpty() ? "no entry" : entries.first()->body;
  }

  // Stays as the constructor stored it; what is typed on the page does not come back here. Tests
  // use draft.edit(...) to save to the same draft as another window would.
  JournalEntry draft;
  Job<QVariant> closed;
  // Not owned here: it belongs to the page on top when the Editor was made, and must not be used
  // once that page has gone.
  JournalEditorScreenState* screen;
};

class JournalEditorTest : public QObject {
  Q_OBJECT

  const Warnings warnings;

 private slots:
  // Runs after each test function, also after one that failed. A test that provokes warnings on
  // purpose has to deal with them before it ends.
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void bodyAndAttachmentsChangeTogetherOrNotAtAll() {
    const JournalEntry stored{.body = "　a\n![two](media:2)\n\n\n![one](media:1)  \n b ",
                              .media = photos({"1", "2"})};
    JournalEditedEntry entry(stored);
    QCOMPARE(partsOf(entry), "　a[2two][1one] b ");
    QCOMPARE(entry.entry().snapshotText(), stored.snapshotText());
    // Setting what is already there reports no change and leaves the body as it was written, odd
    // blank lines and spaces included.
    QVERIFY(!entry.setText(2, " b ") && !entry.setCaption(0, "two") && !entry.setMilestone(""));
    QCOMPARE(entry.entry().snapshotText(), stored.snapshotText());

    QVERIFY(entry.setText(2, "c"));
    // The first real change writes the whole body anew: one blank line around each photo, no
    // indent at the start, and the media numbered in the order of the text. Photo "2" therefore
    // becomes media:1, and the list of media has to turn with it, which the next line checks by
    // cutting the result again.
    QCOMPARE(entry.entry().body, "a\n\n![two](media:1)\n\n![one](media:2)\n\nc");
    QCOMPARE(partsOf(JournalEditedEntry(entry.entry())), "a[2two][1one]c");
    // Without an attachment there is nothing to cut, so even the indent and the line end stay in
    // the text.
    QCOMPARE(partsOf(JournalEditedEntry({.body = "　a\n"})), "　a\n");
  }

  void attachmentsComeAndGoBetweenTheTexts() {
    JournalEditedEntry entry({.body = "ab\n\ncd"});
    const int first = entry.keyOf(0);
    // Position 3 lies between the two line ends of "ab\n\ncd", which the cut swallows. The answer
    // is the index of the text behind the new photos: "ab" is 0, the empty one 1 and "cd" 2.
    QCOMPARE(entry.insert(photos({"1", "2"}), 0, 3), 2);
    QCOMPARE(partsOf(entry), "ab[1][2]cd");
    // A key stays with its text while indexes shift: "cd" goes from index 2 to 3 and back to 2
    // below, and keeps its key throughout.
    QCOMPARE(entry.keyOf(0), first);
    const int last = entry.keyOf(2);
    QCOMPARE(entry.insert(photos({"3"}), 1, 0), 2);
    QCOMPARE(partsOf(entry), "ab[1][3][2]cd");
    QCOMPARE(entry.keyOf(3), last);
    // The first photo may go up and the last one down as long as there is text to pass.
    QVERIFY(entry.canMove(0, true) && entry.canMove(2, false));
    // True moves towards the beginning. Here the photo passes its neighbour, as the text between
    // them is empty; the next move passes the words "ab" instead.
    entry.move(2, true);
    QCOMPARE(partsOf(entry), "ab[1][2][3]cd");
    entry.move(0, true);
    QCOMPARE(partsOf(entry), "[1]ab[2][3]cd");
    QVERIFY(!entry.canMove(0, true));
    entry.remove(1);
    QCOMPARE(partsOf(entry), "[1]ab[3]cd");
    QCOMPARE(entry.keyOf(2), last);
    // With the last photo gone the two texts are joined by a blank line again, and the body is
    // what it was at the start.
    entry.remove(0);
    entry.remove(0);
    QCOMPARE(entry.entry().body, "ab\n\ncd");

    JournalEditedEntry listed({.body = "- a\n- "});  // the next item is still to come
    listed.insert(photos({"1"}), 0, 6);
    // The blank after the last hyphen has to survive the cut, or the open list item would be lost.
    QCOMPARE(listed.entry().body, "- a\n- \n\n![](media:1)");
    listed.remove(0);
    QCOMPARE(listed.entry().body, "- a\n- ");

    JournalEditedEntry indented({.body = "　ab\n\ncd\n"});
    indented.insert(photos({"1"}), 0, 3);
    const auto removed = indented.remove(0);
    QCOMPARE(removed.above, "ab");  // the cursor stands after it
    indented.putBack(removed);
    // Cutting trims the outer ends, too: the indent before "ab" and the line end after "cd" do not
    // come back with the photo.
    QCOMPARE(partsOf(indented), "ab[1]cd");
  }

  void whatIsTypedIsSoonStored() {
    TestClock clock("2025-03-01T08:30");
    Editor editor;
    QTRY_VERIFY(editor.texts().first()->hasActiveFocus());
    // Moving the cursor is no change, so the status must not speak of saving yet.
    editor.press(Qt::Key_Right);
    QCOMPARE(editor.screen->property("status"), "本机草稿");
    editor.type("a");
    QCOMPARE(editor.screen->property("status"), "草稿保存中");
    // One millisecond short of the pause of 400 ms after which a draft is stored; the next step
    // completes it.
    clock.pass(399ms);
    QCOMPARE(editor.stored(), "");
    clock.pass(1ms);
    QCOMPARE(editor.stored(), "a");
    QCOMPARE(editor.screen->property("status"), "草稿已保存在本机");

    // With 300 ms between the keys the pause of 400 ms never comes, so something else has to store
    // the words. The last "b" is typed at 4800 ms and the loop ends at 5100 ms; as all 17 are
    // found, a store must fall in between.
    for (int i = 0; i < 17; ++i) {  // without a pause
      editor.type("b");
      clock.pass(300ms);
    }
    QCOMPARE(editor.stored(), "a" + QString(17, 'b'));

    editor.type("c");
    // The clock stands still here, so it is leaving the foreground that stores the "c", not the
    // pause.
    AppLifecycle::instance().setForeground(false);
    AppLifecycle::instance().setForeground(true);
    QVERIFY(editor.stored().endsWith("c"));
    editor.type("d");
    editor.app.navigator.routes().back()->close();  // by the program
    QTRY_VERIFY(editor.stored().endsWith("d"));
  }

  void thePageStandsStillWhileOneWrites() {
    TestClock clock("2025-03-01T08:30");
    Editor editor;
    editor.type("a");
    auto* const text = editor.texts().first();
    // Goes through widths of 300 to 380, since a longer status may wrap at one width and not at
    // another. Each key turns the status from stored back to saving, and the text must not jump
    // under the writer's eyes meanwhile.
    for (int width = 300; width < 400; width += 20) {
      editor.view.resize(width, 1200);
      clock.pass(400ms);  // the draft is stored, which takes more words to say
      QTest::qWait(50);
      const auto place = text->mapToScene({});
      editor.type("b");
      QTest::qWait(50);
      QCOMPARE(text->mapToScene({}), place);
    }
  }

  void twoWindowsWriteInTurn() {
    TestClock clock("2025-03-01T08:30");
    Editor editor;
    editor.texts().first()->forceActiveFocus();
    editor.type("a");
    auto& lifecycle = AppLifecycle::instance();
    // Leaving stores the "a". The page then has nothing of its own pending when the other window's
    // "ab" arrives, and may simply take it over.
    lifecycle.setForeground(false);
    lifecycle.setForeground(true);
    editor.repository()->saveDraft(editor.draft.edit({.body = "ab"}));  // the last words of the other one
    clock.pass(500ms);
    QTRY_VERIFY(editor.texts().first()->hasActiveFocus());
    editor.type("c");
    clock.pass(400ms);
    // The "c" behind "ab" shows that the page has taken the other words and that the cursor stands
    // at their end.
    QCOMPARE(editor.stored(), "abc");
  }

  void whoTypesAtOnceInTheOtherWindowLosesNothing() {
    TestClock clock("2025-03-01T08:30");
    Editor editor;
    editor.texts().first()->forceActiveFocus();
    AppLifecycle::instance().setForeground(false);
    AppLifecycle::instance().setForeground(true);
    editor.type("a");
    // Now the page holds an "a" that is not yet stored when the same draft changes elsewhere.
    // Neither may overwrite the other, so two drafts are expected.
    editor.repository()->saveDraft(editor.draft.edit({.body = "b"}));  // the last words of the other one
    clock.pass(500ms);
    QStringList stored;
    for (const auto& draft : editor.repository()->drafts().entries) stored += draft->body;
    // Sorted because the order of the two drafts does not matter here.
    stored.sort();
    QCOMPARE(stored, QStringList({"a", "b"}));

    // And what was saved over there is still a draft here when the user keeps it.
    for (const auto& draft : editor.repository()->drafts().entries)
      editor.repository()->discardDraft(draft->id);
    editor.back();
    QTRY_VERIFY(editor.button("保留并离开"));
    editor.click("保留并离开");
    QTRY_VERIFY(editor.closed.done());
    QCOMPARE(editor.stored(), "a");
  }

  void aFullDiskLosesNothing() {
    TestClock clock("2025-03-01T08:30");
    Editor editor;
    auto& database = AppDatabase::instance();
    // Makes each insert of a draft fail as a full disk would, until the trigger is dropped.
    database.execute(
        "CREATE TRIGGER full BEFORE INSERT ON journal_draft BEGIN SELECT RAISE(ABORT, 'full'); END");
    editor.texts().first()->forceActiveFocus();
    editor.type("a");
    clock.pass(400ms);
    QCOMPARE(editor.screen->property("error"), "暂时未能完成，请检查存储空间后重试");
    QVERIFY(!editor.view.close() && editor.view.isVisible());
    // The refused close puts a question on top of the three routes. Escape answers it with
    // staying, which leaves three again.
    QTRY_COMPARE(editor.routes(), 4);  // whether it may be lost
    editor.press(Qt::Key_Escape);
    database.execute("DROP TRIGGER full");
    QTRY_COMPARE(editor.routes(), 3);
    QTRY_VERIFY(editor.view.close());
    QCOMPARE(editor.stored(), "a");
    // The failed writes have left warnings that this test wants; without this line cleanup() would
    // count them against it.
    Warnings();
  }

  void theDraftIsKeptOrDiscarded() {
    // A fresh page for each answer, as two of the three close it. Nothing waits for the pause of
    // storing, so keeping the draft has to write the pending "a" itself.
    for (const QString answer : {"继续写", "丢弃草稿", "保留并离开"}) {
      Editor editor;
      editor.texts().first()->forceActiveFocus();
      editor.type("a");
      editor.back();
      QTRY_VERIFY(editor.button(answer));
      editor.click(answer);
      const bool stays = answer == "继续写";
      // Three routes while the page is open, two once it has closed.
      QTRY_COMPARE(editor.routes(), stays ? 3 : 2);
      QTRY_COMPARE(editor.closed.done(), !stays);
      if (!stays) QCOMPARE(editor.stored(), answer == "丢弃草稿" ? "no draft" : "a");
    }
  }

  void whoStaysWritesOn() {
    Editor editor({.body = "onetwo"});
    auto* const text = editor.texts().first();
    text->forceActiveFocus();
    // Between "one" and "two", so the blank typed at the end shows whether the question gave the
    // cursor back at its old place.
    text->setProperty("cursorPosition", 3);
    auto* const arrow = TestWindow::find(editor.view.contentItem(),
                                         [](auto* item) { return item->property("tooltip") == "返回"; });
    editor.clickAt(arrow->mapToScene({10, 10}).toPoint());
    QTRY_VERIFY(editor.button("继续写"));
    editor.click("继续写");
    QTRY_VERIFY(text->hasActiveFocus());
    editor.type(" ");
    QCOMPARE(text->property("text"), "one two");
  }

  void theWindowWaitsForAnEntryThatIsBeingSaved_data() {
    QTest::addColumn<bool>("full");
    QTest::newRow("saved") << false;
    QTest::newRow("full disk") << true;  // whoever has clicked on the X sees why
  }
  void theWindowWaitsForAnEntryThatIsBeingSaved() {
    QFETCH(const bool, full);
    Editor editor({.body = "a"});
    const auto photo = storePhoto(1, {40, 30});
    // The photo is added while the page is in the background, and the page reads the draft again
    // on its return. That brings in a stored photo without the file dialog.
    AppLifecycle::instance().setForeground(false);
    editor.repository()->saveDraft(editor.draft.edit({.media = {{photo}}}));
    AppLifecycle::instance().setForeground(true);
    QCOMPARE(editor.screen->property("photos"), 1);
    if (full)
      AppDatabase::instance().execute(
          "CREATE TRIGGER full BEFORE INSERT ON journal_entry BEGIN SELECT RAISE(ABORT, 'full'); END");
    auto& background = *QThreadPool::globalInstance();
    const int threads = background.maxThreadCount();
    // One thread, held by the semaphore, leaves the work that save() puts into the pool waiting in
    // the queue. So the entry is surely still being saved when the window is asked to close.
    background.setMaxThreadCount(1);
    QSemaphore goesOn;
    background.start([&] { goesOn.acquire(); });
    editor.screen->save();
    const bool closes = editor.view.close();  // its photo is still to be looked at
    // The worker is released and the pool restored before anything is checked: a failing QVERIFY
    // returns at once and would leave the thread waiting on a semaphore that no longer exists, and
    // the global pool at one thread for the tests that follow.
    goesOn.release();
    background.setMaxThreadCount(threads);
    QVERIFY(!closes);
    QTRY_VERIFY(full ? !editor.screen->property("busy").toBool() : editor.closed.done());
    QTest::qWait(20);
    // After a good save the window follows the earlier wish and closes by itself; after a failed
    // one it stays, with the entry still on the page.
    QCOMPARE(editor.view.isVisible(), full);
    QCOMPARE(editor.saved(), full ? "no entry" : "a");
    QVERIFY(editor.view.close());
    if (full) Warnings();
  }

  void theWindowWaitsForPhotosThatAreBeingAdded() {
    Editor editor({.body = "a"});
    const QString path = editor.app.folder.filePath("photo.png");
    QImage image(8, 8, QImage::Format_RGB32);
    image.fill(Qt::red);
    QVERIFY(image.save(path));
    editor.click("照片");
    QTRY_VERIFY(editor.button("选择照片"));
    editor.click("选择照片");
    const auto dialog = [&] { return editor.app.navigator.routes().back(); };
    QTRY_VERIFY(dialog()->screen()->inherits("OpenFileDialogState"));
    // Begins as true and turns false only when a close is refused during the import. The test
    // therefore also fails if the page never says that it is importing.
    bool closes = true;
    connect(editor.screen, &ScreenState::changed, this, [&] {
      if (!editor.screen->property("importing").toString().isEmpty()) closes = closes && editor.view.close();
    });
    // Closes the dialog with the chosen path as its result, so no file list has to be worked.
    dialog()->close(QStringList(path));
    QTRY_COMPARE(editor.screen->property("photos"), 1);
    QVERIFY(!closes);
    QTRY_VERIFY(!editor.screen->property("busy").toBool());
    QVERIFY(editor.view.close());
  }

  void whatWasOnlyOpenedIsSavedAsItWas() {
    // Holds a byte order mark, a no-break space, three kinds of line ends and a capital X in a
    // box: things that a way through a text control or a tidying step could change. Saving without
    // a change has to hand back the very same string.
    const QString body = QStringLiteral("\ufeff\u00a0 a\r\n\n\n- [X]b \u2028\n");
    Editor editor({.body = body});
    editor.click("保存记录");
    QTRY_VERIFY(editor.closed.done());
    QCOMPARE(editor.saved(), body);
    QCOMPARE(editor.stored(), "no draft");
  }

  void marksWithoutAWordAreNotSaved() {
    for (const bool closes : {false, true}) {
      Editor editor({.body = "a"});
      QTRY_VERIFY(editor.texts().first()->hasActiveFocus());
      editor.press(Qt::Key_B, Qt::ControlModifier);
      // Leaves and returns, which stores the draft. The empty marks must stay on the page all the
      // same, as the writer may be back with the word to put between them.
      for (const bool isHere : {false, true}) AppLifecycle::instance().setForeground(isHere);
      QCOMPARE(editor.texts().first()->property("text"), "a****");  // the word may be copied elsewhere
      // Both ways out are tried: closing keeps a draft, saving makes an entry, and neither may
      // contain the four asterisks. The cast to void gives both branches the same type.
      closes ? void(editor.view.close()) : editor.click("保存记录");
      QTRY_COMPARE(closes ? editor.stored() : editor.saved(), "a");
    }
  }

  void aSecondMilestoneOfTheSameNameIsAskedFor() {
    // The blank at the end is meant: the name has to count as the same as the one without it
    // below.
    Editor editor({.milestone = "第一次翻身 "});
    editor.click("保存记录");
    QTRY_VERIFY(editor.closed.done());
    const auto other = editor.repository()->createDraft().edit({.milestone = "第一次翻身"});
    editor.repository()->saveDraft(other);
    QTest::qWait(50);  // the first page is gone
    openJournalEditor(other);
    QTest::qWait(50);
    editor.click("保存记录");
    QTRY_VERIFY(editor.button("再看看"));
    editor.click("再看看");
    // Looking again must save nothing, so there is still one entry. The button has to be enabled
    // again before the second try, or the click would be lost.
    QTRY_COMPARE(editor.repository()->entries().entries.size(), 1);
    QTRY_VERIFY(editor.button("保存记录")->isEnabled());
    editor.click("保存记录");
    QTRY_VERIFY(editor.button("保存新瞬间"));
    editor.click("保存新瞬间");
    QTRY_COMPARE(editor.repository()->entries().entries.size(), 2);
  }

  void neighboursTakeNeitherCursorNorWord() {
    Editor editor(
        {.body = "one\n\n![](media:1)\n\ntwo\n\n![](media:2)\n\nthree", .media = photos({"1", "2"})});
    auto* const two = editor.texts()[1];
    two->forceActiveFocus();
    two->setProperty("cursorPosition", 1);
    // Has preedit text but no commit, as when a Chinese word is still being spelled. Those letters
    // are not part of the text yet and would vanish if the area were made anew or lost the focus.
    QInputMethodEvent event("ni hao", {});
    QCoreApplication::sendEvent(two, &event);
    editor.screen->move(0, true);
    QCOMPARE(editor.texts()[2 - 1], two);
    QVERIFY(two->hasActiveFocus());
    QCOMPARE(two->property("preeditText"), "ni hao");
    QCOMPARE(two->property("cursorPosition"), 1);
  }

  void theStoryGoesOnAfterACaption() {
    Editor editor({.body = "one\n\n![](media:1)\n\ntwo", .media = photos({"1"})});
    auto* const caption = TestWindow::find(
        editor.view.contentItem(), [](QQuickItem* item) { return item->inherits("QQuickTextField"); });
    caption->forceActiveFocus();
    editor.type("snow");
    editor.press(Qt::Key_Return);
    editor.type("!");
    // Return leads from the caption to the end of the text below it, hence "two!". There is no
    // TestClock here; QTRY_COMPARE waits until the draft is stored in real time.
    QTRY_COMPARE(editor.stored(), "one\n\n![snow](media:1)\n\ntwo!");
  }

  void theStoryGoesOnAfterAClickOnAButton() {
    Editor editor({.body = "onetwo\n\n![](media:1)", .media = photos({"1"})});
    auto* const text = editor.texts().first();
    text->forceActiveFocus();
    text->setProperty("cursorPosition", 3);
    // Types one blank at the cursor, so the gap between the words grows by one with each call and
    // shows that the cursor has kept its place. A failed check returns from the lambda only; the
    // test goes on, but counts as failed.
    const auto writesOn = [&](const QString& words) {
      QTRY_VERIFY(text->hasActiveFocus());
      editor.type(" ");
      QCOMPARE(text->property("text"), words);
    };
    editor.doubleClick("妈妈日记");
    writesOn("one two");
    editor.click(editor.screen->property("date").toString());
    QTRY_VERIFY(editor.button("确定"));
    editor.click("确定");
    writesOn("one  two");
    editor.doubleClick("保存记录");  // the file of the photo is missing
    QTRY_VERIFY(!editor.screen->property("error").toString().isEmpty());
    writesOn("one   two");
    auto* const photo = TestWindow::find(editor.view.contentItem(),
                                         [](auto* item) { return item->property("tappable").toBool(); });
    editor.clickAt(photo->mapToScene({100, 100}).toPoint());
    QTRY_COMPARE(editor.routes(), 4);
    editor.press(Qt::Key_Escape);
    writesOn("one    two");
  }

  void aButtonMarksWordsThatWereChosenByKeys() {
    Editor editor;
    auto* const text = editor.texts().first();
    QTRY_VERIFY(text->hasActiveFocus());
    editor.type("one");
    // Selects backwards from the end to the start of the line. The click on the button must not
    // drop this selection before the marks are set around it.
    editor.press(Qt::Key_Home, Qt::ShiftModifier);
    auto* const bold = TestWindow::find(editor.view.contentItem(),
                                        [](auto* item) { return item->property("tip") == "加粗"; });
    editor.clickAt(bold->mapToScene({10, 10}).toPoint());
    QCOMPARE(text->property("text"), "**one**");
  }

  void whoHasMarkedAWordWritesOnBehindItAfterALookAtAnotherWindow() {
    Editor editor({.body = "one two three"});
    auto* const text = editor.texts().first();
    text->forceActiveFocus();
    // Positions 4 to 7 are the word "two".
    QMetaObject::invokeMethod(text, "select", Q_ARG(int, 4), Q_ARG(int, 7));
    auto* const bold = TestWindow::find(editor.view.contentItem(),
                                        [](auto* item) { return item->property("tip") == "加粗"; });
    editor.clickAt(bold->mapToScene({10, 10}).toPoint());
    editor.press(Qt::Key_Escape);
    QWindow other;
    other.show();
    // Activates the other window and then the editor again. The type of the list is spelled out
    // because the two pointers differ in type and none could be deduced.
    for (auto* const window : std::initializer_list<QWindow*>{&other, &editor.view}) {
      window->requestActivate();
      QVERIFY(QTest::qWaitForWindowActive(window));
    }
    QTest::qWait(20);
    editor.type("!");
    // The "!" belongs behind the closing marks; with the word still selected it would have
    // replaced it.
    QCOMPARE(text->property("text"), "one **two**! three");
  }

  void whoClicksBesideMarkedWordsKeepsThem() {
    Editor editor({.body = QString("one\n").repeated(10) + "end"});
    auto* const text = editor.texts().first();
    // Selects the first "one" anew, clicks at a place relative to the text and types. If the
    // selection were still there, the "!" would replace the word.
    const auto clickFrom = [&](QPointF place) {
      QMetaObject::invokeMethod(text, "select", Q_ARG(int, 0), Q_ARG(int, 3));
      editor.clickAt(text->mapToScene(place).toPoint());
      editor.type("!");
    };
    // Left of the text, beside a later line: the click moves no cursor, and the "!" lands at the
    // end of the former selection in the first line.
    clickFrom({-30, 50});
    QVERIFY(text->property("text").toString().startsWith("one!\n"));
    clickFrom({200, -6});  // above and below the text, the next line is meant
    QVERIFY(text->property("text").toString().startsWith("one!!\n"));
    clickFrom({200, text->height() + 6});
    QVERIFY(text->property("text").toString().endsWith("\nend!"));
  }

  void aDoubleClickPutsOneStamp() {
    Editor editor({.body = "one"});
    auto* const text = editor.texts().first();
    text->forceActiveFocus();
    // The second click must not add another stamp. The "!" then has to stand on a line of its own
    // below it, not within the quoted line.
    editor.doubleClick("当日印记");
    editor.type("!");
    const QString written = text->property("text").toString();
    QCOMPARE(written.count("\n> "), 1);
    QVERIFY(written.endsWith("\n!"));
  }

  void photosComeWhereTheCursorIs() {
    Editor editor({.body = "one\ntwo"});
    auto* const text = editor.texts().first();
    text->forceActiveFocus();
    // Before "two", so the photos have to part the two lines.
    text->setProperty("cursorPosition", 4);
    const auto pick = [&](const QStringList& paths) {
      QMetaObject::invokeMethod(editor.button("照片"), "clicked");  // it may be scrolled away
      QTRY_VERIFY(editor.button("选择照片"));
      editor.click("选择照片");
      const auto dialog = [&] { return editor.app.navigator.routes().back(); };
      QTRY_VERIFY(dialog()->screen()->inherits("OpenFileDialogState"));
      dialog()->close(paths);
      QTRY_VERIFY(!editor.screen->property("busy").toBool());
    };
    const auto path = [&](int i) { return editor.app.folder.filePath(QString::number(i) + ".png"); };
    QImage image(8, 8, QImage::Format_RGB32);
    for (int i = 0; i < 10; ++i) {
      // Each picture has its own shade of red, so no two files have the same content.
      image.fill(QColor(20 * i, 0, 0));
      QVERIFY(image.save(path(i)));
    }
    // Only the files 0 to 9 exist. The two missing ones between good ones must not stop the
    // import, and they share one message.
    pick({path(0), path(99), path(98), path(1)});
    QCOMPARE(editor.screen->property("error"), "一个附件未能导入，请重新选择");
    QCOMPARE(editor.stored(), "one\n\n![](media:1)\n\n![](media:2)\n\ntwo");
    // The area above the photos is the same item as before, while the cursor goes to the start of
    // the text below them.
    QCOMPARE(editor.texts().first(), text);
    QTRY_VERIFY(editor.texts().last()->hasActiveFocus());
    QCOMPARE(editor.texts().last()->property("cursorPosition"), 0);

    // Two photos are there already and eight of these nine files can be read, which makes ten. One
    // is left out at the limit of nine, so both messages appear, each on its own line.
    pick({path(99), path(2), path(3), path(4), path(5), path(6), path(7), path(8), path(9)});
    QCOMPARE(editor.screen->property("error"),
             "一个附件未能导入，请重新选择\n最多 9 张照片和 1 段视频，其余文件未导入");
    QCOMPARE(editor.screen->property("photos"), 9);
    QVERIFY(!editor.button("照片") && editor.button("视频"));
    editor.click("保存记录");
    QTRY_VERIFY(editor.closed.done());
    QCOMPARE(editor.repository()->entries().entries.first()->media.size(), 9);
  }

  void whoChoosesNoPhotoWritesOn() {
    Editor editor({.body = "onetwo"});
    auto* const text = editor.texts().first();
    text->forceActiveFocus();
    text->setProperty("cursorPosition", 3);
    editor.click("照片");
    QTRY_VERIFY(editor.button("选择照片"));
    editor.press(Qt::Key_Escape);
    QTRY_VERIFY(text->hasActiveFocus());
    editor.type(" ");
    QCOMPARE(text->property("text"), "one two");
  }

  void whoRemovesAPhotoWritesOn() {
    // A blank is typed at the cursor before the photo is removed and a "!" after it, so the
    // expected text shows both places.
    struct Case {
      int text, cursor;
      QString then;
    };
    const QString body = "one\n\n![duck](media:1)\n\ntwo\n\n![](media:2)\n\nthree";
    // Removing the first photo joins "one" and "two". From text 1 the cursor goes along into the
    // joined text: position 1 in "two" gives "t !wo". From "three", which stays apart, it goes to
    // the end of the text above the removed photo: "one!".
    for (const auto& [text, cursor, then] :
         {Case{0, 1, "o !ne\n\ntwo"}, Case{0, 3, "one !\n\ntwo"}, Case{1, 3, "one\n\ntwo !"},
          Case{1, 1, "one\n\nt !wo"}, Case{2, 5, "one!\n\ntwo"}}) {
      Editor editor({.body = body, .media = photos({"1", "2"})});
      editor.texts()[text]->forceActiveFocus();
      editor.texts()[text]->setProperty("cursorPosition", cursor);
      editor.type(" ");
      editor.removePhoto();
      QCOMPARE(editor.texts().size(), 2);
      QTRY_VERIFY(editor.texts().first()->hasActiveFocus());
      editor.type("!");
      QCOMPARE(editor.texts().first()->property("text"), then);
    }
  }

  void whoMovesAPhotoWritesOn() {
    // The field text is the index of the area before the move, then the one after it, as a
    // paragraph may change sides with the photo.
    struct Case {
      QString body;
      const char* arrow;
      int text, cursor, then;
      QString written;
    };
    // The photo in the story passes one paragraph at a time. Its lower text begins with a line
    // end, so position 3 there is behind "th", 6 behind "three" and 14 at the end. Up, the photo
    // goes between "one" and "two"; down, between "three" and "four".
    const QString story = "one\n\ntwo\n\n![](media:1)\n\n\nthree\n\n\n\nfour", end = "one\n\n![](media:1)";
    const char *const up = "前移附件", *const down = "后移附件";
    for (const auto& [body, arrow, text, cursor, then, written] :
         {Case{story, up, 0, 3, 0, "one !"}, Case{story, up, 0, 8, 1, "two !\n\nthree\n\n\n\nfour"},
          Case{story, up, 1, 3, 1, "two\n\nth !ree\n\n\n\nfour"},
          Case{story, down, 0, 3, 0, "one !\n\ntwo\n\nthree"},
          Case{story, down, 1, 6, 0, "one\n\ntwo\n\nthree !"}, Case{story, down, 1, 14, 1, "four !"},
          Case{end, up, 1, 0, 1, "one\n\n!"}}) {
      Editor editor({.body = body, .media = photos({"1"})});
      editor.texts()[text]->forceActiveFocus();
      editor.texts()[text]->setProperty("cursorPosition", cursor);
      editor.type(" ");
      // arrow comes from a structured binding, which the default capture does not take before
      // C++20, so it is captured by name.
      auto* const button = TestWindow::find(editor.view.contentItem(), [&, &arrow = arrow](auto* item) {
        return item->property("tooltip") == arrow;
      });
      editor.clickAt(button->mapToScene({10, 10}).toPoint());
      QTRY_VERIFY(editor.texts()[then]->hasActiveFocus());
      editor.type("!");
      QCOMPARE(editor.texts()[then]->property("text"), written);
    }
  }

  // Whoever has left the text by Escape gets it back by a letter, and that may be a blank.
  void aBlankAfterAClickMovesNoPhotoAgain() {
    Editor editor({.body = "one\n\ntwo\n\n![](media:1)\n\nthree", .media = photos({"1"})});
    editor.texts().last()->forceActiveFocus();
    editor.press(Qt::Key_Escape);
    auto* const button = TestWindow::find(editor.view.contentItem(),
                                          [](auto* item) { return item->property("tooltip") == "前移附件"; });
    editor.clickAt(button->mapToScene({10, 10}).toPoint());
    QTRY_COMPARE(editor.texts().first()->property("text"), "one");
    // If the button had kept the focus, the blank would press it and move the photo once more, to
    // the very top; the first text would then no longer be "one".
    editor.type(" x");
    QTest::qWait(20);
    QCOMPARE(editor.texts().first()->property("text"), "one");
    QVERIFY(editor.texts().last()->property("text").toString().contains(" x"));
  }

  void marksWithoutAWordStayBehindWithNoPhoto() {
    // Both tools join the texts around the photo, and the empty marks set just before must not be
    // carried into the result.
    for (const char* const button : {"前移附件", "移除附件"}) {
      Editor editor({.body = "one\n\n![](media:1)\n\ntwo", .media = photos({"1"})});
      editor.texts().last()->forceActiveFocus();
      editor.press(Qt::Key_B, Qt::ControlModifier);
      auto* const tool = TestWindow::find(editor.view.contentItem(),
                                          [&](auto* item) { return item->property("tooltip") == button; });
      editor.clickAt(tool->mapToScene({10, 10}).toPoint());
      QTest::qWait(20);
      QCOMPARE(editor.texts().last()->property("text"), "one\n\ntwo");
    }
  }

  void aRemovedPhotoComesBackToItsPlace() {
    TestClock clock("2025-03-01T08:30");
    const QString body = "one\n\n![duck](media:1)\n\ntwo\n\n![](media:2)";
    Editor editor({.body = body, .media = photos({"1", "2"})});
    editor.removePhoto();
    QTRY_VERIFY(editor.texts().first()->hasActiveFocus());
    editor.type("!");
    editor.click("撤销");
    QTRY_VERIFY(editor.texts()[1]->hasActiveFocus());
    // After taking back, the cursor stands at the start of the text below the photo, so "?" comes
    // before "two". The caption "duck" and the "!" typed in the meantime are both kept.
    editor.type("?");
    clock.pass(400ms);
    QCOMPARE(editor.stored(), "one!\n\n![duck](media:1)\n\n?two\n\n![](media:2)");

    editor.removePhoto();
    QTRY_VERIFY(editor.texts().first()->hasActiveFocus());
    editor.screen->snackBars()->hide();  // also when the message has gone
    editor.press(Qt::Key_Z, Qt::ControlModifier);
    // Three areas, as the last photo is followed by an empty one.
    QTRY_VERIFY(editor.texts().size() == 3 && editor.texts()[1]->hasActiveFocus());
    editor.type("!");  // where it was written before
    QCOMPARE(editor.texts()[1]->property("text"), "?!two");

    editor.removePhoto();
    QVERIFY(editor.button("撤销"));
    editor.back();
    QTRY_VERIFY(editor.button("保留并离开"));
    editor.click("保留并离开");
    QTRY_VERIFY(editor.closed.done());
    // With the page closed nothing is left that could bring the photo back, so the offer has to go
    // as well. The remaining photo has become media:1.
    QVERIFY(!editor.button("撤销"));
    QCOMPARE(editor.stored(), "one!\n\n?!two\n\n![](media:1)");
  }

  void theTextFollowsWhenAScreenReaderMovesAPhoto() {
    TestClock clock("2025-03-01T08:30");
    Editor editor({.body = "one\n\n![](media:1)\n\ntwo", .media = photos({"1"})});
    editor.texts().last()->forceActiveFocus();
    auto* const up = TestWindow::find(editor.view.contentItem(),
                                      [](auto* item) { return item->property("tooltip") == "前移附件"; });
    // Sends the signal without a mouse press or a change of focus, so nothing that depends on the
    // press can have prepared the move.
    QMetaObject::invokeMethod(up, "clicked");
    QCOMPARE(editor.texts().last()->property("text"), "one\n\ntwo");
    QTRY_VERIFY(editor.texts().last()->hasActiveFocus());  // whoever has used a mouse types on, too
    editor.type("x");
    clock.pass(400ms);
    QVERIFY(editor.stored().startsWith("![](media:1)\n\n") && editor.stored().contains("one"));
  }

  void aPhotoMovesOnWithEachClickAtTheSamePlace() {
    Editor editor({.body = QString("a\n").repeated(100) + "\n![](media:1)\n\n![](media:2)\n\n![](media:3)",
                   .media = photos({"1", "2", "3"})});
    QQuickItem* up = nullptr;
    // Does not stop at a match, so up ends as the button of the last photo.
    TestWindow::find(editor.view.contentItem(), [&](QQuickItem* item) {
      if (item->property("tooltip") == "前移附件") up = item;
      return false;
    });
    const auto place = [&] { return up->mapToScene({10, 10}).toPoint(); };
    QTest::qWait(600);  // the page goes to its end
    const QPoint mouse = place();
    for (int clicks = 0; clicks < 2; ++clicks) {
      editor.clickAt(mouse);
      QTest::qWait(600);  // or it would be a double click
    }
    // The page has to scroll along with the photo to keep the button under the mouse. The order
    // proves it: 1 2 3 becomes 1 3 2 and then 3 1 2; had the second click met photo 2 instead, it
    // would be 1 2 3 again.
    QCOMPARE(place(), mouse);
    const auto draft = editor.repository()->drafts().entries.first();
    QStringList order;
    for (const auto& photo : draft->media) order += photo.id;
    QCOMPARE(order, QStringList({"3", "1", "2"}));
  }

  void thePageStaysWhenALongTextIsLeft() {
    Editor editor({.body = QString("a\n").repeated(200)});
    QTRY_VERIFY(editor.texts().first()->hasActiveFocus());
    // Takes the item that scrolls out of the view named "scroll"; its contentY is the distance
    // from the top.
    auto* const page =
        TestWindow::find(editor.view.contentItem(), [](auto* item) { return item->objectName() == "scroll"; })
            ->property("contentItem")
            .value<QQuickItem*>();
    // The cursor starts at the end of 200 lines, so the page must first have scrolled down;
    // otherwise staying in place would prove nothing.
    QTRY_VERIFY(page->property("contentY").toReal() > 3000);
    const auto place = page->property("contentY");
    editor.press(Qt::Key_Escape);
    QTest::qWait(50);
    QCOMPARE(page->property("contentY"), place);
  }

  void theToolbarStaysInSightAndCoversNoCursor() {
    Editor editor({.body = QString("a\n").repeated(200)});
    auto* const text = editor.texts().first();
    // Looks for the item whose pinnedBar is set and takes the bar from it. The word template is
    // needed because the type of item is deduced.
    auto* const bar =
        TestWindow::find(editor.view.contentItem(),
                         [](auto* item) { return item->property("pinnedBar").template value<QQuickItem*>(); })
            ->property("pinnedBar")
            .value<QQuickItem*>();
    QTRY_VERIFY(text->hasActiveFocus() && bar->isVisible());
    auto* const bold = TestWindow::find(bar, [](auto* item) { return item->property("tip") == "加粗"; });
    editor.compose("我");
    editor.clickAt(bold->mapToScene({10, 10}).toPoint());
    editor.type("b");
    QVERIFY(text->property("text").toString().endsWith("\n我**b**"));

    // The lower edge of the bar is measured once, as the bar stays in place while the text scrolls
    // beneath it. After each step up the top of the cursor has to lie at or below that edge.
    const qreal end = bar->mapToScene({0, bar->height()}).y();
    for (int i = 0; i < 100; ++i) {
      editor.press(Qt::Key_Up);
      const auto cursor = text->property("cursorRectangle").toRectF();
      QTRY_VERIFY(text->mapToScene(cursor.topLeft()).y() >= end);
    }
    QVERIFY(bar->isVisible());
  }

  void aPromptFillsAnEmptyEntry() {
    Editor editor;
    editor.click("记一个第一次");
    QVERIFY(editor.screen->property("milestone") == "第一次");
    QVERIFY(editor.texts().first()->property("text").toString().startsWith("# 今天解锁的新本领\n\n"));
    QVERIFY(editor.texts().first()->hasActiveFocus());
    // The offers are there for an empty entry and go once it is filled.
    QTRY_VERIFY(!editor.button("记一个第一次"));

    // One undo has to empty the text again, or the offers would not return. The second prompt sets
    // no milestone, so the one from the first must not stay behind.
    editor.press(Qt::Key_Z, Qt::ControlModifier);
    QTRY_VERIFY(editor.button("今天可爱的小瞬间"));
    editor.click("今天可爱的小瞬间");
    QVERIFY(editor.screen->property("milestone") == "");
  }
};

QTEST_MAIN(JournalEditorTest)
#include "journal_editor_test.moc"
