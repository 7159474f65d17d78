// Files are chosen in the desktop's own dialog, or in ours where it has none.
#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QtTest>

#include "support/job_result.h"
#include "support/test_bus.h"
#include "support/test_window.h"
#include "ui/dialogs/choose_files.h"

static const FileQuestion photos{"选择照片", "照片", {"image/png", "image/jpeg"}, true};

// The portal of a desktop. Its dialog closes at once.
class Portal : public QObject {
  Q_OBJECT
  Q_CLASSINFO("D-Bus Interface", "org.freedesktop.portal.FileChooser")

 public:
  // A connection of its own by name, so the portal is another client on the bus than the program
  // that asks it.
  explicit Portal(const QString& address) : bus(QDBusConnection::connectToBus(address, "portal")) {
    // The object comes before the name: whoever sees the name on the bus can call it at once.
    bus.registerObject("/org/freedesktop/portal/desktop", this, QDBusConnection::ExportAllSlots);
    bus.registerService("org.freedesktop.portal.Desktop");
  }
  // Gives the name of the connection free for the next portal.
  ~Portal() override { QDBusConnection::disconnectFromBus("portal"); }

  uint result = 0;
  QStringList uris;
  QString title;
  QVariantMap options;

 public slots:
  QDBusObjectPath OpenFile(const QString&, const QString& asked, const QVariantMap& how,
                           const QDBusMessage& call) {
    title = asked;
    options = how;
    // The path follows from the caller and its token: ":1.42" with the token "t" gives
    // ".../request/1_42/t". The caller can thus listen there before it calls, and has to, as the
    // answer is sent first.
    const QString request = "/org/freedesktop/portal/desktop/request/" +
                            call.service().mid(1).replace('.', '_') + "/" + how["handle_token"].toString();
    auto response = QDBusMessage::createSignal(request, "org.freedesktop.portal.Request", "Response");
    bus.send(response << result << QVariantMap{{"uris", uris}});  // before the call returns
    return QDBusObjectPath(request);
  }

 private:
  QDBusConnection bus;
};

class ChooseFilesTest : public QObject {
  Q_OBJECT

 private slots:
  void theDesktopsDialogIsAsked() {
    Portal portal(address);
    // Names are decoded once, so "%252" becomes "%2" and not a further character. What is no local
    // file has to be left out.
    portal.uris = {"file:///home/%E8%B1%86/1%252.jpg", "file:///b.png", "http://elsewhere/c.png"};
    TestWindow w("Item { property var screen }");
    QCOMPARE(resultOf(chooseFiles(photos)), QStringList({"/home/豆/1%2.jpg", "/b.png"}));
    QCOMPARE(portal.title, "选择照片");
    QCOMPARE(portal.options["multiple"], true);
    // A list of filters, each a name with a list of pairs of a number and a text.
    QCOMPARE(portal.options["filters"].value<QDBusArgument>().currentSignature(), "a(sa(us))");
    // Any result but 0 means that nothing was chosen. The uris are still sent, so the empty list
    // comes from the result alone.
    portal.result = 1;
    QCOMPARE(resultOf(chooseFiles(photos)), QStringList());
    // Still the two pages of the window: no dialog of ours was left open.
    QCOMPARE(w.routes(), 2);
  }

  void withoutAPortalOurOwnDialogOpens() {
    const QTemporaryDir home;
    // Set before the question, so that our dialog starts from this home and not from the user's.
    qputenv("HOME", QFile::encodeName(home.path()));
    QVERIFY(QDir(home.path()).mkpath("Pictures/2025"));
    // One file of another type, which must stay hidden, and one whose ending is in capitals, which
    // must not.
    for (const char* name : {"Pictures/a.png", "Pictures/notes.txt", "Pictures/2025/b.JPG"})
      QVERIFY(QFile(home.filePath(name)).open(QFile::WriteOnly));

    TestWindow w("Item { property var screen }");
    const auto chosen = chooseFiles(photos);
    QTRY_VERIFY(w.button("a.png"));
    // Nothing can be confirmed before something is chosen.
    QVERIFY(!w.button("notes.txt") && !w.button("选择")->isEnabled());
    // The choice has to survive the way into another folder, where a second file is added with the
    // keyboard. The answer keeps the order of choosing.
    w.click("a.png");
    w.click("2025");
    QTRY_VERIFY(w.button("b.JPG"));
    w.button("b.JPG")->forceActiveFocus();
    w.press(Qt::Key_Space);
    w.click("选择 2 个");
    QCOMPARE(resultOf(chosen),
             QStringList({home.filePath("Pictures/a.png"), home.filePath("Pictures/2025/b.JPG")}));

    const auto taken = chooseFiles(photos);
    QTRY_VERIFY(w.button("b.JPG"));
    // A double click chooses and confirms in one, without the button.
    w.doubleClick("b.JPG");
    QCOMPARE(resultOf(taken), QStringList(home.filePath("Pictures/2025/b.JPG")));

    const auto given = chooseFiles(photos);
    QTRY_VERIFY(w.button("b.JPG"));  // where the last one was found
    // Escape closes the dialog and answers with nothing.
    w.press(Qt::Key_Escape);
    QCOMPARE(resultOf(given), QStringList());
  }

 private:
  TestBus bus;
  // Stands behind bus, since members are made in this order and the address comes from the started
  // bus.
  const QString address = bus.start();
};

QTEST_MAIN(ChooseFilesTest)
#include "choose_files_test.moc"
