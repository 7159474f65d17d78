import QtQuick
import Tandri

// Stands around all pages, to cover them. Under the cover they keep the focus and the caret; their animations
// pause, and a screen reader finds nothing.
Item {
    id: root

    default property alias content: pages.data

    Item {
        id: pages
        anchors.fill: parent
        visible: !guard.covered
    }
    CloudLifecycleGuard { id: guard }

    Rectangle {
        parent: root.Window.contentItem
        anchors.fill: parent
        z: 1000002 // menus lie above all else, at 1000001
        visible: guard.covered
        color: Theme.palette.background

        TandriIcon {
            anchors.centerIn: parent
            name: "lock"
            size: 32
        }
    }
}
