import QtQuick

// Shows its content up to five times as large: by pinching, by the wheel with Ctrl, by a double click or by
// the keys that its page hands on. What is larger than the area is moved by dragging.
Flickable {
    id: root

    property real zoom: 1
    default property alias content: content.data
    readonly property bool pinched: finger.active && secondFinger.active
    readonly property bool held: zoom > 1 || pinched // whoever drags now does not want to turn the page

    // The point of the content under `at` stays there.
    function zoomTo(wanted: real, at = Qt.point(width / 2, height / 2)) {
        const next = Math.max(1, Math.min(5, wanted))
        const x = (contentX + at.x) * next / zoom - at.x
        const y = (contentY + at.y) * next / zoom - at.y
        zoom = next
        contentX = Math.max(0, Math.min(contentWidth - width, x))
        contentY = Math.max(0, Math.min(contentHeight - height, y))
    }

    // + and − change the size, arrows move what is larger than the area. False for a key that does nothing.
    function press(key: int): bool {
        const steps = { [Qt.Key_Left]: [-1, 0], [Qt.Key_Right]: [1, 0], [Qt.Key_Up]: [0, -1], [Qt.Key_Down]: [0, 1] }
        if (key === Qt.Key_Plus || key === Qt.Key_Equal || key === Qt.Key_Minus) {
            zoomTo(zoom * (key === Qt.Key_Minus ? 0.8 : 1.25))
            return true
        }
        if (zoom === 1 || !steps[key])
            return false
        contentX = Math.max(0, Math.min(contentWidth - width, contentX + steps[key][0] * width / 4))
        contentY = Math.max(0, Math.min(contentHeight - height, contentY + steps[key][1] * height / 4))
        return true
    }

    anchors.fill: parent
    contentWidth: width * zoom
    contentHeight: height * zoom
    interactive: zoom > 1 && !pinched
    boundsBehavior: Flickable.StopAtBounds
    clip: true

    Item {
        id: content
        width: root.contentWidth
        height: root.contentHeight

        TapHandler {
            onDoubleTapped: point => root.zoomTo(root.zoom > 1 ? 1 : 2.5, content.mapToItem(root, point.position))
        }
        WheelHandler {
            acceptedModifiers: Qt.ControlModifier
            onWheel: event => root.zoomTo(root.zoom * Math.pow(1.25, event.angleDelta.y / 120), content.mapToItem(root, Qt.point(event.x, event.y)))
        }
        PointHandler { id: finger }
        PointHandler { id: secondFinger }
        PinchHandler {
            property real before: 1
            target: null
            onActiveChanged: {
                before = root.zoom
                if (!active && root.zoom < 1.1) root.zoomTo(1) // it looks whole: the next drag turns the page
            }
            onActiveScaleChanged: if (active) root.zoomTo(before * activeScale, content.mapToItem(root, centroid.position))
        }
    }
}
