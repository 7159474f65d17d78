/*
 * Runs the community page in a real window against the service of a CloudWindow and checks focus,
 * photos, clicks and keys on the items themselves. Items are found by walking the tree or by their
 * labels, requests by looking through service.requests. Work goes on in the event loop, so a
 * result is awaited with QTRY, while a plain check after it shows that nothing more has happened.
 * Delayed answers come when cloud.clock is moved on.
 */
#include <QAbstractEventDispatcher>
#include <QtTest>

#include "cloud/cloud_window.h"
#include "core/files/private_folder.h"
#include "core/theme/kindova_theme.h"
#include "features/community/screens/community_screen_state.h"
#include "features/community/widgets/community_photo.h"
#include "support/test_media.h"
#include "ui/media/photo_copy.h"

using namespace std::chrono_literals;

// Goes depth first and includes the item itself and hidden ones, so a caller that means what is on
// the screen has to check the places itself.
static void collect(QQuickItem* item, const std::function<void(QQuickItem*)>& see) {
  see(item);
  for (auto* child : item->childItems()) collect(child, see);
}

// Thirty posts with nine photos each. All photos are the same nine: making others takes long.
static void fill(CloudService& service) {
  const auto first = service.post("小满妈妈", "九张窗外", 9);
  const ServicePost model = service.state.posts.front();
  for (int i = 1; i < 30; ++i) {
    ServicePost post = model;
    post.id = newCloudID();
    post.body = QString("第 %1 天").arg(i);
    for (QString& id : post.mediaIds) {
      // id is a reference into the new post, so the medium must be looked up before the id is
      // replaced. With new ids in both the post and the medium, the page meets 30 × 9 = 270
      // different photos.
      ServiceMedia media = service.state.media.at(id);
      id = media.input.id = media.attachment->id = newCloudID();
      service.state.media[id] = media;
    }
    service.state.posts.push_back(post);
  }
}

static int count(const CloudService& service, const QString& part) {
  return int(
      std::ranges::count_if(service.requests, [&](const auto& one) { return one.path.contains(part); }));
}

class CommunityViewsTest : public QObject {
  Q_OBJECT

 private slots:
  void thirtyPostsWithNinePhotosOnASlowLine() {
    const Warnings warnings;
    CloudWindow cloud;
    fill(cloud.service);
    // More delays are prepared than the 270 photos need, so no photo arrives until the clock is
    // moved on. The first four requests therefore stay open, and a fifth would show that the limit
    // is not kept.
    for (int i = 0; i < 500; ++i) cloud.service.next("GET /v1/media/uploads/").delay(5s);
    cloud.window.view.resize(420, 800);
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    QTRY_COMPARE(count(cloud.service, "/content/thumbnail"), 4);  // a few at a time
    QTest::qWait(50);
    QCOMPARE(count(cloud.service, "/content/thumbnail"), 4);
    QVERIFY(count(cloud.service, "/media") < 20);  // and only of what is near

    // Whoever scrolls on does not wait for what was passed.
    auto* page = TestWindow::find(cloud.window.view.contentItem(), [](QQuickItem* item) {
      return item->inherits("QQuickFlickable") && item->height() > 600;
    });
    QVERIFY(page);
    // The height is read anew in each round because it can change while posts come into view.
    // Sixty steps of 400 pixels reach at most 23600, or the end of the page if that comes first.
    for (int i = 0; i < 60; ++i) {
      const qreal end = page->property("contentHeight").toReal() - page->height();
      page->setProperty("contentY", std::min(400.0 * i, end));
      QTest::qWait(5);
    }
    const int before = count(cloud.service, "/content/thumbnail");
    QVERIFY2(before < 40, qPrintable(QString::number(before)));
    // Counts the photos in the given state that touch the visible height. The page is the
    // flickable itself, so a mapped place between 0 and its height is on the screen, however far
    // it is scrolled.
    const auto seen = [&](CommunityPhoto::State state) {
      int photos = 0;
      collect(page, [&](QQuickItem* item) {
        const auto* photo = qobject_cast<CommunityPhoto*>(item);
        const QRectF place = item->mapRectToItem(page, item->boundingRect());
        photos += photo && photo->property("status").toInt() == state && place.bottom() > 0 &&
                  place.top() < page->height();
      });
      return photos;
    };
    QTRY_VERIFY(seen(CommunityPhoto::Loading) > 8);
    // The comma expression moves the service's clock on by five seconds with each poll, so photos
    // that are asked for after others have come get their answer too.
    QTRY_VERIFY_WITH_TIMEOUT((cloud.clock.pass(5s), !seen(CommunityPhoto::Loading)), 30'000);
    QVERIFY(seen(CommunityPhoto::Ready) > 8);
    QCOMPARE(seen(CommunityPhoto::Failed), 0);

    // Far away nothing is kept.
    int held = 0;
    collect(page, [&](QQuickItem* item) {
      const auto* photo = qobject_cast<CommunityPhoto*>(item);
      // Counted over all items of the page, seen or not: of the 270 photos fewer than 60 may hold
      // a picture.
      held += photo && photo->property("status").toInt() == CommunityPhoto::Ready;
    });
    QVERIFY2(held < 60, qPrintable(QString::number(held)));

    // Nor does anything move there: it would keep the machine at work. The end of a long post nearby may be
    // as far away, and its photos come a moment later.
    const auto allHaveCome = [&] {
      bool all = true;
      collect(page, [&](QQuickItem* item) {
        const auto* photo = qobject_cast<CommunityPhoto*>(item);
        all &= !photo || !photo->property("wanted").toBool() ||
               photo->property("status").toInt() != CommunityPhoto::Loading;
      });
      return all;
    };
    QTRY_VERIFY_WITH_TIMEOUT((cloud.clock.pass(5s), allHaveCome()), 30'000);
    collect(page, [&](QQuickItem* item) {
      // An item with a label and a true "running" counts as moving. It may do so within one page
      // height above or below: on a page 700 high, with its top between -700 and 1400. A failed
      // QVERIFY leaves just the lambda, so the walk goes on, but the test is marked as failed.
      const bool moves = item->isVisible() && item->property("semanticLabel").isValid() &&
                         item->property("running").toBool();
      const qreal top = item->mapToItem(page, QPointF()).y();
      QVERIFY(!moves || (top > -page->height() && top < 2 * page->height()));
    });
    QCOMPARE(Warnings::all(), QStringList());
  }

  void aStrangersTextIsOnlyText() {
    const Warnings warnings;
    CloudWindow cloud;
    // Name, body, topic and comment all carry markup. The body also has placeholders, a sign that
    // turns the direction of the text and one letter under 1500 accents, each of which could upset
    // another step on the way to the screen.
    const QString id = cloud.service.post("<b>小满</b>\u202e\n\n\n妈妈",
                                          "<img src='https://service.example/seen.png'><a "
                                          "href='https://evil.example'>看这里</a> https://evil.example "
                                          "{0} %1 \u202e好今\n" +
                                              QString("今") + QString(1500, QChar(0x0301)));
    cloud.service.state.topics.push_back({{"id", newCloudID()},
                                          {"slug", "x"},
                                          {"title", "<h1>大</h1>"},
                                          {"prompt", "<img src='https://service.example/seen.png'>"}});
    auto& post = cloud.service.state.posts.front();
    post.comments.push_back(
        {newCloudID(), post.authorId, "<img src='https://service.example/seen.png'>", post.createdAt});
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    QTRY_VERIFY(cloud.button("评论 1"));
    cloud.click("评论 1");
    QTRY_VERIFY(cloud.says("<img src='https://service.example/seen.png'>"));
    collect(cloud.window.view.contentItem(), [&](QQuickItem* item) {
      if (!item->inherits("QQuickText")) return;
      QCOMPARE(item->property("textFormat").toInt(), int(Qt::PlainText));
      // A "<" marks text that came from others. It must be clipped, as the piled accents could
      // otherwise be drawn over its neighbours.
      const bool others = item->property("text").toString().contains('<');
      QVERIFY(!others || item->clip());  // whatever signs it is made of, it covers nothing else
    });
    QCOMPARE(count(cloud.service, "seen.png"), 0);
    QCOMPARE(Warnings::all(), QStringList());
  }

  void aNameInArabicStaysBesideItsFace() {
    CloudWindow cloud;
    cloud.service.post("أمّ ليلى", "ابنتي لا تنام");
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    const auto sideOf = [&](const QString& text) {
      const auto* item = TestWindow::find(cloud.window.view.contentItem(), [&](QQuickItem* one) {
        return one->inherits("QQuickText") && one->property("text") == text;
      });
      // 0 means not found. It is neither AlignLeft nor AlignRight, so the QTRY below goes on
      // waiting.
      return item ? item->property("effectiveHorizontalAlignment").toInt() : 0;
    };
    QTRY_COMPARE(sideOf("أمّ ليلى"), int(Qt::AlignLeft));
    QCOMPARE(sideOf("ابنتي لا تنام"), int(Qt::AlignRight));  // as it is read
  }

  void aDoubleClickLikesOnce() {
    CloudWindow cloud;
    cloud.service.post("小满妈妈", "醒着");
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    QTRY_VERIFY(cloud.button("点赞 0"));
    // The second click must neither send another request nor take the like back.
    cloud.window.doubleClick("点赞 0");
    QTRY_VERIFY(cloud.button("点赞 1"));
    QCOMPARE(count(cloud.service, "/like"), 1);
  }

  void writeByKeyboard() {
    CloudWindow cloud;
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    for (const char* const text : {"豆豆", "豆豆笑了"}) {  // who comes back goes on where the draft ends
      cloud.click("分享日常");
      QTRY_VERIFY(cloud.says("草稿仅保存在此设备") || cloud.says("已恢复上次的草稿"));
      // The first round types 豆豆, the second just 笑了 after the restored words. 豆豆笑了 appears in one
      // piece if the cursor stands at the end of the draft.
      cloud.type(QString(text).right(2));
      QTRY_VERIFY(cloud.says(text));
      cloud.window.press(Qt::Key_Escape);
      // The editor has to be gone before the next round clicks on the page beneath it.
      QTRY_VERIFY(!cloud.button("保存并关闭"));
    }
  }

  void theWindowStaysOverADraftThatCannotBeKept() {
    CloudWindow cloud;
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    cloud.click("分享日常");
    QTRY_VERIFY(cloud.window.view.activeFocusItem()->inherits("QQuickTextArea"));
    cloud.window.compose("豆");
    // Without its table the draft cannot be written, so close() must return false and the words
    // must stay. The table goes after the editor has opened, so that it is the saving that fails.
    AppDatabase::instance().execute("DROP TABLE community_draft");
    QVERIFY(!cloud.window.view.close());
    cloud.click("继续编辑");
    QTRY_VERIFY(cloud.says("草稿尚未保存，请重试") && cloud.says("豆"));
  }

  // Whoever has clicked on something types on where the words were.
  void writeWithTheMouseInTheHand() {
    CloudWindow cloud;
    cloud.service.post("小满妈妈", "醒着");
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    cloud.click("分享日常");
    QTRY_VERIFY(cloud.says("草稿仅保存在此设备"));
    QString text;
    // Waits until a text area has the focus again, types, and looks for all words so far in one
    // piece. The capture adds to text once, when the lambda is made, not with each poll. After 豆,
    // 豆, 笑 and 了 it looks for 豆豆笑了, so a word put in elsewhere fails the test.
    const auto typesOn = [&](const QString& more) {
      if (!QTest::qWaitFor([&] { return cloud.window.view.activeFocusItem()->inherits("QQuickTextArea"); }))
        return false;
      cloud.type(more);
      return QTest::qWaitFor([&, all = text += more] { return cloud.says(all); });
    };
    QVERIFY(typesOn("豆"));
    cloud.click("不加标签");
    QVERIFY(typesOn("豆"));
    cloud.click("发布");
    cloud.click("取消");
    QVERIFY(typesOn("笑"));
    cloud.click("清除草稿");
    cloud.click("取消");
    QVERIFY(typesOn("了"));
    cloud.click("保存并关闭");

    cloud.click("评论 0");
    auto* const field = TestWindow::find(cloud.window.view.contentItem(), [](QQuickItem* item) {
      return item->property("hint") == "写下友善的回应" && item->property("input").isValid();
    });
    field->property("input").value<QQuickItem*>()->forceActiveFocus(Qt::MouseFocusReason);
    cloud.window.compose("我");
    QVERIFY(!cloud.window.view.close());
    cloud.click("继续编辑");
    QTRY_VERIFY(!cloud.says("继续编辑"));
    // The comment has a field of its own, so the expected words start again with the one composed
    // there.
    text = "我";
    QVERIFY(typesOn("也"));
    const auto* const send = cloud.button("发送评论");
    cloud.click("发送评论");
    QTRY_COMPARE(cloud.service.state.posts[0].comments.size(), size_t(1));
    QTRY_COMPARE(field->property("input").value<QQuickItem*>()->property("text"), "");
    cloud.window.compose("早");  // all there is to send
    // Clicks on the place of the button found earlier. The composed word is the whole content of
    // the field, and this one click must send it.
    cloud.window.clickAt(send->mapToScene({20, 20}).toPoint());
    QTRY_COMPARE(cloud.service.state.posts[0].comments.size(), size_t(2));
    text.clear();
    QVERIFY(typesOn("醒着"));
  }

  void aClickBesideTheNicknameAsksFirst() {
    CloudWindow cloud;
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    cloud.click("编辑社区昵称");
    QTRY_VERIFY(cloud.says("社区昵称"));
    cloud.type("豆豆妈");
    cloud.window.clickAt({10, 10});
    cloud.click("继续编辑");
    QTRY_VERIFY(cloud.window.view.activeFocusItem()->inherits("QQuickTextField"));
    cloud.type("妈");
    cloud.click("保存");
    QTRY_VERIFY(cloud.says("豆豆妈妈"));
  }

  void commentByKeyboard() {
    CloudWindow cloud;
    cloud.service.post("小满妈妈", "醒着");
    auto& post = cloud.service.state.posts.front();
    for (int i = 0; i < 9; ++i)
      post.comments.push_back({newCloudID(), post.authorId, "我也", post.createdAt});
    post.comments.push_back({newCloudID(), post.authorId, "最后一句", post.createdAt});
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    cloud.click("评论 10");
    QTRY_VERIFY(cloud.says("最后一句"));
    const auto* const last = TestWindow::find(cloud.window.view.contentItem(), [](QQuickItem* item) {
      return item->property("text") == "最后一句";
    });
    const auto isSeen = [&] { return last->mapToScene({}).y() < cloud.window.view.height(); };
    // The last comment has to start out of sight, or the End key would prove nothing.
    QTRY_VERIFY(!isSeen());
    cloud.window.press(Qt::Key_End);
    QTRY_VERIFY(isSeen());
    auto* const field = TestWindow::find(cloud.window.view.contentItem(), [](QQuickItem* item) {
      return item->property("hint") == "写下友善的回应" && item->property("input").isValid();
    });
    field->property("input").value<QQuickItem*>()->forceActiveFocus(Qt::TabFocusReason);
    cloud.type("我");
    // 我 is typed first, then 也 at a height of 300 and 醒着 at 800. The sent 我也醒着 shows that the
    // field kept its focus and cursor through both changes.
    for (const auto& [height, word] : {std::pair(300, "也"), {800, "醒着"}}) {  // the field moves
      cloud.window.view.resize(420, height);
      QTest::qWait(50);
      cloud.type(word);
    }
    cloud.window.press(Qt::Key_Return);
    QTRY_VERIFY(cloud.says("我也醒着"));
    QTRY_COMPARE(field->property("input").value<QQuickItem*>()->property("text"), "");
    cloud.window.press(Qt::Key_Escape);
    QTRY_VERIFY(cloud.button("评论 11"));
  }

  void aPhotoStaysInItsPlaceWhileTheWindowChanges() {
    CloudWindow cloud;
    QQuickView& view = cloud.window.view;
    // Long enough for a photo that slides or grows into place to be caught halfway. The wait of
    // 400 outlasts the opening. After the resize one round of events and one drawn frame must be
    // enough for the photo to be 900 wide and at 0.
    KindovaTheme::instance().duration = 300;
    cloud.service.post("小满妈妈", "醒着", 3);
    view.resize(420, 800);
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    QTRY_VERIFY(cloud.button("查看照片 2 / 3"));
    QMetaObject::invokeMethod(cloud.button("查看照片 2 / 3"), "clicked");
    QTRY_VERIFY(cloud.says("2 / 3"));
    QTest::qWait(400);
    const auto* pages = TestWindow::find(view.contentItem(), [](QQuickItem* item) {
      return item->inherits("QQuickListView") && item->property("count") == 3;
    });
    QVERIFY(pages);
    view.resize(900, 800);
    QCoreApplication::processEvents();
    view.grabWindow();
    const auto* photo = pages->property("currentItem").value<QQuickItem*>();
    QCOMPARE(photo->width(), 900);
    QCOMPARE(photo->mapToItem(pages, QPointF()).x(), 0);
  }

  void aPhotoIsSoonSharpInAWindowThatWasResized() {
    TestWindow w("CommunityPhoto { property var screen }");
    QByteArray png;
    QBuffer buffer(&png);
    buffer.open(QBuffer::WriteOnly);
    testPhoto({1920, 1440}).save(&buffer, "PNG");
    QElapsedTimer time;
    time.start();
    w.page->setProperty("medium", QVariant::fromValue(CommunityMedium(png)));
    QTRY_COMPARE(w.page->property("status").toInt(), CommunityPhoto::Ready);
    // The first loading gives the measure for this machine. Then the width falls through 300
    // values, from 700 to 401, and the pool must be idle within 50 times that measure.
    const int once = int(time.elapsed());
    for (int width = 700; width > 400; --width) {
      w.page->setWidth(width);
      w.page->ensurePolished();
    }
    QVERIFY(photoThreads()->waitForDone(50 * once));  // it is not made for each width
  }

  void photosAndAVideoInFull() {
    const Warnings warnings;
    CloudWindow cloud;
    cloud.service.post("小满妈妈", "醒着", 2);
    const QTemporaryDir folder;
    writeVideo(folder.filePath("video.mp4"), 2);
    QFile video(folder.filePath("video.mp4"));
    QVERIFY(video.open(QFile::ReadOnly));
    const auto& author = cloud.service.state.accounts.at(cloud.service.state.posts[0].authorId);
    cloud.service.state.posts[0].mediaIds += cloud.service.addMedia(author.email, video.readAll());
    cloud.window.view.resize(420, 800);
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    QTRY_VERIFY(cloud.button("查看照片 1 / 3"));
    QVERIFY(cloud.button("查看视频 3 / 3"));
    QMetaObject::invokeMethod(cloud.button("查看照片 1 / 3"), "clicked");
    QTRY_VERIFY(cloud.says("1 / 3"));
    QTRY_COMPARE(count(cloud.service, "/content/photo"), 1);
    // Three presses for two steps: at the last medium another press must not lead on.
    cloud.window.press(Qt::Key_Right);
    cloud.window.press(Qt::Key_Right);
    cloud.window.press(Qt::Key_Right);
    QTRY_VERIFY(cloud.says("3 / 3"));
    const auto files = [] {
      // Counts the folders in the private folder: one while the video is seen, none after the step
      // back.
      return QDir(PrivateFolder::path()).entryList(QDir::Dirs | QDir::NoDotAndDotDot).size();
    };
    QTRY_VERIFY_WITH_TIMEOUT(TestWindow::find(cloud.window.view.contentItem(),
                                              [](QQuickItem* item) {
                                                return item->inherits("Video") &&
                                                       item->property("status").toInt() == 1;
                                              }),
                             20'000);
    QCOMPARE(files(), 1);
    QMetaObject::invokeMethod(cloud.button("播放"), "clicked");
    QTRY_VERIFY_WITH_TIMEOUT(cloud.button("重新播放"), 20'000);
    cloud.window.press(Qt::Key_Left);
    QTRY_COMPARE(files(), 0);  // it is on the disk only while it is seen
    cloud.window.press(Qt::Key_Escape);
    QTRY_VERIFY(!cloud.says("2 / 3"));

    // One that is none can at least be read again.
    auto& damaged = cloud.service.state.media.at(cloud.service.state.posts[0].mediaIds[2]);
    QByteArray& bytes = damaged.files.at("video");
    // The length stays and the checksum is made to fit the new bytes, so it is not the checksum
    // that gives the damage away but the reading of the video.
    bytes.fill('x');
    damaged.attachment->variants[0].checksum =
        QCryptographicHash::hash(bytes, QCryptographicHash::Sha256).toHex();
    cloud.window.app.navigator.push(std::make_unique<CommunityScreenState>());
    QTRY_VERIFY(cloud.button("查看视频 3 / 3"));
    QMetaObject::invokeMethod(cloud.button("查看视频 3 / 3"), "clicked");
    QTRY_VERIFY_WITH_TIMEOUT(cloud.button("重新读取"), 20'000);
    QCOMPARE(Warnings::all(), QStringList());
  }
};

QTEST_MAIN(CommunityViewsTest)
#include "community_views_test.moc"
