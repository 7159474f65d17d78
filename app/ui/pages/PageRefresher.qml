import QtQuick
import Tandri

// Asks for a page to be loaded anew when its content is pulled down with a finger, and turns until that is done.
Rectangle {
    id: root

    required property Flickable view
    property bool refreshing: false
    property bool asked: false

    readonly property real pull: view.dragging ? -view.verticalOvershoot : 0

    signal refresh()

    function ask() {
        if (refreshing) return
        asked = true
        refresh()
        asked = refreshing
    }

    x: (parent.width - width) / 2
    y: asked ? 12 : Math.min(pull, 72) - height - 8
    width: 40
    height: 40
    radius: 20
    visible: y > -height
    color: Theme.palette.card
    border.color: Theme.palette.border
    onRefreshingChanged: if (!refreshing) asked = false
    Behavior on y {
        enabled: !root.view.dragging
        NumberAnimation { duration: Theme.duration }
    }

    TandriSpinner { anchors.centerIn: parent }
    Connections {
        target: root.view
        function onDraggingChanged() {
            if (!root.view.dragging && root.view.verticalOvershoot < -64) root.ask()
        }
    }
}
