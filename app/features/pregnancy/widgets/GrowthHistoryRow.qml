import QtQuick
import Tandri

// One exam of the list.
Item {
    id: root

    required property var row // { id, title, percentile, measures, weight }

    signal remove()

    implicitHeight: texts.height + 25

    Column {
        id: texts
        x: 16
        y: 12
        width: button.x - x - 4
        spacing: 2

        Item {
            width: parent.width
            height: title.height

            TandriText {
                id: title
                width: parent.width - (percentile.text ? percentile.width + 8 : 0)
                text: root.row.title
                weight: 600
                lineFactor: 1.4
            }
            TandriText {
                id: percentile
                anchors.right: parent.right
                anchors.baseline: title.baseline
                text: root.row.percentile
                size: 13
                weight: 700
            }
        }
        TandriText {
            id: measures
            width: parent.width
            text: onOneLine.advanceWidth <= width ? root.row.measures : root.row.measures.replace(" · AC", "\nAC")
            size: 12.5
            lineFactor: 1.45
            color: Theme.palette.textMuted

            TextMetrics {
                id: onOneLine
                font: measures.font
                text: root.row.measures
            }
        }
        TandriText {
            width: parent.width
            text: root.row.weight
            size: 12.5
            lineFactor: 1.45
            color: Theme.palette.textMuted
        }
    }
    TandriIconButton {
        id: button
        anchors.right: parent.right
        anchors.rightMargin: 6
        anchors.verticalCenter: texts.verticalCenter
        icon.name: "delete"
        iconSize: 18
        foreground: Theme.palette.textMuted
        tooltip: qsTr("删除")
        Accessible.description: root.row.title
        onClicked: root.remove()
    }
    TandriDivider {
        x: 16
        y: parent.height - 1
        width: parent.width - x
    }
}
