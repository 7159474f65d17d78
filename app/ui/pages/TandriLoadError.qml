import QtQuick
import Tandri

// Stands in for what could not be read. Where it cannot be read again, `enabled` is false.
CentredNotice {
    id: root

    property string message
    property bool damaged: false // so is the file of the records: the message says that instead
    property string retryLabel: qsTr("重新读取")

    signal retry()

    Rectangle {
        anchors.horizontalCenter: parent.horizontalCenter
        width: 52
        height: 52
        radius: 26
        color: Theme.palette.primarySoft

        TandriIcon {
            anchors.centerIn: parent
            name: "refresh"
            color: Theme.palette.primary
        }
    }
    LiveText {
        width: parent.width
        above: 16
        text: root.damaged ? qsTr("记录文件已损坏") : root.message
        size: 17
        weight: 600
        horizontalAlignment: Text.AlignHCenter
    }
    TandriText {
        width: parent.width
        above: 8
        below: 20
        text: root.damaged ? file.details : qsTr("可以重新读取，或稍后再试。")
        size: 13
        lineFactor: 1.6
        color: Theme.palette.textMuted
        horizontalAlignment: Text.AlignHCenter
    }
    TandriOutlinedButton {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(implicitWidth, parent.width)
        icon.name: "refresh"
        iconSize: 18
        text: root.retryLabel
        onClicked: root.retry()
    }
    TandriTextButton {
        anchors.horizontalCenter: parent.horizontalCenter
        width: Math.min(implicitWidth, parent.width)
        visible: root.damaged
        text: qsTr("保留原文件，开始新的记录")
        onClicked: file.beginAnew()
    }
    DamagedRecords { id: file }
}
