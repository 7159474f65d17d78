import QtQuick
import QtQuick.Layouts
import Tandri

// How the workspace stands, and the button that brings it in step.
Column {
    id: root

    required property CloudSyncScreenState screen

    component Count: HeroStat {
        property int count
        value: AppText.fill(qsTr("{0} 条"), [count])
    }
    component Note: LiveText {
        width: parent?.width ?? 0
        visible: text
        size: 13
        lineFactor: 1.5
        color: Theme.palette.textMuted
    }

    property bool lasting: false // a run has gone on for some time

    signal review() // of what waits for the user

    Layout.fillWidth: true
    spacing: 12

    Timer {
        interval: 3000
        running: root.screen.syncing
        onRunningChanged: root.lasting = !running && root.screen.syncing
    }

    TandriCompactHeader {
        width: parent.width
        eyebrow: qsTr("安心留存")
        title: root.screen.enabled ? qsTr("云端同步已开启") : qsTr("云端同步已暂停")
        subtitle: root.lasting && root.screen.syncing ? qsTr("同步仍在继续，可以先离开此页。") : qsTr("记录的去处，由你决定。")
        cardColor: Theme.palette.secondarySoft
        footer: HeroStatRow {
            Count {
                label: qsTr("待同步")
                count: root.screen.pending
            }
            Count {
                label: qsTr("冲突")
                count: root.screen.conflicts
                tappable: count > 0
                onTap: root.review()
            }
            Count {
                label: qsTr("受阻")
                count: root.screen.blocked
                tappable: count > 0
                onTap: root.review()
            }
        }
    }
    Item { // keeps its place: what is below must not move under the mouse
        width: parent.width
        height: 6

        TandriProgress {
            width: parent.width
            visible: root.screen.syncing
            semanticLabel: qsTr("正在处理同步")
        }
    }
    Note { text: root.screen.recovering ? qsTr("正在重新核对云端记录。本机内容已保留，家庭记录暂时隐藏。") : "" }
    Flow { // how it ended stands beside the button: that must not move away from who tries again
        width: parent.width
        spacing: 16

        TandriFilledButton {
            id: button
            enabled: root.screen.enabled && !root.screen.syncing
            icon.name: "sync"
            text: root.screen.syncing ? qsTr("正在同步") : qsTr("立即同步")
            onClicked: root.screen.sync()
        }
        Note {
            readonly property real room: parent.width - button.width - parent.spacing

            width: room < 180 ? parent.width : room
            height: Math.max(implicitHeight, button.height)
            verticalAlignment: Text.AlignVCenter
            opacity: root.screen.syncing ? 0 : 1 // it keeps its place
            text: root.screen.message
        }
    }
}
