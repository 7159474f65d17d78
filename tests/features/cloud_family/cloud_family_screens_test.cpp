/*
 * Drives the family pages through a real window, by clicks, keys and the clipboard, against a
 * service that lives in the test. Tests usually write the family and its invitations straight into
 * the service's state, open a page, and then compare the texts shown with that state. Because they
 * hold references into the state, they can also change it behind the page's back, as another
 * member would. The requests of the service can be delayed or lost, and the clock is moved by
 * hand, so that expiry and slow replies need no real waiting. An invitation can only be put in
 * place after a family, whose id it takes from the window's own field.
 */
#include <QClipboard>
#include <QtTest>

#include "cloud/cloud_window.h"
#include "cloud/routes.h"
#include "core/runtime/app_lifecycle.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/cloud_family/models/cloud_invitation_code.h"
#include "features/cloud_family/screens/cloud_family_screen_state.h"
#include "features/profile/providers/app_mode_provider.h"
#include "features/settings/screens/me_screen_state.h"

using namespace std::chrono_literals;

// The window of somebody who is signed in, and others on the same service.
struct FamilyWindow : CloudWindow {
  // The first argument is the consent to synchronise: with false in its place, joining is turned
  // down until it is configured again.
  FamilyWindow() {
    store().configure(true, false);
    me = accountOf(service.state, address).id;
  }

  QString baby(const QString& ownerId) {
    const QString id = newCloudID();
    service.state.babies[id] = {.id = id, .ownerId = ownerId, .name = "豆豆", .gender = "girl", .version = 1};
    return id;
  }
  QString relative(const QString& email) { return accountOf(service.state, email).id; }
  // The first member runs the family and owns its baby, so the order of the list matters. The new
  // id is left in home for invited() and for paths that name the family. The result refers to the
  // service's own entry: what a test changes there is what the service answers with next.
  ServiceFamily& found(const std::vector<ServiceFamily::Member>& members) {
    const QString owner = members.front().accountId;
    return service.state.families[home = newCloudID()] = {baby(owner), members, "我们家"};
  }
  // Needs found() first, as it takes home as it stands. It runs for three hours, and the tests
  // measure by that: after 4h it is over, after 2h it is still open.
  ServiceInvite& invited(const QString& role = "viewer") {
    const QString id = newCloudID();
    return service.state.invites[id] = {
               {.inviteId = id, .role = role, .expiresAt = Instant::now() + 3h}, home, randomToken()};
  }
  QString codeOf(const ServiceInvite& invite) const {
    return CloudInvitationCode::encode(CloudEndpoint::validate(service.origin, CloudService::region),
                                       invite.token);
  }
  // Only the path is compared, so requests of different methods to the same path are counted
  // together.
  size_t asked(const QString& path) const {
    return size_t(std::ranges::count(service.requests, path, &ServiceRequest::path));
  }
  static void copy(const QString& text) { QGuiApplication::clipboard()->setText(text); }

  QString me, home;
};

// Waits for the text, as replies arrive later than the click that asks for them. It is a macro so
// that a failure leaves the test itself, and it expects a local variable named all. The text is
// also the failure message and so must be a const char*, hence qPrintable() around a QString.
#define SAYS(text) QTRY_VERIFY2(all.says(text), text)

class CloudFamilyScreensTest : public QObject {
  Q_OBJECT

 private slots:
  // Qt Test calls this before each test and each data row. The tests look for buttons and messages
  // by their Simplified Chinese wording, so the language must be set before a page is built.
  void init() { AppText::setLanguage(AppLanguage::simplified); }

  // By keyboard, from an empty page to a code that can be sent.
  void aFamilyIsFoundedAndSomebodyInvited() {
    const Warnings warnings;
    FamilyWindow all;
    auto& window = all.window;
    all.baby(all.me);
    holderOf(appModeProvider).save({.scope = all.store().scope.scope, .baby = "baby"});
    window.app.navigator.push(std::make_unique<MeScreenState>());
    all.click("我的家庭");
    all.click("创建家庭");
    QTRY_VERIFY(all.isAt("家庭名称"));
    window.press(Qt::Key_Return);
    SAYS("请填写家庭名称");
    all.type(" 我们家 ");
    // With text in the field, Escape asks before it leaves. Going on must bring back the field
    // with the name still in it, since the next Return founds the family without typing it again.
    window.press(Qt::Key_Escape);
    all.click("继续编辑");
    QTRY_VERIFY(all.isAt("家庭名称"));
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.button("我们家"));
    window.press(Qt::Key_Return);  // the button that led to it has gone
    QVERIFY(!all.field("家庭名称"));
    all.click("我们家");

    QTRY_VERIFY(all.button("邀请家人"));
    window.view.resize(420, 400);  // what comes next is far above
    all.button("邀请家人")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.button("亲友（只读）"));
    // One step down from where the choice starts is the read-only role; the question that follows
    // and the role on the service both confirm it.
    window.press(Qt::Key_Down);
    window.press(Qt::Key_Return);
    SAYS("创建“亲友（只读）”邀请。妈妈日记、健康与照护记录不会随邀请共享。");
    window.press(Qt::Key_Return);
    all.click("复制邀请口令");
    SAYS("邀请口令已复制");
    const auto& [id, invite] = *all.service.state.invites.begin();
    QCOMPARE(invite.role, "viewer");
    QCOMPARE(QGuiApplication::clipboard()->text(), all.codeOf(invite));
    // An invitation made through the app has run out by now. The page has to notice by the clock
    // alone: no button is pressed between this and the message.
    all.clock.pass(24h + 1s);
    SAYS("此口令无法继续使用，点「完成」收起回执后可创建新的邀请。");
    QVERIFY(!all.button("复制邀请口令"));
    all.button("完成")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    QTRY_VERIFY(!all.button("完成"));
    // The receipt of the invitation was kept in the keyring too, until it was put away with the
    // button above.
    QTRY_COMPARE(window.app.keyring.entries.size(), 1u);  // the session
    QCOMPARE(Warnings::all(), QStringList());
  }

  // She has a new machine and a code, and pastes at first only a part of it.
  void aGrandmotherJoins() {
    const Warnings warnings;
    FamilyWindow all;
    auto& family = all.found({all.relative("mother@example.com")});
    const QString code = all.codeOf(all.invited());
    // Without consent she can still read a code and look at the invitation; only joining asks for
    // it, further down.
    all.store().configure(false, false);
    CloudFamilyScreenState::open();
    all.click("使用邀请口令加入");
    FamilyWindow::copy(code.chopped(3));
    all.click("粘贴口令");
    SAYS("剪贴板里没有完整的邀请口令，请复制后再试。");
    FamilyWindow::copy(" " + code + "\n");
    all.click("粘贴口令");
    QTRY_VERIFY(all.button("核对邀请")->isEnabled());
    all.window.doubleClick("核对邀请");
    SAYS("身份：亲友（只读）");
    QVERIFY(!all.button("确认加入"));  // a slow second half would accept what nobody has read
    QTRY_VERIFY(all.button("确认加入"));
    // Both halves of the double click together must have sent a single request.
    QCOMPARE(all.asked("/v1/invites/preview"), 1u);
    all.window.press(Qt::Key_Escape);
    QTRY_VERIFY(all.button("粘贴口令"));
    for (int i = 0; i < 9; ++i) {  // the key is held down: it accepts nothing that nobody has read
      all.window.press(Qt::Key_Return);
      QTest::qWait(10);
    }
    SAYS("身份：亲友（只读）");
    QCOMPARE(family.members.size(), 1u);

    // The family changes between the preview and the confirmation. Confirming must not join
    // something other than what was shown, so the new name is presented and has to be confirmed
    // once more.
    family.name = "外婆家";
    all.click("确认加入");
    SAYS("邀请信息有更新，请重新核对后再确认。");
    SAYS("外婆家");
    all.click("确认加入");
    // This second confirmation fits the preview and now stops at the missing consent, with the
    // family still at one member.
    SAYS("请先确认同步授权，原记录未改动。");
    QCOMPARE(family.members.size(), 1u);
    all.store().configure(true, false);
    all.click("确认加入");
    QTRY_COMPARE(family.members.size(), 2u);
    all.click("外婆家");
    SAYS("退出家庭");
    QVERIFY(!all.button("邀请家人") && !all.button("管理成员"));
    QCOMPARE(Warnings::all(), QStringList());
  }

  void aCodeThatIsOfNoUse_data() {
    QTest::addColumn<QString>("fate");
    QTest::addColumn<QString>("answer");
    const QString over = "邀请已使用、过期或撤销，请重新创建。";
    QTest::newRow("used") << "used" << over;
    QTest::newRow("old") << "old" << over;
    QTest::newRow("one's own") << "own" << "你已经加入这个家庭。";
    QTest::newRow("unknown") << "unknown" << "内容已不可访问，或邀请已失效。";
  }
  void aCodeThatIsOfNoUse() {
    QFETCH(QString, fate);
    QFETCH(QString, answer);
    FamilyWindow all;
    all.found({fate == "own" ? all.me : all.relative("mother@example.com")});
    auto& invite = all.invited();
    // The code is copied while the invitation is still whole, because the "unknown" row removes
    // it.
    FamilyWindow::copy(all.codeOf(invite));
    invite.accepted = fate == "used";
    if (fate == "old") all.clock.pass(4h);
    // This ends the life of what invite refers to, so it comes last and invite is not used after
    // it.
    if (fate == "unknown") all.service.state.invites.clear();
    CloudFamilyScreenState::open();
    all.click("使用邀请口令加入");
    all.click("粘贴口令");
    all.click("核对邀请");
    SAYS(qPrintable(answer));
  }

  void aNewCodeTakesThePlaceOfTheOldOne() {
    FamilyWindow all;
    all.found({all.relative("mother@example.com")});
    FamilyWindow::copy(all.codeOf(all.invited()));
    all.clock.pass(4h);
    CloudFamilyScreenState::open();
    all.click("使用邀请口令加入");
    QTRY_VERIFY(all.button("粘贴口令"));
    all.window.press(Qt::Key_V, Qt::ControlModifier);
    all.window.press(Qt::Key_Return);
    SAYS("邀请已使用、过期或撤销，请重新创建。");
    // Wherever the cursor stands, a paste has to replace the whole old code. Were it inserted at
    // the cursor, two codes would run together and the check would fail.
    for (const auto cursor : {Qt::Key_End, Qt::Key_Home, Qt::Key_Right}) {  // behind it, before it and in it
      FamilyWindow::copy(" " + all.codeOf(all.invited()) + "\n");
      all.window.press(cursor);
      all.window.press(Qt::Key_V, Qt::ControlModifier);
      all.window.press(Qt::Key_Return);
      all.click("口令已核对");  // to change it
      QTRY_VERIFY(all.button("粘贴口令"));
    }
  }

  // From a chat with the code back to the window: the account is being checked just then.
  void comingBackDisturbsNothing() {
    FamilyWindow all;
    all.found({all.relative("mother@example.com")});
    FamilyWindow::copy(all.codeOf(all.invited()));
    CloudFamilyScreenState::open();
    all.click("使用邀请口令加入");
    QTRY_VERIFY(all.button("粘贴口令"));
    // Counted before the window goes to the background, to show at the end that coming back has
    // not loaded the list again.
    const size_t lists = all.asked("/v1/families");
    AppLifecycle::instance().setForeground(false);
    all.service.next("GET /v1/me").delay(5s);
    AppLifecycle::instance().setForeground(true);
    holderOf(cloudAccountProvider).resume();
    all.click("粘贴口令");
    all.service.next("POST /v1/invites/preview").delay(8s);
    all.click("核对邀请");
    // Ten seconds outlast both the five of the account check and the eight of the preview, so both
    // replies are in when the page is looked at.
    all.clock.pass(10s);
    SAYS("口令已核对");
    QCOMPARE(all.asked("/v1/families"), lists);
  }

  // Its reply is lost; then nothing else can be begun before it is known what became of it.
  void aLostReplyIsAskedForAgain() {
    FamilyWindow all;
    const QString grandmother = all.relative("grandmother@example.com");
    auto& family = all.found({all.me, all.relative("father@example.com"), grandmother});
    family.members[2].displayName = "奶奶";
    CloudFamilyScreenState::open();
    all.click("我们家");
    QTRY_VERIFY(all.says("奶奶"));
    // The service carries out the transfer and only its answer is lost. The app cannot tell this
    // from a request that never arrived, so it must keep the change as unsettled.
    all.service.next("POST").loseReply();
    chooseFor(all, "奶奶", "移交管理权");
    // The question names the member by display name and by the first eight characters of the
    // account id, which tells two members of the same name apart. U+200E between them is the
    // left-to-right mark.
    SAYS(qPrintable("将管理权交给成员 奶奶\u200e · " + grandmother.left(8) +
                    "。你将成为共同照护者，私人日记的归属不变。"));
    all.click("确认");
    SAYS("转移管理权 · 结果待核对");
    SAYS("退出家庭");  // it has been done
    all.click("退出家庭");
    SAYS("上一项家庭操作尚待确认，请先处理原操作。");
    QVERIFY(!all.button("确认"));
    all.click("重试原操作");
    QTRY_VERIFY(all.button("取消"));
    all.window.press(Qt::Key_Return);
    SAYS("转移管理权已确认");
    QTRY_VERIFY(!all.says("转移管理权 · 结果待核对"));
    QCOMPARE(family.members.size(), 3u);
  }

  void aChangeGoesOnWithoutItsPage() {
    FamilyWindow all;
    auto& family = all.found({all.relative("mother@example.com"), all.me});
    CloudFamilyScreenState::open();
    all.click("我们家");
    all.click("退出家庭");
    all.service.next("POST").delay(5s);
    all.click("确认");
    // The service has removed the member at once; it is the reply that waits five seconds. The
    // page is left in between, so the change must be finished without it.
    QTRY_COMPARE(family.members.size(), 1u);
    all.window.back();
    QTRY_VERIFY(!all.says("退出家庭"));
    all.clock.pass(6s);
    SAYS("还没有加入家庭");
    // Only the session remains: the finished change has been cleared from the keyring although its
    // page was gone.
    QTRY_COMPARE(all.window.app.keyring.entries.size(), 1u);
  }

  // Somebody joins with an invitation that is just being withdrawn; another one expires meanwhile.
  void invitationsEndWhileTheyAreLookedAt() {
    const Warnings warnings;
    FamilyWindow all;
    all.found({all.me});
    auto& used = all.invited("caregiver");
    CloudFamilyScreenState::open();
    all.click("我们家");
    all.click("管理邀请");
    all.click("撤销邀请");
    QTRY_VERIFY(all.button("取消"));
    // Done while the question is open, so the page still takes the invitation for unused and the
    // refusal has to come from the service.
    used.accepted = true;
    all.window.press(Qt::Key_Return);
    SAYS("邀请已使用、过期或撤销，请重新创建。");
    SAYS("这份邀请已被使用，无需再次发送。");
    auto& open = all.invited();
    all.click("刷新邀请");
    SAYS("等待加入");
    all.clock.pass(2h);
    QTRY_VERIFY(all.button("撤销邀请"));
    // Together with the two hours before, this is 3h and 1s, just past the end of the invitation.
    // The button must go without a refresh.
    all.clock.pass(1h + 1s);
    SAYS("这份口令已过期，需要重新创建邀请。");
    QVERIFY(!all.button("撤销邀请"));
    // The service now gives it a later end, and after a refresh the page must go by that and offer
    // to withdraw it again.
    open.expiresAt = Instant::now() + 1h;
    all.click("刷新邀请");
    all.click("撤销邀请");
    QTRY_VERIFY(all.button("取消"));
    all.window.press(Qt::Key_Return);
    SAYS("这份口令已撤销，无法继续加入。");
    QVERIFY(open.revoked);
    QCOMPARE(Warnings::all(), QStringList());
  }

  // The second half of a slow double click on "Save" hits the question that follows, or misses it.
  void aNameStaysUntilItIsAgreedTo() {
    FamilyWindow all;
    auto& family = all.found({all.me});
    CloudFamilyScreenState::open();
    all.click("我们家");
    all.click("编辑我的称呼");
    QTRY_VERIFY(all.isAt("家人看到的称呼（选填）"));
    all.type("妈妈");
    all.click("保存称呼");
    SAYS("修改我的称呼？");
    // Escape drops the question but not the text: the next save is confirmed without typing the
    // name again.
    all.window.press(Qt::Key_Escape);
    all.click("保存称呼");
    all.click("确认");
    QTRY_COMPARE(family.members[0].displayName, "妈妈");
  }

  // Two set up their family at the same time: what the one changes is not on the other's page yet.
  void aMemberIsChangedFromBothSides() {
    FamilyWindow all;
    auto& family = all.found({all.me, all.relative("grandma@example.com")});
    auto &own = family.members[0], &grandmother = family.members[1];
    grandmother.displayName = "外婆";
    CloudFamilyScreenState::open();
    all.click("我们家");
    QTRY_VERIFY(all.says("外婆"));
    chooseFor(all, "外婆", "调整权限");
    // The page has read the older version of this member. Choosing a role must still succeed, so
    // the change cannot rest on the version that the page holds.
    ++grandmother.version;
    all.click("亲友（只读）");
    all.click("确认");
    QTRY_COMPARE(grandmother.role, "viewer");
    all.click("编辑我的称呼");
    QTRY_VERIFY(all.isAt("家人看到的称呼（选填）"));
    all.type("妈妈");
    ++own.version;
    all.click("保存称呼");
    all.click("确认");
    QTRY_COMPARE(own.displayName, "妈妈");
  }

  void whoWasHandedTheFamilyManagesIt() {
    FamilyWindow all;
    auto& family = all.found({all.relative("mother@example.com"), all.me});
    CloudFamilyScreenState::open();
    SAYS("共同照护者");
    // Whoever comes first runs the family, so the swap hands it over after the list has shown the
    // old role. The page that opens must go by the new one, which may invite but is not offered to
    // leave.
    std::swap(family.members[0], family.members[1]);
    all.click("我们家");
    SAYS("邀请家人");
    QVERIFY(!all.says("退出家庭"));
  }

  void aFamilyThatOneWasRemovedFrom() {
    FamilyWindow all;
    auto& family = all.found({all.relative("mother@example.com"), all.me});
    CloudFamilyScreenState::open();
    all.click("我们家");
    SAYS("退出家庭");
    family.members.push_back({all.relative("grandma@example.com")});
    family.members.back().displayName = "外婆";
    AppLifecycle::instance().setForeground(false);
    all.service.next("GET /v1/families").delay(5s);
    AppLifecycle::instance().setForeground(true);
    // A second request for the members shows that the page is being read again, while the list of
    // families is still held back for five seconds.
    QTRY_VERIFY(all.asked("/v1/families/" + all.home + "/members") > 1);
    QVERIFY(all.says("退出家庭"));  // nothing goes away while it is read again
    all.clock.pass(5s);
    SAYS("外婆");  // has joined meanwhile
    // Leaves only the first member, so the signed-in account is out and the next refresh finds a
    // family it may no longer read.
    family.members.erase(family.members.begin() + 1, family.members.end());
    all.click("刷新家庭");
    SAYS("此家庭已不可访问。本人日记和草稿仍保留在原账户。");
  }

 private:
  // From the menu of this member.
  static void chooseFor(FamilyWindow& all, const QString& member, const QString& action) {
    // Every member's menu has the same tooltip; its current property holds the name, which is what
    // picks the right one.
    auto* menu = TestWindow::find(all.window.view.contentItem(), [&](QQuickItem* item) {
      return item->property("tooltip") == "管理成员" && item->property("current") == member;
    });
    QVERIFY(menu && QMetaObject::invokeMethod(menu, "open"));
    all.click(action);
  }
};

QTEST_MAIN(CloudFamilyScreensTest)
#include "cloud_family_screens_test.moc"
