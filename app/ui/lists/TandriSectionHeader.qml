import QtQuick
import QtQuick.Layouts
import Tandri

// Titles a group.
Item {
    id: root

    Layout.fillWidth: true

    property string title
    property Item trailing
    property real horizontalPadding: 4
    property real topPadding: 24
    property real bottomPadding: 10

    implicitWidth: 2 * horizontalPadding + label.implicitWidth + (trailing ? 8 + end.implicitWidth : 0)
    implicitHeight: topPadding + Math.max(label.height, end.height) + bottomPadding

    TandriText {
        id: label
        x: root.horizontalPadding
        y: root.topPadding + (root.height - root.topPadding - root.bottomPadding - height) / 2
        width: root.width - 2 * x - (end.width ? end.width + 8 : 0)
        text: root.title
        size: 13
        weight: 700
        lineFactor: 1.4
        color: Theme.palette.textMuted
        Accessible.role: Accessible.Heading
    }
    Slot {
        id: end
        x: root.width - root.horizontalPadding - width
        y: label.y + (label.height - height) / 2
        width: Math.min(implicitWidth, root.width / 2)
        item: root.trailing
        stretch: true
    }
}
