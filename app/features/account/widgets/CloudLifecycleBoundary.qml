import QtQuick
import Tandri

// Stands around all pages, to cover them. Under the cover they keep the focus and the caret; their animations
// pause, and a screen reader finds nothing.
Item {
    id: root

    default property alias content: pages.data
    readonly property bool covered: guard.covered

    onCoveredChanged: if (!covered) back.restart()

    Item {
        id: pages
        anchors.fill: parent
        visible: !root.covered
    }
    CloudLifecycleGuard { id: guard }

    MouseArea { // the click that brings the user back must not press what has lain under the cover
        parent: cover.parent
        anchors.fill: parent
        z: cover.z
        visible: root.covered || back.running
        acceptedButtons: Qt.AllButtons
    }
    Timer {
        id: back
        interval: 300
    }
    Rectangle {
        id: cover
        parent: root.Window.contentItem
        anchors.fill: parent
        z: 1000002 // menus lie above all else, at 1000001
        visible: root.covered
        color: Theme.palette.background

        TandriIcon {
            anchors.centerIn: parent
            name: "lock"
            size: 32
        }
    }
}
