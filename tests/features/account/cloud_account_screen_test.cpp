/*
 * Drives the cloud account page by keys, clicks and text against a service, a keyring and a clock
 * made for the test. Setting opens the page and finds items by the label, text or tooltip they
 * show; some tests use an EmailAuth of their own to reach the rules of the form directly. A fault
 * is queued with service.next before the action whose request should meet it, and clock.pass lets
 * a delayed answer through. Effects that need the event loop are awaited with QTRY, while a plain
 * QVERIFY checks what must hold at once.
 */
#include "features/account/screens/cloud_account_screen_state.h"

#include <QClipboard>
#include <QtTest>

#include "cloud/service_transport.h"
#include "features/account/providers/cloud_account_provider.h"
#include "features/account/widgets/email_auth.h"
#include "features/profile/providers/app_mode_provider.h"
#include "support/test_clock.h"
#include "support/test_keyring.h"
#include "support/test_window.h"

using namespace std::chrono_literals;

static constexpr auto address = "lan@home.example", password = "岚栖岚栖 milk 2025";

// The page in a window, with a keyring and a service of its own.
struct Setting {
  TestClock clock{"2025-03-01T03:30"};
  CloudService service;
  TestWindow window{"Item { property var screen }", {600, 1200}};
  TestKeyring keyring;
  Job<QVariant> closed;

  explicit Setting(bool setupMode = false) {
    goOnline(service);
    closed = CloudAccountScreenState::open(setupMode);
  }

  // Gives the inner input of the field with this label, or null when no such field is shown. Tests
  // use the null to tell that the form is absent.
  QQuickItem* text(const QString& label) const {
    auto* found = TestWindow::find(window.view.contentItem(), [&](QQuickItem* item) {
      return item->property("label") == label && item->property("input").isValid();
    });
    return found ? found->property("input").value<QQuickItem*>() : nullptr;
  }
  bool says(const QString& text) const {
    return TestWindow::find(window.view.contentItem(),
                            [&](QQuickItem* item) { return item->property("text") == text; });
  }
  QQuickItem* focused() const { return window.view.activeFocusItem(); }
  // Without the first half a missing field would equal a missing focus, null with null, and the
  // check would pass.
  bool isAt(const QString& label) const { return text(label) && text(label) == focused(); }

  // Delivered at once to the focused item, so there has to be one. A commit replaces the
  // selection, on which whatWasRefusedIsReplacedByTypingOn relies.
  void type(const QString& text) const {  // as an input method does
    QInputMethodEvent event;
    event.setCommitString(text);
    QCoreApplication::sendEvent(focused(), &event);
  }
  void enter(const QString& text) {
    type(text);
    window.press(Qt::Key_Return);
  }
  // Signs in past the form, through the notifier. The service must know the address first; its own
  // signIn also opens a session there, which otherDevicesAreSignedOut counts. A failed QVERIFY
  // would leave just this helper and let the test run on, qFatal does not.
  void signIn() {
    service.signIn(address);
    if (!QTest::qWaitFor([&] { return text("邮箱"); })) qFatal("no form");
    holderOf(cloudAccountProvider).login(address, CloudService::password);
    if (!QTest::qWaitFor([&] { return says("账户已连接"); })) qFatal("nobody is signed in");
  }
  CloudAccountState account() const { return read(cloudAccountProvider).valueOr({}); }
};

class CloudAccountScreenTest : public QObject {
  Q_OBJECT

 private slots:
  void aButtonKeepsNoRoomForASecondLine() {
    AppText::setLanguage(AppLanguage::english);
    // The language is global, and a failed check returns early. Declared before the page, the
    // guard runs after the page is gone.
    const auto back = qScopeGuard([] { AppText::setLanguage(AppLanguage::simplified); });
    Setting all;
    QTRY_VERIFY(all.window.button("Forgot password"));
    auto* const button = all.window.button("Forgot password");
    QTRY_COMPARE(button->height(), button->implicitHeight());
  }

  void byKeyboardAlone() {
    const Warnings warnings;
    Setting all;
    auto& window = all.window;
    QTRY_VERIFY(all.isAt("邮箱"));
    window.press(Qt::Key_Tab);
    window.press(Qt::Key_Tab);
    QCOMPARE(all.focused(), window.button("登录"));
    window.press(Qt::Key_Backtab, Qt::ShiftModifier);
    QCOMPARE(all.focused()->property("tooltip"), "显示密码");
    window.press(Qt::Key_Backtab, Qt::ShiftModifier);
    QVERIFY(all.isAt("密码"));
    window.button("注册账户")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    // With no address yet, registering starts at the email. Where one is filled in already, as in
    // aRefusedSignInIsNotHeldAgainstWhoRegisters, the focus goes on to the password.
    QVERIFY(all.isAt("邮箱"));
    all.enter(address);
    QVERIFY(all.isAt("密码"));
    all.enter(password);
    QVERIFY(all.isAt("确认密码"));
    all.enter(password);
    // No code was sent yet, so Return leads to the button that sends one and not to the code
    // field.
    QCOMPARE(all.focused(), window.button("发送验证码"));
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.isAt("邮箱验证码"));
    QVERIFY(window.button("60 秒后可重新发送"));
    // This has to be taken as 000000 when pasted. The same text also serves as a marker: it must
    // still be on the clipboard after the attempt to copy the password.
    QGuiApplication::clipboard()->setText(" 000 000\n");
    window.press(Qt::Key_V, Qt::ControlModifier);
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.isAt("密码"));
    QVERIFY(all.says("邮箱验证成功，注册已完成。请使用密码登录。"));
    QVERIFY(all.text("密码")->property("text").toString().isEmpty());

    all.type(password);
    window.press(Qt::Key_A, Qt::ControlModifier);
    window.press(Qt::Key_C, Qt::ControlModifier);
    QCOMPARE(QGuiApplication::clipboard()->text(), " 000 000\n");
    window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("账户已连接"));
    window.button("退出登录")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Return);
    // The button opens a confirmation on top of the page; closing that route with true says yes.
    window.app.navigator.routes().back()->close(true);
    QTRY_VERIFY(all.says("已退出登录。本机记录未删除。"));
    QVERIFY(all.text("密码")->property("text").toString().isEmpty());
    QCOMPARE(all.service.complaints(), QStringList());
    QCOMPARE(Warnings::all(), QStringList());
  }

  void whoLooksAtThePasswordTypesOn() {
    Setting all;
    QTRY_VERIFY(all.isAt("邮箱"));
    all.text("密码")->forceActiveFocus(Qt::MouseFocusReason);
    const auto* const eye = TestWindow::find(all.window.view.contentItem(), [](QQuickItem* item) {
      return item->property("tooltip") == "显示密码";
    });
    all.window.clickAt(eye->mapToScene({eye->width() / 2, eye->height() / 2}).toPoint());
    QCOMPARE(eye->property("tooltip"), "隐藏密码");
    QVERIFY(all.isAt("密码"));
  }

  void withoutAKeyringNobodyTypesAPasswordInVain() {
    Setting all;
    all.keyring.exists = false;
    // Setting has opened a page already. It is closed so that the next one starts with the keyring
    // gone.
    all.window.app.navigator.routes().back()->close();
    auto again = CloudAccountScreenState::open();
    QTRY_VERIFY(all.window.button("重新读取账户") && !all.text("邮箱"));
    all.keyring.exists = true;
    all.window.click("重新读取账户");
    QTRY_VERIFY(all.isAt("邮箱"));
  }

  void theWrongAccountIsToldToSignOut() {
    const char* const notice =
        "这台设备同步的是另一个账户。请先退出登录，再登录原账户，即可继续查看和同步。本机内容仍保留。";
    Setting all;
    all.signIn();
    // Worked out from the first session, yet still compared after the second sign-in: the scope
    // has to depend on the account, not on the session.
    const CloudScope own(*read(cloudEndpointProvider), *all.account().session);
    for (const QString& scope : {QString(64, 'a'), own.scope}) {
      const bool another = scope != own.scope;
      holderOf(appModeProvider).save({.scope = scope, .baby = newCloudID()});
      QTRY_COMPARE(all.says(notice), another);
      // The sign-out hangs until the clock has passed five seconds. Meanwhile the notice must
      // neither vanish early for the foreign scope nor flash up for the own one.
      all.service.next("POST /v1/auth/logout").delay(5s);
      all.window.click("退出登录");
      all.window.app.navigator.routes().back()->close(true);
      QTRY_VERIFY(all.account().busy);
      QTest::qWait(50);
      QCOMPARE(all.says(notice), another);
      all.clock.pass(5s);
      QTRY_VERIFY(all.says("已退出登录。本机记录未删除。") && !all.says(notice));
      if (another) all.signIn();
    }
  }

  void aRefusedSignInIsNotHeldAgainstWhoRegisters() {
    Setting all;
    QTRY_VERIFY(all.isAt("邮箱"));
    all.enter(address);
    all.type(password);
    all.window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("邮箱或密码不正确，请检查后重试。"));
    all.window.click("注册账户");
    QTRY_VERIFY(all.isAt("密码"));
    QVERIFY(!all.says("邮箱或密码不正确，请检查后重试。"));
  }

  void whatWasRefusedIsReplacedByTypingOn() {
    Setting all;
    // A selection that starts at 0 and is not empty: what is typed next takes its place.
    const auto isReplaced = [&](const QString& label) {
      return all.isAt(label) && all.focused()->property("selectionEnd").toInt() > 0 &&
             all.focused()->property("selectionStart") == 0;
    };
    QTRY_VERIFY(all.isAt("邮箱"));
    all.enter(address);
    all.enter("not the right one");
    QTRY_VERIFY(isReplaced("密码"));

    all.window.click("注册账户");
    all.enter(password);
    all.enter("not quite the same");
    all.window.press(Qt::Key_Return);
    QTRY_VERIFY(all.isAt("邮箱验证码"));
    // Return in the code field submits. The passwords are compared first, so the wrong code comes
    // to light after the confirmation matches.
    all.enter("123456");
    QTRY_VERIFY(isReplaced("确认密码"));
    all.enter("still not the same");
    QTRY_VERIFY(isReplaced("确认密码"));
    all.enter(password);
    QTRY_VERIFY(isReplaced("邮箱验证码"));

    all.window.click("返回登录");
    // The wait for a new code carries over from registering to resetting, so Return passes by the
    // button that sends one.
    all.window.click("忘记密码");
    all.enter(password);
    all.enter(password);
    QVERIFY(all.isAt("邮箱验证码"));  // another one cannot be sent yet
  }

  void whatIsTypedStaysWhateverHappens() {
    Setting all;
    all.service.signIn(address);
    QTRY_VERIFY(all.isAt("邮箱"));
    all.enter(address);
    all.type(CloudService::password);
    auto* const field = all.focused();
    for (const bool lost : {true, false}) {
      if (lost) all.service.next("POST /v1/auth/email/login").loseReply();
      if (!lost) all.service.next("POST /v1/auth/email/login").refuse(429, "email_rate_limited");
      all.window.press(Qt::Key_Return);
      QVERIFY(all.account().busy);
      QTRY_VERIFY(!all.account().busy);
      QTRY_VERIFY(field->hasActiveFocus());
      QVERIFY(all.says(all.account().message()));
      QVERIFY(field->property("text") == CloudService::password &&
              all.text("邮箱")->property("text") == address);
    }
    all.window.press(Qt::Key_Return);
    QTRY_VERIFY(all.says("账户已连接"));
    QByteArrayList keys;
    for (const auto& request : all.service.requests)
      if (request.path.endsWith("/login")) keys += request.headers.at("idempotency-key");
    // The first reply was lost, so the second attempt repeats the key and the service can tell
    // that it is the same sign-in. The 429 was a clear refusal, which settles that request, and
    // the third attempt takes a new key.
    QVERIFY(keys.size() == 3 && keys[0] == keys[1] && keys[1] != keys[2]);
    QCOMPARE(all.service.complaints(), QStringList());
  }

  void aCodeIsAskedForOnce() {
    Setting all;
    all.service.signIn(address);
    EmailAuth form;
    form.setFlow(EmailAuth::Reset);
    form.sendCode();
    QVERIFY(!form.errors()[EmailAuth::Email].isEmpty() && all.service.requests.empty());
    form.type(EmailAuth::Email, QString("  ") + address);
    // The service makes a code, but the form cannot know it and offers a retry. The retry must not
    // lead to a second code, so emailCodes stays at one.
    all.service.next("POST").loseReply();
    form.sendCode();
    QTRY_VERIFY(!form.busy());
    QCOMPARE(form.sendLabel(), "重试发送验证码");
    form.sendCode();
    QTRY_COMPARE(form.sendLabel(), "60 秒后可重新发送");
    QCOMPARE(all.service.state.emailCodes.size(), 1u);
    all.clock.pass(59s);
    QCOMPARE(form.sendLabel(), "1 秒后可重新发送");
    all.clock.pass(1s);
    QCOMPARE(form.sendLabel(), "发送验证码");

    const auto submit = [&](const char* code) {
      form.type(EmailAuth::Password, password);
      form.type(EmailAuth::Confirmation, password);
      form.type(EmailAuth::Code, code);
      form.submit();
    };
    submit("123456");
    QTRY_VERIFY(!form.busy());
    QCOMPARE(form.message(), CloudFailure("email_code_invalid").message());
    // The reply to the right code is lost, and then a proxy answers 429 in place of the service.
    // Neither tells what became of the reset, so the same input has to be repeatable until the
    // flow is back at Login.
    all.service.next("POST").loseReply();
    submit("000000");
    QTRY_VERIFY(!form.busy());
    all.service.next("POST").answer(ServiceReply::ofProxy(429));
    submit("000000");
    QTRY_VERIFY(!form.busy());
    submit("000000");
    QTRY_COMPARE(form.flow(), EmailAuth::Login);
    QVERIFY(form.message().startsWith("密码已重置") && form.texts()[EmailAuth::Password].isEmpty());

    form.setFlow(EmailAuth::Register);
    form.sendCode();
    QTRY_VERIFY(!form.canSendCode() && !form.busy());
    // A code belongs to the address it was sent to. Once the address changes it no longer counts,
    // and the form says so at once.
    form.type(EmailAuth::Email, "another@home.example");
    submit("000000");
    QCOMPARE(form.message(), "请先获取有效的邮箱验证码。");
    QCOMPARE(all.service.complaints(), QStringList());
  }

  void aClockThatIsAheadKeepsNobodyFromRegistering() {
    Setting all;
    QTRY_VERIFY(all.text("邮箱"));
    EmailAuth form;
    form.setFlow(EmailAuth::Register);
    form.type(EmailAuth::Email, address);
    // The machine runs nine hours ahead of the service. Taken as UTC+8, 03:30 is 19:30Z on the day
    // before; less nine hours that is 10:30Z. So the code has ten minutes left by the service, but
    // lapsed 8 hours 50 minutes ago by the machine, and a comparison with the local clock would
    // turn it down.
    holderOf(cloudTransportProvider).ahead = 9h;
    all.service.next("POST").change([](Json& reply) { reply["expires_at"] = "2025-02-28T10:40:00Z"; });
    form.sendCode();
    QTRY_VERIFY(form.message().startsWith("验证邮件已发送"));
    form.type(EmailAuth::Password, password);
    form.type(EmailAuth::Confirmation, password);
    form.type(EmailAuth::Code, CloudService::emailCode);
    form.submit();
    QTRY_VERIFY(form.message().startsWith("邮箱验证成功"));
  }

  void whatIsWrongIsSaidWhereItIs_data() {
    QTest::addColumn<QString>("email");
    QTest::addColumn<QString>("secret");
    QTest::addColumn<int>("wrong");
    const QString mail = "a@b.example", secret = "twelve signs";
    const auto row = [](const char* name, const QString& email, const QString& secret, int wrong = -1) {
      QTest::newRow(name) << email << secret << wrong;
    };
    row("fine", " A@b.example ", secret);
    row("no dot", "a@b", secret, EmailAuth::Email);
    row("line feed inside", "a@b.example\nc", secret, EmailAuth::Email);
    row("long address", QString(245, 'a') + "@b.example", secret, EmailAuth::Email);
    row("short", mail, "eleven sign", EmailAuth::Password);
    // Six characters, though a QString counts twelve units: the minimum goes by characters.
    row("six emoji are no twelve", mail, QString::fromUtf8("👶👶👶👶👶👶"), EmailAuth::Password);
    row("Chinese", mail, QString(12, u'岚'));
    // A 岚 takes three bytes in UTF-8, so 42 * 3 + 2 = 128 still passes and 43 * 3 = 129 does not.
    // The refused text has fewer characters than the accepted one: bytes decide.
    row("128 bytes", mail, QString(42, u'岚') + "ab");
    row("129 bytes", mail, QString(43, u'岚'), EmailAuth::Password);
  }
  void whatIsWrongIsSaidWhereItIs() {
    QFETCH(const QString, email);
    QFETCH(const QString, secret);
    QFETCH(const int, wrong);
    Setting all;
    QTRY_VERIFY(all.text("邮箱"));
    EmailAuth form;
    const QSignalSpy asked(&form, &EmailAuth::asks);
    form.type(EmailAuth::Email, email);
    form.type(EmailAuth::Password, secret);
    form.submit();
    for (const int field : {EmailAuth::Email, EmailAuth::Password})
      QCOMPARE(form.errors()[field].isEmpty(), field != wrong);
    // Bad input stays in the form: asks is emitted once and no request starts. Good input emits
    // nothing and leaves the form busy.
    QCOMPARE(asked.size(), wrong < 0 ? 0 : 1);
    QCOMPARE(form.busy(), wrong < 0);
    // One keystroke clears the error, although x is no valid value either; judging waits for the
    // next submit.
    if (wrong >= 0) form.type(EmailAuth::Field(wrong), "x");
    QCOMPARE(form.errors().join(""), "");
    QTRY_VERIFY(!form.busy());
  }

  void aCorrectedPasswordIsNotCalledDifferentAnyMore() {
    Setting all;
    QTRY_VERIFY(all.text("邮箱"));
    EmailAuth form;
    form.setFlow(EmailAuth::Register);
    form.type(EmailAuth::Password, "twelve sings");
    form.type(EmailAuth::Confirmation, "twelve signs");
    form.submit();
    QVERIFY(!form.errors()[EmailAuth::Confirmation].isEmpty());
    // The error stands at the confirmation, but typing in the password has to clear it too, since
    // either field can end the difference.
    form.type(EmailAuth::Password, "twelve signs");
    QCOMPARE(form.errors()[EmailAuth::Confirmation], "");
  }

  void theSetupGoesOnOnceSomebodyIsSignedIn() {
    Setting all(true);
    QTRY_VERIFY(all.isAt("邮箱"));
    all.service.signIn(address);
    all.enter(address);
    all.enter(CloudService::password);
    // In setup mode the page closes itself after the sign-in, where otherwise it stays and shows
    // the account. With somebody signed in already, it closes without any input.
    QTRY_VERIFY(all.closed.done());
    QCOMPARE(all.window.routes(), 2u);
    QVERIFY(all.account().verified);
    auto again = CloudAccountScreenState::open(true);
    QTRY_VERIFY(again.done());
  }

  void aPageOpenedAgainShowsWhatOtherMachinesChanged() {
    Setting all;
    all.signIn();
    QTRY_VERIFY(all.says("这个账户还没有云端宝宝档案。"));
    all.window.app.navigator.routes().back()->close();
    const QString baby = "11111111-1111-4111-8111-111111111111";
    // Added after the first page has read an empty list. The new page must not pass that list off
    // as the answer while it asks again.
    all.service.state.babies[baby] = {.id = baby,
                                      .ownerId = all.account().session->accountId,
                                      .name = "豆豆",
                                      .gender = "unknown",
                                      .version = 1};
    CloudAccountScreenState again(false);
    QVERIFY(again.babiesLoading());  // it does not say that there are none
    QTRY_COMPARE(again.babies().size(), 1);
  }

  void otherDevicesAreSignedOut() {
    Setting all;
    auto& window = all.window;
    all.signIn();
    for (const char* name : {"Tablet", "Phone", "Old PC"}) all.service.signIn(address, name);
    all.service.next("GET /v1/auth/sessions").loseRequest();
    window.button("设备与会话")->forceActiveFocus(Qt::TabFocusReason);
    window.press(Qt::Key_Space);
    QTRY_VERIFY(all.says("设备列表暂时无法读取：暂时无法连接，请检查网络后重试。"));
    invalidate(cloudDeviceSessionsProvider);
    QTRY_VERIFY(all.says("Tablet"));
    QVERIFY(all.says("Windows PC（当前设备）"));

    all.service.next("GET /v1/me").delay(5s);
    window.click("验证连接");
    // Leaves time for a wrong redraw: while the check hangs, the account and the device list have
    // to stay in view.
    QTest::qWait(20);
    QVERIFY(all.account().busy && all.says("账户已连接") && all.says("Tablet"));
    all.clock.pass(5s);
    QTRY_VERIFY(!all.account().busy);

    const auto sessions = [&] { return all.service.state.sessions.size(); };
    const auto leave = [&](const QString& name) {
      auto* const row = TestWindow::find(window.view.contentItem(),
                                         [&](QQuickItem* item) { return item->property("title") == name; });
      QVERIFY(row);
      auto* const button =
          TestWindow::find(row, [](QQuickItem* item) { return item->property("tooltip") == "退出此设备"; });
      QVERIFY(button);
      QTRY_VERIFY(button->isEnabled());  // the one before may still be under way
      button->forceActiveFocus(Qt::TabFocusReason);
      window.press(Qt::Key_Return);
      window.app.navigator.routes().back()->close(true);
    };
    all.service.next("POST").delay(5s);
    leave("Tablet");
    QTRY_VERIFY(!window.button("退出其他所有设备")->isEnabled());
    all.clock.pass(5s);
    // There were five: the session of the page, the one signIn opened on the service, and the
    // three devices.
    QTRY_COMPARE(sessions(), 4u);
    QTRY_VERIFY(!all.says("Tablet"));
    // The service ends the session, but the page does not hear of it. The row stays, and asking
    // once more has to make it go.
    all.service.next("POST").loseReply();
    leave("Phone");
    QTRY_COMPARE(sessions(), 3u);
    QVERIFY(all.says("Phone"));  // nobody knows yet
    leave("Phone");
    QTRY_VERIFY(!all.says("Phone"));

    QTRY_VERIFY(window.button("退出其他所有设备"));
    window.click("退出其他所有设备");
    window.app.navigator.routes().back()->close(false);
    QTest::qWait(10);
    QCOMPARE(sessions(), 3u);
    window.click("退出其他所有设备");
    window.app.navigator.routes().back()->close(true);
    QTRY_COMPARE(sessions(), 1u);
    QTRY_VERIFY(!window.button("退出其他所有设备"));
    QCOMPARE(all.service.complaints(), QStringList());
  }

  void aKeyringThatIsUnlockedLateLosesNothing() {
    Setting all;
    all.signIn();
    // Refuses whatever step is tried. With the receipt unreadable nobody knows whether a deletion
    // is pending, so neither the form nor the removal of credentials may be offered.
    all.keyring.refuse = [](auto&) { return true; };
    invalidate(cloudDeletionReceiptProvider);
    invalidate(cloudAccountProvider);
    QTRY_VERIFY(all.window.button("重新读取注销回执"));
    QVERIFY(!all.text("邮箱") && !all.window.button("清除残留登录凭证"));
    all.keyring.refuse = [](auto&) { return false; };
    all.window.click("重新读取注销回执");
    QTRY_VERIFY(all.says("账户待验证"));

    // As a locked one does when nothing but the session is in it.
    all.keyring.refuse = [](const QString& step) { return step.contains("session"); };
    invalidate(cloudAccountProvider);
    QTRY_VERIFY(all.window.button("重新读取账户"));
    all.window.click("重新读取账户");
    QTRY_VERIFY(all.window.button("重新读取账户") && !all.account().session);
    all.keyring.refuse = [](auto&) { return false; };
    all.window.click("重新读取账户");
    QTRY_VERIFY(all.says("账户待验证"));
  }

  void anAccountIsDeletedOnce() {
    Setting all;
    all.signIn();
    cloudAccountDeletionEnabledProvider.set(true);
    QTRY_VERIFY(all.window.button("注销并删除云端账户"));
    all.window.click("注销并删除云端账户");
    QTRY_VERIFY(all.window.button("确认注销"));
    // The service has taken the request, but the page does not know. Until that is settled the
    // form stays away, and the retry repeats the original request.
    all.service.next("POST /v1/account/delete").loseReply();
    all.window.click("确认注销");
    QTRY_VERIFY(all.window.button("重试原注销申请"));
    QVERIFY(!all.text("邮箱") && all.says("注销申请结果待核对"));
    QTRY_VERIFY(!all.account().busy);
    all.window.click("重试原注销申请");
    QTRY_VERIFY(all.says("注销申请已提交"));
    QVERIFY(!all.window.button("重试原注销申请"));
    // It takes two queries until the deletion is reported as finished. The button is pressed when
    // the account is at rest.
    for (int i = 0; i < 2; ++i) {
      QTRY_VERIFY(!all.account().busy);
      all.window.click("查询注销进度");
    }
    QTRY_VERIFY(all.says("云端账户删除已完成") && all.text("邮箱"));
    QCOMPARE(all.service.complaints(), QStringList());
  }
};

QTEST_MAIN(CloudAccountScreenTest)
#include "cloud_account_screen_test.moc"
