#include "core/runtime/companion_bridge.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QtTest>

class CompanionBridgeTest : public QObject {
  Q_OBJECT

 private slots:
  void anActionIsToldOnceItsCallIsAnswered() {
    QProcess bus;
    bus.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
    QVERIFY(bus.waitForReadyRead());
    const auto address = bus.readLine().trimmed();
    qputenv("DBUS_SESSION_BUS_ADDRESS", address);

    TandriCompanionBridge bridge;
    const QSignalSpy asked(&bridge, &TandriCompanionBridge::actionAsked);
    auto companion = QDBusConnection::connectToBus(address, "companion");
    const auto call = [&](const QVariant& argument) {
      auto message = QDBusMessage::createMethodCall("tandri.companion", "/tandri/companion",
                                                    "tandri.companion", "performAction");
      return companion.call(message << argument, QDBus::BlockWithGui).type();
    };
    QCOMPARE(call("count_ten"), QDBusMessage::ReplyMessage);
    QCOMPARE(call(""), QDBusMessage::ReplyMessage);
    QCOMPARE(call(10), QDBusMessage::ErrorMessage);
    QTRY_COMPARE(asked.size(), 1);
    QCOMPARE(asked[0][0], "count_ten");

    bus.terminate();
    bus.waitForFinished();
  }
};

QTEST_MAIN(CompanionBridgeTest)
#include "companion_bridge_test.moc"
