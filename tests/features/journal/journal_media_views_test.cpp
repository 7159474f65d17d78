// Photos and videos of the journal as they are seen, clicked and played.
#include <QtTest>

#include "core/runtime/app_lifecycle.h"
#include "core/theme/kindova_theme.h"
#include "features/journal/providers/journal_provider.h"
#include "features/journal/screens/journal_media_screen_state.h"
#include "features/journal/widgets/journal_attachment.h"
#include "support/job_result.h"
#include "support/test_media.h"
#include "support/test_window.h"
#include "ui/media/photo.h"
#include "ui/media/photo_copy.h"
#include "ui/media/video.h"

// Loaded as `w.page`, so a test sets `media`, `film` and `side` by name from C++. Both views of
// `media` take their width from `side`: 90 gives a tile of 90 and an inline view of 360. A change
// of `side` thus gives both a new size at once. `film` keeps fixed widths and stays out of that.
static const char* const views = R"(
  Column {
    property var screen
    property journalAttachment media
    property journalAttachment film
    property int taps: 0
    property real side: 90
    spacing: 12
    Row {
      spacing: 12
      JournalMediaTile { width: parent.parent.side; media: parent.parent.media; tappable: true; onClicked: parent.parent.taps++ }
      JournalMediaTile { width: 90; media: parent.parent.film }
    }
    JournalInlineMediaView { width: 4 * parent.side; height: implicitHeight; media: parent.media }
    JournalInlineMediaFigure {
      width: 380; media: parent.film; caption: "第一次翻身"; canMoveUp: true; canEditPhoto: true
    }
  })";

class JournalMediaViewsTest : public QObject {
  Q_OBJECT

 private slots:
  void init() { warnings = std::make_unique<Warnings>(); }
  // Qt Test calls this after each test, so a warning fails a test whose own comparisons have
  // passed.
  void cleanup() { QCOMPARE(Warnings::all(), QStringList()); }

  void aPlaceInATextHasSensibleProportions() {
    // An unknown or zero measure gives 4:3. 4000 by 1000 would be 4 and is held at 2.2, 1000 by
    // 3000 would be a third and is raised to 0.75, and 3000 by 2000 lies between and stays 1.5.
    const std::tuple<std::optional<int>, std::optional<int>, double> sizes[]{
        {{}, {}, 4. / 3}, {0, 5, 4. / 3}, {4000, 1000, 2.2}, {1000, 3000, 0.75}, {3000, 2000, 1.5}};
    for (const auto& [width, height, ratio] : sizes)
      QCOMPARE(JournalAttachment({.width = width, .height = height}).ratio(), ratio);
    // Rounded to the nearest second, not cut off: 1499 ms is 1 and 1500 ms is 2.
    for (const auto& [ms, seconds] : {std::pair(1499, 1), {1500, 2}, {0, 0}})
      QCOMPARE(JournalAttachment({.durationMs = ms}).seconds(), seconds);
  }

  void oldCopiesGo() {
    TestApp app;
    const QDir copies(QStandardPaths::writableLocation(QStandardPaths::CacheLocation) + "/photos");
    QVERIFY(copies.mkpath("."));
    for (const int days : {1, 100}) {
      QFile copy(copies.filePath(QString::number(days)));
      QVERIFY(copy.open(QFile::WriteOnly));
      // Age is told by the time of modification, so that is set back by hand. The names are the
      // days, hence "1" is the copy expected to remain.
      QVERIFY(copy.setFileTime(QDateTime::currentDateTime().addDays(-days), QFile::FileModificationTime));
    }
    removeOldCopies();
    QCOMPARE(copies.entryList(QDir::Files), QStringList("1"));
  }

  // The dialog for choosing files shows what lies in a folder, also what would fill the memory.
  void aHugeFileIsNotRead() {
    const QTemporaryDir folder;
    QFile file(folder.filePath("scan.jpg"));
    QVERIFY(testPhoto({90, 60}).save(file.fileName()));
    // Proves that the photo can be read at its usual size, so that the refusal below comes from
    // the added length alone.
    QVERIFY(!readPhoto({.file = file.fileName(), .pixels = {9, 6}}).isNull());
    // One byte more than 128 MiB (134,217,728). Growing a file leaves its beginning as it was, so
    // the picture in it is still whole.
    QVERIFY(file.resize((128 << 20) + 1));
    QVERIFY(readPhoto({.file = file.fileName(), .pixels = {9, 6}}).isNull());
  }

  void onlyAnUnchangedFileIsShown() {
    TestWindow w(views, {400, 760});
    const auto media = photo({900, 600});
    w.page->setProperty("film", QVariant::fromValue(JournalAttachment(video(false))));
    w.page->setProperty("media", QVariant::fromValue(JournalAttachment(media)));
    const auto all = photosIn(w);
    QCOMPARE(all.size(), 2);
    // Photos are read after the properties have been set, so the status is waited for and not
    // compared at once.
    for (auto* shown : all) QTRY_COMPARE(shown->property("status").toInt(), int(Photo::Ready));
    QVERIFY(QDir().mkpath("pictures"));
    QVERIFY(w.view.grabWindow().save("pictures/journal_views.png"));
    w.click("成长照片");
    QCOMPARE(w.page->property("taps"), 1);

    QFile file(read(journalMediaStoreProvider)->fileFor(media));
    // One byte is overwritten in place. The length stays the same, so a look at the size of the
    // file would not notice it.
    QVERIFY(file.open(QFile::ReadWrite) && file.seek(200) && file.putChar('x'));
    file.close();
    // The tile goes from 90 to 80 and the inline view from 360 to 320. Without a new size the
    // pictures already shown would have no reason to go back to the file.
    w.page->setProperty("side", 80);  // it is read again
    for (auto* shown : all) QTRY_COMPARE(shown->property("status").toInt(), int(Photo::Failed));
  }

  void photosThatChangeTheirSizeToAndFroAreShown() {
    TestWindow w(R"(
      Row {
        id: all
        property var screen
        property var media
        property real side: 90
        Repeater {
          model: all.media
          JournalMediaTile { required property journalAttachment modelData; width: all.side; media: modelData }
        }
      })");
    QList<JournalMedia> media;
    // The heights run from 600 to 605, so the six files differ in content and none can stand in
    // for another.
    for (int i = 0; i < 6; ++i) media += photo({900, 600 + i});
    w.page->setProperty("media", JournalAttachment::listOf(media));
    // The last size equals the first. A photo that gave up its first reading at 91 must ask again
    // at 90 and not take the size for one it already has. Grabbing the window lays out and draws
    // each width before the next one replaces it.
    for (const int side : {90, 91, 90}) {  // before those that wait for their turn have been read
      w.page->setProperty("side", side);
      w.view.grabWindow();
    }
    for (auto* shown : photosIn(w)) QTRY_COMPARE(shown->property("status").toInt(), int(Photo::Ready));
  }

  void eachPhotoKeepsTheVersionThatWasChosen() {
    TestWindow w("Item { property var screen }");
    const auto first = photo({90, 60});
    // Gives the chain c, b, first. The newest stands first in the list of versions, so index 2
    // below is the photo as it was imported.
    const auto again = edited(edited(first, "b"), "c");
    auto state = std::make_unique<JournalMediaScreenState>(QList{again, photo({60, 60})}, 0);
    // The navigator owns the state after the push, so the plain pointer is taken before the move.
    // It holds as long as the screen is open and is not used after `back()`.
    auto* screen = state.get();
    w.app.navigator.push(std::move(state));
    QStringList labels;
    for (const auto& option : screen->versions()) labels += option.toMap()["label"].toString();
    QCOMPARE(labels, QStringList({"当前照片", "前 1 次编辑", "最初副本"}));
    QCOMPARE(screen->note(), "1 / 2 · 本机编辑副本");
    screen->choose(2);
    QCOMPARE(screen->note(), "1 / 2 · 照片副本 · 已移除元数据");
    w.press(Qt::Key_Right);
    QTRY_COMPARE(screen->property("index"), 1);
    // The second photo has no source and therefore nothing to choose from.
    QVERIFY(screen->versions().isEmpty());
    w.press(Qt::Key_Left);
    QTRY_COMPARE(screen->property("index"), 0);
    // The choice belongs to the photo and not to the screen: turning to the other page and back
    // must not reset it to the newest version.
    QCOMPARE(screen->version(), 2);
    const auto routes = w.routes();
    w.back();
    QTRY_COMPARE(w.routes(), routes - 1);
  }

  void twoFingersEnlargeAPhotoAndOneMovesIt() {
    TestWindow w("Item { property var screen }");
    auto state = std::make_unique<JournalMediaScreenState>(QList{photo({60, 60}), photo({60, 60})}, 0);
    auto* screen = state.get();
    w.app.navigator.push(std::move(state));
    QQuickItem* area = nullptr;
    // The assignment is meant: the search is repeated until an item with a `zoom` exists, as the
    // page is built after the push.
    QTRY_VERIFY(area = TestWindow::find(w.view.contentItem(),
                                        [](auto* item) { return item->property("zoom").isValid(); }));
    // The first finger comes down alone and the second joins it, as with a real hand. Both then
    // move apart in steps of 10, because a single jump would not look like a pinch.
    const auto spread = [&](int from, int to) {  // how far each finger is from the middle
      w.touch().press(0, {400 - from, 300});
      w.touch().move(0, {400 - from, 300}).press(1, {400 + from, 300});
      for (int way = from; way <= to; way += 10) {
        w.touch().move(0, {400 - way, 300}).move(1, {400 + way, 300});
        QTest::qWait(5);
      }
      w.touch().release(0, {400 - to, 300}).release(1, {400 + to, 300});
    };
    // The fingers go from 400 to 480 apart, a factor of 1.2, which must still leave the zoom at
    // exactly 1. The next pinch goes from 40 to 440, a factor of 11.
    spread(200, 240);
    QCOMPARE(area->property("zoom"), 1);  // hardly: the next drag is to turn the page
    spread(20, 220);
    QVERIFY(area->property("zoom").toReal() > 1.5);

    const qreal left = area->property("contentX").toReal();
    // The same drag would turn the page of a photo that is not enlarged. Here it has to move the
    // content, and the index stays 0.
    w.swipe({600, 300}, {-400, 0});
    QTRY_VERIFY(area->property("contentX").toReal() > left + 100);
    QCOMPARE(screen->property("index"), 0);
  }

  void thePagesTurnAlsoAfterADragBackToAPhotoThatWasEnlarged() {
    TestWindow w("Item { property var screen }");
    // Gives the turning of pages a real duration, so that the drag meets pages that move. The
    // waits of 500 ms below outlast it.
    KindovaTheme::instance().duration = 200;
    auto state = std::make_unique<JournalMediaScreenState>(QList{photo({60, 60}), photo({60, 60})}, 0);
    auto* screen = state.get();
    w.app.navigator.push(std::move(state));
    // Looked up anew for each click, so no pointer is kept to a button that may be replaced when
    // the page turns.
    const auto next = [&] {
      return TestWindow::find(w.view.contentItem(),
                              [](auto* item) { return item->property("tooltip") == "后一个"; });
    };
    QTRY_VERIFY(next());
    QTest::qWait(500);  // until it has come
    const auto turn = [&] { w.clickAt(next()->mapToScene({20, 20}).toPoint()); };
    w.press(Qt::Key_Plus);
    turn();
    QTRY_COMPARE(screen->property("index"), 1);
    QTest::qWait(500);
    QTest::mousePress(&w.view, Qt::LeftButton, {}, {50, 300});
    for (int x = 60; x <= 750; x += 10) QTest::mouseMove(&w.view, {x, 300}, 5);
    // The last argument is a delay before the release. The pointer rests at 750 for 200 ms, so the
    // distance and not a flick decides which page stays.
    QTest::mouseRelease(&w.view, Qt::LeftButton, {}, {750, 300}, 200);
    QCOMPARE(screen->property("index"), 0);
    QTest::qWait(500);
    turn();
    QTest::qWait(500);
    QCOMPARE(screen->property("index"), 1);
  }

  void aVideoPlaysWhileItIsSeen() {
    TestWindow w("Item { property var screen }");
    w.app.navigator.push(std::make_unique<JournalMediaScreenState>(QList{photo({60, 60}), video(true)}, 1));
    Video* film = nullptr;
    QTRY_VERIFY(film = qobject_cast<Video*>(TestWindow::find(
                    w.view.contentItem(), [](auto* item) { return qobject_cast<Video*>(item); })));
    QTRY_COMPARE(film->status(), Video::Ready);
    QVERIFY(film->ratio() < 1);

    // Found once and kept, since the search goes by the tooltip of a video at rest and the same
    // button is needed while it plays.
    auto* button = TestWindow::find(w.view.contentItem(),
                                    [](QQuickItem* item) { return item->property("tooltip") == "播放"; });
    const auto press = [&] {
      button->forceActiveFocus();
      w.press(Qt::Key_Space);
    };
    // A double click must count as one change, on the film as on the button; counted twice it
    // would leave the state as it was. From rest the three give playing, paused, playing, and the
    // position checked next needs the last.
    for (const QQuickItem* clicked : {static_cast<QQuickItem*>(film), button, button}) {
      const bool played = film->isPlaying();
      w.doubleClickAt(clicked->mapToScene(clicked->boundingRect().center()).toPoint());
      QCOMPARE(film->isPlaying(), !played);
    }
    QTRY_VERIFY(film->positionNow() > 0.2);
    const QImage seen = w.view.grabWindow();
    // Takes the pixel in the middle of the middle row, where the film is. The cast reads four
    // bytes a pixel, so it relies on the window being grabbed in a 32-bit format, and the pointer
    // is good only while `seen` lives.
    const auto* middle =
        reinterpret_cast<const QRgb*>(seen.constScanLine(seen.height() / 2)) + seen.width() / 2;
    QCOMPARE(qAlpha(*middle), 255);  // else a desktop that mixes its windows shows what is behind
    QVERIFY(std::max({qRed(*middle), qGreen(*middle), qBlue(*middle)}) < 200);  // as bright as it was filmed

    // Going to the background pauses the film, and coming back must not start it again by itself.
    AppLifecycle::instance().setForeground(false);
    AppLifecycle::instance().setForeground(true);
    QVERIFY(!film->isPlaying());

    auto* slider = TestWindow::find(w.view.contentItem(),
                                    [](QQuickItem* item) { return item->inherits("QQuickSlider"); });
    w.clickAt(slider->mapToScene({slider->width() / 2, slider->height() / 2}).toPoint());
    // Half of the slider stands for about half of the film: a place between 0.75 and 1.05 is
    // accepted, as a click hits whole pixels and a seek hits frames.
    QVERIFY(std::abs(film->positionNow() - 0.9) < 0.15);
    slider->forceActiveFocus();
    // From about 0.9 this would lead below zero, so the position has to stop at 0.
    w.press(Qt::Key_Left);  // five seconds back
    QTRY_COMPARE(film->positionNow(), 0);
    QCOMPARE(w.routes(), 3);

    film->seek(1.4);
    press();
    QTRY_VERIFY(!film->isPlaying());  // at its end
    // At the end there is nothing left to play, so the button starts over. A position below 1
    // tells this from going on after 1.4.
    press();
    QTRY_VERIFY(film->isPlaying() && film->positionNow() < 1);

    w.app.navigator.push(std::make_unique<JournalMediaScreenState>(QList{photo({60, 60})}));
    QTRY_VERIFY(!film->isPlaying());
  }

  void aVideoAfterAnotherWaitsUntilItIsOpen() {
    TestWindow w("Video { property var screen }");
    auto* film = qobject_cast<Video*>(w.page);
    for (const char* name : {"first.mp4", "second.mp4"}) {
      writeVideo(w.app.folder.filePath(name), 2);
      film->setProperty("file", w.app.folder.filePath(name));
      // Delivers what setting the file has queued, without waiting for the player. For the second
      // file, `Ready` here would still be the state of the first.
      QCoreApplication::sendPostedEvents();
      QCOMPARE(film->status(), Video::Loading);
      QTRY_COMPARE(film->status(), Video::Ready);
      film->setPlaying(true);
      // Sleeps without handling events, so what the player sends meanwhile is still queued when
      // the next file is set.
      QThread::msleep(500);  // its next frame is there already
    }
  }

  void aVideoThatCannotBePlayedSaysSo() {
    TestWindow w("VideoView { property var screen; failure: '视频暂时无法播放' }");
    const auto saysSo = [&] {
      return TestWindow::find(w.view.contentItem(),
                              [](auto* item) { return item->property("text") == "视频暂时无法播放"; });
    };
    w.page->setProperty("file", w.app.folder.filePath("nothing.mp4"));
    QTRY_VERIFY(saysSo());
    QFile stream(w.app.folder.filePath("stream.mp4"));  // tells where in the network to listen for one
    QVERIFY(stream.open(QFile::WriteOnly));
    // A session description for a stream that nobody sends. The failure thus comes some time after
    // opening, unlike that of a missing file.
    stream.write("v=0\nc=IN IP4 127.0.0.1\nm=video 9912 RTP/AVP 96\na=rtpmap:96 H264/90000\n");
    stream.close();
    w.page->setProperty("file", stream.fileName());
    // The message about the former file must be gone as soon as another is set; only then may it
    // come back for this one.
    QVERIFY(!saysSo());
    QTRY_VERIFY(saysSo());
    const QString path = w.app.folder.filePath("short.mp4");
    writeVideo(path, 1);
    // The pauses grow from 0 to 180 ms, so the file is taken away at different moments of opening
    // and playing. Nothing is compared here: the test fails by a crash or by a warning found in
    // `cleanup()`.
    for (int i = 0; i < 10; ++i) {  // each ends on its own while the next one begins
      w.page->setProperty("file", path);
      QTest::qWait(20 * i);
      w.page->setProperty("file", "");
    }
  }

 private:
  // The search serves as a walk through the tree: the condition notes each photo and answers
  // false, so no item ends it early.
  static QList<QQuickItem*> photosIn(const TestWindow& w) {
    QList<QQuickItem*> all;
    TestWindow::find(w.view.contentItem(), [&](QQuickItem* item) {
      if (qobject_cast<Photo*>(item)) all += item;
      return false;
    });
    return all;
  }
  // The folder goes when this returns, so the store needs its own copy by the time the import is
  // done. `qFatal` is used because the macros of Qt Test return without a value, which a function
  // with a result cannot do.
  static JournalMedia photo(QSize size) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("photo.png");
    if (!testPhoto(size).save(path)) qFatal("no photo");
    return resultOf(read(journalMediaStoreProvider)->importPhoto(path));
  }
  static JournalMedia video(bool upright) {
    const QTemporaryDir folder;
    const QString path = folder.filePath("video.mp4");
    writeVideo(path, 2, upright);
    return resultOf(read(journalMediaStoreProvider)->importVideo(path));
  }
  // Only the record changes. The path and checksum stay those of the source, so no second file is
  // needed, and the links to the source are what the list of versions is built from.
  static JournalMedia edited(const JournalMedia& source, const QString& id) {
    JournalMedia media = source;
    media.id = id;
    media.provenance = JournalProvenance::editedPhoto;
    media.source = std::make_shared<const JournalMedia>(source);
    media.sourceMediaId = source.id;
    media.recipe = PhotoEditRecipe();
    return media;
  }

  std::unique_ptr<Warnings> warnings;
};

QTEST_MAIN(JournalMediaViewsTest)
#include "journal_media_views_test.moc"
