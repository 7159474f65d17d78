import QtQuick
import QtQuick.Layouts
import Tandri

// Photos and videos in full, side by side: one is seen, and stays in its place while the window changes its size.
ListView {
    id: root

    required property var screen // { count, index }
    property bool started: false

    function turn(step: int) {
        highlightMoveDuration = Theme.duration
        currentIndex = Math.max(0, Math.min(count - 1, currentIndex + step))
    }

    Layout.fillWidth: true
    Layout.fillHeight: true
    orientation: ListView.Horizontal
    snapMode: ListView.SnapOneItem
    highlightRangeMode: ListView.StrictlyEnforceRange
    boundsBehavior: Flickable.StopAtBounds
    clip: true
    model: screen.count
    onWidthChanged: {
        highlightMoveDuration = 0
        forceLayout()
        positionViewAtIndex(currentIndex, ListView.SnapPosition)
    }
    onCurrentIndexChanged: if (started) screen.index = currentIndex
    Component.onCompleted: {
        currentIndex = screen.index
        started = true
    }
}
