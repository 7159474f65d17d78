import QtQuick
import Tandri

// The frame of the main pages: the places of the program in a bar at the bottom, or in a rail at the side when
// the window is wide. What is placed in it stays as it is when the one becomes the other.
FocusScope {
    id: root

    default property alias content: body.data
    property var destinations: [] // [{ label, icon }]
    property int selectedIndex: 0

    // The system has a bar at one side: the places of the program join it there.
    readonly property bool edgeMode: TandriDisplayScope.edge !== TandriDisplayScope.None && width >= 280
    readonly property bool hosted: edgeMode && TandriDisplayScope.hostsNavigation
    readonly property bool railOnRight: edgeMode && TandriDisplayScope.edge === TandriDisplayScope.Right
    readonly property bool sideNavigation: edgeMode || width >= 840 && height >= 480
    readonly property bool extended: !edgeMode && width >= 1180

    signal chosen(index: int)

    Rectangle {
        anchors.fill: parent
        color: Theme.palette.background
        Behavior on color { ColorAnimation { duration: Theme.duration } }
    }

    TandriWindowNavigation {
        destinations: root.destinations
        selectedIndex: root.selectedIndex
        onChosen: index => root.chosen(index)
    }
    Rectangle {
        id: side
        x: root.railOnRight ? parent.width - width : 0
        width: !root.sideNavigation || root.hosted ? 0 : root.edgeMode ? 72 : root.extended ? 192 : 88
        height: parent.height
        visible: width > 0
        color: Theme.palette.sidebar
        Behavior on color { ColorAnimation { duration: Theme.duration } }

        Rectangle { // up to the edge of a window that is wider than the program
            x: root.railOnRight ? parent.width : -width
            width: Math.max(0, (root.Window.width - root.width) / 2)
            height: parent.height
            color: side.color
            opacity: root.ScreenView.route?.covered ? 0 : 1 // the page that comes over it is not as wide
            Behavior on opacity { NumberAnimation { duration: Theme.duration } }
        }
        CrispImage {
            id: mark
            readonly property real margin: root.edgeMode ? 12 : 20
            width: root.edgeMode ? 32 : 48
            height: width
            x: (parent.width - width) / 2
            y: margin
            radius: 0.3 * width
            source: "qrc:/assets/brand/tandri_mark.png"
        }
        TandriScrollView {
            anchors.fill: parent
            anchors.topMargin: mark.height + 2 * mark.margin
            TandriNavigationRail {
                width: side.width
                destinations: root.destinations
                selectedIndex: root.selectedIndex
                extended: root.extended
                labelled: !root.edgeMode
                onChosen: index => root.chosen(index)
            }
        }
        Rectangle {
            x: root.railOnRight ? 0 : parent.width - 1
            width: 1
            height: parent.height
            color: Theme.palette.border
        }
    }
    FocusScope {
        id: body
        x: (root.railOnRight ? 0 : side.width) + (root.width - side.width - width) / 2
        width: Math.min(root.width - side.width, 1240)
        height: parent.height - bar.height
        focus: true
    }
    PageMessages {
        x: body.x
        width: body.width
        anchors.bottom: bar.top
    }
    TandriNavigationBar {
        id: bar
        width: parent.width
        height: root.sideNavigation ? 0 : implicitHeight + 1
        anchors.bottom: parent.bottom
        visible: height > 0
        destinations: root.destinations
        selectedIndex: root.selectedIndex
        onChosen: index => root.chosen(index)

        Rectangle {
            width: parent.width
            height: 1
            color: Theme.palette.border
        }
    }
}
