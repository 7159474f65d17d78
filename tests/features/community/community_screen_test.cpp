/*
 * Plays the states of the community page and its comments sheet, without a window, against the
 * service of a CommunityWorld. A test prepares answers with next(), acts on the page, lets the
 * work run with settle() and compares what the page shows with what service.state holds. The two
 * may differ on purpose: after a lost reply a deed is done in the service that the page has not
 * heard of. An answer is prepared before the act that asks for it, and a delayed one arrives when
 * world.clock is moved on.
 */
#include "features/community/screens/community_screen_state.h"

#include <QtTest>

#include "cloud/community_world.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/community/screens/community_comments_sheet_state.h"
#include "features/profile/providers/app_navigation_provider.h"

using namespace std::chrono_literals;

static QVariantMap row(CommunityScreenState& page, int place) {
  return page.posts()->data(page.posts()->index(place), Qt::UserRole).toMap();
}
static QStringList bodies(CommunityScreenState& page) {
  QStringList texts;
  for (int i = 0; i < page.posts()->count(); ++i) texts += row(page, i)["body"].toString();
  return texts;
}

class CommunityScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void anybodyReadsByCircleAndTag() {
    CommunityWorld world;
    world.service.openCommunity();
    holderOf(cloudAccountProvider).logout();
    world.settle();
    // The circle is set before the page opens, and the page takes it out: the provider is empty
    // afterwards, so a later page is not sent there again.
    communityJumpCircleProvider.set("infant");  // a guide has asked for it
    auto& page = world.open<CommunityScreenState>();
    world.settle();
    QCOMPARE(page.posts()->count(), 2);
    QVERIFY(!read(communityJumpCircleProvider));
    QVERIFY(!page.signedIn());
    QCOMPARE(row(page, 0)["mediaCount"], 0);  // members alone see photos
    page.selectTag("gear");
    world.settle();
    QCOMPARE(page.posts()->count(), 1);
    QVERIFY(bodies(page)[0].contains("下次先问外婆"));
    for (const auto& request : world.service.requests)
      QVERIFY(!request.path.startsWith("/v1/community") || !request.headers.contains("authorization"));
  }

  void onlyTheNewestChoiceIsShown() {
    CommunityWorld world;
    world.service.openCommunity();
    auto& page = world.open<CommunityScreenState>();
    world.settle();
    const auto all = bodies(page);
    // The delay falls on the request for "toddler", while the one for "all" is answered at once.
    // After ten seconds the older answer has come too and must not replace the newer choice.
    world.service.next("GET /v1/community/feed").delay(5s);
    page.selectCircle("toddler");
    page.selectCircle("all");
    world.settle();
    world.clock.pass(10s);
    world.settle();
    QCOMPARE(bodies(page), all);

    // Failing topics are passed over in silence. A failing feed shows its error, but the posts
    // that were there stay.
    world.service.next("GET /v1/community/topics").refuse(500, "server_error");
    page.refresh();
    world.settle();
    QVERIFY(page.error().isEmpty());
    world.service.next("GET /v1/community/feed").loseReply();
    page.refresh();
    world.settle();
    QCOMPARE(page.error(), "暂时无法连接，请检查网络后重试。");
    QCOMPARE(bodies(page), all);
  }

  // The day is the reader's, a name may be made of anything, and nobody fills the page with nothing.
  void howAPostReads() {
    CommunityWorld world;  // half past three at night in Shanghai: in UTC it is still yesterday
    world.service.post("🌙 小满妈妈", "醒着" + QString(300, '\n') +
                                          QStringLiteral("\u2028\u00a0\u200b\r\n").repeated(99) + "。");
    // These signs leave nothing to be seen, so the general name is shown. In the next name the
    // direction mark goes and the break between the words becomes a space.
    world.service.post("\u200b\u2800\u202e", "没有名字");
    world.service.post("\u202e\n夜\n航船", QStringLiteral("。\n").repeated(999) + "完");
    auto& page = world.open<CommunityScreenState>();
    world.settle();
    QCOMPARE(row(page, 0)["date"], "3月1日");
    QCOMPARE(row(page, 0)["initial"], "🌙");
    QCOMPARE(row(page, 0)["body"], "醒着\n\n\n。");
    QCOMPARE(row(page, 1)["author"], "岚栖用户");
    QCOMPARE(row(page, 2)["author"], "夜 航船");
    QCOMPARE(row(page, 2)["initial"], "夜");
    // Of the 999 breaks 59 are kept, which makes 60 lines. What follows runs on in the last line,
    // with spaces for breaks.
    QCOMPARE(row(page, 2)["body"].toString().count('\n'), 59);
    QVERIFY(row(page, 2)["body"].toString().endsWith("。 。 完"));
  }

  void aLikeCountsOnceWhenItsReplyIsLost() {
    CommunityWorld world;
    const QString id = world.service.post("小满妈妈", "醒着");
    auto& page = world.open<CommunityScreenState>();
    world.settle();
    // next() goes by the beginning of the path, so this meets the like of the post. The page has
    // no confirmation and must show the post as not liked.
    world.service.next("POST /v1/community/posts").loseReply();
    page.like(id);
    world.settle();
    QCOMPARE(row(page, 0)["liked"], false);
    QCOMPARE(world.app.navigator.snackBars()->text(), "暂时无法连接，请检查网络后重试。");
    world.service.next("POST /v1/community/posts");
    world.service.next("POST /v1/community/posts").loseReply();
    // Both taps come before anything has settled. The second must not take the like back, and a
    // like that the service had already counted must not be counted twice.
    for (int tap = 0; tap < 2; ++tap) page.like(id);
    world.settle();
    QCOMPARE(row(page, 0)["liked"], true);
    QCOMPARE(row(page, 0)["likes"], 1);
    QCOMPARE(world.service.state.posts[0].likedBy.size(), 1U);
  }

  // Signing in brings all records of the family into the cloud.
  void nobodySignsInUnaskedToLikeAPost() {
    CommunityWorld world;
    const QString id = world.service.post("小满妈妈", "醒着");
    holderOf(cloudAccountProvider).logout();
    world.settle();
    auto& page = world.open<CommunityScreenState>();
    world.settle();
    const size_t pages = world.app.navigator.routes().size();
    page.like(id);
    QCOMPARE(world.question(), "登录同步");
    world.answer(false);
    QCOMPARE(world.app.navigator.routes().size(), pages);
    page.like(id);
    world.answer(true);
    QCOMPARE(world.app.navigator.routes().back()->name, "/cloud/account");
    QVERIFY(world.service.state.posts[0].likedBy.empty());
  }

  void aMemberIsOneWhileTheAccountIsChecked() {
    CommunityWorld world;
    const QString id = world.service.post("小满妈妈", "醒着");
    auto& page = world.open<CommunityScreenState>();
    world.settle();
    // The account check hangs for 15 seconds and the like is made meanwhile: it must neither ask
    // for a sign-in nor wait. At the end the clock lets the late answer in.
    world.service.next("GET /v1/me").delay(15s);
    holderOf(cloudAccountProvider).verify();
    page.like(id);
    QCOMPARE(world.question(), "");
    world.settle();
    QCOMPARE(row(page, 0)["liked"], true);
    world.clock.pass(15s);
    world.settle();
  }

  void reportedBlockedAndDeleted() {
    CommunityWorld world;
    const QString first = world.service.post("刷屏的人", "一"), second = world.service.post("刷屏的人", "二");
    world.service.post("小满妈妈", "醒着");
    const QString own = newCloudID();
    world.service.state.posts.push_back(
        {.id = own, .authorId = world.cloud->session.accountId, .body = "我的", .createdAt = Instant::now()});
    auto& tab = world.open<CommunityScreenState>();
    auto& page = world.open<CommunityScreenState>();
    world.settle();

    page.report(first);
    world.until([&] { return world.question() == "选择举报原因"; });
    world.answer(true);  // the second of the reasons
    QCOMPARE(world.service.state.posts[0].reportedBy.size(), 1U);
    // This feed is asked for before the block. Blocking takes the four posts down to two at once,
    // as both of that author go, and the late answer must not bring them back.
    world.service.next("GET /v1/community/feed").delay(5s);
    page.refresh();
    world.settle();
    page.block(second);
    world.settle();
    QCOMPARE(page.posts()->count(), 2);
    QVERIFY(!bodies(page).contains("一"));
    world.clock.pass(10s);  // now comes what was asked for before that
    world.settle();
    QCOMPARE(page.posts()->count(), 2);

    // The service removes the post, but the page does not hear of it and keeps showing it. The
    // second removal finds nothing there and must count as done, on the other open page too.
    world.service.next("POST /v1/community/posts").loseReply();
    page.remove(own);
    world.answer(true);
    QCOMPARE(page.posts()->count(), 2);
    page.remove(own);  // nobody heard that it is gone already
    world.answer(true);
    QCOMPARE(bodies(page), QStringList{"醒着"});
    QCOMPARE(bodies(tab), bodies(page));
  }

  // --- Comments

  // The page may go meanwhile, with its tab: whoever opens the comments again finds what is under way.
  void aCommentIsPublishedOnceWhenEveryReplyIsLost() {
    CommunityWorld world;
    world.service.post("小满妈妈", "醒着");
    world.service.loseFirstReplies();
    const auto post = postIn(world);
    int tries = 0;
    // Rounds 0 and 1 send, close and get no reply, and the next sheet finds the text again. In
    // round 2 the edit is ignored and the sending is confirmed, which empties the field. The loop
    // would go past three if no comment had arrived, and the count of tries would show it.
    for (; world.service.state.posts[0].comments.empty() || tries < 3; ++tries) {
      auto& sheet = world.open<CommunityCommentsSheetState>(post, world.cloud);
      if (tries == 0) sheet.edit("我也醒着 ");
      if (tries == 2) {
        QVERIFY(sheet.unconfirmed());
        sheet.edit("别的");  // is not possible now
      }
      QCOMPARE(sheet.text(), "我也醒着 ");
      sheet.send();
      if (tries < 2) sheet.close();
      world.settle();
      QCOMPARE(sheet.text(), tries < 2 ? "我也醒着 " : "");
    }
    QCOMPARE(tries, 3);
    QCOMPARE(world.service.state.posts[0].comments.size(), 1U);
    QCOMPARE(world.service.state.posts[0].comments[0].body, "我也醒着");
  }

  void onlyARefusalOfTheCommentItselfEndsIt_data() {
    // "ends" says whether the sheet stops treating the comment as perhaps published. A 422 to the
    // comment itself settles that; 429 and 409 leave the earlier attempt open, and so does a
    // refused question about the sync status, which is asked before a comment is repeated.
    QTest::addColumn<QByteArray>("request");
    QTest::addColumn<int>("status");
    QTest::addColumn<bool>("ends");
    QTest::newRow("refused") << QByteArray("POST /v1/community/posts") << 422 << true;
    QTest::newRow("too many comments") << QByteArray("POST /v1/community/posts") << 429 << false;
    QTest::newRow("conflict") << QByteArray("POST /v1/community/posts") << 409 << false;
    QTest::newRow("too many questions") << QByteArray("GET /v1/sync/status") << 429 << false;
  }
  void onlyARefusalOfTheCommentItselfEndsIt() {
    QFETCH(const QByteArray, request);
    QFETCH(const int, status);
    QFETCH(const bool, ends);
    CommunityWorld world;
    world.service.post("小满妈妈", "醒着");
    auto& sheet = world.open<CommunityCommentsSheetState>(postIn(world), world.cloud);
    sheet.edit("我也醒着");
    // The first reply is lost so that the second send() is a repetition, and the prepared refusal
    // meets that one.
    world.service.next("POST /v1/community/posts").loseReply();
    sheet.send();
    world.settle();
    world.service.next(request).refuse(status, "server_error");
    sheet.send();
    world.settle();
    QCOMPARE(sheet.unconfirmed(), !ends);
    QCOMPARE(sheet.text(), "我也醒着");
    QVERIFY(!sheet.error().isEmpty());
  }

  // Whoever has seen that the comment is gone may send it anew.
  void aCommentAfterTheServiceCameBackFromABackup() {
    CommunityWorld world;
    world.service.post("小满妈妈", "醒着");
    // A copy from before the comment. Restoring it takes away what the service had accepted, so
    // the sheet declines to repeat the request and asks the user to look first.
    const ServiceState backup = world.service.state;
    const auto post = postIn(world);
    auto& sheet = world.open<CommunityCommentsSheetState>(post, world.cloud);
    sheet.edit("我也醒着");
    world.service.next("POST /v1/community/posts").loseReply();
    sheet.send();
    world.settle();
    world.service.restore(backup);
    sheet.send();
    world.settle();
    QCOMPARE(sheet.error(), "服务数据已恢复，暂不能重发上次请求。请先在社区核对是否已经发布。");
    QVERIFY(world.service.state.posts[0].comments.empty());

    // Opening a sheet reads the comments. Here that fails, so nothing proves that the comment is
    // gone and it stays unconfirmed. After a read that works it may be sent anew, and arrives
    // once.
    world.service.next("GET /v1/community/posts").refuse(503, "server_error");
    auto& again = world.open<CommunityCommentsSheetState>(post, world.cloud);
    world.settle();
    QVERIFY(again.unconfirmed());  // nothing was to be seen
    again.read();
    world.settle();
    QVERIFY(!again.unconfirmed());
    again.send();
    world.settle();
    QCOMPARE(world.service.state.posts[0].comments.size(), 1U);
  }

  void aSheetOfAnotherAccountIsClosed() {
    CommunityWorld world;
    world.service.post("小满妈妈", "醒着");
    auto& sheet = world.open<CommunityCommentsSheetState>(postIn(world), world.cloud);
    sheet.edit("我也醒着");
    holderOf(cloudAccountProvider).logout();
    world.settle();
    QVERIFY(!sheet.open());
    sheet.send();
    world.settle();
    QVERIFY(world.service.state.posts[0].comments.empty());
  }

  void nickname() {
    CommunityWorld world;
    auto& page = world.open<CommunityScreenState>();
    world.settle();
    QCOMPARE(page.nickname(), "岚栖用户");
    // Closing the topmost route with a value stands for the answer to the nickname question. A
    // name of 41 letters leaves the old one, an empty one brings back the general name, and after
    // a lost reply the new name is shown all the same.
    const auto rename = [&](const QString& name) {
      page.editNickname();
      world.settle();
      world.app.navigator.routes().back()->close(name);
      world.settle();
      return page.nickname().toString();
    };
    QCOMPARE(rename("夜航船"), "夜航船");
    QCOMPARE(rename(QString(41, 'a')), "夜航船");
    QCOMPARE(rename(""), "岚栖用户");
    world.service.next("PUT /v1/community/profile").loseReply();
    QCOMPARE(rename("小满"), "小满");
  }

 private:
  static CloudCommunityPost postIn(CommunityWorld& world) {
    const auto& post = world.service.state.posts.at(0);
    return {.id = post.id, .authorId = post.authorId, .body = post.body};
  }
};

QTEST_MAIN(CommunityScreenTest)
#include "community_screen_test.moc"
