import QtQuick
import Tandri

// The card of a short message, with an action or a pill at its end.
Rectangle {
    id: root

    property string text
    property string action
    property string pill
    property bool closable: false // it stays, and whoever does not want it needs a way to say so

    signal run()
    signal close()

    implicitWidth: 420
    implicitHeight: 32 + Math.max(message.height, root.pill ? pillButton.height : 0)
    radius: 14
    color: Theme.palette.background
    border.color: Theme.palette.borderStrong
    Accessible.role: Accessible.Notification
    Accessible.name: text
    Accessible.ignored: !enabled

    TandriText {
        id: message
        x: 16
        width: parent.width - 32 - (root.action ? root.width - actionButton.x - 12 : 0) - (root.pill ? pillButton.width + 10 : 0)
        anchors.verticalCenter: parent.verticalCenter
        text: root.text
        color: Qt.alpha(Theme.palette.text, 0.9)
        Accessible.ignored: true
    }
    TandriTextButton {
        id: actionButton
        anchors.right: parent.right
        anchors.rightMargin: root.closable ? closeButton.width : 4
        anchors.verticalCenter: parent.verticalCenter
        visible: text
        text: root.action
        labelWeight: 600
        onClicked: root.run()
    }
    TandriIconButton {
        id: closeButton
        anchors.right: parent.right
        anchors.verticalCenter: parent.verticalCenter
        visible: root.closable
        icon.name: "close"
        foreground: Theme.palette.textMuted
        tooltip: qsTr("关闭", "a sheet")
        onClicked: root.close()
    }
    TandriTextButton {
        id: pillButton
        anchors.right: parent.right
        anchors.rightMargin: 16
        anchors.verticalCenter: parent.verticalCenter
        visible: text
        text: root.pill
        labelSize: 13
        labelWeight: 700
        color: Theme.palette.primarySoft
        borderColor: Qt.alpha(Theme.palette.primary, 0.2)
        radius: height / 2
        minimumHeight: 32
        horizontalPadding: 14
        verticalPadding: 6
        onClicked: root.run()
    }
}
