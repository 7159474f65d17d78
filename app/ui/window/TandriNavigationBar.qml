pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The places of a window in a row at its bottom.
Rectangle {
    id: root

    property var destinations: [] // [{ label, icon }]
    property int selectedIndex: 0

    signal chosen(index: int)

    implicitHeight: Math.max(70, row.height)
    color: Qt.alpha(Theme.palette.card, 0.995) // under what is opaque the software renderer forgets to clean up
    Behavior on color { ColorAnimation { duration: Theme.duration } }

    Accessible.role: Accessible.PageTabList

    Item {
        id: row
        anchors.centerIn: parent
        width: Math.min(parent.width, 640)
        height: childrenRect.height

        Repeater {
            id: places
            model: root.destinations.length
            TandriDestination {
                x: index * width
                width: row.width / places.count
                symbol: root.destinations[index]?.icon ?? ""
                text: root.destinations[index]?.label ?? ""
                selected: index === root.selectedIndex
                onClicked: root.chosen(index)
                Keys.onLeftPressed: places.itemAt(index - 1)?.forceActiveFocus(Qt.TabFocusReason)
                Keys.onRightPressed: places.itemAt(index + 1)?.forceActiveFocus(Qt.TabFocusReason)
            }
        }
    }
}
