import QtQuick
import QtQuick.Layouts
import Tandri

// Stands below the pages while the user has something to do so that the sync goes on. Else it takes no room.
Item {
    id: root

    readonly property bool reviews: summary.task === CloudSyncSummary.Review
    readonly property color accent: reviews ? Theme.palette.tertiary : Theme.palette.textMuted

    visible: implicitHeight > 0
    implicitHeight: summary.task === CloudSyncSummary.Nothing ? 0 : row.height + 17

    CloudSyncSummary { id: summary }

    TapArea {
        anchors.fill: parent
        color: Theme.palette.background
        ringInset: 3
        text: title.text + "\n" + details.text
        onClicked: summary.open()
        Behavior on color { ColorAnimation { duration: Theme.duration } }
    }
    TandriDivider { width: parent.width }
    RowLayout {
        id: row
        x: 16
        y: 9
        width: parent.width - 32
        spacing: 10

        TandriIcon {
            name: root.reviews ? "info" : summary.task === CloudSyncSummary.Resume ? "cloud_off" : "lock"
            size: 20
            color: root.accent
        }
        Column {
            Layout.fillWidth: true

            LiveText {
                id: title
                width: parent.width
                text: root.reviews ? qsTr("同步需要处理")
                    : summary.task === CloudSyncSummary.Resume ? qsTr("自动同步已暂停") : qsTr("请登录原账户继续同步")
                size: 12.5
                weight: 600
                color: root.accent
            }
            LiveText {
                id: details
                objectName: "beginning" // a tap shows the rest
                width: parent.width
                text: summary.details
                size: 11.5
                lineFactor: 1.4
                maximumLineCount: 2
                color: Theme.palette.textMuted
            }
        }
        TandriIcon {
            Layout.leftMargin: -2
            name: "chevron_right"
            size: 18
            color: Theme.palette.textMuted
        }
    }
}
