/*
 * Calls the bridge over a test bus from a client connection of its own. An action has to be
 * answered on the bus and told by a signal, and synced shortcuts have to be readable as a D-Bus
 * property.
 */
#include "core/runtime/companion_bridge.h"

#include <QDBusArgument>
#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusVariant>
#include <QtTest>

#include "support/test_bus.h"

class CompanionBridgeTest : public QObject {
  Q_OBJECT

 private slots:
  void anActionIsToldOnceItsCallIsAnswered() {
    TestBus bus;
    const QString address = bus.start();

    TandriCompanionBridge bridge;
    const QSignalSpy asked(&bridge, &TandriCompanionBridge::actionAsked);
    auto companion = QDBusConnection::connectToBus(address, "companion");
    // The bridge lives in this same thread, so the wait must keep the event loop running; with a
    // plain block nobody could answer.
    const auto call = [&](const QVariant& argument) {
      auto message = QDBusMessage::createMethodCall("tandri.companion", "/tandri/companion",
                                                    "tandri.companion", "performAction");
      return companion.call(message << argument, QDBus::BlockWithGui).type();
    };
    QCOMPARE(call("count_ten"), QDBusMessage::ReplyMessage);
    QCOMPARE(call(""), QDBusMessage::ReplyMessage);
    QCOMPARE(call(10), QDBusMessage::ErrorMessage);
    // Three calls give one signal: the empty text is answered but asks for nothing, and the number
    // is refused.
    QTRY_COMPARE(asked.size(), 1);
    QCOMPARE(asked[0][0], "count_ten");

    bridge.syncShortcuts({{"new_memory", "写一段回忆", "", "book.closed.fill"}});
    auto message = QDBusMessage::createMethodCall("tandri.companion", "/tandri/companion",
                                                  "org.freedesktop.DBus.Properties", "Get");
    const auto answer = companion.call(message << "tandri.companion" << "shortcuts", QDBus::BlockWithGui);
    // Get wraps the value in a variant, and the list and its maps arrive still packed, hence a
    // cast for each level.
    const auto shortcuts =
        qdbus_cast<QVariantList>(answer.arguments().value(0).value<QDBusVariant>().variant());
    QCOMPARE(shortcuts.size(), 1);
    QCOMPARE(qdbus_cast<QVariantMap>(shortcuts[0])["title"], "写一段回忆");
  }
};

QTEST_MAIN(CompanionBridgeTest)
#include "companion_bridge_test.moc"
