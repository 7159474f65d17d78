import QtQuick
import QtQuick.Layouts
import Tandri

// One session of the history.
SwipeAway {
    id: root

    required property var row // { id, time, details, kicks, reached }

    signal deleteAsked()

    joined: (Positioner.isFirstItem ? 0 : Qt.TopEdge) | (Positioner.isLastItem ? 0 : Qt.BottomEdge)
    Keys.onDeletePressed: event => { if (!event.isAutoRepeat) deleteAsked() }

    TandriRow {
        title: root.row.time
        subtitle: root.row.details
        leading: CareTile {
            asset: root.row.reached ? "assets/icons/baby/success_check.png" : ""
            semanticLabel: root.row.reached ? qsTr("完成目标") : ""
            color: root.row.reached ? Theme.palette.secondarySoft : Theme.palette.primarySoft

            TandriText {
                anchors.centerIn: parent
                visible: !root.row.reached
                text: root.row.kicks
                size: 15
                weight: 800
                color: Theme.palette.primary
                Accessible.ignored: true
            }
        }
        trailing: RowLayout {
            spacing: 4

            TandriText {
                Layout.fillWidth: true
                visible: root.row.reached && root.width >= 300 * Theme.textFactor // the tile says it too
                text: visible ? qsTr("完成目标") : ""
                size: 12
                weight: 600
                horizontalAlignment: Text.AlignRight
                color: Theme.palette.secondary
                Accessible.ignored: true
            }
            TandriIconButton {
                Layout.rightMargin: -8
                icon.name: "delete"
                iconSize: 18
                ringInset: 3
                foreground: Qt.alpha(Theme.palette.textMuted, hovered || visualFocus ? 1 : 0.6)
                tooltip: qsTr("删除")
                Accessible.description: root.row.time + " " + root.row.details
                onClicked: root.deleteAsked()
            }
        }
    }
}
