/*
 * Signs in to a simulated cloud service and checks what the window does when the program goes to
 * the background, comes back or loses its session. A cover named lock may be there only while the
 * program is away and something of the cloud is in use. For the lost session, the service forgets
 * its sessions and an ordinary request finds out. AppLifecycle is shared by the whole process, so
 * each SignedIn puts it back in the foreground at its end.
 */
#include <QtTest>

#include "cloud/service_transport.h"
#include "cloud/test_account.h"
#include "core/runtime/app_lifecycle.h"
#include "core/theme/kindova_theme.h"
#include "features/profile/providers/app_mode_provider.h"
#include "support/test_keyring.h"
#include "support/test_window.h"

// A page with a field and something to click, in a program that somebody has signed in to.
struct SignedIn {
  SignedIn() {
    goOnline(service);
    // qFatal ends the run; a failed QVERIFY would only return from the constructor, and the test
    // would go on signed out.
    if (const auto account = signIn(service); !account.usable())
      qFatal("not signed in: %s", qUtf8Printable(account.message ? account.message() : "?"));
  }
  ~SignedIn() { AppLifecycle::instance().setForeground(true); }

  // Events are handled before it returns, so the cover can be looked for at once. comeBack() does
  // not do that, which lets a test act in the first moment after the return.
  void leave() {
    AppLifecycle::instance().setForeground(false);
    QCoreApplication::processEvents();
  }
  void comeBack() { AppLifecycle::instance().setForeground(true); }
  bool locked() const {
    return TestWindow::find(window.view.contentItem(),
                            [](auto* item) { return item->property("name") == "lock"; });
  }

  void open(const QStringList& names) {
    for (const QString& name : names)
      window.app.navigator.push(std::make_unique<TestPageState>(), {.name = name});
    QTest::qWait(1);
  }
  QStringList pages() const {
    QStringList names;
    for (const Route* route : window.app.navigator.routes())
      if (!route->name.isEmpty()) names += route->name;
    return names;
  }
  // The page on top has the keyboard.
  QString typed(Qt::Key key) {
    // With nothing in focus the text is empty, so a page that lost the keyboard fails the
    // comparison.
    window.press(key);
    auto* const field = window.view.activeFocusItem();
    return field ? field->property("text").toString() : QString();
  }

  CloudService service;
  TestWindow window{R"(
    Item {
        required property var screen
        TextInput { focus: true; width: 100; height: 20 }
        MouseArea {
            property int clicks
            anchors.fill: parent
            anchors.topMargin: 20
            onClicked: ++clicks
        }
    })"};
  const TestKeyring keyring;
};

class CloudLifecycleTest : public QObject {
  Q_OBJECT

 private slots:
  void onlyTheCloudIsCovered_data() {
    QTest::addColumn<bool>("cloudMode");
    QTest::addColumn<QStringList>("pages");
    QTest::addColumn<bool>("covered");
    // Having /cloud/ somewhere in the name does not make a page one of the cloud's.
    QTest::newRow("local") << false << QStringList{"/journal/cloud/"} << false;
    QTest::newRow("local, with the account page open") << false << QStringList{"/cloud/account"} << true;
    QTest::newRow("cloud") << true << QStringList() << true;
  }
  void onlyTheCloudIsCovered() {
    QFETCH(bool, cloudMode);
    QFETCH(QStringList, pages);
    QFETCH(bool, covered);
    SignedIn program;
    if (cloudMode) holderOf(appModeProvider).save({.scope = newCloudID()});
    program.open(pages);
    const auto asked = program.service.requests.size();
    program.leave();
    QCOMPARE(program.locked(), covered);
    program.comeBack();
    QVERIFY(!program.locked());
    QTest::qWait(1);
    QCOMPARE(program.service.requests.size() - asked, covered ? 1u : 0u);  // is the session still good?

    // Without a session there is nothing to cover, not even in cloud mode.
    holderOf(cloudAccountProvider).logout();
    settledAccount();
    program.leave();
    QVERIFY(!program.locked());
  }

  void writingGoesOnWhereItWas() {
    SignedIn program;
    program.open({"/cloud/journal"});
    program.typed(Qt::Key_A);
    program.typed(Qt::Key_C);
    // The cursor now stands between a and c, so abc at the end shows that text, cursor and focus
    // all survived.
    program.window.press(Qt::Key_Left);
    bool seen = false;
    connect(&AppLifecycle::instance(), &AppLifecycle::left, &program.window.view, [&] {
      seen = program.window.view.activeFocusItem()->isVisible();  // what is unsaved can still be asked for
    });
    program.leave();
    QVERIFY(seen);
    QVERIFY(!program.window.view.activeFocusItem()->isVisible());
    program.comeBack();
    QCOMPARE(program.typed(Qt::Key_B), "abc");
  }

  void comingBackPressesNothing() {
    SignedIn program;
    program.open({"/cloud/journal"});
    const auto clicks = [&] {
      program.window.clickAt({200, 200});
      return TestWindow::find(program.window.view.contentItem(),
                              [](auto* item) { return item->property("clicks").isValid(); })
          ->property("clicks");
    };
    program.leave();
    program.comeBack();
    // The first click after the return is swallowed. QTRY_VERIFY then clicks again at each try, so
    // the count need only leave zero.
    QCOMPARE(clicks(), 0);
    QTRY_VERIFY(clicks() != 0);
  }

  void pagesCloseWithTheirSession_data() {
    QTest::addColumn<QStringList>("open");
    QTest::addColumn<QStringList>("left");
    // Pages are listed from the bottom up. All from the lowest cloud page upwards close, except an
    // account page in that lowest place. In the second row /cloud/sync is the lowest, so
    // /cloud/account above it goes too and /notes remains. /photo goes in the first row but stays
    // in the third, where no cloud page lies under it.
    QTest::newRow("the account page stays")
        << QStringList{"/cloud/account", "/cloud/sync", "/photo"} << QStringList{"/cloud/account"};
    QTest::newRow("unless it is not the lowest")
        << QStringList{"/notes", "/cloud/sync", "/cloud/account"} << QStringList{"/notes"};
    QTest::newRow("others stay") << QStringList{"/notes", "/photo"} << QStringList{"/notes", "/photo"};
  }
  void pagesCloseWithTheirSession() {
    QFETCH(QStringList, open);
    QFETCH(QStringList, left);
    SignedIn program;
    program.open(open);
    // A check that finds the session good must close nothing.
    holderOf(cloudAccountProvider).verify();
    settledAccount();
    QCOMPARE(program.pages(), open);

    // With so long a duration, a page that left by animation would still be closing when the
    // search at the end runs.
    KindovaTheme::instance().duration = 60'000;  // nobody sees them go
    program.service.state.sessions.clear();
    read(cloudDeviceSessionsProvider);  // whichever request hears of it
    QTRY_COMPARE(program.pages(), left);
    QTRY_VERIFY(!settledAccount().session);
    QVERIFY(!program.locked());
    QCOMPARE(program.typed(Qt::Key_A), "a");
    QCOMPARE(TestWindow::find(program.window.view.contentItem(),
                              [](auto* item) {
                                const auto* route = item->property("route").template value<Route*>();
                                return route && route->closing();
                              }),
             nullptr);
  }
};

QTEST_MAIN(CloudLifecycleTest)
#include "cloud_lifecycle_test.moc"
