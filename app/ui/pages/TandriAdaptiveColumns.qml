import QtQuick
import QtQuick.Layouts
import Tandri

// Two columns side by side where there is room, else one above the other.
Item {
    id: root

    Layout.fillWidth: true

    property alias primary: first.item
    property alias secondary: second.item

    readonly property bool split: TandriDisplayScope.canSplit(width)
    readonly property var fold: split ? TandriDisplayScope.verticalFold : null
    readonly property real gap: fold ? Math.max(24, fold.bounds.width + 8) : 20

    implicitHeight: split ? Math.max(first.height, second.height) : second.y + second.height

    Slot {
        id: first
        width: root.split ? (root.width - root.gap) / 2 : root.width
        height: implicitHeight
        stretch: true
    }
    Slot {
        id: second
        x: root.split ? first.width + root.gap : 0
        y: root.split ? 0 : first.height + 16
        width: first.width
        height: implicitHeight
        stretch: true
    }
}
