pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// A small wheel of ticks that turns while it is seen.
Item {
    id: root

    property real radius: 10
    property color color: Theme.palette.primary
    property int turned: 0

    implicitWidth: 2 * radius
    implicitHeight: 2 * radius
    rotation: turned * 45
    Accessible.ignored: true

    Timer {
        interval: 100
        repeat: true
        running: root.visible && root.opacity > 0
        onTriggered: root.turned = (root.turned + 1) % 8
    }
    Repeater {
        model: 8
        Rectangle {
            id: tick
            required property int index
            x: root.radius - width / 2
            width: root.radius / 5
            height: root.radius * 0.55
            radius: width / 2
            color: root.color
            opacity: 0.15 + 0.85 * Math.pow(index / 7, 1.5) // the last one leads
            antialiasing: true
            transform: Rotation {
                origin.x: tick.width / 2
                origin.y: root.radius
                angle: tick.index * 45
            }
        }
    }
}
