pragma ComponentBehavior: Bound
import QtQuick
import Tandri

// The places of a window one under another, at its side. The surface under them belongs to whoever places it.
Item {
    id: root

    property var destinations: [] // [{ label, icon }]
    property int selectedIndex: 0
    property bool extended: false // labels beside the icons
    property bool labelled: true

    signal chosen(index: int)

    implicitWidth: extended ? 192 : labelled ? 88 : 72
    implicitHeight: column.height + 8

    Accessible.role: Accessible.PageTabList

    Column {
        id: column
        x: root.extended ? 12 : 4
        y: 4 // room for the focus ring
        width: parent.width - 2 * x
        spacing: 4

        Repeater {
            id: places
            model: root.destinations.length
            TandriDestination {
                width: column.width
                symbol: root.destinations[index]?.icon ?? ""
                text: root.destinations[index]?.label ?? ""
                beside: root.extended
                labelled: root.labelled
                selectedWeight: 600
                selected: index === root.selectedIndex
                onClicked: root.chosen(index)
                Keys.onUpPressed: places.itemAt(index - 1)?.forceActiveFocus(Qt.TabFocusReason)
                Keys.onDownPressed: places.itemAt(index + 1)?.forceActiveFocus(Qt.TabFocusReason)
            }
        }
    }
}
