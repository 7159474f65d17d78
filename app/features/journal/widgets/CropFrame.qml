pragma ComponentBehavior: Bound
import QtQuick

// Marks what remains of a photo: the rest is darkened, and lines cut it into thirds.
Item {
    id: root

    property rect crop // from 0 to 1 in each direction

    readonly property rect area: Qt.rect(crop.x * width, crop.y * height, crop.width * width, crop.height * height)

    component Shade: Rectangle { color: "#77000000" }
    component Line: Rectangle { color: "#99ffffff" }

    Shade { width: root.width; height: root.area.top }
    Shade { y: root.area.bottom; width: root.width; height: root.height - y }
    Shade { y: root.area.top; width: root.area.left; height: root.area.height }
    Shade { x: root.area.right; y: root.area.top; width: root.width - x; height: root.area.height }

    Repeater {
        model: [1 / 3, 2 / 3]
        Line {
            required property real modelData
            x: root.area.left + modelData * root.area.width
            y: root.area.top
            width: 1
            height: root.area.height
        }
    }
    Repeater {
        model: [1 / 3, 2 / 3]
        Line {
            required property real modelData
            x: root.area.left
            y: root.area.top + modelData * root.area.height
            width: root.area.width
            height: 1
        }
    }
    Rectangle {
        x: root.area.left
        y: root.area.top
        width: root.area.width
        height: root.area.height
        color: "transparent"
        border.color: "white"
        border.width: 2
    }
}
