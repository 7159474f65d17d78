import QtQuick
import QtQuick.Layouts
import Tandri

// One exam of the list.
Item {
    id: root

    required property var row // { id, title, percentile, measures, weight }

    signal remove()

    implicitHeight: texts.implicitHeight + 25

    RowLayout {
        x: 16
        width: parent.width - 22
        height: parent.height - 1
        spacing: 4

        ColumnLayout {
            id: texts
            Layout.fillWidth: true
            spacing: 2

            RowLayout {
                spacing: 8

                TandriText {
                    Layout.fillWidth: true
                    text: root.row.title
                    weight: 600
                    lineFactor: 1.4
                }
                TandriText {
                    visible: text
                    text: root.row.percentile
                    size: 13
                    weight: 700
                }
            }
            TandriText {
                id: measures
                Layout.fillWidth: true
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
                Layout.fillWidth: true
                text: root.row.weight
                size: 12.5
                lineFactor: 1.45
                color: Theme.palette.textMuted
            }
        }
        TandriIconButton {
            icon.name: "delete"
            iconSize: 18
            foreground: Theme.palette.textMuted
            tooltip: qsTr("删除")
            Accessible.description: root.row.title
            onClicked: root.remove()
        }
    }
    TandriDivider {
        x: 16
        y: parent.height - 1
        width: parent.width - x
    }
}
