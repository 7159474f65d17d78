/*
 * Drives the community composer from draft to post against a simulated service, and checks that
 * drafts survive and that a post comes out once even when replies are lost. A test opens a
 * composer in a CommunityWorld, acts on it and lets the world run until the work is done before it
 * checks. Photos are handed over with choose after addPhotos, and the questions of publish,
 * discard and leave are settled with answer. What was kept is read straight from the database, and
 * a finished composer is recognised by the navigator being back at one route.
 */
#include "features/community/screens/community_composer_state.h"

#include <QtTest>

#include "cloud/community_world.h"
#include "core/db/database.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/community/widgets/community_medium.h"
#include "support/test_media.h"

using namespace std::chrono_literals;

static constexpr auto words = "凌晨四点，她对着窗帘上的影子笑。";

static QString photoAt(const QTemporaryDir& folder, const QString& name, const QByteArray& bytes) {
  // A short write counts as a failure too, and qFatal ends the run, so no test goes on with a
  // broken photo.
  QFile file(folder.filePath(name));
  if (!file.open(QFile::WriteOnly) || file.write(bytes) != bytes.size()) qFatal("no photo");
  return file.fileName();
}

class CommunityComposerTest : public QObject {
  Q_OBJECT

 private slots:
  void aDraftIsThereAgainWithItsPhotos() {
    CommunityWorld world;
    const QTemporaryDir folder;
    auto& composer = world.compose();
    composer.addPhotos();
    world.choose({photoAt(folder, "1.jpg", uprightJpeg(testPhoto({3000, 4000}))),
                  photoAt(folder, "2.jpg", uprightJpeg(testPhoto({300, 400})))});
    world.until([&] { return composer.photoRows()->count() == 2 && !composer.busy(); });
    composer.edit(" 豆");
    composer.edit(" 豆豆");
    // Text is stored 400 ms after the edit: at 399 ms the column is still empty, and one more
    // millisecond writes the later of the two texts.
    world.clock.pass(399ms);
    QCOMPARE(stored("body"), "");
    world.clock.pass(1ms);
    QCOMPARE(stored("body"), " 豆豆");

    // As if the program had been killed: nobody has closed anything.
    AppDatabase::close();
    auto& again = world.compose();
    QCOMPARE(again.text(), " 豆豆");
    QCOMPARE(again.status(), "已恢复上次的草稿");
    // The large photo was scaled by 0.48 to fit, 3000 to 1440 and 4000 to 1920, while the small
    // one kept its size.
    QCOMPARE(sizes(again), (QList<QSize>{{1440, 1920}, {300, 400}}));
    // A photo is removed by its id, which is taken from the map of the first row, not by its
    // position.
    again.removePhoto(
        again.photoRows()->data(again.photoRows()->index(0), Qt::UserRole).toMap()["id"].toString());
    world.settle();
    // A photo may fill several chunks, hence the count of distinct ids: of the two photos only one
    // may still have any.
    QCOMPARE(AppDatabase::instance().read<int>("SELECT count(DISTINCT id) FROM community_draft_chunk"), 1);

    // The one that was killed here still lives in this test: to the newer one it is another window.
    composer.edit("豆豆笑了");
    world.clock.pass(400ms);
    QCOMPARE(composer.status(), "草稿尚未保存，请重试");
    // The older composer must not overwrite what the newer one holds, so its edit is reported as
    // unsaved and the stored text stays.
    QCOMPARE(stored("body"), " 豆豆");
  }

  // Every request is done, and no answer arrives the first time.
  void publishedOnceWhenEveryReplyIsLost() {
    CommunityWorld world;
    const QTemporaryDir folder;
    auto& composer = world.compose();
    composer.addPhotos();
    world.choose({photoAt(folder, "1.jpg", uprightJpeg(testPhoto({2400, 3200})))});
    world.until([&] { return composer.photoRows()->count() == 1 && !composer.busy(); });
    composer.edit(QString(words) + "\n");
    // Waits until photos are allowed before any reply is lost, so that the losses fall on the
    // publishing itself.
    world.until([&] { return composer.takesPhotos(); });
    world.service.loseFirstReplies();

    composer.publish();
    QCOMPARE(world.question(), "发布到社区？");
    world.answer(true);
    // The publish above is the first try, and each round of the loop is one more press by the
    // user.
    int tries = 1;
    for (world.until([&] { return !composer.busy(); }); !finished(world); ++tries) {
      QVERIFY(!composer.error().isEmpty());
      composer.publish();
      // A repeated publish does not have to ask again, so an answer is given only if there is a
      // question.
      if (!world.question().isEmpty()) world.answer(true);
      // The route is looked at first, so a composer that has finished is not asked whether it is
      // busy.
      world.until([&] { return finished(world) || !composer.busy(); });
    }
    QCOMPARE(tries, 3);  // the line is bad, but nobody has to press for each request
    QCOMPARE(world.service.state.posts.size(), 1U);
    const auto& post = world.service.state.posts.front();
    // The line break added to the text above is gone: the body is trimmed before it is sent.
    QCOMPARE(post.body, words);
    QCOMPARE(post.circle + ' ' + post.tag, "newborn treehole");
    QCOMPARE(post.mediaIds.size(), 1);
    // The replies to the upload were lost as well, yet repeating it must not leave a second medium
    // on the service.
    QCOMPARE(world.service.state.media.size(), 1U);

    // The photo says nothing but what is to be seen.
    const QByteArray sent = world.service.state.media.at(post.mediaIds[0]).files.at("photo");
    // Exif is the marker in a JPEG, and the four names after it are PNG chunk types, so metadata
    // is found in either format.
    for (const char* hidden : {"31.2304", "Exif", "eXIf", "tEXt", "iTXt", "zTXt", "Comment"})
      QVERIFY2(!sent.contains(hidden), hidden);
    // 2400 x 3200 scaled by 0.6 gives 1440 x 1920.
    QCOMPARE(QImage::fromData(sent).size(), QSize(1440, 1920));

    QCOMPARE(world.compose().text(), "");
    QCOMPARE(AppDatabase::instance().read<int>("SELECT count(*) FROM community_draft_media"), 0);
  }

  // Whatever the line does, and although the composer is closed in the middle.
  void publishedOnceInAStorm() {
    const QTemporaryDir folder;
    const QString photo = photoAt(folder, "1.jpg", uprightJpeg(testPhoto({600, 800})));
    // Each seed gets a world of its own, so a post from one storm cannot be counted in the next.
    for (unsigned seed = 1; seed <= 6; ++seed) {
      CommunityWorld world;
      auto* composer = &world.compose();
      composer->edit(words);
      composer->addPhotos();
      world.choose({photo});
      world.until([&] { return composer->photoRows()->count() == 1 && !composer->busy(); });
      world.service.storm(seed);
      for (int tries = 1; !finished(world) && tries < 50; ++tries) {
        composer->publish();
        if (!world.question().isEmpty()) world.answer(true);
        // The first three tries wait seed times 2 s on the world's clock, for seed 3 that is 6 s.
        // Later tries get an hour, enough to let a request run its course.
        const auto patience = world.clock.now() + (tries < 4 ? seed * 2s : 1h);
        world.until([&] { return finished(world) || !composer->busy() || world.clock.now() > patience; });
        // Only an unfinished composer is left and opened again, and only in the first three tries.
        // From the fourth on the same one stays, so that the loop can come to an end.
        if (finished(world) || tries > 3) continue;
        composer->leave();
        world.settle();
        composer = &world.compose();
      }
      // The count comes after the storm has settled, because a late request could still add a
      // second post.
      world.service.calm();
      world.clock.pass(1min);  // the last answers come, or are given up
      world.settle();
      QCOMPARE(world.service.state.posts.size(), 1U);
    }
  }

  // What becomes of the request that was sent when the service refuses something.
  void onlyARefusalOfThePostItselfEndsIt_data() {
    // Qt calls this function first and then runs the test of the same name once for each row.
    QTest::addColumn<QByteArray>("request");
    QTest::addColumn<int>("status");
    QTest::addColumn<bool>("ends");
    // Only this row lets go of the kept request. The other answers to the post keep it, and the
    // last row refuses the status question, which decides nothing about the post.
    QTest::newRow("refused") << QByteArray("POST /v1/community/posts") << 400 << true;
    QTest::newRow("too many posts") << QByteArray("POST /v1/community/posts") << 429 << false;
    QTest::newRow("conflict") << QByteArray("POST /v1/community/posts") << 409 << false;
    QTest::newRow("service down") << QByteArray("POST /v1/community/posts") << 503 << false;
    QTest::newRow("too many questions") << QByteArray("GET /v1/sync/status") << 429 << false;
  }
  void onlyARefusalOfThePostItselfEndsIt() {
    QFETCH(const QByteArray, request);
    QFETCH(const int, status);
    QFETCH(const bool, ends);
    CommunityWorld world;
    auto& composer = world.compose();
    composer.edit(words);
    // With the reply lost, the composer cannot know whether the post exists, so it becomes
    // unconfirmed and locks its content.
    world.service.next("POST /v1/community/posts").loseReply();
    composer.publish();
    world.answer(true);
    world.until([&] { return !composer.busy(); });
    QVERIFY(composer.unconfirmed());
    QVERIFY(composer.locked());

    world.service.next(request).refuse(status, "server_error");
    // No question is answered here or at the later publish: the first confirmation covers the
    // repeats.
    composer.publish();
    world.until([&] { return !composer.busy(); });
    QCOMPARE(composer.unconfirmed(), !ends);
    // The stored publication lives as long as the doubt does, so that a new composer can take it
    // up.
    QCOMPARE(stored("publication").isEmpty(), ends);
    if (ends) return;
    composer.leave();
    world.settle();
    // Opened with a default choice and no text, it must still show the circle and tag of the post
    // that waits to be confirmed.
    auto& again = world.open<CommunityComposerState>(world.cloud, CommunityChoice(), "");
    world.until([&] { return !again.loading(); });
    QCOMPARE(again.property("circle").toString() + ' ' + again.property("tag").toString(),
             "newborn treehole");
    again.publish();
    world.until([&] { return finished(world); });
    // The first request had already made the post, so the repeat must not make another.
    QCOMPARE(world.service.state.posts.size(), 1U);
  }

  void aServiceFromABackupIsNotAskedAgain() {
    CommunityWorld world;
    // Copied before anything is posted, so restoring it makes the service forget the post whose
    // reply was lost.
    const ServiceState backup = world.service.state;
    auto& composer = world.compose();
    composer.edit(words);
    world.service.next("POST /v1/community/posts").loseReply();
    composer.publish();
    world.answer(true);
    world.until([&] { return !composer.busy(); });
    world.service.restore(backup);
    composer.publish();
    world.until([&] { return !composer.busy(); });
    QCOMPARE(composer.error(), "服务数据已恢复，暂不能重发上次请求。请先在社区核对是否已经发布。");
    // Still empty after the second publish: the composer has stopped before posting again.
    // Discarding the draft is the way out.
    QVERIFY(world.service.state.posts.empty());
    composer.discard();
    world.answer(true);
    QVERIFY(finished(world));
  }

  // An upload that the last run of the program had begun cannot go on: nobody knows its token any more.
  void photosOfARestoredDraftStartAfresh() {
    CommunityWorld world;
    const QTemporaryDir folder;
    auto& first = world.compose();
    first.edit(words);
    first.addPhotos();
    world.choose({photoAt(folder, "1.jpg", uprightJpeg(testPhoto({600, 800})))});
    world.until([&] { return first.photoRows()->count() == 1 && !first.busy(); });
    // The refusal comes when the upload has already been opened, so the service is left with an
    // unfinished medium.
    world.service.next("PUT /v1/media/uploads").refuse(503, "server_error");
    first.publish();
    world.answer(true);
    world.until([&] { return !first.busy(); });
    QVERIFY(!first.error().isEmpty());
    first.leave();
    world.settle();

    auto& again = world.compose();
    again.publish();
    world.answer(true);
    world.until([&] { return finished(world); });
    QCOMPARE(world.service.state.posts.size(), 1U);
    // One medium is the abandoned upload and the other the fresh one, while there is a single
    // post.
    QCOMPARE(world.service.state.media.size(), 2U);
  }

  void anUploadThatTheServiceHasEndedStartsAfresh() {
    CommunityWorld world;
    const QTemporaryDir folder;
    auto& composer = world.compose();
    composer.addPhotos();
    world.choose({photoAt(folder, "1.jpg", uprightJpeg(testPhoto({600, 800})))});
    world.until([&] { return composer.photoRows()->count() == 1 && !composer.busy(); });
    world.service.next("PUT /v1/media/uploads").refuse(503, "server_error");
    composer.publish();
    world.answer(true);
    world.until([&] { return !composer.busy(); });
    // Ends the upload on the service's side only; the composer learns of it at the next publish.
    world.service.state.media.begin()->second.state = "cancelled";
    composer.publish();
    world.answer(true);
    world.until([&] { return !composer.busy(); });
    QCOMPARE(composer.error(), "此次上传已过期或取消，请移除后重新选择。");
    // The next press goes through with the same photo, which nobody had to choose again.
    composer.publish();
    world.answer(true);
    world.until([&] { return finished(world); });
    QCOMPARE(world.service.state.posts.size(), 1U);
  }

  void leavingTheProgramStopsAnUpload() {
    CommunityWorld world;
    const QTemporaryDir folder;
    auto& composer = world.compose();
    composer.addPhotos();
    const QByteArray photo = uprightJpeg(testPhoto({600, 800}));
    world.choose({photoAt(folder, "1.jpg", photo), photoAt(folder, "2.jpg", photo)});
    world.until([&] { return composer.photoRows()->count() == 2 && !composer.busy(); });
    int sent = 0;
    const auto leave = [&] {
      // The program goes to the background while the second upload request is under way. Both
      // requests carry the hook, since next arms a single one, and the counter picks the second.
      if (++sent == 2) AppLifecycle::instance().setForeground(false);
    };
    world.service.next("PUT /v1/media/uploads").during(leave);
    world.service.next("PUT /v1/media/uploads").during(leave);
    composer.publish();
    world.answer(true);
    world.until([&] { return !composer.busy(); });
    QCOMPARE(composer.error(), "已停止本次影像操作。");
    AppLifecycle::instance().setForeground(true);
    composer.publish();
    world.answer(true);
    world.until([&] { return finished(world); });
    QCOMPARE(world.service.state.media.size(), 2U);  // both went on where they were
  }

  void aDraftThatCannotBeKeptHoldsNobody() {
    CommunityWorld world;
    auto& composer = world.compose();
    // Without the table every attempt to store the draft fails, so leaving has to ask.
    AppDatabase::instance().execute("DROP TABLE community_draft");
    composer.edit(words);
    composer.leave();
    QCOMPARE(world.question(), "草稿未能保存");
    // No means staying, with the text intact and still open to edits. Yes, further down, leaves
    // without the draft.
    world.answer(false);
    QCOMPARE(composer.text(), words);
    QVERIFY(!composer.locked());
    composer.leave();
    world.answer(true);
    QVERIFY(finished(world));
  }

  void aDamagedDraftCanBeCleared() {
    CommunityWorld world;
    const QTemporaryDir folder;
    auto& composer = world.compose();
    composer.addPhotos();
    world.choose({photoAt(folder, "1.jpg", uprightJpeg(testPhoto({300, 400})))});
    world.until([&] { return composer.photoRows()->count() == 1 && !composer.busy(); });
    composer.leave();
    // The chunks keep their length and lose their content, so a check of sizes alone would not
    // notice the damage.
    AppDatabase::instance().run("UPDATE community_draft_chunk SET data = zeroblob(length(data))");

    auto& again = world.compose();
    QVERIFY(again.unread());
    QCOMPARE(again.error(), "这份草稿未能完整读取，原内容仍保留。请重新读取或稍后重试。");
    // A draft that can't be read is not deleted on its own; only the confirmed discard below
    // clears it.
    QCOMPARE(AppDatabase::instance().read<int>("SELECT count(*) FROM community_draft_media"), 1);
    again.discard();
    world.answer(true);
    world.until([&] { return !again.loading(); });
    QVERIFY(!again.unread());
    again.edit(words);
    again.leave();
    // The clock has not moved since the edit, so leaving writes the draft without waiting for the
    // 400 ms.
    QCOMPARE(stored("body"), words);
  }

  void aLineThatIsLateBringsPhotosToo() {
    CommunityWorld world;
    world.service.next("GET /v1/community/media-options").loseRequest();
    auto& composer = world.compose();
    world.until([&] { return !composer.photosNote().isEmpty(); });
    QVERIFY(!composer.takesPhotos());
    // Nothing is pressed in between: the composer asks for the options again by itself.
    world.until([&] { return composer.takesPhotos(); });
  }

  void whoHasSignedOutAsksNoMore() {
    CommunityWorld world;
    world.service.next("GET /v1/community/media-options").loseRequest();
    auto& composer = world.compose();
    world.until([&] { return !composer.photosNote().isEmpty(); });
    holderOf(cloudAccountProvider).logout();
    world.until([&] { return !composer.signedIn(); });
    // The lost request would normally be repeated, as in the test above. Counting only after the
    // sign-out shows that this repeat is dropped.
    const size_t asked = world.service.requests.size();
    world.clock.pass(5s);
    world.settle();
    QCOMPARE(world.service.requests.size(), asked);
  }

  void photosThatCantBeTaken() {
    CommunityWorld world;
    const QTemporaryDir folder;
    const QString photo = photoAt(folder, "1.jpg", uprightJpeg(testPhoto({30, 40})));
    auto& composer = world.compose();
    composer.addPhotos();
    // Ten photos are one over the limit of 9, and the whole choice is turned down rather than cut
    // to nine.
    world.choose(QStringList(10, photo));
    world.until([&] { return !composer.busy(); });
    QCOMPARE(composer.error(), "最多选择 9 张照片和 1 段视频。");
    QCOMPARE(composer.photoRows()->count(), 0);

    composer.addPhotos();
    // Within the limit, an unreadable file is reported and the good one beside it is still taken.
    world.choose({photoAt(folder, "2.jpg", "no photo"), photo});
    world.until([&] { return !composer.busy(); });
    QVERIFY(!composer.error().isEmpty());
    QCOMPARE(composer.photoRows()->count(), 1);
  }

 private:
  // An open composer adds a route, so one route means that it has closed.
  static bool finished(const CommunityWorld& world) { return world.app.navigator.routes().size() == 1; }
  // NULL comes back as an empty string, so a comparison with "" does not tell the two apart. The
  // column name goes into the SQL as it is and has to be a literal.
  static QString stored(const char* column) {
    return AppDatabase::instance()
        .read<std::optional<QString>>(std::string("SELECT ") + column + " FROM community_draft")
        .value_or(QString());
  }
  static QList<QSize> sizes(CommunityComposerState& composer) {
    QList<QSize> sizes;
    const auto* rows = composer.photoRows();
    for (int i = 0; i < rows->count(); ++i) {
      const auto medium = rows->data(rows->index(i), Qt::UserRole).toMap()["medium"].value<CommunityMedium>();
      // Measures the decoded picture, so the sizes are those of the kept pixels and not of some
      // stored number.
      sizes += QImage::fromData(medium.png).size();
    }
    return sizes;
  }
};

QTEST_MAIN(CommunityComposerTest)
#include "community_composer_test.moc"
