import QtQuick
import QtQuick.Layouts
import Tandri

// Texts with a picture beside them or, where large texts need the room, above them.
Item {
    id: root

    default property alias texts: column.data
    property alias source: art.source
    property real artWidth: 134
    property real artHeight: 112

    readonly property bool stacked: width < 230 * Theme.textFactor

    implicitHeight: stacked ? column.y + column.implicitHeight : Math.max(artHeight, column.implicitHeight)

    TandriNightArt {
        id: art
        x: (root.width - width) / (root.stacked ? 2 : 1)
        width: root.stacked ? root.artWidth : Math.min(root.width * 0.4, root.artWidth)
        height: root.artHeight
    }
    ColumnLayout {
        id: column
        y: root.stacked ? root.artHeight + 8 : 0
        width: root.stacked ? root.width : art.x - 8
        spacing: 0
    }
}
