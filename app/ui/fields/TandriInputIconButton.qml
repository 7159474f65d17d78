import QtQuick
import Tandri

// The small button inside a text input. It takes little room, but a wider area around it can be tapped.
TapArea {
    id: root

    property string tooltip

    implicitWidth: 32
    implicitHeight: 20
    leftInset: (width - 40) / 2
    rightInset: leftInset
    topInset: (height - 40) / 2
    bottomInset: topInset
    radius: 20

    Accessible.name: tooltip
    containmentMask: QtObject {
        function contains(point: point): bool {
            return Math.abs(point.x - root.width / 2) <= 22 && Math.abs(point.y - root.height / 2) <= 22
        }
    }

    contentItem: Item {
        TandriIcon {
            anchors.centerIn: parent
            name: root.icon.name
            size: 20
            color: Theme.palette.textMuted
        }
    }

    TandriTooltip {
        control: root
        text: root.tooltip
    }
}
