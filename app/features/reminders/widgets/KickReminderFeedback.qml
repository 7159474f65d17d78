import QtQuick
import Tandri

// Appears when the reminders to count kicks could not be renewed. A tap tries again.
Item {
    id: root

    property bool inset: false // a card in a list, or else a strip from edge to edge
    property bool failed: status.failed

    visible: failed
    implicitWidth: 400
    implicitHeight: failed ? card.implicitHeight + 2 * card.y : 0

    KickReminderStatus { id: status }

    TapArea {
        id: card
        y: root.inset ? 8 : 0
        width: root.width
        implicitHeight: texts.height + 24
        radius: root.inset ? 20 : 0
        color: Theme.palette.tertiarySoft
        borderColor: Theme.palette.border
        ringInset: 3
        text: title.text + " " + detail.text
        onClicked: status.retry()

        TandriIcon {
            x: 16
            anchors.verticalCenter: parent.verticalCenter
            name: "notifications_off"
            size: 20
            color: Theme.palette.tertiary
        }
        Column {
            id: texts
            x: 46
            width: parent.width - x - 44
            anchors.verticalCenter: parent.verticalCenter
            spacing: 2

            LiveText {
                id: title
                width: parent.width
                text: qsTr("胎动通知未能更新")
                size: 13
                weight: 600
            }
            LiveText {
                id: detail
                width: parent.width
                text: qsTr("已保存的资料不受影响，点此重试。")
                size: 12
                lineFactor: 1.4
                color: Theme.palette.textMuted
            }
        }
        TandriIcon {
            x: parent.width - 36
            anchors.verticalCenter: parent.verticalCenter
            name: "refresh"
            size: 20
            color: Theme.palette.tertiary
        }
    }
}
