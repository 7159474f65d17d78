/*
 * Checks how an entry is turned into lines with figures, and how the page that shows them is read,
 * ticked and brought back to an earlier version. Some tests work on the lines or the state alone;
 * those with a Reading open the page in a window and use keys, mouse, finger or pen. They store
 * entries through the journal repository, so the stored version tells whether the page has saved
 * something. The helpers that use the repository are called after a TestApp or TestWindow has been
 * made.
 */
#include "features/journal/screens/journal_detail_screen_state.h"

#include <QAccessible>
#include <QClipboard>
#include <QGuiApplication>
#include <QStyleHints>
#include <QtTest>

#include "features/journal/screens/journal_media_screen_state.h"
#include "features/journal/screens/journal_versions_state.h"
#include "features/journal/widgets/journal_reading_lines.h"
#include "support/job_result.h"
#include "support/test_journal.h"
#include "support/test_window.h"

static JournalRepository& journal() { return *read(journalRepositoryProvider); }

static JournalEntry saveEntry(const QString& body, const QList<JournalMedia>& media = {}) {
  return resultOf(journal().save(journal().createDraft().edit({.body = body, .media = media})));
}
// Looks the entry up anew with each call, so a version saved by the page is seen. An unknown id
// gives an empty entry.
static JournalEntry saved(const QString& id) {
  for (const auto& entry : journal().entries().entries)
    if (entry->id == id) return *entry;
  return {};
}

// Sleeps between events instead of spinning, so the end of the job has to bring an event or this
// waits on.
static void finish(const Job<>& job) {
  while (!job.done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

// Gives for example "Divider0 CheckBox1": the kind and the line of each figure, in the order of
// read.figures.
static QString figuresOf(const JournalReadingLines& read) {
  QStringList names;
  for (const auto& figure : read.figures)
    names +=
        QMetaEnum::fromType<JournalFigure::Kind>().valueToKey(figure.kind) + QString::number(figure.line);
  return names.join(' ');
}

// The page in a window.
struct Reading {
  explicit Reading(const char* body, bool hasPhoto = false)
      : entry(saveEntry(body, hasPhoto ? QList{storePhoto(1)} : QList<JournalMedia>())) {
    window.app.navigator.push(std::make_unique<JournalDetailScreenState>(entry.id, [] {}));
    // Clicks go by position, so the text must first stand below the head of the page and the box
    // below the top of the text. The box looked for is "bread", so each body given to a Reading
    // has to hold an item of that name.
    const auto isPlaced = [this] {  // the text stands below the head of the page
      text = TestWindow::find(window.view.contentItem(), [](auto* item) {
        return item->inherits("QQuickTextArea") && item->property("readOnly").toBool();
      });
      const auto* box = window.button("bread");
      return text && box && box->mapToItem(text, QPointF()).y() > 0 && text->mapToScene({}).y() > 140;
    };
    // A QVERIFY would leave just the constructor, and the test would go on with a null text.
    if (!QTest::qWaitFor(isPlaced)) qFatal("nothing is shown");
  }
  JournalEntry saved() const { return ::saved(entry.id); }

  // Members are made in the order in which they are declared: the window and its app have to be
  // there before saveEntry() stores the entry.
  TestWindow window{"Item { property var screen }", {800, 700}};
  JournalEntry entry;
  QQuickItem* text = nullptr;
};

class JournalDetailScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void anEntryIsReadLineByLine_data() {
    QTest::addColumn<QString>("milestone");
    QTest::addColumn<QString>("body");
    QTest::addColumn<int>("media");
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("figures");
    const auto row = [](const char* name, const char* milestone, const char* body, int media,
                        const char* text, const char* figures) {
      QTest::newRow(name) << milestone << body << media << text << figures;
    };
    row("nothing", " ", " \n ", 0, "", "");
    row("a milestone", " Sea\nview ", "", 0, "Sea view", "Milestone0");
    row("marks", "", "# **A** b\n- c\n7. d\n99999999999999999999. e", 0, "\nA b\n•\tc\n7.\td\n1.\te",
        "Divider0");
    row("a list", "", "- [x] a\n- [ ] b", 0, "\na\nb", "Divider0 CheckBox1 CheckBox2");
    row("quotes and a line", "", "> a\n> b\n---", 0, "\na\nb\n", "Divider0 Quote1 Quote2 Divider3");
    row("pictures", "", "a\n\n![ sea ](media:2)\n\nb", 2, "\na\n\nsea\nb\n", "Divider0 Media2 Media5");
    row("no markup of others", "", "<b>a</b> &amp; [b](c)\r\u2028d", 0, "\n<b>a</b> &amp; [b](c)  d",
        "Divider0");
    row("links", "", "（https://a.example/b?c=d）ftp://e javascript:f HTTP://g.example.", 0,
        "\n（https://a.example/b?c=d）ftp://e javascript:f HTTP://g.example.", "Divider0 Link1 Link1");
  }
  void anEntryIsReadLineByLine() {
    QFETCH(const QString, milestone);
    QFETCH(const QString, body);
    QFETCH(const int, media);
    const auto read = JournalReadingLines::of(milestone, body, media);
    QTEST(read.text(), "text");
    QTEST(figuresOf(read), "figures");
  }

  void aTickIsANewVersion() {
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    const auto photo = storePhoto(1, {40, 30});
    const auto entry = saveEntry("- [ ] a\n\n\n![](media:1)\n- [x] b", {photo});
    JournalDetailScreenState screen(entry.id, [] {});
    // The first number picks a part of the text, with the picture not counted, the second an item
    // in it. Part 0 holds just a, so (0, 1) saves nothing, while (1, 0) is b behind the picture.
    // The version therefore rises by one, to 2.
    finish(screen.toggleChecklist(0, 1));  // no item
    finish(screen.toggleChecklist(1, 0));
    QCOMPARE(saved(entry.id).body, "- [ ] a\n\n![](media:1)\n\n- [ ] b");
    QCOMPARE(saved(entry.id).version, 2);
    QCOMPARE(screen.body(), saved(entry.id).body);

    journal().openDraft(saved(entry.id));
    finish(screen.toggleChecklist(1, 0));
    QCOMPARE(screen.snackBars()->text(), "已有未完成草稿，请先在草稿中修改清单");
    journal().discardDraft(entry.id);
    // Without the file of its photo the entry cannot be saved. The stored version must stay 2 and
    // the page must not stay busy.
    QFile::remove(journal().media().fileFor(photo));
    finish(screen.toggleChecklist(1, 0));
    QCOMPARE(screen.snackBars()->text(), "未能更新清单状态，请重试");
    QCOMPARE(saved(entry.id).version, 2);
    QVERIFY(!screen.property("busy").toBool());
  }

  void anEarlierVersionComesBackAsADraft() {
    TestApp app;
    app.navigator.push(std::make_unique<ScreenState>());
    const auto first = saveEntry("# first");
    resultOf(journal().save(first.edit({.body = "second"})));
    JournalDetailScreenState screen(first.id, [] {});
    // Closes the topmost screen with an answer and waits for the next one to take its place, which
    // brings the number of routes back to what it was. False after half a second means that no
    // other screen came.
    const auto answer = [&](const QVariant& value) {
      const size_t before = app.navigator.routes().size();
      app.navigator.routes().back()->screen()->close(value);
      return QTest::qWaitFor([&] { return app.navigator.routes().size() >= before; }, 500);
    };

    screen.openVersions();
    const auto* sheet = qobject_cast<JournalVersionsSheetState*>(app.navigator.routes().back()->screen());
    QVERIFY(sheet);
    QCOMPARE(sheet->property("versions").value<ListRows*>()->count(), 2);
    QVERIFY(answer(1));
    QCOMPARE(app.navigator.routes().back()->screen()->property("text"), "# first");
    QVERIFY(answer(true));
    const auto drafts = journal().drafts().entries;
    QCOMPARE(drafts.size(), 1);
    // The draft has the words of version 1 but builds on version 2, the current one. The saved
    // entry stays as it is, and the page is busy until the screen on top of it is closed.
    QCOMPARE(std::pair(drafts[0]->body, drafts[0]->version), std::pair(QString("# first"), 2));
    QCOMPARE(saved(first.id).body, "second");
    QVERIFY(screen.property("busy").toBool());
    app.navigator.routes().back()->screen()->close();
    QTRY_VERIFY(!screen.property("busy").toBool());

    screen.openVersions();  // while that draft waits
    QVERIFY(answer(1));
    // The result is not checked, as a message comes here in place of another screen.
    answer(true);
    QTRY_COMPARE(screen.snackBars()->text(), "已有未完成草稿，请先保存或丢弃后再恢复版本");
  }

  void itIsReadByKeysAndByScreenReaders() {
    startScreenReader();
    Reading reading("**one** two\n- [ ] milk\n- [ ] bread\n![](media:1)\nthree", true);
    auto& window = reading.window;
    auto* spoken = QAccessible::queryAccessibleInterface(reading.text);
    QVERIFY(spoken->state().readOnly && !spoken->state().editable && spoken->textInterface());
    QVERIFY(spoken->textInterface()->text(0, 13).contains("one two"));
    QVERIFY(spoken->text(QAccessible::Description).contains("one two"));
    const auto box = QAccessible::queryAccessibleInterface(window.button("milk"));
    QCOMPARE(std::pair(box->role(), box->text(QAccessible::Name)),
             std::pair(QAccessible::CheckBox, QString("milk")));

    reading.text->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_A, Qt::ControlModifier);
    window.press(Qt::Key_C, Qt::ControlModifier);
    QCOMPARE(QGuiApplication::clipboard()->text().trimmed(), "one two\nmilk\nbread\n\nthree");
    window.press(Qt::Key_Tab);
    QVERIFY(window.button("milk")->hasActiveFocus());
    window.press(Qt::Key_Space);
    QTRY_VERIFY(window.button("milk")->property("toggled").toBool());
    QCOMPARE(reading.saved().version, 2);
    // The tick has saved a new version, which the page now shows. The focus must still be on the
    // same item, or the next Tab would start from elsewhere.
    QTRY_VERIFY(window.button("milk")->hasActiveFocus());
    window.press(Qt::Key_Tab);
    QVERIFY(window.button("bread")->hasActiveFocus());
    window.press(Qt::Key_Tab);
    window.press(Qt::Key_Return);
    QVERIFY(qobject_cast<JournalMediaScreenState*>(window.app.navigator.routes().back()->screen()));
  }

  void itFollowsWhatIsSavedElsewhere() {
    Reading reading("- [ ] bread");
    const auto save = [&](const char* body) {
      // Saves past the page, on top of the newest stored entry, so the page has to notice by
      // itself.
      resultOf(journal().save(reading.saved().edit({.body = body})));
    };
    // Chinese signs belong to some of these addresses and end others. The names of the buttons
    // looked for below say where each link ends.
    save(
        "one\n- [ ] bread\n- [x] milk\n> two\n- [ ] salt\n"
        "https://a/奶-1.b?c=粉&d宝宝3个月，http://b——3岁，http://c/宝宝3.5公斤，http://d/照片.2024.jpg");
    QTRY_VERIFY(reading.window.button("milk") && reading.window.button("https://a/奶-1.b?c=粉&d"));
    QVERIFY(reading.window.button("http://b") && reading.window.button("http://c/"));
    QVERIFY(reading.window.button("http://d/照片.2024.jpg"));
    save("three\n- [ ] bread");
    QTRY_VERIFY(!reading.window.button("milk") && reading.window.button("bread"));
    QCOMPARE(reading.text->property("text"), "\nthree\nbread");

    const Warnings warnings;
    const QList photos{storePhoto(1, {40, 30}), storePhoto(2, {40, 30})};
    for (const auto& media : {photos, photos.mid(1), {}}) {
      resultOf(journal().save(reading.saved().edit({.media = media})));
      // Two breaks belong to the words themselves and each photo adds a line, so the counts are 4,
      // 3 and 2.
      QTRY_COMPARE(reading.text->property("text").toString().count('\n'), 2 + media.size());
    }
    QCOMPARE(Warnings::all(), QStringList());
  }

  void anAttachmentHasTheRoomThatItsViewAsksFor() {
    const Warnings warnings;
    TestWindow window(R"(TandriPage {
      property var screen
      JournalReadingContent {
        body: "one\n![](media:2)\ntwo"
        media: [20, 30]
        mediaView: Item {
          required property var modelData
          objectName: modelData.media
          implicitHeight: modelData.attachment
        }
      }
    })");
    const auto viewOf = [&](const char* media) {
      return TestWindow::find(window.page, [&](auto* item) { return item->objectName() == media; });
    };
    QTRY_VERIFY(viewOf("0") && viewOf("1"));
    // The body names the second medium, so view "1" stands first and "0", which is named nowhere,
    // comes at the end.
    auto *const last = viewOf("0"), *const first = viewOf("1");
    const auto between = [&] { return last->mapToItem(first, QPointF()).y(); };
    QTRY_VERIFY(between() > 30);
    const qreal before = between();
    first->setImplicitHeight(230);
    QTRY_COMPARE(between(), before + 200);

    // Climbs from the view to the nearest item around it that has a media property, which is the
    // content itself.
    auto* entry = first;
    while (!entry->property("media").isValid()) entry = entry->parentItem();
    entry->setProperty("media", QVariantList{40});  // now the line of the second names none
    QTRY_VERIFY(!viewOf("1"));
    QTRY_COMPARE(viewOf("0")->parentItem()->height(), 40);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void thePointerSaysThatTheTextCanBeSelected() {
    Reading page("https://a.example\n- [ ] bread");
    page.text->setProperty("hoverEnabled", true);  // as on a desktop
    for (const auto& [x, shape] : {std::pair(20, Qt::PointingHandCursor), std::pair(300, Qt::IBeamCursor)}) {
      QTest::mouseMove(&page.window.view, page.text->mapToScene({qreal(x), 40}).toPoint());
      QTRY_COMPARE(page.window.view.cursor().shape(), shape);
    }
  }

  void aSelectionBeginsWhereThePointerIsAlsoAboveTheLetters() {
    Reading page("one two three\n- [ ] bread");
    const auto above = [&](int letter) {
      QRectF place;
      QMetaObject::invokeMethod(page.text, "positionToRectangle", Q_RETURN_ARG(QRectF, place),
                                Q_ARG(int, letter));
      // Three pixels above the letter, yet the press must count as being on it. The text begins
      // with an empty line, so 5 is the t of "two" and 8 the space behind it.
      return page.text->mapToScene(place.topLeft() + QPointF(2, -3)).toPoint();
    };
    QTest::mousePress(&page.window.view, Qt::LeftButton, {}, above(5));
    QTest::mouseMove(&page.window.view, above(8));
    QTest::mouseRelease(&page.window.view, Qt::LeftButton, {}, above(8));
    QCOMPARE(page.text->property("selectedText"), "two");
  }

  void aFingerScrollsByTheTextAtOnce() {
    Reading page(("- [ ] bread\n\n" + QByteArray("butter\n\n").repeated(40)).constData());
    const qreal top = page.text->mapToScene({}).y();
    page.window.swipe({400, 500}, {0, -200});
    // Checked without a further wait: the text must already have followed the finger by more than
    // half of the 200 pixels.
    QVERIFY(page.text->mapToScene({}).y() < top - 100);
  }

  void onlyAFingerThatRestsOpensTheMenuOfTheText() {
    Reading page("three\n- [ ] bread");
    const QPoint place = page.text->mapToScene({200, 15}).toPoint();
    page.window.touch().press(0, place);
    page.window.touch().release(0, place);
    QTest::qWait(50);
    QVERIFY(!page.window.button("全选"));
    page.window.touch().press(0, place);
    // Held a little longer than the system's interval for a long press. The touch before was
    // released at once and must not have opened the menu.
    QTest::qWait(QGuiApplication::styleHints()->mousePressAndHoldInterval() + 50);
    page.window.touch().release(0, place);
    QTRY_VERIFY(page.window.button("全选"));
  }

  void theButtonOfAPenOpensTheMenuOfTheText() {
    Reading page("three\n- [ ] bread");
    const QPointingDevice pen("pen", 7, QInputDevice::DeviceType::Stylus, QPointingDevice::PointerType::Pen,
                              QInputDevice::Capability::Position, 1, 2);
    const QPointF place = page.text->mapToScene({100, 15});
    for (const auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) {
      // On release the right button is still named as the cause but is no longer among those held.
      const auto held = type == QEvent::MouseButtonPress ? Qt::RightButton : Qt::NoButton;
      QMouseEvent event(type, place, page.window.view.mapToGlobal(place), Qt::RightButton, held, {}, &pen);
      QCoreApplication::sendEvent(&page.window.view, &event);
    }
    QTRY_VERIFY(page.window.button("全选"));
  }

  void aTapOnTheWordsTicksAndTwoOpenTheEditor() {
    Reading reading("three\n- [ ] bread");
    auto& window = reading.window;
    const auto routes = window.routes();
    const QPoint bread = window.button("bread")->mapToScene({100, 20}).toPoint();
    window.clickAt(bread);
    QTRY_VERIFY(window.button("bread")->property("toggled").toBool());
    for (const QPoint place : {bread, reading.text->mapToScene({20, 36}).toPoint()}) {
      QTest::mouseDClick(&window.view, Qt::LeftButton, {}, place);
      QTRY_COMPARE(window.routes(), routes + 1);
      // Waits out the double-click interval, so that a tick held back for a single click would
      // have come by now. The version is still 2, the one from the single click before, so the
      // double click has ticked nothing.
      QTest::qWait(QGuiApplication::styleHints()->mouseDoubleClickInterval() + 50);
      QCOMPARE(reading.saved().version, 2);
      window.app.navigator.routes().back()->screen()->close();
      QTRY_VERIFY(!window.app.navigator.routes().back()->screen()->property("busy").toBool());
    }
  }
};

QTEST_MAIN(JournalDetailScreenTest)
#include "journal_detail_screen_test.moc"
