// Photos and videos of the cloud as they are fetched, seen, and gone again.
#include <QBuffer>
#include <QDirIterator>
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/routes.h"
#include "cloud/service_server.h"
#include "cloud/synced_devices.h"
#include "cloud/test_album.h"
#include "cloud/uploading_device.h"
#include "core/files/private_folder.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_journal/screens/cloud_journal_detail_screen_state.h"
#include "features/cloud_media/screens/cloud_media_screen_state.h"
#include "features/cloud_media/services/cloud_media_showing.h"
#include "features/cloud_uploads/providers/cloud_upload_activity.h"
#include "features/cloud_uploads/providers/cloud_upload_providers.h"
#include "features/cloud_workspace/services/cloud_publication_store.h"
#include "features/profile/providers/app_mode_provider.h"
#include "support/test_media.h"
#include "ui/media/photo.h"
#include "ui/media/video.h"

using namespace std::chrono_literals;

// Returns the bare names of all files in the private folder and its subfolders, sorted, so that
// one list describes everything that is stored. The folders are dropped: four fetched pictures
// give "media.png" four times.
static QStringList files() {
  QStringList names;
  for (QDirIterator all(PrivateFolder::path(), QDir::Files, QDirIterator::Subdirectories); all.hasNext();)
    names += QFileInfo(all.next()).fileName();
  names.sort();
  return names;
}

// How many photos and videos are seen.
static int shownIn(const TestWindow& window) {
  // The callback answers false even for an item that counts, so the search goes on to the rest;
  // the number is gathered on the side. The status is read by its property name because Photo and
  // Video are asked alike here.
  int count = 0;
  TestWindow::find(window.view.contentItem(), [&](QQuickItem* item) {
    const bool shows = qobject_cast<Photo*>(item) || qobject_cast<Video*>(item);
    if (item->isVisible() && shows && item->property("status").toInt() == 1) ++count;
    return false;
  });
  return count;
}

// The page of an entry with three photos and a video, two of them between its lines.
struct OpenEntry : CloudWindow {
  // The album is in the service before begin(), so what begin() fetches already has it. If
  // somebody else is the author, the reader can see the entry only through a family with both
  // accounts in it, and a second sync brings that change.
  explicit OpenEntry(const QString& author = address) : entry(writeAlbum(service, author)) {
    begin();
    if (author != address) {
      const QString family = newCloudID();
      service.state.families[family] = {entry.babyId, {entry.authorId, accountOf(service.state, address).id}};
      entry = service.changeEntry(entry.id, {{"family_id", family}});
      sync();
    }
    open();
  }
  // The foreground state belongs to the whole process. Restoring it here also works when a check
  // fails and leaves the test early.
  ~OpenEntry() { AppLifecycle::instance().setForeground(true); }

  // Each call puts one more page on top, with the older ones still below it. To see a page fetch
  // from the beginning, tests go back first.
  void open() {
    auto page = std::make_unique<CloudJournalDetailScreenState>(store().scope.scope, entry.id);
    window.app.navigator.push(std::move(page), {.name = "/cloud/entry"});
  }
  int ready() const { return shownIn(window); }
  // Counts from the start of the program and whatever the method, so tests compare with an earlier
  // count or with a full total.
  auto asked(const QString& what) const {
    return std::ranges::count_if(service.requests, [&](const auto& one) { return one.path.contains(what); });
  }

  CloudJournal entry;
};

class CloudMediaTest : public QObject {
  Q_OBJECT

 private slots:
  void whatIsSeenIsThereAndNothingElse() {
    OpenEntry page;
    QTRY_COMPARE(page.ready(), 4);  // the video as a picture
    QCOMPARE(files(), QStringList(4, "media.png"));
    QCOMPARE(page.asked("/asset"), 4);  // one list for all of them

    page.click("查看第 2 项照片");
    QTRY_VERIFY(page.says("2 / 4"));
    // The page beneath gives up its files while the viewer covers it, so only the picture in view
    // is left.
    QTRY_COMPARE(files(), QStringList("media.png"));
    // From item 2 the key leads to 3 and the button to 4, which is the video.
    page.window.press(Qt::Key_Right);
    page.click("下一项");
    QTRY_COMPARE(files(), QStringList());  // a video comes when it is asked for
    page.click("读取视频");
    QTRY_COMPARE(page.ready(), 1);
    QCOMPARE(files(), QStringList("media.mp4"));
    page.click("静音");
    page.click("开启声音");
    page.window.back();
    // The page had nothing stored any more, so all four pictures are fetched once again.
    QTRY_COMPARE(page.ready(), 4);
    QTRY_COMPARE(files(), QStringList(4, "media.png"));

    // In the background nothing may stay on the disk. Coming back fetches it again, whereas
    // signing out removes it for good.
    AppLifecycle::instance().setForeground(false);
    QTRY_COMPARE(files(), QStringList());
    AppLifecycle::instance().setForeground(true);
    QTRY_COMPARE(page.ready(), 4);
    holderOf(cloudAccountProvider).logout();
    QTRY_COMPARE(files(), QStringList());
  }

  // Another machine has changed the text: the photos are asked for again, but nothing jumps meanwhile.
  void theyKeepTheirPlaces() {
    OpenEntry page;
    QTRY_COMPARE(page.ready(), 4);
    // The edit button lies below the photos, so its height in the scene shows whether they have
    // kept their room.
    const auto below = [&] { return page.button("编辑")->mapToScene({}).y(); };
    // The milestone is written back as it was: the entry counts as changed, but its text gives no
    // reason for the layout to move.
    page.service.changeEntry(page.entry.id, {{"milestone", page.entry.milestone}});
    const qreal before = below();
    page.service.next("GET /v1/media/").delay(10s);
    const auto asked = page.asked("/v1/media/");
    page.sync();
    // The position is compared only once a new request is out. Its answer is held for ten seconds
    // of the test clock, so the comparison falls into the time of waiting.
    QTRY_VERIFY(page.asked("/v1/media/") > asked);
    QCOMPARE(below(), before);
    page.clock.pass(10s);
    QTRY_COMPARE(page.ready(), 4);
  }

  void whatIsWithdrawnDisappears() {
    OpenEntry page("waipo@home.example");
    QTRY_COMPARE(page.ready(), 4);
    QCOMPARE(page.asked("/asset"), 0);
    // Access is asked for each of the four items before the fetch and after it, which makes 8.
    // After 45 seconds each is asked once more, hence 12.
    page.clock.pass(45s);
    QTRY_COMPARE(page.asked("/access"), 12);  // before, after, and again
    QCOMPARE(page.ready(), 4);

    // Without its family the entry is out of this reader's reach, though the device has not synced
    // and still lists it.
    page.service.changeEntry(page.entry.id, {{"family_id", nullptr}});
    // The comma moves the clock by ten seconds at every poll before the files are looked at. The
    // inner parentheses keep the macro from taking the comma as a second argument.
    QTRY_VERIFY((page.clock.pass(10s), files().isEmpty()));
    // Before the sync the refusal comes from the service. After it the device knows that the entry
    // is gone, and the message is another.
    page.click("查看第 1 项照片");
    QTRY_VERIFY(page.says(CloudFailure("not_found").message()));
    page.sync();
    QTRY_VERIFY(page.says("影像已不可访问，请返回日记。"));
  }

  void aRefusalHasAWayOn() {
    OpenEntry page;
    QTRY_COMPARE(page.ready(), 4);
    page.window.back();
    page.service.next("GET /v1/media/").loseRequest();
    page.open();
    QTRY_VERIFY(page.says(CloudFailure("network_unavailable").message()));
    // Only one request was lost, so the page gets over it without a click, once the clock moves
    // on.
    QTRY_VERIFY((page.clock.pass(10s), page.ready() == 4));
    page.window.back();
    page.service.next("GET /v1/media/").refuse(503, "media_disabled");
    page.open();
    QTRY_VERIFY(page.says("此服务器尚未开启影像存储。"));
    // The full path of the first photo, so that a mishap strikes this one and the other three
    // appear.
    const QByteArray first = "GET /v1/media/uploads/" + page.entry.mediaIds[0].toUtf8() + "/content";
    page.service.next(first).refuse(500, "server_error");
    page.click("重新读取影像");
    QTRY_COMPARE(page.ready(), 3);
    // Opening the photo that failed reads it anew, and after going back the page has it too.
    page.click("查看第 1 项照片");
    QTRY_COMPARE(page.ready(), 1);
    page.window.back();
    QTRY_COMPARE(page.ready(), 4);

    // Offline when the service is to be asked again: for a moment, then for longer.
    const QByteArray question = "POST /v1/media/uploads/" + page.entry.mediaIds[0].toUtf8() + "/access";
    // A single lost question must not take away a photo that is already seen.
    page.service.next(question).loseRequest();
    page.clock.pass(45s);
    // That nothing happens cannot be polled for, so the event loop gets some real time before the
    // check.
    QTest::qWait(50);
    QCOMPARE(page.ready(), 4);
    // With the question lost again and again, the photo has to go, as nobody can say whether it
    // may still be seen. The refused content keeps it from returning at once.
    for (int time = 0; time < 8; ++time) page.service.next(question).loseRequest();
    page.service.next(first).refuse(403, "media_access_invalid");  // others were before it for too long
    QTRY_VERIFY((page.clock.pass(10s), page.ready() == 3));
    const auto isBack = [&] { return page.ready() == 4; };
    // Up to ten minutes of the test clock, each with at most 300 ms of real time for the photo to
    // return. The loop ends as soon as it is there.
    for (int minute = 0; minute < 10 && !QTest::qWaitFor(isBack, 300); ++minute) page.clock.pass(60s);
    QTRY_VERIFY(isBack());

    // Of many photos at once, the service may find some too many.
    for (const auto& request : {QByteArray("GET /v1/media/"), first}) {
      // The refusal meets once whichever media request comes first, and once the content of the
      // first photo. Both times the page recovers without a click.
      page.window.back();
      page.service.next(request).refuse(429, "rate_limited");
      page.open();
      QTRY_VERIFY((page.clock.pass(10s), isBack()));
    }

    // What was offline would come by itself, but not once the user has stopped it.
    page.service.next("POST /v1/media/").loseRequest();
    page.click("查看第 1 项照片");
    QTRY_VERIFY(page.button("重新读取影像"));
    page.service.next("POST /v1/media/").delay(10s);
    page.click("重新读取影像");
    QTRY_VERIFY(page.says("正在核对访问权限"));
    page.click("取消读取");
    // Longer than the delay of ten seconds: the late answer must neither replace the message nor
    // start the reading again.
    page.clock.pass(20s);
    QTest::qWait(20);
    QVERIFY(page.says("已停止本次影像操作。"));
    page.click("重新读取影像");
    QTRY_COMPARE(page.ready(), 1);
    page.clock.pass(10s);  // the answer that nobody waits for

    // It is whole, and the service is asked once more.
    page.service.next("GET /v1/media/").during([&] { page.service.next("POST /v1/media/").delay(10s); });
    // The delay is set up only while the content is being answered. So the question before the
    // fetch passes, and the one after it hangs.
    page.window.press(Qt::Key_Right);
    // All bytes have arrived, yet nothing is shown until access is confirmed for the second time.
    // Cancelling now must remove the finished file too.
    QTRY_VERIFY(page.says("读取中 100%"));
    QCOMPARE(page.ready(), 0);
    page.click("取消读取");
    QTRY_COMPARE(files(), QStringList());
    page.clock.pass(10s);
    QTest::qWait(20);
  }

  void onlyWhatWasAgreedIsShown_data() {
    // Size and checksum of "agreed" are what the service promises, "sent" is what it delivers. An
    // empty failure means that the photo is shown.
    QTest::addColumn<QByteArray>("agreed");
    QTest::addColumn<QByteArray>("sent");
    QTest::addColumn<QString>("failure");
    const QByteArray png = stored({90, 60}, "PNG"), jpeg = stored({90, 60}, "JPG"),
                     larger = stored({91, 60}, "PNG"), half = png.left(png.size() / 2);
    // The copy gets its own bytes when it is written to, so png stays as it was. Turning all bits
    // of one byte leaves the size alone, and only the checksum can tell.
    QByteArray changed = png;
    changed[200] = char(~changed[200]);
    QTest::newRow("as agreed") << png << png << "";
    QTest::newRow("one byte changed") << png << changed << "media_corrupt";
    // In this row and the next two, promise and delivery are the same bytes, so size and checksum
    // agree. Format, width or the decoding itself has to give them away.
    QTest::newRow("another format") << jpeg << jpeg << "media_corrupt";
    QTest::newRow("another size") << larger << larger << "media_corrupt";
    QTest::newRow("half of it") << half << half << "media_unreadable";
  }
  void onlyWhatWasAgreedIsShown() {
    QFETCH(QByteArray, agreed);
    QFETCH(QByteArray, sent);
    QFETCH(QString, failure);
    CloudWindow program;
    const QString id = program.service.addMedia(CloudWindow::address, stored({90, 60}, "PNG"));
    // Only the file, its size and its checksum are replaced. The rest of the attachment still
    // describes a PNG of 90 by 60, which is what a JPEG or a width of 91 contradicts.
    ServiceMedia& media = program.service.state.media.at(id);
    media.files["photo"] = sent;
    media.attachment->variants[0].bytes = agreed.size();
    media.attachment->variants[0].checksum =
        QCryptographicHash::hash(agreed, QCryptographicHash::Sha256).toHex();
    CloudJournal entry = program.service.writeEntry(CloudWindow::address, "");
    entry.mediaIds = {id};
    program.window.app.navigator.push(std::make_unique<CloudMediaScreenState>(
        program.store().scope.scope, entry, std::vector{*media.attachment}, 0));
    QTRY_VERIFY(failure.isEmpty() ? shownIn(program.window) == 1
                                  : program.says(CloudFailure(failure).message()));
    // What was refused must not be left on the disk either.
    QCOMPARE(files(), QStringList(failure.isEmpty() ? 1 : 0, "media.png"));
  }

  void aLongVideoArrivesOnASlowLine() {
    TestClock clock("2025-03-01T03:30");
    const TestApp app;
    CloudService service;
    const ServiceServer server(service);
    cloudEndpointProvider.set(CloudEndpoint::validate(service.origin, CloudService::region));
    const CloudJournal album = writeAlbum(service, CloudWindow::address, 0);
    QByteArray bytes = service.state.media.at(album.mediaIds[0]).files["video"];
    // 250 << 20 is 250 MiB. It starts with the bytes of a real video; what resize() adds is not
    // set to anything, and only its length matters here.
    bytes.resize(250 << 20);
    const QString id = service.addMedia(CloudWindow::address, bytes);
    const CloudMediaVariant video = service.state.media.at(id).attachment->variants[0];
    const auto cloud = std::make_shared<CloudSignIn>(
        read(cloudApiProvider), service.signIn(CloudWindow::address), [] { return true; });

    // 1 << 20 is one MiB for each second, so the whole takes 250 seconds of the test clock.
    service.next("GET /v1/media/").drip(1 << 20);
    CloudMediaShowing showing(cloud, id, video, {});
    // The loops below have no time limit, so a failure has to end the program, or they would wait
    // for ever.
    connect(&showing, &CloudMediaShowing::failed,
            [](const auto& why) { qFatal("%s", qPrintable(why.code)); });
    showing.fetch();
    const auto wait = [](const auto& until) {
      while (!until()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
    };
    // The clock stands still until both requests are out, so that no second passes before the
    // bytes begin to flow.
    wait([&] { return service.requests.size() == 2; });
    // Each second waits for its share before the next begins: after second 50 at least 0.2 must be
    // there. Otherwise the clock would run ahead of the line and make it look dead.
    for (int second = 1; second <= 250; ++second) {
      clock.pass(1s);
      wait([&] { return showing.received() >= second / 250.; });
    }
    wait([&] { return !showing.path().isEmpty(); });
    QCOMPARE(QFileInfo(showing.path()).size(), bytes.size());
  }

  void whatWasSentFromHereIsShownFromHere() {
    CloudWindow program;
    sendOpenly(program.window.app);
    const QString baby = program.begin();
    const QString scope = program.store().scope.scope;
    holderOf(appModeProvider).save({.scope = scope, .baby = baby});

    const CloudDraft draft = CloudDraftStore(program.store()).openDraft(baby);
    const QString photo = program.window.app.folder.filePath("photo.png");
    QVERIFY(testPhoto({90, 60}).save(photo));
    const auto task = resultOf(read(cloudUploadPreparationProvider)->add({.path = photo, .draft = draft}));
    const auto sending = holderOf(cloudUploadActivityProvider).start(scope, {task.id});
    // Every poll gives the upload another second of the test clock.
    QTRY_VERIFY((program.clock.pass(1s), sending.done()));
    CloudPublicationStore(program.store()).publishDraft(*program.store().drafts().at(0));
    program.sync();

    const auto open = [&] {
      // Cleared first, so the result is the number of requests made until the photo is seen.
      program.service.requests.clear();
      program.window.app.navigator.push(
          std::make_unique<CloudJournalDetailScreenState>(scope, draft.journal.id));
      // On failure QTRY_COMPARE returns without a value, which a lambda that returns a number does
      // not allow. The inner lambda returns nothing and takes the macro.
      [&] { QTRY_COMPARE(shownIn(program.window), 1); }();
      return program.service.requests.size();
    };
    QCOMPARE(open(), 0u);
    program.click("查看第 1 项照片");
    QTRY_COMPARE(program.window.app.navigator.routes().back()->name, "/cloud/local-media");
    QTRY_COMPARE(shownIn(program.window), 1);
    program.window.back();

    QFile copy(read(cloudUploadStoreProvider)->folder(task).file());
    // One byte is overwritten and the length stays the same. The copy is no longer what was sent,
    // so the page must turn to the service.
    QVERIFY(copy.open(QFile::ReadWrite) && copy.seek(100) && copy.putChar('x'));
    copy.close();
    QVERIFY(open() > 0);  // the cloud's
  }

  // MEDIA_STEPS=12000 keeps it going for ten minutes.
  void aRestlessUserLeavesNothingBehind() {
    OpenEntry page;
    page.window.view.resize(420, 700);
    // The same seed gives the same numbers, so a failing run can be tried again with its
    // MEDIA_SEED.
    std::mt19937 dice(unsigned(numberFrom("MEDIA_SEED", 1)));
    // Gives 0 to of - 1. As a condition it is false once in so many times: chance(4) holds in
    // three cases of four.
    const auto chance = [&](int of) { return int(dice() % unsigned(of)); };
    const auto press = [&] {
      QList<QQuickItem*> found;
      for (const char* text : {"查看第 1 项照片", "查看第 4 项视频", "上一项", "下一项", "读取视频",
                               "取消读取", "重新读取影像", "播放"})
        if (auto* const button = page.button(text)) found += button;
      // The signal is invoked directly, so a button outside the visible part of the page can be
      // pressed as well.
      if (!found.isEmpty()) QMetaObject::invokeMethod(found[chance(int(found.size()))], "clicked");
    };
    // Pressing stands here three times among nine, so it is a third of all steps.
    const std::function<void()> actions[]{
        press,
        press,
        press,
        [&] { page.clock.pass(std::chrono::seconds(chance(50))); },
        [&] { page.window.press(chance(2) ? Qt::Key_PageDown : Qt::Key_PageUp); },
        [&] { AppLifecycle::instance().setForeground(chance(4)); },
        [&] { chance(4) ? page.service.calm() : page.service.storm(dice()); },
        [&] { page.window.routes() > 8 ? page.window.back() : page.open(); },
        [&] {
          // The first three routes stay, while the action above stops opening pages beyond eight,
          // so the pile neither runs out nor grows without end.
          if (page.window.routes() > 3) page.window.back();
        },
    };
    for (int step = 0; step < numberFrom("MEDIA_STEPS", 100); ++step) {
      actions[chance(int(std::size(actions)))]();
      QTest::qWait(chance(8) ? chance(20) : 300);  // something is seen now and then
    }
    // The service must be calm and the program in the background before the count: then no file
    // and no player has a reason to be left.
    page.service.calm();
    AppLifecycle::instance().setForeground(false);
    QTRY_VERIFY((page.clock.pass(10s), files().isEmpty()));
    QTRY_COMPARE(players(), 0);
  }

 private:
  static QByteArray stored(QSize size, const char* format) {
    QBuffer file;
    testPhoto(size).save(&file, format);
    return file.data();
  }
  // Counts the threads of this process whose name begins with "mpv", as Linux lists them under
  // /proc. A player that was not released shows up here even if no item refers to it.
  static int players() {
    int count = 0;
    for (QDirIterator all("/proc/self/task", QDir::Dirs | QDir::NoDotAndDotDot); all.hasNext();) {
      QFile name(all.next() + "/comm");
      count += name.open(QFile::ReadOnly) && name.readAll().startsWith("mpv");
    }
    return count;
  }
};

QTEST_MAIN(CloudMediaTest)
#include "cloud_media_test.moc"
