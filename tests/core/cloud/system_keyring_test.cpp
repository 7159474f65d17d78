/*
 * Drives a DeviceCredentialVault against a real gnome-keyring-daemon that runs as a child process.
 * The tests depend on their order: the first runs while no bus can be reached, the second starts
 * the bus and the daemon, and the third needs both still running. Beside the vault, ask() and
 * unlock() talk to the daemon directly over D-Bus, to bring about the states in which the vault is
 * then tried.
 */
#include <sys/prctl.h>

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusConnectionInterface>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVariant>
#include <QProcess>
#include <QtTest>
#include <csignal>

#include "core/cloud/secure_store.h"
#include "support/job_result.h"
#include "support/test_app.h"
#include "support/test_bus.h"

using namespace std::chrono_literals;

// A real keyring on a bus of its own, with folders of its own.
class SystemKeyringTest : public QObject {
  Q_OBJECT

 private slots:
  // The daemon inherits this environment, so it has to be set before startKeyring().
  void initTestCase() {
    for (const char* place :
         {"HOME", "XDG_DATA_HOME", "XDG_CONFIG_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR"})
      qputenv(place, folder.path().toUtf8());
    for (const char* desktop : {"DISPLAY", "WAYLAND_DISPLAY", "XDG_CURRENT_DESKTOP", "DESKTOP_SESSION",
                                "GNOME_DESKTOP_SESSION_ID", "KDE_FULL_SESSION", "GNOME_KEYRING_CONTROL"})
      qunsetenv(desktop);  // nobody is asked for a password
    // Nothing listens at this path, so the first test meets a session bus that cannot be reached.
    qputenv("DBUS_SESSION_BUS_ADDRESS", "unix:path=" + folder.path().toUtf8() + "/none");
  }
  void cleanupTestCase() {
    keyring.terminate();
    keyring.waitForFinished();
  }

  void withoutAKeyringNothingIsKept() {
    const Container container;
    // A read has to fail here too: an empty answer would look the same as a secret that was never
    // stored.
    QCOMPARE(codeOf(vault.read()), failed);
    QCOMPARE(codeOf(vault.write("text")), failed);
    QCOMPARE(codeOf(vault.remove()), failed);
  }

  void aSecretIsNeverTakenForGone() {
    bus.start();
    startKeyring();

    const Container container;
    QVERIFY(holderOf(secureStoreProvider).exists());
    // Characters beyond ASCII, quotes and a final line break would show a wrong encoding or a
    // trimmed text.
    const QString text = "{\"岚\":\"栖\"}\n";
    QCOMPARE(resultOf(vault.read()), std::nullopt);
    // Removing what is not there counts as done, not as a failure.
    QCOMPARE(codeOf(vault.remove()), "");
    resultOf(vault.write("old"));
    resultOf(vault.write(text));
    QCOMPARE(resultOf(vault.read()), text);
    QCOMPARE(resultOf(DeviceCredentialVault{"tandri.other"}.read()), std::nullopt);

    // The item still exists but cannot be read, so the answer must be a failure and not
    // std::nullopt.
    ask("Lock", {QVariant::fromValue(QList{collection})});
    QCOMPARE(codeOf(vault.read()), failed);
    QCOMPARE(codeOf(vault.remove()), failed);
    QCOMPARE(codeOf(vault.write("new")), failed);
    QCOMPARE(resultOf(DeviceCredentialVault{"tandri.other"}.read()), std::nullopt);  // it was never there

    // The old text must be back, which shows that the refused remove and write changed nothing.
    unlock();
    QCOMPARE(resultOf(vault.read()), text);
    resultOf(vault.remove());
    QCOMPARE(resultOf(vault.read()), std::nullopt);
    QCOMPARE(codeOf(vault.write("")), failed);  // QtKeychain gives an empty text when KWallet fails
  }

  // The same vault object writes to one daemon and reads from the next, which finds the secret in
  // the shared data folder.
  void oneThatIsStartedAgainIsUsedAgain() {
    const Container container;
    resultOf(vault.write("text"));
    keyring.terminate();
    QVERIFY(keyring.waitForFinished());

    auto desktop = QDBusConnection::sessionBus();
    // The test owns the service name for a moment, so the signal comes from the name's owner. It
    // must give the name up again before startKeyring(), since the daemon needs it.
    QVERIFY(desktop.registerService("org.freedesktop.secrets"));
    auto news = QDBusMessage::createSignal("/org/freedesktop/secrets", "org.freedesktop.Secret.Service",
                                           "CollectionCreated");  // as KeePassXC begins
    news << QVariant::fromValue(collection);
    QVERIFY(desktop.send(news));
    QVERIFY(desktop.unregisterService("org.freedesktop.secrets"));

    startKeyring();
    QCOMPARE(resultOf(vault.read()), "text");
  }

 private:
  void startKeyring() {
    QFile typed(folder.filePath("password"));
    QVERIFY(typed.open(QFile::WriteOnly) && typed.write(password) > 0);
    // Closing writes out the buffer, so the daemon finds the whole password on its standard input.
    typed.close();
    keyring.setStandardInputFile(typed.fileName());
    keyring.setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGTERM); });  // also when the test crashes
    keyring.start("gnome-keyring-daemon", {"--foreground", "--unlock", "--components=secrets"});
    const auto names = QDBusConnection::sessionBus().interface();
    QTRY_VERIFY_WITH_TIMEOUT(names->isServiceRegistered("org.freedesktop.secrets"), patience);
    // A registered name is not enough: the tests lock and unlock this collection, so it must be
    // the default one first.
    QTRY_COMPARE_WITH_TIMEOUT(ask("ReadAlias", {"default"}).value(0).value<QDBusObjectPath>(), collection,
                              patience);
  }

  // An error is logged and not thrown. Callers take results with value(), which gives an invalid
  // QVariant when the reply is too short, so startKeyring() can ask repeatedly until the
  // collection is there.
  static QVariantList ask(const QString& method, const QVariantList& arguments,
                          const QString& interface = "org.freedesktop.Secret.Service") {
    auto question = QDBusMessage::createMethodCall("org.freedesktop.secrets", "/org/freedesktop/secrets",
                                                   interface, method);
    question.setArguments(arguments);
    const auto reply = QDBusConnection::sessionBus().call(question, QDBus::Block, patience);
    if (reply.type() == QDBusMessage::ErrorMessage) qInfo() << method << reply.errorMessage();
    return reply.arguments();
  }

  void unlock() {
    const auto session = ask("OpenSession", {"plain", QVariant::fromValue(QDBusVariant(""))}).value(1);
    QDBusArgument secret;
    secret.beginStructure();
    // The session is a plain one, so the parameters stay empty and the password goes as it is.
    secret << session.value<QDBusObjectPath>() << QByteArray() << password << QString("text/plain");
    secret.endStructure();
    ask("UnlockWithMasterPassword", {QVariant::fromValue(collection), QVariant::fromValue(secret)},
        "org.gnome.keyring.InternalUnsupportedGuiltRiddenInterface");
  }

  static constexpr int patience = 60000;  // for a busy machine
  const DeviceCredentialVault vault{"tandri.test"};
  const QString failed = "secure_storage_failed";
  const QTemporaryDir folder;
  const QByteArray password = "of the test";
  const QDBusObjectPath collection{"/org/freedesktop/secrets/collection/login"};
  TestBus bus;
  QProcess keyring;
};

QTEST_MAIN(SystemKeyringTest)
#include "system_keyring_test.moc"
