// The writing help as a user meets it, from the editor and back.
#include "features/writing_help/screens/cloud_ai_writing_screen_state.h"

#include <QtTest>

#include "cloud/cloud_window.h"
#include "core/runtime/app_lifecycle.h"
#include "features/cloud_journal/screens/cloud_journal_editor_screen_state.h"

using namespace std::chrono_literals;

// Plays the writing help through a real window: text is typed into the journal editor, the help is
// opened from there, and its buttons are found by their labels. Desk builds this scene and offers
// the usual steps, which go in the order open, ask, wait. Time is simulated and moves on when a
// test passes it, while the events of the window run in real time, so many steps need both. The
// results are read from the screen, from the stored draft and from the requests the service has
// seen.
static constexpr auto toSend = "同意将上方原文发送给此服务商进行本次润色";
static constexpr auto ofRights = "我有权提交这段内容，并已取得涉及宝宝的监护授权";
static constexpr auto own = "第一次笑出声";

// Starts with the cursor in the editor and the text typed in. The switch is set before the editor
// opens, and typing waits for the focus, since keys pressed earlier would go nowhere.
struct Desk : CloudWindow {
  explicit Desk(bool enabled = true) : baby(begin()) {
    holderOf(cloudAICancellationsProvider);
    cloudAIEnabledProvider.set(enabled);
    openCloudEditor(page, read(cloudWorkspaceProvider), baby);
    if (!QTest::qWaitFor([&] { return text() && text()->hasActiveFocus(); })) qFatal("no editor");
    type(own);
  }
  // The lifecycle is shared by all tests of the process. A test that fails while the user is away
  // would otherwise leave the next ones in the background.
  ~Desk() { AppLifecycle::instance().setForeground(true); }

  // The first text area that is visible and can be written in; null while no editor is showing.
  QQuickItem* text() const {
    return TestWindow::find(window.view.contentItem(), [](QQuickItem* item) {
      return item->inherits("QQuickTextArea") && item->isVisible() && !item->property("readOnly").toBool();
    });
  }
  QString written() const { return text() ? text()->property("text").toString() : QString(); }
  // Null as soon as another page is on top, which is how the tests notice that the help has
  // closed.
  CloudAIWritingScreenState* help() const {
    return qobject_cast<CloudAIWritingScreenState*>(window.app.navigator.routes().back()->screen());
  }
  void open() {
    click("润色日记");
    if (!QTest::qWaitFor([&] { return help() && !help()->working() && says("留住这份心情"); }))
      qFatal("no writing help");
  }
  // qWaitFor gives up after five seconds by default. On a slow machine the loop reports this and
  // waits on.
  void settled() {
    while (!QTest::qWaitFor([&] { return !help() || !help()->working(); })) qInfo("it has not ended yet");
  }
  // Needs both ticks to be empty, because a click turns them over. It returns when the request has
  // ended, whether it went well or not.
  void ask() {
    click(toSend);
    click(ofRights);
    click("生成建议稿");
    settled();
  }
  // Every look moves the clock on by three seconds, so that the page gets round to asking the
  // service again.
  void wait() {
    const auto ready = [&] {
      clock.pass(3s);
      return says("建议稿已就绪");
    };
    if (!QTest::qWaitFor(ready)) qFatal("it is never ready");
  }
  QString draft() const { return store().drafts().first()->journal.body; }
  // Without a method it counts all requests to the writing help, since everything starts with an
  // empty string.
  qint64 asked(const QByteArray& method = {}) const {
    return std::ranges::count_if(service.requests, [&](const auto& request) {
      return request.path.startsWith("/v1/ai/") && request.method.startsWith(method);
    });
  }

  const QString baby;
  ViewState page;
};

class CloudAIWritingScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void switchedOffNothingOfItIsThere() {
    Desk all(false);
    QVERIFY(!all.button("润色日记"));
    // Gives the editor time to save, or there would be no first draft to hand to the page.
    all.clock.pass(400ms);
    // Opened past the missing button, as the page itself has to refuse too.
    auto page =
        std::make_unique<CloudAIWritingScreenState>(all.store().scope.scope, *all.store().drafts().first());
    all.window.app.navigator.push(std::move(page), {.name = "/cloud/ai-writing"});
    QTRY_VERIFY(all.says("此账户空间已锁定。请返回账户页，确认当前登录状态。"));
    // Called directly, because the locked page offers no button for them.
    all.help()->query();
    all.help()->generate();
    all.clock.pass(10s);
    all.sync();
    QCOMPARE(all.asked(), 0);
  }

  void aSuggestionIsTakenOverAndGivenBack() {
    const Warnings warnings;
    Desk all;
    all.open();
    QCOMPARE(all.draft(), own);  // kept before it is shown here
    all.ask();
    QVERIFY(all.says("等待润色"));
    all.wait();
    all.click("采用到草稿");
    const QString suggested = QString("natural: ") + own;
    QTRY_COMPARE(all.written(), suggested);
    QTRY_VERIFY(all.text()->hasActiveFocus());
    QVERIFY(all.says("AI 辅助 · 已采用建议稿"));

    // What is written from here on goes on from the suggestion, and the own text is one undo away.
    all.type("！");
    all.clock.pass(400ms);
    QCOMPARE(all.draft(), suggested + "！");
    // Undo takes back the typed character and stops at the suggestion.
    all.window.press(Qt::Key_Z, Qt::ControlModifier);
    all.clock.pass(400ms);
    QCOMPARE(all.draft(), suggested);

    all.open();
    all.click("恢复采用前的原文");
    QTRY_COMPARE(all.written(), own);
    // Long enough for a save the editor may still have waiting, which must not put the suggestion
    // back.
    all.clock.pass(5s);
    QCOMPARE(all.draft(), own);
    QVERIFY(all.says("草稿已保存在本机"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void eachRequestNeedsBothTicksAnew() {
    Desk all;
    all.open();
    QVERIFY(!all.button("生成建议稿"));
    all.click(toSend);
    QVERIFY(!all.button("生成建议稿"));
    all.click(ofRights);
    QTRY_VERIFY(all.button("生成建议稿"));
    all.click("温柔");  // asks for something else
    // Another style is another request, so the tick for sending goes; the rights to the text have
    // not changed, and their tick stays.
    QVERIFY(!all.help()->property("mayBeSent").toBool() && all.help()->property("hasRights").toBool());
    // Called past the missing button: without the tick nothing may go out.
    all.help()->generate();
    all.settled();
    QCOMPARE(all.asked("POST"), 0);

    // The service gets the request, but the page cannot know that and has to offer the same one
    // again.
    all.service.next("POST /v1/ai/").loseReply();
    all.click(toSend);
    all.click("生成建议稿");
    QTRY_VERIFY(all.says("发送结果待确认"));
    QTRY_VERIFY(all.says("暂时无法连接，请检查网络后重试。"));
    // Repeating counts as sending and needs the ticks as well, so the number of requests stays at
    // 1.
    all.help()->sendAgain();
    all.settled();
    QCOMPARE(all.asked("POST"), 1);
    all.click(toSend);
    all.click(ofRights);
    all.click("重试原请求");
    QTRY_VERIFY(all.says("等待润色"));
    // The repeated request met the one already there and made no second.
    QCOMPARE(all.service.state.writings.size(), 1u);

    all.click("放弃本次润色");
    QTRY_VERIFY(all.says("已放弃"));
    QVERIFY(!all.help()->property("mayBeSent").toBool() && !all.help()->property("hasRights").toBool());
  }

  void changedTermsAreReadBeforeTheNextRequest() {
    Desk all;
    all.open();
    // Changed after the page has read the old notice, so the user ticks terms that are out of
    // date.
    all.service.state.writingModels[0].privacyNotice = "It is kept for ever.";
    all.ask();
    QVERIFY(all.says("服务商或处理说明已改变，请放弃本次请求后重新确认。"));
    // The new notice waits until the old request is given up, so that it is not taken for what was
    // agreed to.
    QVERIFY(!all.says("It is kept for ever."));
    all.click("放弃本次润色");
    QTRY_VERIFY(all.says("It is kept for ever."));
    all.settled();
    all.clock.jumpTo("2025-03-01T03:00");  // the newest request is the one that was begun last
    for (const char* step : {toSend, ofRights, "重新生成建议稿"}) all.click(step);
    QTRY_VERIFY(all.says("等待润色"));
  }

  void nobodyReadsOrSendsWhileTheUserIsAway() {
    Desk all;
    all.open();
    all.ask();
    AppLifecycle::instance().setForeground(false);
    // Counted after the user has left, so whatever was sent before does not matter.
    const qint64 before = all.asked();
    all.clock.pass(30s);
    // Lets the window handle its events in real time, so that a request set off by the clock would
    // show.
    QTest::qWait(10);
    QCOMPARE(all.asked(), before);
    QVERIFY(all.help()->property("paused").toBool());
    AppLifecycle::instance().setForeground(true);
    all.wait();
  }

  // Who leaves while the last answer is on its way finds his own text, and the suggestion still waiting.
  void leavingInTheMiddleChangesNothing() {
    Desk all;
    all.open();
    all.ask();
    all.wait();
    // Adopting asks the service once more first; the delay leaves time to go back before the
    // answer comes.
    all.service.next("GET /v1/ai/writing/tasks/").delay(5s);
    all.click("采用到草稿");
    all.window.back();
    all.clock.pass(5s);
    QTRY_VERIFY(!all.help());
    // Time for a late answer to do harm, if it still could.
    QTest::qWait(50);
    QCOMPARE(all.written(), own);
    QCOMPARE(all.draft(), own);
    all.open();
    QVERIFY(all.button("采用到草稿"));
  }

  void aLostCancellationIsConfirmedByTheNextSync() {
    Desk all;
    all.open();
    all.ask();
    all.service.next("POST /v1/ai/").loseRequest();
    all.click("放弃本次润色");
    QTRY_VERIFY(all.button("继续确认取消"));
    // The page is not touched again: the sync gets the cancellation through, and the open page
    // follows.
    all.sync();
    QTRY_VERIFY(all.says("已放弃"));
    QVERIFY(all.says("本次原文"));
  }
};

QTEST_MAIN(CloudAIWritingScreenTest)
#include "cloud_ai_writing_screen_test.moc"
