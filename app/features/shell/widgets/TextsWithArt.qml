import QtQuick
import QtQuick.Layouts
import Tandri

// Texts with a picture beside them or, where large texts need the room, above them.
GridLayout {
    id: root

    default property alias texts: column.data
    property alias source: art.source
    property real artWidth: 134
    property real artHeight: 112

    readonly property bool stacked: width < 230 * Theme.textFactor

    columnSpacing: 8
    rowSpacing: 8

    ColumnLayout {
        id: column
        Layout.row: root.stacked ? 1 : 0
        Layout.fillWidth: true
        Layout.alignment: Qt.AlignTop
        spacing: 0
    }
    TandriNightArt {
        id: art
        Layout.row: 0
        Layout.column: root.stacked ? 0 : 1
        Layout.preferredWidth: root.stacked ? root.artWidth : Math.min(root.width * 0.4, root.artWidth)
        Layout.preferredHeight: root.artHeight
        Layout.alignment: root.stacked ? Qt.AlignHCenter : Qt.AlignTop
    }
}
